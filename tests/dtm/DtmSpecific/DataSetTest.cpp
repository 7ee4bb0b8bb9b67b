/*
 * Writes the data set of one DTM as XML, reads it into a fresh one and compares the raw bytes of
 * both stores, so that anything lost on the way shows.
 */
#include <gmock/gmock.h>

#include "dtm/DeviceModel/DeviceModel.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DtmSpecific/DeviceTables.h"
#include "tests/dtm/DeviceModel/Recorders.h"
#include "tests/dtm/documents/FakeDtm.h"

namespace {

// The model is given references to the notification and the controls, so it has to be declared
// after them.
struct Dtm {
  CVirtualMemory& Store(VirtualMemoryId id) { return model.GetParameters().GetVirtualMemory(id); }
  Text GetImages() {
    return Store(kOnlineParameters).GetBuffer(false).ToHexString() + u" " +
           Store(kOfflineParameters).GetBuffer(false).ToHexString();
  }

  FakeNotification notification;
  RecordingControls controls;
  CDeviceModel model{{notification, controls}, CDeviceTables()};
};

}  // namespace

TEST(DataSet, MovesToAnotherDtm) {
  Dtm saved;
  // Each value goes into one store only, which would reveal a data set that mixes up the two.
  const auto set = [&](VirtualMemoryId store, const Text& name, const Text& value) {
    const ParameterId id = saved.model.GetCommonServices().GetNameLookup().GetIDForName(name);
    Text refusal;
    EXPECT_TRUE(saved.Store(store).GetPrimitiveParameter(id).SetFromEngineeringValue(value, refusal)) << refusal;
  };
  set(kOnlineParameters, u"TB_VXM__SUPPLY_A", u"24.5");
  set(kOfflineParameters, u"TB_SEG_8__NUM_FD_LIM_HI", u"9");
  saved.Store(kOfflineParameters).ApplyEdit();

  Dtm loaded;
  // Without a difference beforehand, the equality after loading would prove nothing.
  EXPECT_NE(loaded.GetImages(), saved.GetImages());
  loaded.model.GetPersistenceService().ReadFromXML(saved.model.GetPersistenceService().WriteToXML());
  EXPECT_EQ(loaded.GetImages(), saved.GetImages());
  EXPECT_THAT(loaded.notification.told, testing::IsEmpty());
}
