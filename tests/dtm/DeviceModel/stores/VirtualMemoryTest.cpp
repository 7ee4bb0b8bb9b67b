/*
 * Exercises a store that keeps its parameters' values in one byte buffer, with a second image for
 * edits that are not applied yet. Tests create parameters in the fixture's store, change them
 * through their value wrappers or by received bytes, and compare the two images. What others learn
 * of a change is read from recorders: the log of the services, the calls of the updaters and the
 * messages to the listeners A and B. Writes stay pending only after an edit has been begun.
 */
#include <gmock/gmock.h>

#include <thread>

#include "dtm/DeviceModel/parameters/CollectionParameter.h"
#include "dtm/DeviceModel/parameters/NumericParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"
#include "tests/dtm/DeviceModel/Recorders.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Bytes = std::vector<std::uint8_t>;

namespace {

/// Keeps "changed" and "received" calls, and calls back.
class RecordingUpdater : public CUpdaterBase {
 public:
  explicit RecordingUpdater(std::vector<Text>& calls, std::function<void()> action = {})
      : calls_(calls), action_(std::move(action)) {}
  void OnValueChanged() override { Record(menuBuilder_ ? u"changed with menu" : u"changed"); }
  void OnValueReceived() override { Record(u"received"); }

 private:
  void Record(const Text& call) {
    calls_.push_back(call);
    if (action_) action_();
  }
  std::vector<Text>& calls_;
  std::function<void()> action_;
};

class VirtualMemoryTest : public testing::Test {
 protected:
  // The texts carry the id through %u, so that the log shows which id a message is about.
  VirtualMemoryTest() {
    GetLanguageSupport().SetText(u"PARAMETER_ID_NOT_FOUND", u"no %u");
    GetLanguageSupport().SetText(u"PARAMETER_ID_DUPLICATE", u"twice %u");
    stores.AddVirtualMemory(store, kOnlineParameters);
    store.SetChangeNotifier(&controls);
    store.AddListener(u"A");
    store.AddListener(u"B");
  }
  ~VirtualMemoryTest() override { GetLanguageSupport().Clear(); }

  CNumericParameter& Add(ParameterId id, EValueType type, CVirtualMemory* to = nullptr) {
    CVirtualMemory& target = to ? *to : store;
    return target.AddParameter(std::make_unique<CNumericParameter>(id, u"", target, type));
  }
  static void Receive(CVirtualMemory& store, ParameterId id, const Bytes& bytes) {
    store.SetParameterRawValue(id, bytes);
  }

