/*
 * These tests check how selected parameters are written as variables into the XML document of the
 * DTM and how values from such a document are set again. Parameters are created in the offline
 * store while the online store is selected, so the tests also show which store the service uses.
 * Exporting replaces the ExportedVariables element, and reading looks up parameters by variable
 * name and assigns their values in document order. An export failure is logged, whereas a reading
 * failure is thrown and ends the reading. Helpers wrap short fragments into complete documents and
 * turn the exception into its text.
 */
#include <gmock/gmock.h>

#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/services/ExportService.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/documents/DTMParameterDocument.h"
#include "dtm/foundation/LanguageSupport.h"
#include "tests/dtm/DeviceModel/Recorders.h"
#include "tests/dtm/documents/Documents.h"

namespace {

class ExportServiceTest : public testing::Test {
 protected:
  ExportServiceTest() {
    parameters.AddVirtualMemory(online, kOnlineParameters);
    parameters.AddVirtualMemory(offline, kOfflineParameters);
    // The online store is selected on purpose, because the service must work on the offline store
    // and restore this selection afterwards.
    parameters.SelectVirtualMemory(kOnlineParameters);
  }

  CPrimitiveParameter& Add(ParameterId id, const Text& name, EValueType type, std::uint32_t length = 0,
                           CParameterOptions options = {}) {
    return *CParameterFactory(offline, &services)
                .Create(id, name, type, length, std::make_shared<CParameterOptions>(std::move(options)));
  }
  // The element A stands for other content of the document, which an export must leave in place.
  void Load(const Text& content) {
    document.LoadTemplate(
        u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmDevice><A/>" +
        content + u"</DtmDevice></FDT>");
  }
  Text Export() {
    exports.ExportVariables(document);
    return document.GetXML();
  }
  /// The error text that the reading of one variable ends with.
  Text Read(const Text& variables) {
    // Success gives an empty text, so one comparison covers both the result and the reason for a
    // failure.
    Load(u"<ExportedVariables><fdt:DtmVariables>" + variables + u"</fdt:DtmVariables></ExportedVariables>");
    try {
      exports.ReadExportedParameters(document);
      return {};
    } catch (const CBaseException& failure) {
      return failure.GetErrorText();
    }
  }
  Text Show(ParameterId id) { return offline.GetPrimitiveParameter(id).GetEngineeringValue(); }

  RecordingServices services;
  CParameters parameters;
  CVirtualMemory online{&services, u"", true};
  CVirtualMemory offline{&services, u"", false};
  CExportService exports{parameters, services};
  CDTMParameterDocument document;
};

// Name and content are inserted without escaping, so they must not contain an apostrophe or markup
// that would break the element.
Text NumberVariable(const Text& name, const Text& content) {
  return u"<fdt:DtmVariable name='" + name + u"'>" + content + u"</fdt:DtmVariable>";
}
Text Number(const Text& value) {
  return u"<fdt:Value><fdt:Variant><fdt:NumberData number='" + value + u"'/></fdt:Variant></fdt:Value>";
}

}  // namespace

