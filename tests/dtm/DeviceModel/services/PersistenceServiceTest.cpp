#include <gmock/gmock.h>

#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/services/PersistenceService.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/StringObject.h"
#include "tests/dtm/DeviceModel/Recorders.h"

using testing::ElementsAre;

namespace {

/// Stores with images of three bytes, and the service that saves them.
struct DataSet {
  explicit DataSet(bool complete = true) {
    parameters.AddVirtualMemory(online, kOnlineParameters);
    parameters.AddVirtualMemory(offline, kOfflineParameters);
    parameters.SelectVirtualMemory(kOnlineParameters);
    for (CVirtualMemory* store : {&online, &offline}) {
      const CParameterFactory factory(*store, nullptr);
      factory.Create(1, u"", EUInt16);
      factory.Create(2, u"", EUInt8);
    }
    offline.BeginEdit();
    if (complete) persistence.EnableImages();
  }

  void Set(CVirtualMemory& store, std::int64_t value) {
    store.GetPrimitiveParameter(1).GetValueWrapper().SetInt64(value);
    store.ApplyEdit();
  }
  Text Images() {
    return online.GetBuffer(false).ToHexString() + u" " + offline.GetBuffer(false).ToHexString() + u" " +
           offline.GetBuffer(true).ToHexString();
  }

  RecordingServices services;
  RecordingFrame frame;
  CParameters parameters;
  CVirtualMemory online{&services, u"", true};
  CVirtualMemory offline{&services, u"", false};
  CPersistenceService persistence{parameters, services, frame};
};

/// Cannot be saved.
struct Broken : IPersistence {
  void ReadFromXML(const Text&) override {}
  Text WriteToXML() override { throw CBaseException::WithDescription({}, u"disk full"); }
  bool IsDirty() const override { return false; }
  void ResetDirty() override {}
};

}  // namespace

TEST(PersistenceService, RestoresTheValuesOfBothStores) {
  DataSet saved;
  EXPECT_FALSE(saved.persistence.IsDirty());
  saved.Set(saved.online, 0x0102);
  EXPECT_FALSE(saved.persistence.IsDirty());
  saved.Set(saved.offline, 0x0AFF);
  EXPECT_TRUE(saved.persistence.IsDirty());
  const Text text = saved.persistence.WriteToXML();
  EXPECT_NE(text.find(u"<DeviceModel version=\"1\"><OnlineData>020100</OnlineData><OfflineData>FF0A00</OfflineData>"
                      u"<TestData/><AdditionalData/></DeviceModel>"),
            Text::npos)
      << text;

  DataSet loaded;
  loaded.Set(loaded.offline, 7);
  loaded.offline.GetPrimitiveParameter(2).GetValueWrapper().SetInt64(9);  // an edit that is not applied
  loaded.persistence.ReadFromXML(text);
  EXPECT_EQ(loaded.Images(), u"020100 FF0A00 FF0A00");
  EXPECT_FALSE(loaded.persistence.IsDirty());
  EXPECT_EQ(loaded.parameters.GetSelectedId(), kOnlineParameters);
  EXPECT_THAT(loaded.frame.errors, ElementsAre());
}

TEST(PersistenceService, ChangesNothingForATextThatItCannotUse) {
  const Text damaged = u"##PERSISTENCE_SERVICE_ERROR_LOADING_DATA";
  const Text foreign = u"##PERSISTENCE_SERVICE_ERROR_DATA_VERSION_MISMATCH";
  const struct {
    Text text;
    Text reported;
  } cases[] = {
      {u"", damaged},
      {u"<DeviceModel version='1'><OnlineData>010101</OnlineData><OfflineData>0101", damaged},
      {u"<DeviceModel><OnlineData>010101</OnlineData><OfflineData>010101</OfflineData></DeviceModel>", damaged},
      {u"<DeviceModel version='-1'><OnlineData>010101</OnlineData><OfflineData>010101</OfflineData></DeviceModel>",
       damaged},
      {u"<DeviceModel version='1'><OnlineData>010101</OnlineData></DeviceModel>", damaged},
      {u"<DeviceModel version='1'><OnlineData>010101</OnlineData><OfflineData>01010</OfflineData></DeviceModel>",
       damaged},
      {u"<DeviceModel version='1'><OnlineData>010101</OnlineData><OfflineData>01010G</OfflineData></DeviceModel>",
       damaged},
      {u"<DeviceModel version='0'><OnlineData>010101</OnlineData><OfflineData>010101</OfflineData></DeviceModel>",
       foreign},
      {u"<DeviceModel version='1'><OnlineData>010101</OnlineData><OfflineData>01010101</OfflineData></DeviceModel>",
       foreign},
      {u"<DeviceModel version='1'><OnlineData/><OfflineData>010101</OfflineData></DeviceModel>", foreign},
  };
  for (const auto& [text, reported] : cases) {
    DataSet data;
    data.Set(data.online, 2);
    data.Set(data.offline, 3);
    data.persistence.ReadFromXML(text);
    EXPECT_EQ(data.Images(), u"020000 030000 030000") << text;
    EXPECT_TRUE(data.persistence.IsDirty());
    EXPECT_THAT(data.frame.errors, ElementsAre(reported)) << text;
    EXPECT_EQ(data.services.log.size(), 1u);
  }
}

