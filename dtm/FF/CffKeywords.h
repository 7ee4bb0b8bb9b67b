/*
 * Tables that give the number for each word of a capabilities file. The key lists of the sections
 * pair a key with its table, and the value is then looked up there. Where the codes are separate
 * bits, words can be joined freely; where an octet has several fields, CLIENT+QUB+BYPASS is 0xA0 +
 * 0x02 + 0x01 = 0xA3, but two words of one field would give a wrong code. A new code has to fit
 * the member that receives it, which can be as narrow as eight bits.
 */
#pragma once

#include <cstdint>
#include <string_view>

/// A word that a capabilities file uses in place of a number. Letter case counts.
struct CCffKeyword {
  std::u16string_view text;
  // Wide enough for the tables that use bit 31. Several words have the code 0 and add nothing to a
  // joined value.
  std::uint32_t code;
};

/// The words of each key that takes some. Most codes are bits, so that words joined by "+" make one number.
struct CCffKeywords {
  // Single choices, not bits. The reader compares the result with CFileHeader::kCapabilitiesFile,
  // so the first code must stay equal to it.
  static constexpr CCffKeyword kFileTypes[] = {
      {u"CapabilitiesFile", 1},  {u"DownloadFile", 2}, {u"AddressFile", 3},
      {u"UploadRequestfile", 4}, {u"UploadFile", 5},
  };

  // One bit for each class: Class31+Class32 is 0x20 + 0x40 = 0x60.
  static constexpr CCffKeyword kCommClasses[] = {
      {u"Class11", 0x1},  {u"Class21", 0x2},  {u"Class22", 0x4},  {u"Class23", 0x8},   {u"Class24", 0x10},
      {u"Class31", 0x20}, {u"Class32", 0x40}, {u"Class33", 0x80}, {u"Class34", 0x100}, {u"Class35", 0x200},
  };

  // The highest code, 0x1000, still fits the 16 bits of CommSubClass.
  static constexpr CCffKeyword kCommSubClasses[] = {
      {u"Class2Publisher", 0x1},        {u"Class2Subscriber", 0x2},
      {u"Class2Source", 0x4},           {u"Class2Sink", 0x8},
      {u"Class2Client", 0x10},          {u"Class2Server", 0x20},
      {u"Class2LinkMaster", 0x40},      {u"Class2TimePublisher", 0x80},
      {u"Class3Publisher", 0x100},      {u"Class3Subscriber", 0x200},
      {u"Class3Client", 0x400},         {u"Class3LinkMaster", 0x800},
      {u"Class3TimePublisher", 0x1000},
  };

  // Counted, not bits: BASIC and LINKMASTER together would make 3, the code of BRIDGE.
  static constexpr CCffKeyword kDeviceClasses[] = {{u"BASIC", 1}, {u"LINKMASTER", 2}, {u"BRIDGE", 3}};

  static constexpr CCffKeyword kFasArTypesAndRoles[] = {
      {u"QUB_SERVER", 0x04000000},    {u"QUB_CLIENT", 0x02000000}, {u"QUB_PEER", 0x01000000},
      {u"QUU_SINK", 0x00100000},      {u"QUU_SOURCE", 0x00080000}, {u"BNU_SUBSCRIBER", 0x00004000},
      {u"BNU_PUBLISHER", 0x00002000},
  };

  // The S_ words use the upper four bits and the R_ words the lower four in the same order, so
  // S_ORDERED+R_ORDERED is 0x22.
  static constexpr CCffKeyword kDeliveryFeatures[] = {
      {u"S_CLASSICAL", 0x80}, {u"S_DISORDERED", 0x40}, {u"S_ORDERED", 0x20}, {u"S_UNORDERED", 0x10},
      {u"R_CLASSICAL", 0x08}, {u"R_DISORDERED", 0x04}, {u"R_ORDERED", 0x02}, {u"R_UNORDERED", 0x01},
  };

  static constexpr CCffKeyword kAgentFunctions[] = {
      {u"LAS_SCHEDULES_SUPPORTED", 0x10},
      {u"LAS_SCHEDULE_UPLOADABLE", 0x08},
      {u"INDIVIDUAL_VCR_ENTRY_DOWNLOADABLE", 0x04},
      {u"LAS_SCHEDULE_DOWNLOADABLE", 0x02},
      {u"VCR_LIST_DOWNLOADABLE", 0x01},
  };

