#pragma once

#include <cstdint>

#include "platform/com/Types.h"

/// Product and version of a program or module, as far as a class registration names its file.
class CFileVersionReader {
 public:
  /// Each says whether something is known; the texts are empty otherwise.
  bool SetComServer(const GUID& classId);
  bool LoadVersionInfo(const Text& path);
  /// The file that the process was started from.
  bool SetHostProgram();

  const Text& GetProductName() const { return productName_; }
  const Text& GetProductVersion() const { return productVersion_; }

 private:
  template <typename Condition>
  bool Find(Condition isWanted);

  Text productName_;
  Text productVersion_;
};

/// What is known of the operating system, for the head of a log file.
struct CWinOSInfo {
  /// The version of the system that this process runs on.
  static CWinOSInfo ReadVersion();

  /// Name, edition, bitness and service pack, as far as they are known.
  Text GetOSName() const;
  /// "6.1.7601 build 7601"
  Text GetVersionText() const;
  /// Whether each user has a folder for application data; older systems keep it beside the program.
  bool HasApplicationDataFolder() const { return platformId != kNtFamily || majorVersion >= 6; }

  static constexpr std::uint32_t kNtFamily = 2;
  std::uint32_t platformId = kNtFamily;
  std::uint32_t majorVersion = 0;
  std::uint32_t minorVersion = 0;
  std::uint32_t buildNumber = 0;
  std::uint32_t productNumber = 0;  ///< the edition, from version 6 on
  bool isWorkstation = true;
  bool isHomeEdition = false;    ///< tells the editions of version 5.1 apart
  bool isSecondRelease = false;  ///< tells the servers of version 5.2 apart
  int bits = 64;                 ///< 64, 32, or 0 when not known
  Text servicePack = {};
};
