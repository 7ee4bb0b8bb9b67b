#include "dtm/documents/DeviceType.h"

#include <chrono>
#include <iomanip>
#include <iterator>
#include <locale>
#include <sstream>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/XMLComparer.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "platform/text/Format.h"

namespace {

std::locale UserLocale() {
  try {
    return std::locale("");
  } catch (const std::runtime_error&) {  // one that is not installed
    return std::locale::classic();
  }
}

Text ToUserDate(const Text& date) {
  std::int32_t year = 0, month = 0, day = 0;
  const bool complete = Scan(date, u"%4d-%2d-%2d", {&year, &month, &day}) == 3;
  const auto calendarDay = std::chrono::year(year) / month / day;
  if (!complete || !calendarDay.ok()) throw ComError(DISP_E_TYPEMISMATCH);
  std::tm parts{};
  parts.tm_year = year - 1900;
  parts.tm_mon = month - 1;
  parts.tm_mday = day;
  std::ostringstream text;
  text.imbue(UserLocale());
  text << std::put_time(&parts, "%x");
  return Text::FromUtf8(text.str());
}

}  // namespace

CDeviceType::CDeviceType(const Text& xml) {
  ReadFromXML(xml);
  dirty_ = true;  // new to the data set
}

void CDeviceType::Attach(const XmlNode& element) {
  element_ = element;
  dirty_ = false;
}

bool CDeviceType::IsEqual(const CDeviceType& other) const { return CXMLComparer::Compare(Element(), other.Element()); }

void CDeviceType::ReadFromXML(const Text& xml) {
  GetLogger().Log(5, {}, Here());
  try {
    const XmlNode element = GetXMLLoader()
                                .LoadFromString(xml, false, GetFdtCommonNamespaceManager())
                                .SelectSingleNode(u"//fdt:DtmDeviceType");
    if (!element) throw CBaseException(Here(), 526, xml);
    Attach(element);
  } catch (...) {
    RethrowCaughtException();
  }
}

Text CDeviceType::GetVerInfo_Name() const {
  return CXMLUtilities::GetNodeValue(Element(), u"fdt:VersionInformation/@name", true);
}

Text CDeviceType::GetVerInfo_Date(bool localized) const {
  const Text date = GetValue(u"fdt:VersionInformation/@date");
  return localized && !date.empty() ? ToUserDate(date) : date;
}

void CDeviceType::SetVersionInfo(const VersionInformation& information) {
  SetVersionInformation(GetOrInsertChild(u"fdt:VersionInformation"), information);
  dirty_ = true;
}

std::uint32_t CDeviceType::GetManufacturerId() const {
  return CConversions::ToUnsignedLong(GetValue(u"@manufacturerId"));
}

std::uint32_t CDeviceType::GetDeviceTypeId() const { return CConversions::ToUnsignedLong(GetValue(u"@deviceTypeId")); }
void CDeviceType::SetDeviceTypeId(std::uint32_t id) { SetAttribute(u"deviceTypeId", CConversions::ToString(id)); }

std::uint32_t CDeviceType::GetDtmDevTypeIDVersion() const {
  return CConversions::ToUnsignedLong(GetValue(u"@dtmDevTypeIDVersion"));
}

void CDeviceType::SetDtmDevTypeIDVersion(std::uint32_t version) {
  SetAttribute(u"dtmDevTypeIDVersion", CConversions::ToString(version));
}

void CDeviceType::SetDeviceTypeInformationFromFile(const Text& path, bool isFdt121) {
  Element();
  try {
    const std::optional<std::string> content = ReadWholeFile(path);
    if (!content) throw CBaseException(Here(), 572, path);
    if (!content->empty()) SetDeviceTypeInformationFromString(Text::FromAnsi(*content));
    if (isFdt121) SetAttribute(u"deviceTypeInformationPath", path);
  } catch (...) {
    LogCaughtException();
  }
}

const XmlNode& CDeviceType::Element(std::source_location place) const {
  if (!element_) throw CBaseException(Here(place), 528);
  return element_;
}

Text CDeviceType::GetValue(const Text& query) const { return CXMLUtilities::GetNodeValue(Element(), query); }

void CDeviceType::SetAttribute(std::u16string_view name, const Text& value) {
  Element().SetAttribute(name, value);
  dirty_ = true;
}