  // ALL_FMS has the bits from GET_OD down to GEN_DOWNLOAD, 31 to 7. NFO_REPORT_ON_CHANGE is bit 6
  // and not part of it.
  static constexpr CCffKeyword kFmsServices[] = {
      {u"NONE", 0},
      {u"GET_OD", 0x80000000},
      {u"STATUS", 0x40000000},
      {u"PUT_OD", 0x20000000},
      {u"DOWNLOAD", 0x10000000},
      {u"UPLOAD", 0x08000000},
      {u"REQUEST_DOWN", 0x04000000},
      {u"REQUEST_UP", 0x02000000},
      {u"CREATE_PI", 0x01000000},
      {u"START", 0x00800000},
      {u"KILL", 0x00400000},
      {u"READ", 0x00200000},
      {u"WRITE", 0x00100000},
      {u"READ_W_TYPE", 0x00080000},
      {u"WRITE_W_TYPE", 0x00040000},
      {u"PHY_READ", 0x00020000},
      {u"PHY_WRITE", 0x00010000},
      {u"INFO_REPORT", 0x00008000},
      {u"INF_REP_W_TYPE", 0x00004000},
      {u"VAR_LIST", 0x00002000},
      {u"EVENT", 0x00001000},
      {u"EVENT_W_TYPE", 0x00000800},
      {u"ACK_EVENT", 0x00000400},
      {u"ALTER_EVENT", 0x00000200},
      {u"ADDR_W_NAME", 0x00000100},
      {u"GEN_DOWNLOAD", 0x00000080},
      {u"NFO_REPORT_ON_CHANGE", 0x00000040},
      {u"ALL_FMS", 0xFFFFFF80},
  };

  // BUS_POWERED equals the start value of PowerMode, so a stored 0 does not tell whether the key
  // was there.
  static constexpr CCffKeyword kPowerModes[] = {{u"BUS_POWERED", 0}, {u"SELF_POWERED", 1}};
  static constexpr CCffKeyword kInterfaceModes[] = {{u"HALF_DUPLEX", 0}, {u"FULL_DUPLEX", 1}};

  // The four octets below hold several fields each: one word of each group makes the value.
  static constexpr CCffKeyword kArTypeAndRole[] = {
      {u"INITIATOR", 0x90}, {u"RESPONDER", 0x10}, {u"CLIENT", 0xA0},     {u"SERVER", 0x30}, {u"SOURCE", 0x40},
      {u"SINK", 0x50},      {u"PUBLISHER", 0x60}, {u"SUBSCRIBER", 0x70}, {u"QUB", 0x02},    {u"QUU", 0x04},
      {u"BNU", 0x06},       {u"BYPASS", 0x01},    {u"NOBYPASS", 0x00},
  };

  // URGENT to TIMEAVAILABLE use bits 0 and 1, the AUTH_ words bits 2 and 3, UNORDERED to CLASSICAL
  // bits 4 and 5, and SCHEDULED bit 7. NORMAL+AUTH_SOURCE+ORDERED+SCHEDULED is 0x02 + 0x08 + 0x10
  // + 0x80 = 0x9A.
  static constexpr CCffKeyword kSdap[] = {
      {u"URGENT", 0x01},      {u"NORMAL", 0x02},       {u"TIMEAVAILABLE", 0x03}, {u"AUTH_ORDINARY", 0x00},
      {u"AUTH_SOURCE", 0x08}, {u"AUTH_MAXIMAL", 0x0C}, {u"UNORDERED", 0x00},     {u"ORDERED", 0x10},
      {u"DISORDERED", 0x20},  {u"CLASSICAL", 0x30},    {u"NONSCHEDULED", 0x00},  {u"SCHEDULED", 0x80},
  };

  static constexpr CCffKeyword kResidualActivity[] = {{u"NORESIDUAL", 0x00}, {u"RESIDUAL", 0x01}};

  // The SUB_ words use bits 0 to 2, DUPLICATION bit 3 and the PUB_ words bits 4 to 6:
  // SUB_UPDATE+DUPLICATION+PUB_UPDATE is 0x2A. SUB_RESIDENCE with SUB_UPDATE would make 0x03, the
  // code of SUB_SYNC.
  static constexpr CCffKeyword kTimelinessClass[] = {
      {u"NONE", 0x00},       {u"SUB_RESIDENCE", 0x01}, {u"SUB_UPDATE", 0x02},  {u"SUB_SYNC", 0x03},
      {u"SUB_TRANS", 0x04},  {u"NODUPLICATION", 0x00}, {u"DUPLICATION", 0x08}, {u"PUB_RESIDENCE", 0x10},
      {u"PUB_UPDATE", 0x20}, {u"PUB_SYNC", 0x30},      {u"PUB_TRANS", 0x40},
  };

  // The _AGENT words use bits 31 to 27 and the _MGR words bits 26 to 22. No word stands for bit
  // 17.
  static constexpr CCffKeyword kSmSupport[] = {
      {u"SET_PDTAG_AGENT", 0x80000000}, {u"SET_ADDR_AGENT", 0x40000000}, {u"CLR_ADDR_AGENT", 0x20000000},
      {u"IDENTIFY_AGENT", 0x10000000},  {u"LOC_FB_AGENT", 0x08000000},   {u"SET_PDTAG_MGR", 0x04000000},
      {u"SET_ADDR_MGR", 0x02000000},    {u"CLR_ADDR_MGR", 0x01000000},   {u"IDENTIFY_MGR", 0x00800000},
      {u"LOC_FB_MGR", 0x00400000},      {u"FMS_SERVER", 0x00200000},     {u"TIME_SLAVE", 0x00100000},
      {u"SCHEDULE_FB", 0x00080000},     {u"TIME_PUBLISHER", 0x00040000}, {u"SOFTWARE_DOWNLOAD", 0x00010000},
  };
};
