#include <gmock/gmock.h>

#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/services/ObserveService.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/LanguageSupport.h"
#include "tests/dtm/DeviceModel/Recorders.h"

TEST(ObserveService, DescribesTheParametersAndTellsTheControls) {
  RecordingServices services;
  RecordingControls controls;
  CParameters parameters;
  CObserveService service(parameters, controls);
  EXPECT_EQ(service.GetObserveParameters(), u"");  // there is no store

  CVirtualMemory online(&services, u"", true);
  parameters.AddVirtualMemory(online, kOnlineParameters);
  CParameterOptions& options = CParameterFactory(online, nullptr).Create(7, u"SUPPLY", EFloat)->EditOptions();
  options.label = u"SUPPLY_LABEL";
  options.unit = u"VOLT";
  CParameterFactory(online, nullptr).Create(8, u"TAG", EAscii, 4);

  for (const ParameterId id : {7u, 9u, 8u, 7u}) service.AddObservedParameter(id);
  service.RemoveObservedParameter(10);
  EXPECT_THAT(controls.told, testing::ElementsAre(u"all 1700 ", u"all 1700 ", u"all 1700 "));

  GetLanguageSupport().SetText(u"VOLT", u"V");
  EXPECT_EQ(service.GetObserveParameters(),
            u"<ObserveUIParams><Parameter parameterID=\"7\" name=\"SUPPLY\" label=\"##SUPPLY_LABEL\" unit=\"V\"/>"
            u"<Parameter parameterID=\"8\" name=\"TAG\" label=\"##\" unit=\"\"/></ObserveUIParams>");
  GetLanguageSupport().Clear();

  for (const ParameterId id : {7u, 8u, 9u}) service.RemoveObservedParameter(id);
  EXPECT_EQ(service.GetObserveParameters(), u"<ObserveUIParams/>");
  EXPECT_EQ(controls.told.size(), 6u);
}
