#pragma once

#include <stop_token>
#include <vector>

#include "dtm/DeviceModel/parameters/ValueTypes.h"

class CCommunicationService;
class CMenuItem;
class CVirtualMemory;
class IDTMStatus;

/// A part of a documentation: values under a heading, and the parts inside it.
struct CDocumentSection {
  Text name = {};
  std::vector<ParameterId> parameters = {};
  std::vector<CDocumentSection> sections = {};
};

/// What such users find behind an entry of a menu. Its tabs and its own entries are sections inside it.
CDocumentSection CollectViewParameters(const CMenuItem& entry, const CVirtualMemory& store, std::uint32_t userBits);

/// Reads the values of a section from the device, one after the other, until it is canceled. False when the device did
/// not give all of them.
bool UploadParametersForOnlinePrinting(const CDocumentSection& section, CCommunicationService& communication,
                                       const IDTMStatus& status, const std::stop_token& canceled);
