/*
 * Tests how descriptions of parameters are built from the XML that a DTM returns, and how they are
 * brought up to date. A factory asks a fake DTM for the kind and the control data, picks a
 * descriptor class by the kind and keeps the object under the parameter's id. Later requests parse
 * new data into that same object, so references to it remain usable and show the new state.
 * Further tests build descriptors directly and parse into them, to check enumerations, bits,
 * arrays and dates.
 */
#include <typeindex>

#include "tests/ui/ControlTest.h"
#include "ui/framework/controls/descriptors/EnumParameterDescriptor.h"
#include "ui/framework/controls/descriptors/NumericParameterDescriptor.h"
#include "ui/framework/controls/descriptors/OtherParameterDescriptors.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Notes the application of a request before it decides on failure, so refused requests are counted
// too. Setting result to a failure code makes the requests that follow fail until it is set back
// to S_OK.
class DescribingDtm final : public FakeControlDtm {
 public:
  HRESULT GetParameterDescription(std::int32_t application, std::int32_t id, std::int32_t* kind, Text* data) override {
    asked.push_back(application);
    return Failed(result) ? result : FakeControlDtm::GetParameterDescription(application, id, kind, data);
  }

  std::vector<std::int32_t> asked;
  HRESULT result = S_OK;
};

class ParameterDescriptorTest : public testing::Test {
 protected:
  // Must stay above the factory, since members are initialised in the order of their declaration
  // and the factory is built from this pointer.
  const ComPtr<DescribingDtm> dtm = new DescribingDtm;
  CParameterDescriptionFactory factory{dtm};
};

// The value types of the first rows do not fit their kinds, for example EAscii with a numeric
// description, which shows that they have no say there. For the time kind the value type decides,
// and an unknown one such as ECustomDate yields no descriptor.
TEST_F(ParameterDescriptorTest, TheKindAloneChoosesTheClassAndADateItsValueType) {
  const struct {
    std::int32_t kind;
    Text valueType;
    std::optional<std::type_index> type;
  } cases[] = {
      {kNumericDescription, u"EAscii", typeid(CNumericParameterDescriptor)},
      {kStringDescription, u"EBitString", typeid(CStringParameterDescriptor)},
      {kEnumDescription, u"EIndex8", typeid(CEnumParameterDescriptor)},
      {kBitEnumDescription, u"EBitEnum8", typeid(CBitEnumParameterDescriptor)},
      {kValueArrayDescription, u"EFFValueArray", typeid(CFFValueArrayParameterDescriptor)},
      {kTimeDescription, u"EDate", typeid(CDateParameterDescriptor)},
      {kTimeDescription, u"ETime", typeid(CTimeParameterDescriptor)},
      {kTimeDescription, u"EFFTimeValue", typeid(CFFTimeValueParameterDescriptor)},
      {kTimeDescription, u"EFFDateAndTime", typeid(CFFDateTimeParameterDescriptor)},
      {kTimeDescription, u"EFFDuration", typeid(CFFDurationParameterDescriptor)},
      {kTimeDescription, u"ECustomDate", {}},
      {kPlainDescription, u"EBoolean", {}},
      {kNoDescription, u"", {}},
      {8, u"EFloat", {}},
  };
  std::uint32_t id = 0;
  for (const auto& [kind, valueType, type] : cases) {
    SCOPED_TRACE(valueType);
    // A new id for each row is needed because the factory remembers its answer by id and would
    // otherwise return the descriptor of the row before.
    dtm->parameters[++id] = {kind, u"<ControlData valueType='" + valueType + u"'/>"};
    dtm->asked.clear();
    IParameterDescription* description = factory.GetParameterDescription(2, id);
    EXPECT_EQ(description ? std::optional<std::type_index>(typeid(*description)) : std::nullopt, type);
    EXPECT_EQ(factory.GetParameterDescription(12, id), description);
    // A known descriptor is refreshed for application 12 by a second question to the DTM. That
    // there is none is remembered as well, so the second request then asks nothing.
    EXPECT_EQ(dtm->asked, (type ? std::vector{2, 12} : std::vector{2}));
  }
}

