#pragma once

#include "dtm/FF/FFRecords.h"
#include "platform/xml/Xml.h"

/// Reads what comes back for the requests of CFFH1XMLBuilder, one answer at a time. What an answer lacks although it
/// must have it raises code 545 with the query for it, a value that does not convert a standard exception.
class CFFH1XMLExtractor {
 public:
  /// Takes the place of the answer before. Code 526 for a text that is no XML; then the one before stays.
  void LoadXML(const Text& answer);
  /// Whether the answer has what a query selects, such as "//fdt:CommunicationError". The prefixes of FDT's fieldbus
  /// schemas are known whatever the answer calls them.
  bool Contains(std::u16string_view query) const { return static_cast<bool>(GetNode(query, false)); }

  /// The refusal that the answer is; none for other answers. Each asks for another kind of service.
  std::optional<CSmStandardResponse> GetSmStandardResponse() const;
  std::optional<CFmsServiceError> GetFmsServiceError() const;
  std::optional<CFmsInitiateError> GetFmsInitiateError() const;

  // What the services answer when they succeed.
  void GetSmReply(CSmIdentifyResponse& reply) const;
  void GetSmReply(CSmReplyPhysicalDevice& reply) const;
  void GetSmReply(CSmReplyVFD& reply) const;
  void GetSmReply(CSmReplyFB& reply) const;
  CFmsInitiateResponse GetFmsInitiateResponse() const;
  /// The service that a standard response confirms.
  EFmsService GetResponseType() const;
  /// The data in hexadecimal digits; empty when there are none.
  Text GetByteArray() const;
  ELogicalStatus GetLogicalStatus() const;
  EPhysicalStatus GetPhysicalStatus() const;
  Text GetVendor() const;
  Text GetModelName() const;
  Text GetRevision() const;
  bool GetMoreFollows() const;
  std::uint8_t GetNumberOfObjectDescriptions() const;

 private:
  XmlNode GetNode(std::u16string_view query, bool mustExist) const;
  /// The value of the first selected node.
  template <typename T>
  T Get(std::u16string_view query) const;
  /// For attributes that some frames write with a prefix and some without.
  template <typename T>
  T Get(std::u16string_view query, std::u16string_view otherQuery) const;
  template <typename T>
  std::optional<T> Find(std::u16string_view query) const;
  Text FindText(std::u16string_view query) const;

  CErrorInfo GetErrorInfo() const;
  CEnumeratorEntry GetEnumeratorEntry(int position) const;

  XmlDocument answer_;
};
