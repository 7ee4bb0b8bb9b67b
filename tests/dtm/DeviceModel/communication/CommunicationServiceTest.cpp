/*
 * Checks how reading or writing a parameter becomes the execution of commands. The service looks
 * up the command for the parameter, and the service class here records its number instead of using
 * a bus, so the tests compare sequences of numbers. Handling flags, units, dependants and the
 * methods around a command decide what is executed and in which order. Failures are followed to
 * the frame, the log and the exception that the caller gets.
 */
#include <gmock/gmock.h>

#include "dtm/DeviceModel/communication/CommunicationService.h"
#include "dtm/DeviceModel/parameters/IOperations.h"
#include "dtm/DeviceModel/parameters/NumericParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"
#include "tests/dtm/DeviceModel/Recorders.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Keeps the numbers of the executed commands. The device refuses one of them, another gets lost.
class TestService : public CCommunicationService {
 public:
  using CCommunicationService::CCommunicationService;
  using CCommunicationService::SetIsCommunicating;

  std::vector<std::uint32_t> executed;
  // No command in these tests has number 0, so by default none is refused, and the same goes for
  // lost.
  std::uint32_t refused = 0;
  std::uint32_t lost = 0;

  // Keeps the order a real execution needs: the methods before the command come first, so when one
  // of them fails the number is never recorded. A refusal is merely a false result, whereas a lost
  // command goes through the error handling of the base class.
  bool ExecuteCommand(const CFFCommand& command) override {
    ExecutePossiblePreActions(command);
    SetIsCommunicating(true);
    executed.push_back(command.number);
    if (command.number == lost) SignalSyncronizerCommunicationError(CBaseException(u"bus", 565));
    ExecutePossiblePostActions(command);
    SetIsCommunicating(false);
    return command.number != refused;
  }
};

/// Keeps the ids of the called methods. One fails, one throws.
class RecordingOperations : public IOperations {
 public:
  std::vector<int> called;
  int failing = 0;
  int throwing = 0;
  // Records the id before failing or throwing, so a method that goes wrong still counts as called.
  bool CallMethod(int id, const Text&) override {
    called.push_back(id);
    if (id == throwing) throw CBaseException(u"", 538);
    return id != failing;
  }
  bool CallMethodByName(const Text&, const Text&) override { return false; }
  bool CancelMethod() override { return false; }
  bool IsIdle() const override { return true; }
  bool IsMethodRunning() const override { return false; }
  bool OnMethodResponse(const Text&) override { return false; }
  IDeviceMethod* GetMethod(int) override { return nullptr; }
  IDeviceMethod* GetMethodByName(const Text&) override { return nullptr; }
};

class CommunicationServiceTest : public testing::Test {
 protected:
  // The texts make the messages readable in the expectations. "level" is itself a key, so a
  // message that shows "Level" proves that the label was translated.
  CommunicationServiceTest() {
    CLanguageSupport& texts = GetLanguageSupport();
    texts.SetText(u"COMMUNICATION_SERVICE_ERROR_READING_PARAM", u"cannot read %s");
    texts.SetText(u"ERROR_WRITING_PARAM", u"cannot write %s");
    texts.SetText(u"COMMUNICATION_SERVICE_PARAM_NOT_EXIST", u"no parameter %u");
    texts.SetText(u"DEVICE_COMMUNICATION_ERROR", u"device lost");
    texts.SetText(u"level", u"Level");
    stores.AddVirtualMemory(store, kOnlineParameters);
    stores.SelectVirtualMemory(kOnlineParameters);
  }
  // The texts are shared by the whole process and would otherwise reach the tests that run later.
  ~CommunicationServiceTest() override { GetLanguageSupport().Clear(); }

  /// A parameter whose read command has its id as number, and whose write command that plus 100.
  CPrimitiveParameter& Add(ParameterId id, ParameterHandling handling = ParameterHandlingBoth) {
    CPrimitiveParameter& parameter = store.AddParameter(std::make_unique<CNumericParameter>(id, u"", store, EUInt8));
    parameter.EditOptions().handling = handling;
    parameter.EditOptions().label = u"level";
    AddCommand(id, CFFCommand::Read, {id});
    AddCommand(id + 100, CFFCommand::Write, {id});
    return parameter;
  }
  // Creates one command for several parameters and makes it known to the selector under each of
  // them, which is how a record is described.
  void AddCommand(std::uint32_t number, CFFCommand::Direction direction, const std::vector<ParameterId>& ids) {
    CFFCommand command{.number = number, .direction = direction};
    for (const ParameterId id : ids) command.items.push_back({.id = id});
    // The selector is given the command that the assembler keeps, not the local one, which has
    // been moved from and ends with this function.
    const CFFCommand& added = service.GetCommandAssembler().AddCommand(std::move(command));
    for (const ParameterId id : ids) service.GetCommandSelector().AddCommand(id, added);
  }