// It may be the work of a newer DTM, or be repaired one day.
TEST(PersistenceService, KeepsATextThatItCannotUseUntilThereAreOtherValues) {
  const Text newer = u"<DeviceModel version='2'>the user's work</DeviceModel>";
  DataSet data;
  const Text empty = data.persistence.WriteToXML();
  data.persistence.ReadFromXML(newer);
  EXPECT_EQ(data.persistence.WriteToXML(), newer);
  EXPECT_EQ(data.persistence.WriteToXML(), newer);
  data.Set(data.online, 5);
  EXPECT_EQ(data.persistence.WriteToXML(), newer) << "a look at the device is no work of the user's";
  data.Set(data.online, 0);
  data.Set(data.offline, 3);
  EXPECT_THAT(data.persistence.WriteToXML().ToUtf8(), testing::HasSubstr("030000"));
  data.Set(data.offline, 0);
  EXPECT_EQ(data.persistence.WriteToXML(), empty);

  data.persistence.ReadFromXML(newer);
  data.persistence.ReadFromXML(empty);
  EXPECT_EQ(data.persistence.WriteToXML(), empty);
  data.persistence.ReadFromXML(u"");
  EXPECT_EQ(data.persistence.WriteToXML(), empty);
}

// What is stored already must not be replaced by less.
TEST(PersistenceService, PassesOnThatItCannotSave) {
  DataSet data;
  Broken broken;
  data.persistence.RegisterPersistence(broken, u"Extra");
  EXPECT_THROW(data.persistence.WriteToXML(), CBaseException);
  EXPECT_THAT(data.frame.errors, ElementsAre(u"##PERSISTENCE_SERVICE_ERROR_SAVING_DATA"));

  DataSet incomplete(false);
  EXPECT_THROW(incomplete.persistence.WriteToXML(), CBaseException);
  incomplete.persistence.ReadFromXML(DataSet().persistence.WriteToXML());
  EXPECT_THAT(incomplete.frame.errors, ElementsAre(u"##PERSISTENCE_SERVICE_ERROR_SAVING_DATA",
                                                   u"##PERSISTENCE_SERVICE_ERROR_DATA_VERSION_MISMATCH"));
}

TEST(PersistenceService, SavesOtherObjectsInElementsOfTheirName) {
  DataSet data;
  CStringObject version, notes, ignored;
  version.SetIfDifferent(u"<a b='c'/>");
  notes.SetIfDifferent(u"pump");
  data.persistence.RegisterPersistence(version, u"version");  // the root has an attribute of that name
  data.persistence.RegisterPersistence(notes, u"Notes");
  data.persistence.RegisterPersistence(ignored, u"Notes");
  EXPECT_TRUE(data.persistence.IsDirty());
  data.persistence.ResetDirty();
  EXPECT_FALSE(data.persistence.IsDirty());
  const Text text = data.persistence.WriteToXML();

  version.SetIfDifferent({});
  notes.SetIfDifferent({});
  data.persistence.ReadFromXML(text);
  EXPECT_EQ(version.GetValue(), u"<a b='c'/>");
  EXPECT_EQ(notes.GetValue(), u"pump");
  EXPECT_EQ(ignored.GetValue(), u"");
}