TEST_F(ExportServiceTest, WritesEachKindOfVariable) {
  // The first range has no minimum and is written with the type's lower limit 0. The last one has
  // no bounds at all and is omitted.
  Add(9, u"N", EUInt16, 0, {.unit = u"VOLT", .ranges = {{.maximum = 50}, {60, 70}, {}}}).GetValueWrapper().SetInt64(42);
  // The value 2 lies outside 0 to 1, so the variable is flagged as invalid and written with the
  // number 0 instead of 2.
  Add(8, u"X", EFloat, 0, {.ranges = {{0, 1}}}).GetValueWrapper().SetInt64(2);
  Add(7, u"S", EAscii, 4, {.defaultText = u"ab"});
  Add(6, u"E", EEnum8, 0, {.possibleValues = {{0, u"D0", u""}, {1, u"D1", u""}}}).GetValueWrapper().SetInt64(1);
  // The value 5 is 1 + 4, so both listed bits are set. The combination is no entry of its own,
  // which is why it is written with index 5 and the name UNKNOWN_VALUE.
  Add(5, u"B", EBitEnum16, 0, {.possibleValues = {{1, u"B1", u""}, {4, u"B4", u""}}}).GetValueWrapper().SetInt64(5);
  Add(4, u"No FDT type", EFFDuration);
  GetLanguageSupport().SetText(u"VOLT", u"V");
  // Ids are accepted without checking them. The unknown 99 and the duration, which has no matching
  // data type, are left out later during export. The others appear in this order and not sorted by
  // id.
  for (const ParameterId id : {9u, 99u, 8u, 7u, 4u, 6u, 5u}) EXPECT_TRUE(exports.AddExportedVariable(id));
  // An id can be registered once, so no variable is written twice.
  EXPECT_FALSE(exports.AddExportedVariable(9));
  // The old list must be gone after the export, not extended.
  Load(u"<ExportedVariables><fdt:DtmVariables name='old'/></ExportedVariables>");
  const Text written = Export();
  // The unit text is needed during the export alone. The table is global and this fixture does not
  // clear it, so it is done here.
  GetLanguageSupport().Clear();

  // Every variable ends with the same status. Its write access of 0 decides what happens when the
  // document is read back below.
  const Text status =
      u"<fdt:StatusInformation readAccess='1' writeAccess='0'><fdt:EnumeratorEntry index='0' name=''/>"
      u"</fdt:StatusInformation></fdt:DtmVariable>";
  // The expected text goes through the same XML handling as the document, so differences in
  // notation do not matter.
  EXPECT_EQ(
      written,
      Rewritten(
          u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmDevice><A/>"
          u"<ExportedVariables><fdt:DtmVariables name='DTM Variables'>"

          u"<fdt:DtmVariable name='N'><fdt:Value><fdt:Variant dataType='int' byteLength='2'>"
          u"<fdt:NumberData number='42'/></fdt:Variant></fdt:Value><fdt:Unit><fdt:EnumeratorVariable><fdt:Variable>"
          u"<fdt:EnumeratorEntry index='1' name='V'/></fdt:Variable></fdt:EnumeratorVariable></fdt:Unit><fdt:Ranges>"
          u"<fdt:Range><fdt:LowerRange><fdt:NumberData number='0'/></fdt:LowerRange><fdt:UpperRange>"
          u"<fdt:NumberData number='50'/></fdt:UpperRange></fdt:Range>"
          u"<fdt:Range><fdt:LowerRange><fdt:NumberData number='60'/></fdt:LowerRange><fdt:UpperRange>"
          u"<fdt:NumberData number='70'/></fdt:UpperRange></fdt:Range></fdt:Ranges>" +
          status +

          u"<fdt:DtmVariable name='X' statusFlag='invalid'><fdt:Value><fdt:Variant dataType='float' byteLength='4'>"
          u"<fdt:NumberData number='0'/></fdt:Variant></fdt:Value><fdt:Ranges><fdt:Range><fdt:LowerRange>"
          u"<fdt:NumberData number='0.00'/></fdt:LowerRange><fdt:UpperRange><fdt:NumberData number='1.00'/>"
          u"</fdt:UpperRange></fdt:Range></fdt:Ranges>" +
          status +

          u"<fdt:DtmVariable name='S'><fdt:Value><fdt:Variant dataType='ascii' byteLength='4'>"
          u"<fdt:StringData string='ab'/></fdt:Variant></fdt:Value>" +
          status +

          u"<fdt:DtmVariable name='E'><fdt:Value><fdt:Variant dataType='enumerator' byteLength='1'>"
          u"<fdt:EnumeratorVariable><fdt:Variable><fdt:EnumeratorEntry index='1' name='D1'/></fdt:Variable>"
          u"<fdt:EnumeratorEntries><fdt:EnumeratorEntry index='0' name='D0'/><fdt:EnumeratorEntry index='1' name='D1'/>"
          u"</fdt:EnumeratorEntries></fdt:EnumeratorVariable></fdt:Variant></fdt:Value>" +
          status +

          u"<fdt:DtmVariable name='B'><fdt:Value><fdt:Variant dataType='bitEnumerator' byteLength='2'>"
          u"<fdt:BitEnumeratorVariable><fdt:BitVariable><fdt:EnumeratorEntry index='5' name='UNKNOWN_VALUE'/>"
          u"</fdt:BitVariable><fdt:EnumeratorEntries><fdt:EnumeratorEntry index='1' name='B1'/>"
          u"<fdt:EnumeratorEntry index='4' name='B4'/></fdt:EnumeratorEntries></fdt:BitEnumeratorVariable>"
          u"</fdt:Variant></fdt:Value>" +
          status + u"</fdt:DtmVariables></ExportedVariables></DtmDevice></FDT>"));
  EXPECT_EQ(parameters.GetSelectedId(), kOnlineParameters);

  // What was exported is for reading only.
  offline.GetPrimitiveParameter(9).GetValueWrapper().SetInt64(7);
  // The document still holds 42 for this parameter, but the variable is marked as not writable, so
  // the newer 7 stays.
  exports.ReadExportedParameters(document);
  EXPECT_EQ(Show(9), u"7");
}