  // The service comes last because it is built from the stores, the frame, the services and the
  // controls above it.
  RecordingServices services;
  RecordingFrame frame;
  RecordingControls controls;
  CVirtualMemory store{&services, u"", true};
  CParameters stores;
  TestService service{stores, &frame, services, &controls};
};

// Handling decides whether a command runs at all, and being told not to read or write is no error.
// Id 9 stands in no store and is known to the selector alone, under the commands of parameter 3,
// so it reads with 3 and writes with 103.
TEST_F(CommunicationServiceTest, ReadsAndWritesWhatTheHandlingAllows) {
  Add(1, ParameterHandlingRead);
  Add(2, ParameterHandlingWrite);
  Add(3, ParameterHandlingBoth);
  Add(4, ParameterHandlingNone);
  store.AddParameter(std::make_unique<CNumericParameter>(5, u"", store, EUInt8));            // nothing reads it
  service.GetCommandSelector().AddCommand(9, *service.GetCommandAssembler().GetCommand(3));  // a whole record
  service.GetCommandSelector().AddCommand(9, *service.GetCommandAssembler().GetCommand(103));
  for (const ParameterId id : {1, 2, 3, 4, 5, 9}) {
    // Marks the parameter as requested, so that the check after the read can tell whether
    // ReadParameter released it.
    service.GetCommunicationOptimizer().IsReadNeeded(id);
    service.ReadParameter(id);
    // The mark is gone even where the handling forbids reading. Only 5 answers false, since no
    // command reads it.
    EXPECT_EQ(service.GetCommunicationOptimizer().IsReadNeeded(id), id != 5);
    service.GetCommunicationOptimizer().Reset();
  }
  EXPECT_THAT(service.executed, ElementsAre(1, 3, 3));
  service.executed.clear();
  for (const ParameterId id : {1, 2, 3, 4, 9}) service.WriteParameter(id, true);
  // 1 may only be read and 4 neither read nor written, so 102, 103 and the 103 of the record are
  // left.
  EXPECT_THAT(service.executed, ElementsAre(102, 103, 103));
  EXPECT_THAT(frame.errors, IsEmpty());
}

// A refusal by the device is passed on as false, without an exception. Command 1 reads and 101
// writes, so each affects one of the two calls.
TEST_F(CommunicationServiceTest, TellsWhetherTheDeviceAgreed) {
  Add(1);
  for (const std::uint32_t refused : {0, 1, 101}) {
    service.refused = refused;
    EXPECT_EQ(service.ReadParameter(1), refused != 1);
    EXPECT_EQ(service.WriteParameter(1, false), refused != 101);
  }
}

// Failures before anything is sent and a failure on the bus both reach the user as a message and
// the caller as an exception.
TEST_F(CommunicationServiceTest, ReportsAFailureAndThrowsIt) {
  Add(1);
  CPrimitiveParameter& unwritable = store.AddParameter(std::make_unique<CNumericParameter>(2, u"", store, EUInt8));
  unwritable.EditOptions().label = u"level";
  service.GetCommunicationOptimizer().IsReadNeeded(1);
  EXPECT_THROW(service.ReadParameter(7), CBaseException);
  // Parameter 1 was marked as requested above. The failed read of 7 must release that mark too, or
  // 1 would never be read again.
  EXPECT_TRUE(service.GetCommunicationOptimizer().IsReadNeeded(1));
  EXPECT_THROW(service.WriteParameter(2, false), CBaseException);
  EXPECT_THAT(frame.errors, ElementsAre(u"no parameter 7", u"cannot write Level"));

  frame.errors.clear();
  services.log.clear();
  service.lost = 1;
  try {
    service.ReadParameter(1);
    FAIL();
  } catch (const CBaseException& failure) {
    // The caller sees 512, not the 565 that the bus reported; the original cause goes into the
    // log.
    EXPECT_EQ(failure.GetErrorCode(), 512);
    EXPECT_EQ(failure.GetErrorText(), u"Error during communication with synchronizer!");
    EXPECT_TRUE(failure.GetLocation().starts_with(u"CCommunicationService::ReadParameter")) << failure.GetLocation();
  }
  // Two messages are expected: first that the device is lost, then which parameter could not be
  // read.
  EXPECT_THAT(frame.errors, ElementsAre(u"device lost", u"cannot read Level"));
  EXPECT_THAT(services.log, ElementsAre(u"0 Error during communication with synchronizer! | bus Timeout ",
                                        u"0 Error reading parameter | cannot read Level"));
  // The earlier failures never got as far as communicating. After the lost command the state must
  // return to 0, or the user interfaces would show a connection at work for ever.
  EXPECT_THAT(controls.told,
              ElementsAre(u"all 1 <DTMInfo isCommunicating='1' />", u"all 1 <DTMInfo isCommunicating='0' />"));
}

