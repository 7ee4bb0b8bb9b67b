/*
 * Repeats whole transfers, reads, releases and saves while one fault strikes at a chosen line of
 * the journal. A story acts through the frame, calls Calm to wait for the end and take the fault
 * away, and then compares the data set, the project file and the journal's counts. The suites
 * share the Sweep fixture and differ in whose fault it is: the device's, the user's or the
 * frame's. The steps are accesses to the device in the first two, and the DTM's calls to the frame
 * in the third.
 */
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "interfaces/EditSessionCommands.h"
#include "platform/text/Format.h"
#include "tests/faults/Plant.h"

// One fault at one step, for each fault and each step: no value is lost or half replaced, the frame hears of every
// failure, and the next try works.

namespace {

using DeviceFault = Sweep;
// The alias gives the shared fixture a suite name of its own, so that these faults go only to the
// tests under that name.
INSTANTIATE_TEST_SUITE_P(, DeviceFault, testing::ValuesIn(DeviceFaults()), testing::PrintToStringParamName());

// A way out that keeps the lock shows as one more LockDataSet than UnlockDataSet since the journal
// was last cleared.
void ExpectUnlocked(const Plant& plant) {
  EXPECT_EQ(plant.Count(u"frame < LockDataSet"), plant.Count(u"frame < UnlockDataSet"));
}

/// Each value of the data set is that of one of two images, as a whole.
void ExpectWholeValues(const Plant& plant, std::u16string_view one, std::u16string_view other) {
  const Text values = plant.Values();
  const CVirtualMemory& store = plant.dtm.Store(kOfflineParameters);
  for (const ParameterId id : store.GetParameterIds()) {
    const CValueWrapper& place = store.GetPrimitiveParameter(id).GetValueWrapper();
    // The images are hexadecimal text with two digits for each byte: a value at offset 3 with 2
    // bytes is the four characters from 6 on.
    const auto in = [&](std::u16string_view image) { return image.substr(2 * place.GetOffset(), 2 * place.GetSize()); };
    if (in(values) != in(one) && in(values) != in(other)) ADD_FAILURE() << "half replaced: " << std::hex << id;
  }
}

Text ValuesOfTheDevice() {
  Plant healthy;
  EXPECT_TRUE(healthy.frame.Upload());
  return healthy.Values();
}

TEST_P(DeviceFault, InAnUpload) {
  const Text device = ValuesOfTheDevice();
  ForEachStep(kAccess, [&](Plant& plant) {
    const Text before = plant.Values();
    // The plant's tags differ from the device's. Were they alike, an upload that did nothing would
    // pass.
    ASSERT_NE(before, device);
    const bool succeeded = plant.frame.Upload();
    plant.Calm();
    ExpectOutcome(plant, succeeded);
    EXPECT_EQ(plant.Count(u"frame < OnUploadFinished"), 1);
    EXPECT_EQ(plant.IsLikeTheDevice(), succeeded);
    // A device that only withholds an object is read to the end; any other failure takes everything back.
    if (!succeeded && GetParam().withholdsOnly) {
      ExpectWholeValues(plant, before, device);
    } else {
      EXPECT_TRUE(plant.Values() == (succeeded ? device : before));
    }
    EXPECT_TRUE(plant.HasSaved(plant.Values()));
    ExpectUnlocked(plant);

    // This leaves only the lambda; the sweep goes on with the next step. After a failure the same
    // plant must manage a second upload, now without the fault.
    if (succeeded) return;
    EXPECT_TRUE(plant.frame.Upload());
    EXPECT_TRUE(plant.HasSaved(device));
  });
}

TEST_P(DeviceFault, InADownload) {
  // The plant ends inside the lambda, before the sweep makes its own: all plants use the same
  // project file.
  const auto wanted = [] {
    Plant healthy;
    EXPECT_TRUE(healthy.frame.Download());
    return healthy.Objects();
  }();
  ForEachStep(kAccess, [&](Plant& plant) {
    const Text dataSet = plant.Values(), online = plant.Values(kOnlineParameters);
    ASSERT_NE(plant.Objects(), wanted);
    const bool succeeded = plant.frame.Download();
    plant.Calm();
    ExpectOutcome(plant, succeeded);
    EXPECT_EQ(plant.Count(u"frame < OnDownloadFinished"), 1);
    EXPECT_EQ(plant.IsLikeTheDevice(), succeeded);
    // What may not have reached the device must not pass for its value.
    EXPECT_TRUE(plant.Values(kOnlineParameters) == (succeeded ? dataSet : online));
    EXPECT_TRUE(plant.Values() == dataSet);
    EXPECT_TRUE(plant.HasSaved(dataSet));
    ExpectUnlocked(plant);

    EXPECT_TRUE(succeeded || plant.frame.Download());
    EXPECT_TRUE(plant.Objects() == wanted);
  });
}

// The frame's own thread waits for the device here, and the result is saved.
TEST_P(DeviceFault, InTheBusInformation) {
  // The document must have its BusInformation element even when values could not be read; what was
  // read is compared through the device's own record of it.
  const auto read = [](Plant& plant) {
    Text document;
    EXPECT_EQ(plant.frame.Dtm<IDtmParameter>()->GetParameters({}, &document), S_OK);
    plant.Calm();
    EXPECT_NE(document.find(u"<BusInformation"), Text::npos);
    return plant.dtm.Device().busInformation.BuildXml();
  };
  const Text whole = [&] {
    Plant healthy;
    return read(healthy);
  }();
  ForEachStep(kAccess, [&](Plant& plant) {
    const Text values = plant.Values();
    const bool isWhole = read(plant) == whole;
    // Nobody can tell that these are short: single values may have any length, and schedules may be empty too.
    const auto isHit = [&](int index) { return plant.Hit() == Format(u"device < read MIB:%d", index); };
    // Of the two faults that shorten, both may go unnoticed at 322 and 323. At the single values
    // only OneByteShort may: Empty withholds the value there, which must be reported.
    const bool isSingleValue = std::ranges::any_of(std::array{259, 260, 261, 269, 275}, isHit);
    const bool looksWhole = GetParam().kind == Fault::Shortens &&
                            (isHit(322) || isHit(323) || (isSingleValue && !GetParam().withholdsOnly));
    EXPECT_TRUE(isWhole || looksWhole || plant.Count(u"frame < OnErrorMessage") > 0)
        << "values are missing, and nobody is told";
    EXPECT_TRUE(plant.HasSaved(values));
    ExpectUnlocked(plant);

    VARIANT_BOOL ignored;
    plant.frame.Dtm<IParameterAccess>()->ManageEditSession(kOnlineApplication, EditSession::kBuildBusInformation, {},
                                                           &ignored);
    plant.Calm();
    EXPECT_TRUE(read(plant) == whole);
  });
}

TEST_P(DeviceFault, InTheRelease) {
  // Runs before the steps are counted, so the faults meet only the release and not the accesses
  // that open the connections.
  const auto openBothVfds = [](Plant& plant) {
    EXPECT_TRUE(plant.frame.Upload());
    plant.dtm.Device().model.GetCommunicationService().FMSReadFromMIB(256);
    plant.Calm();
  };
  const auto release = [&](Plant& plant) {
    const Text values = plant.Values();
    plant.frame.Stop();
    plant.Calm();
    EXPECT_EQ(plant.Count(u"frame < OnPreparedToReleaseCommunication "), 1);
    EXPECT_EQ(plant.Count(u"frame < OnOnlineStateChanged {T1} FALSE"), 1);
    // The space at the end keeps out the lines of OnPreparedToReleaseCommunication, which begin
    // alike.
    EXPECT_EQ(plant.Count(u"frame < OnPreparedToRelease "), 1);
    EXPECT_TRUE(plant.HasSaved(values));
    ExpectUnlocked(plant);
  };
  ForEachStep(kAccess, release, openBothVfds);
}

// ------------------------------------------------------------------------------------------------------------ the user

using UserLeaves = Sweep;
INSTANTIATE_TEST_SUITE_P(, UserLeaves,
                         testing::Values(Fault{"ClosingTheProject", [](Plant& plant) { plant.frame.Stop(); }}),
                         testing::PrintToStringParamName());

TEST_P(UserLeaves, AnUpload) {
  const Text device = ValuesOfTheDevice();
  ForEachStep(kAccess, [&](Plant& plant) {
    const Text before = plant.Values();
    const bool succeeded = plant.frame.Upload();
    plant.Calm();
    // The project may close before or after the transfer is complete, so there is no fixed
    // outcome: the file must agree with what Upload answered.
    EXPECT_TRUE(plant.HasSaved(succeeded ? device : before));
    EXPECT_EQ(plant.Count(u"frame < OnUploadFinished"), 1);
    ExpectUnlocked(plant);
  });
}

TEST_P(UserLeaves, ADownload) {
  ForEachStep(kAccess, [&](Plant& plant) {
    const Text dataSet = plant.Values();
    plant.frame.Download();
    plant.Calm();
    EXPECT_TRUE(plant.HasSaved(dataSet));
    EXPECT_EQ(plant.Count(u"frame < OnDownloadFinished"), 1);
    ExpectUnlocked(plant);
  });
}

// ----------------------------------------------------------------------------------------------------------- the frame

/// The frame's method of the step answers "no", or fails.
template <HRESULT result>
void Refuse(Plant& plant) {
  // Cuts the bare method name out of the line: "frame < LockDataSet" gives LockDataSet, and so
  // does the same line with arguments after a space. OnLine sets the hit before it strikes, so the
  // line is there.
  const Text call = plant.Hit().substr(std::u16string_view(u"frame < ").size());
  plant.frame.journal->Refuse(call.substr(0, call.find(u" ")), result);
}

template <StandIn::Frame::Saving saving>
void Save(Plant& plant) {
  plant.frame.saving = saving;
}

using FrameFault = Sweep;
INSTANTIATE_TEST_SUITE_P(, FrameFault,
                         testing::Values(Fault{"Refusal", Refuse<S_OK>}, Fault{"Failure", Refuse<E_FAIL>},
                                         Fault{"FullDisk", Save<StandIn::Frame::Saving::Full>},
                                         Fault{"SavingLater", Save<StandIn::Frame::Saving::Later>},
                                         Fault{"Cut",
                                               [](Plant& plant) { plant.frame.communication->BreakConnection(); }}),
                         testing::PrintToStringParamName());

TEST_P(FrameFault, InASave) {
  const auto change = [](Plant& plant) {
    plant.dtm.Device().model.GetCommunicationService().FMSReadFromMIB(256);  // a connection to cut
    plant.frame.journal->Clear();
  };
  ForEachStep(
      u"frame < ",
      [&](Plant& plant) {
        const Text before = plant.Values();
        plant.frame.Open(kOfflineControlProgId, true);
        VARIANT_BOOL ignored;
        // 34611200 is 0x02102000, the tag of block 2, which the plant has set to "Block 2".
        plant.frame.Dtm<IParameterAccess>()->ManageEditSession(kOfflineApplication, EditSession::kApplyData,
                                                               u"<ApplyData parameterId='34611200' newValue='Mill'/>",
                                                               &ignored);
        const Text changed = plant.Values();
        ASSERT_NE(changed, before);
        plant.frame.Close(kOfflineControlProgId);
        // This ends the faults, so the Stop below meets none and must save whatever is still owed.
        plant.Calm();
        // The project is whole, and the DTM knows when it is not up to date.
        if (!plant.HasSaved(changed)) {
          EXPECT_TRUE(plant.HasSaved(before));
          // IsDirty answers S_OK when there are unsaved changes and S_FALSE when there are none.
          EXPECT_EQ(plant.frame.Dtm<IPersistStreamInit>()->IsDirty(), S_OK);
        }
        plant.frame.Stop();
        EXPECT_TRUE(plant.HasSaved(changed));
      },
      change);
}

}  // namespace