TEST_F(ExportServiceTest, ReplacesTheVariablesOrLeavesTheDocument) {
  // With nothing registered, even an existing element is removed and no empty one is left.
  Load(u"<ExportedVariables/>");
  EXPECT_EQ(Export().find(u"ExportedVariables"), Text::npos);

  exports.AddExportedVariable(1);
  // Without a DtmDevice element there is no place for the variables. The document then stays
  // exactly as it was, including its old element, and the error is logged instead of thrown.
  const Text noDevice = Rewritten(u"<FDT><ExportedVariables/></FDT>");
  document.LoadTemplate(noDevice);
  EXPECT_EQ(Export(), noDevice);
  EXPECT_TRUE(services.log.back().starts_with(u"0 Error during export variables in parameter document. | "));
}

TEST_F(ExportServiceTest, SetsWhatMayBeWritten) {
  Add(1, u"N", EUInt8, 0, {.ranges = {{0, 100}}});
  Add(2, u"READ", EUInt8, 0, {.handling = ParameterHandlingRead});
  Add(3, u"E", EEnum8, 0, {.possibleValues = {{0, u"", u""}, {1, u"", u""}}});
  Add(4, u"S", EAscii, 4);
  const Text writable = u"<fdt:StatusInformation writeAccess='1'/>";

  // A variable without a status may be written, so N becomes 5. The later 6 is skipped because its
  // write access is false. READ stays 0 even when the document allows writing, since the
  // parameter's own handling forbids it. Skipping is no failure, so the result is empty.
  EXPECT_EQ(Read(NumberVariable(u"N", Number(u"5")) + NumberVariable(u"READ", Number(u"5")) +
                 NumberVariable(u"READ", Number(u"5") + writable) +
                 NumberVariable(u"N", Number(u"6") + u"<fdt:StatusInformation writeAccess='false'/>") +
                 u"<fdt:DtmVariable name='E'><fdt:Value><fdt:Variant><fdt:EnumeratorVariable><fdt:Variable>"
                 u"<fdt:EnumeratorEntry index='1'/></fdt:Variable></fdt:EnumeratorVariable></fdt:Variant></fdt:Value>"
                 u"</fdt:DtmVariable><fdt:DtmVariable name='S'><fdt:Value><fdt:Variant><fdt:StringData string='ab'/>"
                 u"</fdt:Variant></fdt:Value></fdt:DtmVariable>"),
            u"");
  EXPECT_EQ(Show(1), u"5");
  EXPECT_EQ(Show(2), u"0");
  EXPECT_EQ(Show(3), u"1");
  EXPECT_EQ(Show(4), u"ab");

  // The bound of a range is no value. The first failure ends the reading.
  const Text failed = u"##EXPORT_SERVICE_ERROR_SETTING_PARAM";
  const Text range =
      u"<fdt:Ranges><fdt:Range><fdt:LowerRange><fdt:NumberData number='9'/></fdt:LowerRange></fdt:Range></fdt:Ranges>";
  // The 9 belongs to a range and must not be taken for the value. The variable therefore counts as
  // having none and fails, and the 8 behind it is never set.
  EXPECT_TRUE(Read(NumberVariable(u"N", range) + NumberVariable(u"N", Number(u"8"))).starts_with(failed + u" "));
  EXPECT_EQ(Show(1), u"5");
  // A variable without a name fails too, while an unknown name gets its own message that includes
  // the name.
  EXPECT_TRUE(Read(u"<fdt:DtmVariable/>").starts_with(failed + u" "));
  EXPECT_EQ(Read(NumberVariable(u"Y", {})), u"##EXPORT_SERVICE_UNKNOWN_PARAM Y");
  // The access flag accepts forms such as 1 and false, but any other text is an error and not a
  // default.
  EXPECT_EQ(Read(NumberVariable(u"N", u"<fdt:StatusInformation writeAccess='x'/>")), failed + u"_UNKNOWN_REASON");
  // Earlier failures have left entries in the log. It is emptied so that the next reading can be
  // shown to add exactly one.
  services.log.clear();
  EXPECT_NE(Read(NumberVariable(u"N", Number(u"x"))), u"");
  // This must hold before the first entry is accessed, so the test stops here if it does not.
  ASSERT_EQ(services.log.size(), 1u);
  EXPECT_TRUE(services.log[0].starts_with(u"0 Error setting numeric parameter | ")) << services.log[0];
}
