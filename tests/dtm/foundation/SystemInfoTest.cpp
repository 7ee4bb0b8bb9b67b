/*
 * Checks how version details are read from registered files and how a Windows version is put into
 * words. The reader is one object loaded several times in a row, so each step also shows what
 * remains of the load before it. The system names come from plain field values, which lets the
 * cases run on any machine; one test alone reads the version of the running system.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/SystemInfo.h"

TEST(FileVersionReader, KnowsRegisteredFiles) {
  CFileVersionReader reader;
  EXPECT_TRUE(reader.SetHostProgram());
  EXPECT_EQ(reader.GetProductName(), u"Host of the foundation's tests");
  EXPECT_EQ(reader.GetProductVersion(), u"2.5");
  EXPECT_TRUE(reader.SetComServer(u"{5B1E2A60-7C1F-4F0E-9B53-1D3B6E0C4A11}"_guid));
  EXPECT_EQ(reader.GetProductVersion(), u"1.2.3.4");
  // This path has no version information. The failed load also clears the names of the previous
  // one, so no stale product name is left.
  EXPECT_FALSE(reader.LoadVersionInfo(u"/proc/self/maps"));
  EXPECT_EQ(reader.GetProductName(), u"");
}

TEST(WinOSInfo, NamesTheKnownSystems) {
  // Each case sets the fields that matter and leaves the rest at their defaults. Number 48 has no
  // edition text, so the name goes straight on to the bit width. Version 6.2 falls back to the
  // general name yet keeps its edition and width, whereas platform 0 gets the general name alone,
  // without even its service pack.
  const std::pair<CWinOSInfo, const char16_t*> cases[] = {
      {{.majorVersion = 6, .minorVersion = 1, .productNumber = 1, .servicePack = u"Service Pack 1"},
       u"Microsoft Windows 7 Ultimate Edition, 64-bit,Service Pack 1"},
      {{.majorVersion = 6, .minorVersion = 1, .productNumber = 48}, u"Microsoft Windows 7, 64-bit"},
      {{.majorVersion = 6, .productNumber = 25, .isWorkstation = false, .bits = 32},
       u"Microsoft Windows Server 2008 Small Business Server Premium Edition, 32-bit"},
      {{.majorVersion = 6, .minorVersion = 2, .productNumber = 4},
       u"Microsoft OS other than Windows 2000, XP, 2003 Server, 2008 Server, Vista, 7 Enterprise Edition, 64-bit"},
      {{.majorVersion = 5, .minorVersion = 2, .isWorkstation = false, .isSecondRelease = true, .bits = 0},
       u"Microsoft Windows Server 2003 R2"},
      {{.majorVersion = 5, .minorVersion = 1, .isHomeEdition = true, .bits = 32},
       u"Microsoft Windows XP Home Edition, 32-bit"},
      {{.majorVersion = 5, .isWorkstation = false}, u"Microsoft Windows 2000 Server"},
      {{.majorVersion = 10, .servicePack = u"x"}, u"Microsoft ,x"},
      {{.platformId = 0, .majorVersion = 6, .servicePack = u"x"},
       u"Microsoft OS other than Windows 2000, XP, 2003 Server, 2008 Server, Vista, 7"},
  };
  for (const auto& [system, name] : cases) EXPECT_EQ(system.GetOSName(), name);
}

TEST(WinOSInfo, Version) {
  const CWinOSInfo seven{.majorVersion = 6, .minorVersion = 1, .buildNumber = 7601};
  EXPECT_EQ(seven.GetVersionText(), u"6.1.7601 build 7601");
  EXPECT_TRUE(seven.HasApplicationDataFolder());
  // The folder depends on the major version: 6 has it, 5 does not.
  EXPECT_FALSE(CWinOSInfo{.majorVersion = 5}.HasApplicationDataFolder());
  const CWinOSInfo here = CWinOSInfo::ReadVersion();
  EXPECT_GT(here.majorVersion, 1u);
  EXPECT_TRUE(here.HasApplicationDataFolder());
}
