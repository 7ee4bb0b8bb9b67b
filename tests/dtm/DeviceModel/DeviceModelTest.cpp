#include <gmock/gmock.h>

#include "dtm/DeviceModel/DeviceModel.h"
#include "dtm/DeviceModel/IDeviceTables.h"
#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/StandardError.h"
#include "interfaces/ClassIds.h"
#include "tests/dtm/DeviceModel/Recorders.h"
#include "tests/dtm/documents/FakeDtm.h"

using testing::ElementsAre;

namespace {

/// A device with one parameter.
struct SmallDevice : IDeviceTables {
  bool AddParameters(CVirtualMemory& online, CVirtualMemory& offline, ICommonServices& services) const override {
    if (fails) throw CStandardError(u"no memory");
    CParameterFactory(online, &services).Create(7, u"TAG", EUInt8);
    CParameterFactory(offline, nullptr).Create(7, u"TAG", EUInt8);
    return isComplete;
  }
  void AddCommands(CCommandAssembler&, CCommandSelector&, const Text&) const override {}
  void AddMethods(COperations&) const override { throw CStandardError(u"a method is missing"); }
  std::vector<DeviceView> GetViews(const Text&) const override { return {}; }
  DeviceTransfers GetTransfers() const override { return {}; }
  DeviceIdentity GetExpectedIdentity() const override { return {}; }

  bool isComplete = true;
  bool fails = false;
};

struct Dtm {
  FakeNotification notification;
  RecordingControls controls;
  CBaseLibraryInterfaces interfaces{notification, controls};
};

}  // namespace

TEST(DeviceModel, StandsWholeOnceItIsConstructed) {
  Dtm dtm;
  CDeviceModel model(dtm.interfaces, SmallDevice());
  CParameters& stores = model.GetParameters();
  CVirtualMemory& online = stores.GetVirtualMemory(kOnlineParameters);
  CVirtualMemory& offline = stores.GetVirtualMemory(kOfflineParameters);
  EXPECT_EQ(stores.GetSelected(), &online);
  EXPECT_TRUE(online.IsOnline());
  EXPECT_EQ(model.GetCommonServices().GetNameLookup().GetIDForName(u"TAG"), 7u);
  EXPECT_THAT(dtm.controls.told, ElementsAre());

  for (CVirtualMemory* store : {&online, &offline}) {
    store->NotifyParameterChanged(UpdateKind::kParameterChanged, 7);
    store->GetPrimitiveParameter(7).GetValueWrapper().SetInt64(1);
  }
  EXPECT_THAT(dtm.controls.told,
              ElementsAre(Text(kOnlineControlProgId) + u" 100 7", Text(kObserveControlProgId) + u" 100 7",
                          Text(kOfflineControlProgId) + u" 100 7"));
  EXPECT_FALSE(online.HasEditChanges());
  EXPECT_TRUE(offline.HasEditChanges());  // changes of the data set wait to be applied
  EXPECT_NO_THROW(model.GetPersistenceService().WriteToXML());
}

TEST(DeviceModel, SavesNothingWhenParametersAreMissing) {
  Dtm dtm;
  SmallDevice device;
  device.isComplete = false;
  CDeviceModel model(dtm.interfaces, device);
  EXPECT_THROW(model.GetPersistenceService().WriteToXML(), CBaseException);
}

TEST(DeviceModel, TellsTheUserThatItCannotStart) {
  Dtm dtm;
  SmallDevice device;
  device.fails = true;
  EXPECT_THROW(CDeviceModel(dtm.interfaces, device), CBaseException);
  EXPECT_THAT(dtm.notification.told, ElementsAre("error: ##ERROR_CREATING_DEVICE_MODEL"));
}
