/*
 * These tests cover what parameters share apart from their value format: methods run around an
 * edit, the unit text, the shared description, and the lookup through nested collections. Numeric
 * and enum parameters serve as concrete examples in a small memory store. Device methods are
 * replaced by a mock, so the order of calls and the handling of exceptions can be checked. The
 * last test needs no store and checks the names of the type numbers.
 */
#include <gmock/gmock.h>

#include "dtm/DeviceModel/parameters/CollectionParameter.h"
#include "dtm/DeviceModel/parameters/EnumParameter.h"
#include "dtm/DeviceModel/parameters/IOperations.h"
#include "dtm/DeviceModel/parameters/NumericParameter.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"

using testing::_;
using testing::InSequence;
using testing::Return;
using testing::Throw;

namespace {

class MockOperations : public IOperations {
 public:
  MOCK_METHOD(bool, CallMethod, (int, const Text&), (override));
  MOCK_METHOD(bool, CallMethodByName, (const Text&, const Text&), (override));
  MOCK_METHOD(bool, CancelMethod, (), (override));
  MOCK_METHOD(bool, IsIdle, (), (const, override));
  MOCK_METHOD(bool, IsMethodRunning, (), (const, override));
  MOCK_METHOD(bool, OnMethodResponse, (const Text&), (override));
  MOCK_METHOD(IDeviceMethod*, GetMethod, (int), (override));
  MOCK_METHOD(IDeviceMethod*, GetMethodByName, (const Text&), (override));
};

class PrimitiveParameterTest : public testing::Test {
 protected:
  // The language table is global, so texts set by one test would otherwise reach the next.
  ~PrimitiveParameterTest() override { GetLanguageSupport().Clear(); }
  CNumericParameter& Add(ParameterId id, EValueType type = EUInt8) {
    return store.AddParameter(std::make_unique<CNumericParameter>(id, u"", store, type));
  }
  CVirtualMemory store{nullptr, u"", true};
};

TEST_F(PrimitiveParameterTest, RunsTheMethodsAroundAnEditInTurn) {
  CPrimitiveParameter& parameter = Add(1);
  // With no action linked there is nothing that could fail, so both calls report success.
  EXPECT_TRUE(parameter.ExecutePreEditAction());
  EXPECT_TRUE(parameter.ExecutePostEditAction());
  MockOperations operations;
  // The listener's name is handed to the method as its second argument, which the first
  // expectation checks.
  store.AddListener(u"VXMOnline.UICtrl");
  parameter.EditLinks().preEditAction = {3, &operations};
  parameter.EditLinks().postEditActions = {{5, &operations}, {7, &operations}, {9, &operations}};
  // Expectations set while this object lives must be met in the order they are written, so it has
  // to be declared before them.
  InSequence inTurn;
  EXPECT_CALL(operations, CallMethod(3, Text(u"VXMOnline.UICtrl"))).WillOnce(Throw(CBaseException(u"", 538)));
  // A failing method does not end the chain: 7 and 9 still run after 5 has thrown. Both exception
  // types are caught inside the parameter, and the failure shows in the result, which is false
  // even though the later methods succeed.
  EXPECT_CALL(operations, CallMethod(5, _)).WillOnce(Throw(std::runtime_error("")));
  EXPECT_CALL(operations, CallMethod(7, _)).WillOnce(Return(true));
  EXPECT_CALL(operations, CallMethod(9, _)).WillOnce(Return(true));
  EXPECT_FALSE(parameter.ExecutePreEditAction());
  EXPECT_FALSE(parameter.ExecutePostEditAction());
}

// The unit comes from a linked parameter as that parameter would show it: a number gives "0", and
// an enum gives the translated text of its current entry. A unit key of the parameter's own takes
// precedence over the link, which is still set when "blank" is tested.
TEST_F(PrimitiveParameterTest, TakesItsUnitFromAKeyOrAnotherParameter) {
  GetLanguageSupport().SetText(u"volt", u"V");
  CPrimitiveParameter& parameter = Add(1);
  EXPECT_EQ(parameter.GetUnitText(), u"");
  CPrimitiveParameter& number = Add(2);
  parameter.EditLinks().unitParameter = &number;
  EXPECT_EQ(parameter.GetUnitText(), u"0");
  auto& units = store.AddParameter(std::make_unique<CEnumParameter>(3, u"", store, EEnum16));
  units.EditOptions().possibleValues = {{0, u"volt", u""}};
  parameter.EditLinks().unitParameter = &units;
  EXPECT_EQ(parameter.GetUnitText(), u"V");
  parameter.EditOptions().unit = u"blank";
  EXPECT_EQ(parameter.GetUnitText(), u"##blank");
}

// The description is copied on the first change. Until then both parameters point to the same
// object, and afterwards the edits of one must reach neither the other nor the original row.
TEST_F(PrimitiveParameterTest, SharesItsDescriptionUntilItIsChanged) {
  const auto row = std::make_shared<CParameterOptions>();
  row->label = u"shared";
  CPrimitiveParameter& one = Add(1);
  CPrimitiveParameter& two = Add(2);
  one.SetOptions(row);
  two.SetOptions(row);
  EXPECT_EQ(&one.GetOptions(), &two.GetOptions());
  two.EditOptions().label = u"own";
  // A second edit goes to the private copy as well, so the help text of the shared row stays
  // empty.
  two.EditOptions().help = u"own help";
  EXPECT_EQ(one.GetLabel(), u"shared");
  EXPECT_EQ(row->help, u"");
  EXPECT_EQ(two.GetLabel(), u"own");
}

TEST_F(PrimitiveParameterTest, IsFoundThroughCollections) {
  CNumericParameter& value = Add(1, EFloat);
  value.GetValueWrapper().SetDouble(3.9);
  const auto add = [this](ParameterId id, EParameterType type,
                          std::map<std::int32_t, CCollectionParameter::Member> members) {
    return &store.AddParameter(std::make_unique<CCollectionParameter>(id, u"", store, type, std::move(members)));
  };
  // Key 3 of the record leads to parameter 1, and key 4 to an id that the store does not hold. In
  // the array, element 0 is the record itself, while element 1 carries a path of its own and so
  // leads through the record straight to parameter 1.
  const auto* record = add(10, EReferenceStruct, {{3, {1}}, {4, {99}}});
  const auto* array = add(11, EUnspecifiedParameterType, {{0, {10}}, {1, {10, {{3}}}}});
  const auto resolve = [this](ParameterPath path) { return ResolveNestedParameter(store, 11, path); };
  EXPECT_EQ(resolve({}), array);
  EXPECT_EQ(resolve({{0}}), record);
  EXPECT_EQ(resolve({{0}, {3}, {8}}), &value) << "the rest of the path counts no more";
  // A step marked true looks for the id of a member instead of its key.
  EXPECT_EQ(resolve({{0}, {1, true}}), &value) << "parameter 1 holds the key 3";
  EXPECT_EQ(resolve({{1}}), &value);
  // An unknown starting id gives null, whereas a step that leads nowhere throws. The three failing
  // paths are a missing key, an id that no member has, and a member whose parameter is absent from
  // the store.
  EXPECT_EQ(ResolveNestedParameter(store, 99, {{0}}), nullptr);
  for (const ParameterPath& nowhere : {ParameterPath{{7}}, {{-1, true}}, {{0}, {4}}}) {
    EXPECT_THROW(resolve(nowhere), CBaseException);
  }
}

TEST(ValueTypes, HaveNames) {
  EXPECT_EQ(GetValueTypeName(10), u"EUInt8");
  EXPECT_EQ(GetValueTypeName(40), u"EIndex8");
  EXPECT_EQ(GetValueTypeName(110), u"EBoolean");
  // Unassigned numbers get the fallback name both outside the known values and in gaps between
  // them, such as 26 and 44.
  for (const int unknown : {-1, 0, 26, 44, 111}) EXPECT_EQ(GetValueTypeName(unknown), u"EUnknownValueType");
  EXPECT_EQ(GetParameterTypeName(4), u"EReferenceStruct");
  EXPECT_EQ(GetParameterTypeName(6), u"EImageParameter");
  for (const int unnamed : {0, 5, 7}) EXPECT_EQ(GetParameterTypeName(unnamed), u"EUnspecifiedParameterType");
}

}  // namespace
