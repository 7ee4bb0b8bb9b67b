/*
 * Keeps the bus information in one XML document and reads and writes attributes below its
 * management VFD, under a lock. Reading queries a path and gives empty text where the section is
 * missing, while writing walks the path and appends the elements that are missing. Lists are
 * written entry by entry, with the lock released while the next entry is fetched.
 */
#include "dtm/DeviceModel/businfo/BusInfoDocument.h"

#include "dtm/documents/FdtElements.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"

namespace {

constexpr char16_t kVfd[] = u"//ListOfH1NmaVfds/H1NmaVfd";
constexpr char16_t kListCount[] = u"fftypes:listCount";

// Without an explicit attribute the name comes from the element: "fftypes:PdTag" gives "pdTag".
// Without a colon, find returns npos and adding 1 wraps to 0, so the whole name is used:
// "ThisNode" gives "thisNode". Setting bit 0x20 makes an ASCII capital small.
Text GetAttributeName(const BusInfoValue& value) {
  if (!value.attribute.empty()) return value.attribute;
  std::u16string name(value.element.substr(value.element.find(u":") + 1));
  name[0] |= 0x20;
  return name;
}

}  // namespace

void BusInfoDocument::Load(const XmlDocument& source) {
  const XmlNode element = source.SelectSingleNode(u"//BusInformation");
  const XmlDocument document = XmlDocument::Create();
  if (element) document.AppendChild(element);
  // A source without the element leaves the new document empty, so this check covers that case
  // too, and "element" is not null below.
  if (!document.SelectSingleNode(kVfd)) throw CBaseException(Here(), 558, Text(u"//BusInformation") + kVfd);
  // What is added later uses these prefixes, which the outer document may have declared.
  element.SetAttribute(u"xmlns:fdt", u"x-schema:FDTDataTypesSchema.xml");
  element.SetAttribute(u"xmlns:fftypes", u"x-schema:FdtFFDataTypesSchema.xml");
  // Only the exchange needs the lock. A refused source has thrown before it, and the former
  // document stays.
  const CAutoLock lock(lock_);
  document_ = document;
}

bool BusInfoDocument::IsLoaded() const {
  const CAutoLock lock(lock_);
  return static_cast<bool>(document_);
}

Text BusInfoDocument::Xml() const {
  const CAutoLock lock(lock_);
  return document_ ? document_.Xml() : Text();
}

Text BusInfoDocument::GetValue(const Text& path, const Text& attribute) const {
  const CAutoLock lock(lock_);
  const XmlNode section = GetVfd().SelectSingleNode(path);
  return section ? section.GetAttribute(attribute) : Text();
}

void BusInfoDocument::SetValues(const Text& path, const BusInfoValues& values) {
  const CAutoLock lock(lock_);
  // Without values GetSection must not be called, as it would append the missing elements of the
  // path.
  if (document_ && !values.empty()) SetValuesOf(GetSection(path), values);
}

bool BusInfoDocument::HasEntries(const Text& path) const {
  const CAutoLock lock(lock_);
  return static_cast<bool>(GetVfd().SelectSingleNode(path + u"/*"));
}

void BusInfoDocument::SetEntries(const Text& path, const Text& name, std::uint16_t count,
                                 const std::function<BusInfoValues(std::uint16_t)>& getEntry) {
  for (std::uint16_t position = 0; position < count; ++position) {
    const BusInfoValues values = getEntry(position);
    const CAutoLock lock(lock_);
    // Looked up again in each round, because other threads may change or replace the document
    // while getEntry runs without the lock.
    const XmlNode list = GetSection(path);
    const XmlNode entry = document_.CreateElement(name);
    const std::vector<XmlNode> entries = list.ChildNodes();
    if (position < entries.size()) {
      list.ReplaceChild(entry, entries[position]);
    } else {
      list.AppendChild(entry);
      // The count grows with each appended entry, so it fits the list even if a later getEntry
      // throws.
      list.SetAttribute(kListCount, CConversions::ToString(position + 1u));
    }
    SetValuesOf(entry, values);
  }
  const CAutoLock lock(lock_);
  const XmlNode list = GetSection(path);
  const std::vector<XmlNode> entries = list.ChildNodes();
  // Surplus entries go only after all new ones have arrived. With 5 old entries and a count of 3,
  // those at positions 3 and 4 are removed; a count of 0 empties the list.
  for (std::size_t position = count; position < entries.size(); ++position) list.RemoveChild(entries[position]);
  list.SetAttribute(kListCount, CConversions::ToString(std::uint32_t{count}));
}

XmlNode BusInfoDocument::GetVfd() const { return document_.SelectSingleNode(kVfd); }

// Walks down from the VFD, one element for each part: "NMIB/DlmeBasic" gives "NMIB", then
// "DlmeBasic". An empty path gives the VFD itself. The caller holds the lock.
XmlNode BusInfoDocument::GetSection(const Text& path) {
  XmlNode section = GetVfd();
  for (std::u16string_view rest = path; !rest.empty();) {
    const std::size_t end = std::min(rest.find(u'/'), rest.size());
    section = GetOrAppendElement(section, rest.substr(0, end));
    // Skips the slash as well; after the last part there is none, and the minimum keeps the cut
    // within the text.
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  return section;
}

void BusInfoDocument::SetValuesOf(const XmlNode& section, const BusInfoValues& values) {
  for (const BusInfoValue& value : values) {
    const XmlNode holder = value.element.empty() ? section : GetOrAppendElement(section, value.element);
    holder.SetAttribute(GetAttributeName(value), value.text);
  }
}