TEST_F(ParameterDescriptorTest, EveryRequestReplacesWhatWasKnownUnlessTheAnswerIsNoControlData) {
  // A reference into the fake's own entry: assigning to data below changes what the DTM answers
  // next.
  Text& data = (dtm->parameters[5] = {kNumericDescription}).controlData;
  data =
      u"<a><ControlData label='Ток' tooltip='t' value=' 19.0' unit='Ω' name='N' modified='true' available='0'"
      u" valueType='eUINT16' min='  0.1' max='32'/></a>";
  // Stays bound to the factory's object through all the requests below, so the getters show what
  // each request did to it.
  const auto& number = dynamic_cast<CNumericParameterDescriptor&>(*factory.GetParameterDescription(2, 5));
  const auto texts = [&] {
    return std::vector{number.GetLabel(), number.GetTooltip(), number.GetValue(), number.GetUnit(),
                       number.GetName(),  number.GetMin(),     number.GetMax()};
  };
  // One text is broken XML, the other is well formed but has no ControlData element. Both leave
  // the earlier state whole, with the blanks in the value and the minimum kept as they came.
  for (const char16_t* useless : {u"<ControlData", u"<Other label='x'/>"}) {
    data = useless;
    factory.GetParameterDescription(2, 5);
    EXPECT_THAT(texts(), ElementsAre(u"Ток", u"t", u" 19.0", u"Ω", u"N", u"  0.1", u"32"));
    EXPECT_EQ(number.GetValueType(), 11);
    EXPECT_TRUE(number.IsModified());
    EXPECT_FALSE(number.IsAvailable());
  }

  // Real control data replace everything: attributes left out fall back to empty texts, not
  // modified and available, and EUInt64 gives the value type 0.
  data = u"<ControlData valueType='EUInt64'/>";
  factory.GetParameterDescription(2, 5);
  EXPECT_THAT(texts(), testing::Each(Text()));
  EXPECT_EQ(number.GetValueType(), 0);
  EXPECT_FALSE(number.IsModified());
  EXPECT_TRUE(number.IsAvailable());
}

TEST_F(ParameterDescriptorTest, AFailedRequestRaisesAndIsNotRemembered) {
  dtm->parameters[5] = {kStringDescription, u"<ControlData value='a' modified='yes'/>"};
  // The flag modified='yes' cannot be read, so parsing throws while the descriptor is being made.
  // That the next successful request returns a descriptor with the value b shows that no half-made
  // one was kept.
  EXPECT_THROW(factory.GetParameterDescription(2, 5), std::runtime_error);
  dtm->parameters[5].controlData = u"<ControlData value='b'/>";
  dtm->result = E_FAIL;
  EXPECT_THROW(factory.GetParameterDescription(2, 5), ComError);

  dtm->result = S_OK;
  const IParameterDescription* text = factory.GetParameterDescription(2, 5);
  ASSERT_TRUE(text);
  dtm->result = E_FAIL;
  // The descriptor exists by now, so this is a failed refresh: it throws, but the value read
  // before survives.
  EXPECT_THROW(factory.GetParameterDescription(2, 5), ComError);
  EXPECT_EQ(text->GetValue(), u"b");

  EXPECT_THROW(CParameterDescriptionFactory(nullptr).GetParameterDescription(2, 5), ComError);
  EXPECT_THROW(CEnumParameterDescriptor().Refresh(2), ComError);
}

TEST_F(ParameterDescriptorTest, WithoutControlDataItAsksTheDtm) {
  dtm->parameters[5].controlData = u"<ControlData value='7'/>";
  // The value is there without a call of Refresh, because the constructor itself asks the DTM,
  // under application 12.
  EXPECT_EQ(CStringParameterDescriptor(12, 5, dtm.Get(), {}).GetValue(), u"7");
  EXPECT_THAT(dtm->asked, ElementsAre(12));
}

// The choice without a tag ends the list, so tag 6 behind it is unknown, while the choices before
// it stay. Of the two choices with tag 4 the later one wins. In the last row the value 4 is
// listed, yet the selected index -1 leaves both texts empty.
TEST_F(ParameterDescriptorTest, AnEnumerationKeepsTheChoicesBeforeAFaultyOne) {
  const struct {
    Text attributes, caption, tooltip;
  } cases[] = {
      {u"value='4' selectedIndex='4'", u"later", u"l"}, {u"value='0'", u"zero", u"z"},
      {u"value='9' selectedIndex='1'", u"", u""},       {u"value='6' selectedIndex='6'", u"", u""},
      {u"value='4' selectedIndex='-1'", u"", u""},
  };
  CEnumParameterDescriptor descriptor;
  for (const auto& [attributes, caption, tooltip] : cases) {
    descriptor.Parse(u"<ControlData " + attributes +
                     u"><ChoiceCollection><Choice tag='0' caption='zero' tooltip='z'/><Choice tag='4' caption='first'/>"
                     u"<Choice tag='4' caption='later' tooltip='l'/><Choice caption='faulty'/>"
                     u"<Choice tag='6' caption='behind' tooltip='b'/></ChoiceCollection></ControlData>");
    EXPECT_EQ(descriptor.GetCurrentValueCaption(), caption) << attributes;
    EXPECT_EQ(descriptor.GetSelectedTooltip(), tooltip) << attributes;
  }
  descriptor.Parse(u"<ControlData value=''/>");
  // An empty value passes the parser and fails here, when the caption is looked up and a number is
  // needed.
  EXPECT_THROW(descriptor.GetCurrentValueCaption(), std::invalid_argument);
}

