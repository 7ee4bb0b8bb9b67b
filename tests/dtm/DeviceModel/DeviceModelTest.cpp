/*
 * Builds whole device models on the simulated device and checks what stands after construction,
 * what survives saving and loading, and what happens when parts are missing. The models have
 * stores of their own, apart from those of the fixture, and the helpers reach them by name.
 * Interfaces to the outside are bundled once and shared by all models of a test, so errors from
 * any of them gather in the same frame.
 */
#include "dtm/DeviceModel/DeviceModel.h"
#include "dtm/FF/CffExtractor.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/foundation/StandardError.h"
#include "interfaces/ClassIds.h"
#include "tests/dtm/DeviceModel/ConnectedDevice.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr ParameterId kTag = 0x02102000;  // of segment 1
constexpr ParameterId kStrategy = 0x02103000;

struct DeviceModelTest : ConnectedDevice {
  // Reads the capability file that is deployed with the product, so the tests depend on its real
  // content.
  DeviceModelTest() { EXPECT_TRUE(capabilities.Parse(Text::FromUtf8(SOURCE_ROOT "/deploy/XML/VXM.cff"))); }

  // Returns the model's own store, not the fixture's member "offline", which these models do not
  // fill.
  static CVirtualMemory& DataSetOf(CDeviceModel& model) {
    return model.GetParameters().GetVirtualMemory(kOfflineParameters);
  }
  static CVirtualMemory& OnlineValuesOf(CDeviceModel& model) {
    return model.GetParameters().GetVirtualMemory(kOnlineParameters);
  }

  CCffExtractor capabilities;
  const CBaseLibraryInterfaces dtm{frame, controls, user, status, dataSet, access};
};

/// Has neither parameters nor commands nor menus.
struct BrokenTables : IDeviceTables {
  bool AddParameters(CVirtualMemory&, CVirtualMemory&, ICommonServices&) const override { return false; }
  void AddCommands(CCommandAssembler&, CCommandSelector&, const Text&) const override {
    throw CStandardError(u"a command is missing");
  }
  void AddMenus(CMenuBuilder&) const override { throw CStandardError(u"a menu is missing"); }
  std::vector<DeviceView> GetViews(const Text&) const override { return {}; }
  DeviceTransfers GetTransfers() const override { return {}; }
  DeviceIdentity GetExpectedIdentity() const override { return CDeviceTables().GetExpectedIdentity(); }
};

}  // namespace

TEST_F(DeviceModelTest, StandsWholeOnceItIsConstructed) {
  CDeviceModel model(dtm, capabilities, tables);
  CVirtualMemory& onlineValues = OnlineValuesOf(model);
  EXPECT_EQ(model.GetParameters().GetSelected(), &onlineValues);
  EXPECT_TRUE(onlineValues.IsOnline());
  EXPECT_THAT(onlineValues.GetListeners(), ElementsAre(kOnlineControlProgId, kObserveControlProgId));
  EXPECT_THAT(DataSetOf(model).GetListeners(), ElementsAre(kOfflineControlProgId));
  EXPECT_TRUE(model.GetIdentificationService().IsExpectedDeviceTypeConnected());
  EXPECT_NE(model.GetUIService().GetLayoutDescription({}, kOnlineControlProgId, kOnlineParameters).find(u"Segment 8"),
            Text::npos);

  // The same parameter gets different values in the two stores. Only the data set reports an edit,
  // although both were set in the same way.
  Set(onlineValues, kStrategy, u"1");
  Set(DataSetOf(model), kStrategy, u"2");
  EXPECT_FALSE(onlineValues.HasEditChanges());
  EXPECT_TRUE(DataSetOf(model).HasEditChanges());
  EXPECT_THAT(frame.errors, IsEmpty());
}

TEST_F(DeviceModelTest, SavesWhatItUploadedForAnotherDtm) {
  // The device holds the tag as 32 characters, of which "Boiler" fills 6; the check below expects
  // it without the padding.
  link->device.blocks.Set(2002, StandIn::Wire::Characters(32, "Boiler"));
  CDeviceModel model(dtm, capabilities, tables);
  // Gives the online store a value of its own before the upload, so that the comparison of online
  // values at the end has something to find.
  Set(OnlineValuesOf(model), kStrategy, u"1");
  EXPECT_TRUE(model.GetUploadService().Request(u"1"));
  EXPECT_EQ(model.GetUploadService().Perform(u"1"), TransferResult::Succeeded);
  const Text saved = model.GetPersistenceService().WriteToXML();

  // The second model shares nothing with the first but the interfaces and tables, so its values
  // can come only from the saved text.
  CDeviceModel other(dtm, capabilities, tables);
  other.GetPersistenceService().ReadFromXML(saved);
  EXPECT_EQ(Get(DataSetOf(other), kTag), u"Boiler");
  // Both buffers of the loaded data set must match the one that was saved, whichever the flag
  // picks.
  EXPECT_EQ(DataSetOf(other).GetBuffer(true), DataSetOf(model).GetBuffer(false));
  EXPECT_EQ(DataSetOf(other).GetBuffer(false), DataSetOf(model).GetBuffer(false));
  EXPECT_EQ(OnlineValuesOf(other).GetBuffer(false), OnlineValuesOf(model).GetBuffer(false));
  EXPECT_THAT(frame.errors, IsEmpty());
}

TEST_F(DeviceModelTest, StandsWithoutItsParametersButSavesNothing) {
  CDeviceModel model(dtm, capabilities, BrokenTables());
  // Missing parameters, commands and menus do not stop construction, nor is the frame told of an
  // error.
  EXPECT_THAT(frame.errors, IsEmpty());
  EXPECT_TRUE(model.GetIdentificationService().IsExpectedDeviceTypeConnected());
  // Saving is where the gap shows: the call raises an error instead of returning a text.
  EXPECT_THROW(model.GetPersistenceService().WriteToXML(), CBaseException);
}

TEST_F(DeviceModelTest, TellsTheUserThatItCannotStart) {
  // An extractor that has parsed nothing makes the constructor throw. The caller gets the
  // exception, and the frame gets exactly one message for the user.
  EXPECT_THROW(CDeviceModel(dtm, CCffExtractor(), tables), CBaseException);
  EXPECT_THAT(frame.errors, ElementsAre(u"##ERROR_CREATING_DEVICE_MODEL"));
}
