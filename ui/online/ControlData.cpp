/*
 * Sorts a view's controls by the source of their values, and adjusts the view's data accordingly.
 * ControlList takes the parameter ids from the control tags and skips tags that are no number. Its
 * set of instance dataset ids is of the kind that ApplyControlData needs to tell which fields stay
 * usable before a read.
 */
#include "ui/online/ControlData.h"

#include <stdexcept>

#include "dtm/foundation/Conversions.h"
#include "ui/framework/util/GlobalUtilities.h"

namespace Online {

namespace {

std::optional<std::uint32_t> ToParameterId(const Text& text) {
  if (text.empty()) return std::nullopt;  // as of every caption: not worth an exception
  try {
    return CConversions::ToUInt32(text);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

}  // namespace

ControlList::ControlList(const XmlDocument& listOfControls) {
  for (const XmlNode& control : listOfControls.SelectNodes(u"/ListOfControls/Control")) {
    const auto id = ToParameterId(control.GetAttribute(u"tag"));
    if (!id) continue;
    if (CConversions::ToBool(control.GetAttribute(u"showInstanceDatasetIcon"))) {
      ofInstanceDataset.insert(*id);
    } else {
      ofDevice.push_back(*id);
    }
  }
}

void ApplyControlData(const XmlDocument& viewData, const std::set<std::uint32_t>& ofInstanceDataset, Fields fields) {
  for (const XmlNode& data : viewData.SelectNodes(u"//ControlData")) {
    const Text handling = data.GetAttribute(u"handling");
    if (handling == u"ParameterHandlingWrite" || handling == u"ParameterHandlingNone") {
      // This case is tested before the lock, so these fields are enabled in either mode.
      data.SetAttribute(u"enabled", u"1");
      data.SetAttribute(u"available", u"0");
    } else if (fields == Fields::LockedUntilRead) {
      const auto id = ToParameterId(data.GetAttribute(u"parameterID"));
      // With only 5 in the set, a field for 7 is disabled, and one for 5 keeps its state. A field
      // without a numeric id is disabled too.
      if (!id || !ofInstanceDataset.contains(*id)) CGlobalUtilities::SetXmlValue(data, u"./@enabled", u"0");
    }
  }
}

// An id that is marked on two elements is returned twice.
std::vector<std::uint32_t> CollectRefreshingParameters(const XmlDocument& viewData) {
  std::vector<std::uint32_t> ids;
  for (const XmlNode& attribute : viewData.SelectNodes(u"//*[@refreshing='1']/@parameterID")) {
    if (const auto id = ToParameterId(attribute.Value())) ids.push_back(*id);
  }
  return ids;
}

}  // namespace Online
