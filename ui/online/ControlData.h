#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "platform/xml/Xml.h"

// The two documents of a view's refresh: its ListOfControls, and the ViewData that the DTM gives for that. Entries
// whose parameter id is no unsigned decimal number are passed over.

namespace Online {

/// The parameters that a view's controls show.
struct ControlList {
  explicit ControlList(const XmlDocument& listOfControls);

  std::vector<std::uint32_t> ofDevice;  ///< one for each control, in their order
  std::set<std::uint32_t> ofInstanceDataset;
};

/// Whether the fields of a refreshed view can be edited at once.
enum class Fields {
  LockedUntilRead,  ///< each is freed by the control data that come with its value
  AsDescribed,
};

/// Changes the view data by the online rules. What cannot be read from the device is always editable, and never
/// available; the values of the data set are never locked.
void ApplyControlData(const XmlDocument& viewData, const std::set<std::uint32_t>& ofInstanceDataset, Fields fields);

/// Those that have to be read again and again.
std::vector<std::uint32_t> CollectRefreshingParameters(const XmlDocument& viewData);

}  // namespace Online
