/*
 * Looks up products among the registered classes and words the name of an operating system. The
 * public lookups of the version reader differ only in their condition: Find runs it over the
 * registrations and fills both texts from the first match. The system description works apart from
 * that: ReadVersion takes its numbers from uname, while GetOSName composes a name from whatever
 * the fields hold.
 */
#include "dtm/foundation/SystemInfo.h"

#include <sys/utsname.h>

#include <algorithm>
#include <iterator>

#include "platform/com/Classes.h"
#include "platform/text/Format.h"
#include "platform/text/Paths.h"

namespace {

constexpr const char16_t* kOther = u"Microsoft OS other than Windows 2000, XP, 2003 Server, 2008 Server, Vista, 7";

/// By product number.
constexpr const char16_t* kEditions[] = {
    u"An unknown NAME_PRODUCT",
    u"Ultimate Edition",
    u"Home Basic Edition",
    u"Home Premium Edition",
    u"Enterprise Edition",
    u"Home Basic Edition",
    u"Business Edition",
    u"Server Standard Edition (full installation)",
    u"Server Datacenter Edition (full installation)",
    u"Small Business Server",
    u"Server Enterprise Edition (full installation)",
    u"Starter Edition",
    u"Server Datacenter Edition (core installation)",
    u"Server Standard Edition (core installation)",
    u"Server Enterprise Edition (core installation)",
    u"Server Enterprise Edition for Itanium-based Systems",
    u"Business Edition",
    u"Web Server Edition (full installation)",
    u"Cluster Server Edition",
    u"Home Server Edition",
    u"Storage Server Express Edition",
    u"Storage Server Standard Edition",
    u"Storage Server Workgroup Edition",
    u"Storage Server Enterprise Edition",
    u"Server for Small Business Edition",
    u"Small Business Server Premium Edition",
};

}  // namespace

template <typename Condition>
bool CFileVersionReader::Find(Condition isWanted) {
  const auto found = std::ranges::find_if(RegisteredClasses(), isWanted);
  const bool isKnown = found != RegisteredClasses().end();
  // Set on a miss too, so that no texts of an earlier search remain.
  productName_ = isKnown ? found->product : Text();
  productVersion_ = isKnown ? found->version : Text();
  return isKnown;
}

bool CFileVersionReader::SetComServer(const GUID& classId) {
  return Find([&](const RegisteredClass& known) { return known.classId == classId; });
}

bool CFileVersionReader::LoadVersionInfo(const Text& path) {
  return Find([file = NativePath(path)](const RegisteredClass& known) {
    std::error_code missing;
    // Compares the files themselves, so other spellings and links to the same file match. The form
    // with an error_code gives false for a missing file instead of throwing.
    return std::filesystem::equivalent(known.module, file, missing);
  });
}

// Linux keeps this link to the running program's file, and equivalent follows it.
bool CFileVersionReader::SetHostProgram() { return LoadVersionInfo(u"/proc/self/exe"); }

CWinOSInfo CWinOSInfo::ReadVersion() {
  CWinOSInfo info;
  // Differs from kNtFamily, which the field starts with, so GetOSName answers kOther whatever the
  // version numbers are.
  info.platformId = 0;
  utsname system{};
  std::int32_t major = 0, minor = 0, build = 0;
  // If uname fails, the three numbers stay 0.
  if (uname(&system) == 0) Scan(Text::FromUtf8(system.release), u"%d.%d.%d", {&major, &minor, &build});
  info.majorVersion = major;
  info.minorVersion = minor;
  info.buildNumber = build;
  return info;
}

Text CWinOSInfo::GetOSName() const {
  if (platformId != kNtFamily || majorVersion < 5) return kOther;
  Text name = u"Microsoft ";
  const Text bitness = bits == 64 ? u", 64-bit" : bits == 32 ? u", 32-bit" : u"";
  if (majorVersion == 6) {
    if (minorVersion == 0)
      name += isWorkstation ? u"Windows Vista" : u"Windows Server 2008";
    else if (minorVersion == 1)
      name += u"Windows 7";
    else
      name = kOther;
    // The product number is the index into the table: 1 adds " Ultimate Edition", and a number
    // past the end adds nothing.
    if (productNumber < std::size(kEditions)) name += Text(u" ") + kEditions[productNumber];
    name += bitness;
  } else if (majorVersion == 5 && minorVersion == 2) {
    // isSecondRelease counts only for servers, as the workstation test comes first.
    name += isWorkstation     ? u"Windows XP Professional"
            : isSecondRelease ? u"Windows Server 2003 R2"
                              : u"Windows Server 2003";
    name += bitness;
  } else if (majorVersion == 5 && minorVersion == 1) {
    name += isHomeEdition ? u"Windows XP Home Edition" : u"Windows XP Professional";
    name += bitness;
  } else if (majorVersion == 5 && minorVersion == 0) {
    name += isWorkstation ? u"Windows 2000 Professional" : u"Windows 2000 Server";
  }
  // Version 6.1 with product 1, 64 bits and service pack "SP1" reads "Microsoft Windows 7 Ultimate
  // Edition, 64-bit,SP1".
  return servicePack.empty() ? name : name + u"," + servicePack;
}

Text CWinOSInfo::GetVersionText() const {
  return Format(u"%d.%d.%d build %d", majorVersion, minorVersion, buildNumber, buildNumber);
}
