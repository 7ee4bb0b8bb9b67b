#pragma once

#include <vector>

#include "dtm/DeviceModel/parameters/ValueTypes.h"

class CDTMParameterDocument;
class CParameters;
class ICommonServices;
class XmlNode;

/// Exchanges values of the data set with other programs, as the DTM variables of an FDT parameter document. A variable
/// has the name of its parameter. Use it on one thread at a time.
class CExportService {
 public:
  CExportService(const CParameters& parameters, ICommonServices& services)
      : parameters_(parameters), services_(services) {}

  /// False when the parameter is listed already.
  bool AddExportedVariable(ParameterId id);

  /// Puts the listed parameters in the place of the variables that the document had. Left out are unknown parameters
  /// and those of a type that FDT cannot express. A failure is logged and leaves the document as it was.
  void ExportVariables(const CDTMParameterDocument& document) const;
  /// Sets the parameters that the document's variables name, except where the variable or the parameter is for reading
  /// only. The first one that cannot be set ends it with code 512 and a text for the user: those before it are set.
  void ReadExportedParameters(const CDTMParameterDocument& document) const;

 private:
  void ReadExportedVariable(const XmlNode& variable) const;
  /// False, with a text for the user, when the value is refused.
  bool SetVariableValue(const XmlNode& variable, Text& refusal) const;

  const CParameters& parameters_;
  ICommonServices& services_;
  std::vector<ParameterId> exported_;
};