TEST_F(ParameterDescriptorTest, BitsAndArrayElementsAreListedAnewInTheirOrder) {
  CBitEnumParameterDescriptor bits(2, 5, nullptr,
                                   u"<ControlData><BitEnumeratorList><BitEnumerator value='4' label='A'/>"
                                   u"<BitEnumerator value='4' label='B'/></BitEnumeratorList></ControlData>");
  EXPECT_EQ(bits.GetBits().size(), 2u);
  // Both bits with the value 4 stay in the list, but the search by value finds the later one.
  EXPECT_EQ(bits.FindBit(4)->label, u"B");
  // The old bits are dropped before the new ones are read, so a fault midway leaves a partial
  // list: bit 0 is in it, bit 4 is gone and 0x10 has raised the error.
  EXPECT_THROW(bits.Parse(u"<ControlData><BitEnumeratorList><BitEnumerator value='0' tooltip='none'/>"
                          u"<BitEnumerator value='0x10'/></BitEnumeratorList></ControlData>"),
               std::runtime_error);
  EXPECT_EQ(bits.FindBit(0)->tooltip, u"none");
  EXPECT_FALSE(bits.FindBit(4));

  CFFValueArrayParameterDescriptor array(
      2, 5, nullptr,
      u"<ControlData valueType='EFFValueArray'><FFValueArray elementType='EPrimitive' valueType='EUInt8'>"
      u"<ArrayElement index='2' value='0A' description='d'/><ArrayElement index='0' value='F'/>"
      u"<a><ArrayElement index='1'/></a></FFValueArray></ControlData>");
  // Elements keep the order of the document and not that of their index, their values stay texts,
  // and the one nested in another element is passed over.
  EXPECT_THAT(array.GetElements(),
              ElementsAre(FFValueArrayElement{u"2", u"0A", u"d"}, FFValueArrayElement{u"0", u"F", u""}));
  EXPECT_EQ(array.GetValueType(), 104);
  array.Parse(u"<ControlData/>");
  EXPECT_THAT(array.GetElements(), IsEmpty());
  // The new data have no array element, which empties the list but leaves the element types of the
  // earlier parse in place.
  EXPECT_EQ(array.GetElementType() + array.GetElementValueType(), u"EPrimitiveEUInt8");
}

// Text behind a complete date is ignored, but other separators or a year of five digits leave all
// parts unset. A duration is split at the dash before the days, so -5-3 gives -5 milliseconds and
// 3 days. The final 12 of a date with time is read as two single digits, 1 and 2, and a lone 1
// spoils the whole value. A time value skips a leading blank and sign, stops at the first other
// character and is capped at INT64_MAX.
TEST_F(ParameterDescriptorTest, ADateOrTimeIsSplitByItsCurrentTypeOrNotAtAll) {
  const struct {
    Text type, value;
    DateAndTimeParts parts;
  } cases[] = {
      {u"EDate", u"2024-5-6T10:00", {.year = 2024, .month = 5, .day = 6}},
      {u"EDate", u"2024/05/06", {}},
      {u"EDate", u"12345-01-01", {}},
      {u"EFFDuration", u"-5-3", {.milliseconds = -5, .days = 3}},
      {u"ETime", u"86400000-3", {.milliseconds = 86400000, .days = 3}},
      {u"ETime", u"17", {}},
      {u"EFFDateAndTime", u"2024-05-06 13:45:30.250 12", {2024, 5, 6, 13, 45, 30, 250, 0, 1, 2}},
      {u"EFFDateAndTime", u"2024-05-06 13:45:30.250 1", {}},
      {u"EFFTimeValue", u" +86400000x", {.timeValue = 86400000}},
      {u"EFFTimeValue", u"99999999999999999999", {.timeValue = INT64_MAX}},
      {u"EFloat", u"2024-05-06", {}},
  };
  for (const auto& [type, value, parts] : cases) {
    // The descriptor starts as EDate and is then given the row's type, so the parts must follow
    // the type parsed last and not the one it was created with.
    const auto descriptor = CreateDateOrTimeDescriptor(2, 5, nullptr, u"<ControlData valueType='EDate'/>");
    descriptor->Parse(u"<ControlData valueType='" + type + u"' value='" + value + u"'/>");
    EXPECT_TRUE(descriptor->GetParts() == parts) << type << " " << value;
  }
  EXPECT_FALSE(CreateDateOrTimeDescriptor(2, 5, nullptr, u"no XML"));
}

}  // namespace
