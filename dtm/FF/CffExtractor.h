#pragma once

#include <iosfwd>
#include <map>

#include "dtm/FF/CffSections.h"

struct CNetworkManagement {
  CNmOdDirectory OdDirectory;
  CNmRestrictions Restrictions;
  CClientRestrictions ClientRestrictions;
  CServerRestrictions ServerRestrictions;
  std::map<int, CNmVcrUsage> VcrUsages;
};

struct CSystemManagement {
  CSmOdDirectory OdDirectory;
  CSmCapabilities Capabilities;
  std::map<int, CSmVfd> Vfds;

  /// Null when the file has no [SM VFD number].
  const CSmVfd* FindVfd(int number) const;
};

/// The function block application.
struct CFBAP {
  std::map<int, CVfdOdDirectory> OdDirectories;
  std::map<int, CPermanentBlock> Blocks;  ///< by Block_Index
  std::map<int, CVfdResourceBlockDefaults> ResourceBlockDefaults;
};

/// What a capabilities file says. Sections that occur more than once are kept by number; the first of a number counts.
struct CCffFile {
  CFileHeader FileHeader;
  CDeviceHeader DeviceHeader;
  std::map<int, CDeviceVfd> DeviceVfds;
  CNetworkManagement NetworkManagement;
  CSystemManagement SystemManagement;
  CFBAP FunctionBlocks;
  std::map<int, CVfdChannels> Channels;
};

/// Reads a file in the common file format of FOUNDATION fieldbus. A failure's text names the line.
CCffFile ReadCffFile(std::istream& input);

/// The capabilities file of the device: read once while the DTM starts, then only looked at, by any thread.
class CCffExtractor {
 public:
  /// False when the file cannot be read or is no capabilities file: the log names the line, and nothing is kept.
  /// A file that lacks sections, even all of them, is read all the same.
  bool Parse(const Text& path);

  const CNetworkManagement& GetNetworkManagement() const { return file_.NetworkManagement; }
  const CSystemManagement& GetSystemManagement() const { return file_.SystemManagement; }
  const CFBAP& GetFBAP() const { return file_.FunctionBlocks; }

 private:
  CCffFile file_;
};
