#pragma once

#include "dtm/FF/FFRecords.h"

/// Writes the requests that the DTM hands to the frame for its fieldbus device, each a whole XML document. The first
/// argument is the communication reference: for FMS requests that of the FMS connection, else that of the link.
class CFFH1XMLBuilder {
 public:
  static Text BuildConnectRequest();
  static Text BuildDisconnectRequest(const Text& communicationReference);
  static Text BuildAbort(const Text& communicationReference);

  static Text BuildSmIdentifyRequest(const Text& communicationReference, const CDataLinkAddress& address);
  static Text BuildSmFindTagQuery(const Text& communicationReference, const CDataLinkAddress& address,
                                  const CSmQueryPhysicalDevice& query);
  static Text BuildSmFindTagQuery(const Text& communicationReference, const CDataLinkAddress& address,
                                  const CSmQueryVFD& query);
  static Text BuildSmFindTagQuery(const Text& communicationReference, const CDataLinkAddress& address,
                                  const CSmQueryFB& query);

  static Text BuildFmsInitiateRequest(const CFmsInitiateRequest& initiate);
  static Text BuildFmsAbortRequest(const Text& communicationReference, EAbortIdentifier identifier, std::uint8_t reason,
                                   const Text& detail = {});
  static Text BuildFmsStatusRequest(const Text& communicationReference);
  static Text BuildFmsIdentifyRequest(const Text& communicationReference);
  /// Without a subindex the whole object is read or written.
  static Text BuildFmsReadRequest(const Text& communicationReference, std::uint32_t index,
                                  std::optional<std::uint32_t> subIndex = {});
  /// The data are the bytes in hexadecimal digits.
  static Text BuildFmsWriteRequest(const Text& communicationReference, std::uint32_t index,
                                   std::optional<std::uint32_t> subIndex, const Text& data);
  /// Asks for object descriptions, by a name or an index.
  static Text BuildFmsGetOdRequest(const Text& communicationReference, bool allAttributes, bool startFlag,
                                   EOdNameKind kind, const Text& name);
  static Text BuildFmsGetOdRequest(const Text& communicationReference, bool allAttributes, bool startFlag,
                                   EOdIndexKind kind, std::uint32_t index);
};
