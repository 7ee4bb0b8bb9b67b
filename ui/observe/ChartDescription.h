#pragma once

#include <cstdint>
#include <vector>

#include "platform/text/Text.h"

class ITextResource;

namespace Observe {

/// 0 is none.
using ParameterId = std::uint32_t;

/// A value of a segment that can be traced.
struct CParameterData {
  ParameterId id = 0;
  Text label;
  Text yAxis;  ///< the name of its axis
};

/// An axis, with the parameters that hold the device's outermost limits for its values.
struct CYAxisData {
  Text name, unit;
  ParameterId minParameterId = 0, maxParameterId = 0;
};

/// What can be traced of one segment.
struct ChartDescription {
  /// Raises E_POINTER when the text is no XML. What is missing in it is empty, or 0.
  static ChartDescription Parse(const Text& xml);

  /// Null when there is none.
  const CParameterData* FindParameter(ParameterId id) const;
  const CYAxisData* FindAxisOf(ParameterId id) const;

  Text label;
  std::vector<CParameterData> parameters;  ///< in the order in which a read of the device announces them
  std::vector<CYAxisData> yAxes;
};

/// The description of a segment, 1 to 8, with the DTM's texts of this moment.
Text BuildChartXml(int segment, const ITextResource& texts);
/// The DTM's label of this moment; "UnknownParameter" for what is not traced of that segment.
Text GetParameterLabel(int segment, ParameterId id, const ITextResource& texts);

}  // namespace Observe