// The service starts as not communicating, so of the four calls only the second and the last
// change anything.
TEST_F(CommunicationServiceTest, TellsTheUserInterfacesOnlyOfChanges) {
  for (const bool communicating : {false, true, true, false}) service.SetIsCommunicating(communicating);
  EXPECT_EQ(controls.told.size(), 2u);
}

// A unit is read before the value that needs it, but no command runs twice for one request, even
// when several parameters share it.
TEST_F(CommunicationServiceTest, ReadsUnitsAndDependantsOncePerCommand) {
  CPrimitiveParameter& value = Add(1);
  CPrimitiveParameter& unit = Add(2);
  CPrimitiveParameter& record = store.AddParameter(std::make_unique<CNumericParameter>(3, u"", store, EUInt8));
  CPrimitiveParameter& member = store.AddParameter(std::make_unique<CNumericParameter>(4, u"", store, EUInt8));
  AddCommand(50, CFFCommand::Read, {3, 4});
  value.EditLinks().unitParameter = &unit;
  // The unit of 3 is 4, and both come with command 50. The unit of 4 is 2, so reading 3 takes
  // command 2 and then 50.
  record.EditLinks().unitParameter = &member;  // comes with the record
  member.EditLinks().unitParameter = &unit;

  service.ReadParameter(3);
  EXPECT_THAT(service.executed, ElementsAre(2, 50));
  service.executed.clear();
  // Marks the unit as requested already, so reading 1 does not ask for it again.
  service.GetCommunicationOptimizer().IsReadNeeded(2);
  service.ReadParameter(1);
  EXPECT_THAT(service.executed, ElementsAre(1));  // the unit is already due

  service.executed.clear();
  // Both dependants belong to command 50, so it runs once after the write.
  value.EditLinks().dependants = {&member, &record};
  service.WriteParameter(1, true);
  EXPECT_THAT(service.executed, ElementsAre(101, 50));  // without units
  service.GetCommunicationOptimizer().Reset();
  service.executed.clear();
  // With false the write does not read the dependants. Otherwise 50 would stand before the 2 that
  // the following read brings.
  service.WriteParameter(1, false);
  service.ReadParameter(3);
  EXPECT_THAT(service.executed, ElementsAre(101, 2, 50));
}

// Methods attached to a parameter run before and after its command. Until operations are set they
// are left out, so the first read adds nothing to the calls.
TEST_F(CommunicationServiceTest, RunsTheMethodsAroundACommand) {
  CParameterLinks& links = Add(1).EditLinks();
  links.preReadAction = 11;
  links.postReadAction = 12;
  links.preWriteAction = 13;
  links.postWriteAction = 14;
  service.ReadParameter(1);
  RecordingOperations operations;
  service.SetOperations(&operations);
  service.ReadParameter(1);
  service.WriteParameter(1, false);
  EXPECT_THAT(operations.called, ElementsAre(11, 12, 13, 14));

  service.executed.clear();
  // A method that returns false and one that throws are treated alike: the caller gets an
  // exception, and neither command is executed.
  operations.failing = 11;
  operations.throwing = 13;
  EXPECT_THROW(service.ReadParameter(1), CBaseException);
  EXPECT_THROW(service.WriteParameter(1, false), CBaseException);
  EXPECT_THAT(service.executed, IsEmpty());
}

}  // namespace