  // Members are destroyed in reverse order, so the store goes first, while the services, the
  // controls and the stores object it was given to still exist.
  RecordingServices services;
  RecordingControls controls;
  CParameters stores;
  CVirtualMemory store{&services, u"OnlineParameters", true};
};

TEST_F(VirtualMemoryTest, LaysValuesOutBackToBackInTheOrderOfTheirCreation) {
  EXPECT_EQ(Add(3, EUInt8).GetValueWrapper().GetOffset(), 0u);
  EXPECT_EQ(Add(1, EUInt16).GetValueWrapper().GetOffset(), 1u);
  // There is no padding: one byte at 0, two at 1, three at 3. In 24 bits -2 is 0xFFFFFE, stored
  // lowest byte first as FE FF FF.
  Add(2, EInt24).GetValueWrapper().SetInt64(-2);
  EXPECT_EQ(store.GetBuffer(false), CBinaryBuffer(Bytes{0, 0, 0, 0xFE, 0xFF, 0xFF}));
  EXPECT_THAT(store.GetParameterIds(), ElementsAre(3, 1, 2));
  EXPECT_THAT(store.GetReadableParameterIds(), ElementsAre(1, 2, 3));
}

// Adding an id twice is logged, not refused: the later parameter is the one found, but the earlier
// one is still counted, which makes 2 + 2 + 1 = 5. FindParameter is silent about an unknown id,
// GetParameter logs it and returns null, and GetPrimitiveParameter throws. The id 0x0A101000
// appears in the log as 168824832.
TEST_F(VirtualMemoryTest, FindsParametersAndSaysWhatIsWrongWithAnId) {
  const CNumericParameter& first = Add(0x0A101000, EUInt8);
  const CNumericParameter& second = Add(0x0A101000, EUInt8);
  Add(0xFFFFFFFF, EUInt8);
  Add(0xFFFFFFFF, EUInt8);
  store.AddParameter(std::make_unique<CCollectionParameter>(5, u"", store, EReferenceStruct,
                                                            std::map<int, CCollectionParameter::Member>{}));
  EXPECT_EQ(store.GetParameterCount(), 5u);
  EXPECT_EQ(store.GetParameter(0x0A101000), &second);
  EXPECT_EQ(first.GetEngineeringValue(), u"0") << "the first one still lives";
  EXPECT_EQ(store.FindParameter(6), nullptr);
  EXPECT_EQ(store.GetParameter(6), nullptr);
  EXPECT_THROW(store.GetPrimitiveParameter(7), std::exception);
  EXPECT_THROW(store.GetPrimitiveParameter(5), std::exception);
  EXPECT_THROW(store.GetNumericParameter(5), std::exception);
  EXPECT_THAT(
      services.log,
      ElementsAre(u"0 Access violation! | twice 168824832",
                  u"1 Parameter with unknwon address used. Is this is a local varisble in a method? | twice 4294967295",
                  u"0 Access violation! | no 6", u"0 Access violation! | no 7", u"0 Type violation! | no 5"));
}

TEST_F(VirtualMemoryTest, KeepsEditsApartUntilTheyAreApplied) {
  CValueWrapper& value = Add(1, EUInt16).GetValueWrapper();
  CValueWrapper& other = Add(2, EUInt16).GetValueWrapper();
  std::vector<Text> calls;
  store.GetPrimitiveParameter(2).EditLinks().updaters.push_back(std::make_unique<RecordingUpdater>(calls));
  EXPECT_FALSE(store.CancelEdit());
  EXPECT_THAT(calls, IsEmpty());

  store.BeginEdit();
  value.SetInt64(0x1234);
  // GetInt64 reads the edit image and GetRawBytes the stored one, until ApplyEdit copies 0x1234
  // over as 34 12.
  EXPECT_EQ(value.GetInt64(), 0x1234);
  EXPECT_THAT(value.GetRawBytes(), ElementsAre(0, 0));
  EXPECT_TRUE(store.HasEditChanges());
  EXPECT_THAT(store.GetModifiedParameterIds(), ElementsAre(1));
  EXPECT_TRUE(store.ApplyEdit());
  EXPECT_THAT(value.GetRawBytes(), ElementsAre(0x34, 0x12));
  EXPECT_FALSE(store.ApplyEdit());
  EXPECT_TRUE(store.IsModified());
  store.ResetModified();

  // The edit is still open after ApplyEdit, so these writes are pending again. The 5 is applied
  // alone, and the 6 falls back to the stored 0.
  value.SetInt64(5);
  other.SetInt64(6);
  value.ApplyEditValue();
  other.RevertEditValue();
  EXPECT_THAT(value.GetRawBytes(), ElementsAre(5, 0));
  EXPECT_EQ(other.GetInt64(), 0);
  value.SetInt64(7);
  calls.clear();
  // The 7 is dropped in favour of the applied 5. The updater belongs to parameter 2 and runs
  // although that value had nothing pending.
  EXPECT_TRUE(store.CancelEdit());
  EXPECT_EQ(value.GetInt64(), 5);
  EXPECT_THAT(calls, ElementsAre(u"changed"));
  EXPECT_FALSE(store.IsModified());
}

TEST_F(VirtualMemoryTest, AValueCreatedDuringAnEditBelongsToBothImages) {
  store.BeginEdit();
  CValueWrapper& value = Add(1, EUInt8).GetValueWrapper();
  // The open edit needs room for the new value as well: the 1 lands in the edit image, while the
  // stored byte stays 0.
  value.SetInt64(1);
  EXPECT_THAT(value.GetRawBytes(), ElementsAre(0));
}

TEST_F(VirtualMemoryTest, ReceivedValuesReachBothImagesAndTheOpenControls) {
  CPrimitiveParameter& plain = Add(34607104, EUInt16);
  plain.SetTimeStamp(0);
  plain.SetValueValid(false);
  store.BeginEdit();
  // The bytes are 0x1234 lowest first, 4660 in decimal. They go into both images, which is why the
  // value counts as unmodified in the open edit.
  Receive(store, 34607104, {0x34, 0x12});
  EXPECT_EQ(plain.GetEngineeringValue(), u"4660");
  EXPECT_TRUE(plain.GetValueWrapper().IsUnmodified());
  EXPECT_TRUE(plain.IsValueValid());
  EXPECT_GT(plain.GetTimeStamp(), 0);
  EXPECT_THAT(controls.told, ElementsAre(u"A 100 34607104", u"B 100 34607104"));
  EXPECT_THROW(Receive(store, 34607104, {1}), CBaseException);
  EXPECT_THROW(Receive(store, 1, {1}), std::exception);

  std::vector<Text> calls;
  plain.EditLinks().updaters.push_back(std::make_unique<RecordingUpdater>(calls));
  plain.EditLinks().dependants.push_back(&Add(9, EUInt8));
  store.SetListenerFilter([](ParameterId, const Text& progId) { return progId == u"A"; });
  controls.told.clear();
  Receive(store, 34607104, {0x34, 0x12});
  EXPECT_THAT(calls, IsEmpty()) << "nothing new, and the value was valid";
  // The same bytes reach the updater if the value was invalid before, as its validity is news.
  plain.SetValueValid(false);
  Receive(store, 34607104, {0x34, 0x12});
  EXPECT_THAT(calls, ElementsAre(u"received"));
  Receive(store, 34607104, {1, 0});
  // The first two entries come from the repeated bytes. The new value 1 adds the other three, the
  // last one for the dependant 9. B is filtered out.
  EXPECT_THAT(controls.told, ElementsAre(u"A 100 34607104", u"A 100 34607104",  // twice the same value
                                         u"A 130 34607104", u"A 100 34607104", u"A 100 9"));
  plain.GetValueWrapper().SetInt64(2);
  EXPECT_FALSE(store.GetPrimitiveParameter(9).IsValueValid()) << "it depends on the changed value";
  EXPECT_EQ(controls.told.back(), u"A 130 34607104");
}

TEST_F(VirtualMemoryTest, RefusesAnImageOfAnotherLength) {
  Add(1, EUInt16).GetValueWrapper().SetInt64(7);
  store.BeginEdit();
  const CBinaryBuffer before = store.GetBuffer(false);
  // The store holds two bytes, so none, one and three are refused for either image, and a refusal
  // leaves both as they were.
  for (const Bytes& wrong : {Bytes{}, Bytes{1}, Bytes{1, 2, 3}}) {
    EXPECT_THROW(store.SetBuffer(CBinaryBuffer(wrong), true), CBaseException);
    EXPECT_THROW(store.SetBuffer(CBinaryBuffer(wrong), false), CBaseException);
  }
  EXPECT_EQ(store.GetBuffer(false), before);
  EXPECT_EQ(store.GetBuffer(true), before);
  // The flag true selects the edit image: 8 becomes the current value, while the stored image
  // keeps its 7.
  store.SetBuffer(CBinaryBuffer(Bytes{8, 0}), true);
  EXPECT_EQ(store.GetPrimitiveParameter(1).GetEngineeringValue(), u"8");
  EXPECT_EQ(store.GetBuffer(false), before);
}

TEST_F(VirtualMemoryTest, TellsInWhichValuesTwoStoresDiffer) {
  CVirtualMemory other(&services, u"OfflineParameters", false);
  // Both stores create 2 before 1, so their layouts match and the whole buffer can be carried over
  // below. The differing ids come sorted all the same.
  for (const ParameterId id : {2, 1}) {
    Add(id, EUInt8).GetValueWrapper().SetInt64(1);
    Add(id, EUInt8, &other);
  }
  EXPECT_THAT(store.GetDifferingParameterIds(other), ElementsAre(1, 2));
  other.SetBuffer(store.GetBuffer(false), false);
  EXPECT_THAT(store.GetDifferingParameterIds(other), IsEmpty());
  Add(3, EUInt8);
  EXPECT_THROW(store.GetDifferingParameterIds(other), std::exception);
}

TEST_F(VirtualMemoryTest, RunsUpdatersWithTheMenusButWithoutTheLock) {
  std::vector<Text> calls;
  // The attempt needs a thread of its own: a thread that holds a recursive lock would get it
  // again, and try_lock on a plain mutex it already holds is undefined. A failed ASSERT_TRUE
  // leaves the lambda, so a lock that was not taken is not released.
  const auto checkLock = [this] {
    std::thread([this] {
      ASSERT_TRUE(stores.GetLock()->try_lock()) << "an updater may wait for another thread that needs a value";
      stores.GetLock()->unlock();
    }).join();
  };
  CPrimitiveParameter& parameter = Add(1, EUInt8);
  parameter.EditLinks().updaters.push_back(std::make_unique<RecordingUpdater>(calls, checkLock));
  Add(2, EUInt8);
  EXPECT_THAT(store.GetParameterIdsWithUpdaters(), ElementsAre(1));
  store.NotifyUpdaters(false);
  // The pointer is a mere mark: RecordingUpdater tests it for null and calls nothing through it.
  // It stays set afterwards, so later changes are recorded with the menu as well.
  store.RunUpdaters(reinterpret_cast<IMenuBuilder*>(this));
  parameter.GetValueWrapper().SetInt64(1);
  Receive(store, 1, {2});
  store.BeginEdit();
  store.CancelEdit();
  EXPECT_THAT(calls,
              ElementsAre(u"received", u"changed with menu", u"changed with menu", u"received", u"changed with menu"));
}

TEST_F(VirtualMemoryTest, ValuesStayWholeWhileThreadsReceiveEditAndRead) {
  CPrimitiveParameter& parameter = Add(1, EUInt32);
  store.BeginEdit();
  std::thread receiving([this] {
    // Both patterns repeat one byte four times, so a torn read such as 0x01010202 matches none of
    // the expected values. 0 is the value before the first receipt.
    for (int i = 0; i < 300; ++i) Receive(store, 1, i % 2 ? Bytes{1, 1, 1, 1} : Bytes{2, 2, 2, 2});
  });
  std::thread applying([this] {
    for (int i = 0; i < 300; ++i) i % 2 ? (void)store.ApplyEdit() : store.BeginEdit();
  });
  for (int i = 0; i < 300; ++i) {
    const auto value = parameter.GetValueWrapper().GetInt64();
    EXPECT_TRUE(value == 0 || value == 0x01010101 || value == 0x02020202) << value;
  }
  receiving.join();
  applying.join();
}

TEST(Parameters, SelectsOneOfItsStores) {
  CVirtualMemory online(nullptr, u"OnlineParameters", true);
  CVirtualMemory offline(nullptr, u"OfflineParameters", false);
  CParameters stores;
  EXPECT_EQ(stores.GetSelected(), nullptr);
  EXPECT_THROW(stores.GetSelectedId(), std::invalid_argument);
  EXPECT_TRUE(stores.AddVirtualMemory(online, kOnlineParameters));
  // A taken id is refused and keeps its first store, as GetVirtualMemory shows below. The refused
  // store can still be added under another id.
  EXPECT_FALSE(stores.AddVirtualMemory(offline, kOnlineParameters));
  EXPECT_TRUE(stores.AddVirtualMemory(offline, kOfflineParameters));
  stores.SelectVirtualMemory(kOfflineParameters);
  EXPECT_THROW(stores.SelectVirtualMemory(3), std::invalid_argument);
  EXPECT_EQ(stores.GetSelected(), &offline);
  EXPECT_EQ(stores.GetSelectedId(), kOfflineParameters);
  EXPECT_EQ(&stores.GetVirtualMemory(kOnlineParameters), &online);
  EXPECT_EQ(online.GetLock(), stores.GetLock());
}

}  // namespace
