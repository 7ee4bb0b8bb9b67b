#pragma once

#include "dtm/DtmSpecific/EntryLists.h"

// The transducer block of a segment, behind what it shares with the others. All segments have the same one.

constexpr EntryRow kOtherDiagnoses[] = {0x80, {0x40, kError}, {0x20, kError}, {0x10, kError}, 0x08};
constexpr EntryRow kUnbalances[] = {{0x40, kFunctionCheck}, {0x80, kFunctionCheck}};
constexpr EntryRow kSupplyStates[] = {0x08, 0x10, {0x20, kError}, {0x40, kError}, {0x80, kError}};
constexpr EntryRow kSupplyFailures[] = {0, {0x80, kError}};
constexpr EntryRow kCountAlarms[] = {0x40, 0x20};

// clang-format off

/// What the segment's diagnosis says of one field device.
constexpr ValueRow kFieldDevice[] = {
    {0x16, u"FD_ADDRESS",       EUInt8,  Number(248), kLive, u"FD_ADDRESS_Label", u"FD_ADDRESS_Help"},
    {0x17, u"FD_JITTER_AKT",    EFloat,  Tenths(0),   kLive, u"FD_JITTER_AKT_Label", u"FD_JITTER_AKT_Help", kMicrosecond},
    {0x18, u"FD_JITTER_MAX",    EFloat,  Tenths(0),   kLive, u"FD_JITTER_MAX_Label", u"FD_JITTER_MAX_Help", kMicrosecond},
    {0x19, u"FD_JITTER_STATUS", EEnum8,  {kUpTo<7>},  kLive, u"FD_JITTER_STATUS_Label", u"FD_JITTER_STATUS_Help"},
    {0x1A, u"FD_SIGLEV_AKT",    EUInt16, Number(0),   kLive, u"FD_SIGLEV_AKT_Label", u"FD_SIGLEV_AKT_Help", kMillivolt},
    {0x1B, u"FD_SIGLEV_MIN",    EUInt16, Number(0),   kLive, u"FD_SIGLEV_MIN_Label", u"FD_SIGLEV_MIN_Help", kMillivolt},
    {0x1C, u"FD_SIGLEV_MAX",    EUInt16, Number(0),   kLive, u"FD_SIGLEV_MAX_Label", u"FD_SIGLEV_MAX_Help", kMillivolt},
    {0x1D, u"FD_SIGLEV_STATUS", EEnum8,  {kUpTo<7>},  kLive, u"FD_SIGLEV_STATUS_Label", u"FD_SIGLEV_STATUS_Help"},
    {0x1E, u"FD_LIVE",          EEnum8,  {kUpTo<1>},  kLive, u"FD_LIVE_Label", u"FD_LIVE_Help"},
    {0x1F, u"FD_STATUS",        EEnum8,  {kUpTo<7>},  kLive, u"FD_STATUS_Label", u"FD_STATUS_Help"},
};

constexpr ObjectRow kSegmentRows[] = {
    {0x12B, u"SEGMENT_ENABLE",        EEnum8,     {kUpTo<1>, 1},           kEdit, u"SEGMENT_ENABLE_Label", u"SEGMENT_ENABLE_Help"},
    {0x12C, u"RESET_MIN_MAX",         EEnum8,     {kUpTo<1>},              kEdit, u"RESET_MIN_MAX_Label", u"RESET_MIN_MAX_Help"},
    {0x12D, u"RESET_SEG_LIMITS",      EEnum8,     {kUpTo<6>},              kEdit, u"RESET_SEG_LIMITS_Label", u"RESET_SEG_LIMITS_Help"},
    {0x12E, u"NUM_FD",                EUInt8,     Number(0),               kLive, u"NUM_FD_Label", u"NUM_FD_Help", kBlank},
    {0x12F, u"NUM_FD_LIM_HI",         EUInt8,     Number(0, 32, 32),       kEdit, u"NUM_FD_LIM_HI_Label", u"NUM_FD_LIM_HI_Help", kBlank},
    {0x130, u"NUM_FD_LIM_LO",         EUInt8,     Number(0, 32, 0),        kEdit, u"NUM_FD_LIM_LO_Label", u"NUM_FD_LIM_LO_Help", kBlank},
    {0x131, u"NUM_FD_LIM_ALARM",      EBitEnum8,  {kCountAlarms},          kLive, u"NUM_FD_LIM_ALARM_Label", u"NUM_FD_LIM_ALARM_Help"},
    {0x132, u"NUM_FD_STATUS",         EEnum8,     {kUpTo<7>},              kLive, u"NUM_FD_STATUS_Label", u"NUM_FD_STATUS_Help"},
    {0x133, u"OUT_VOLTAGE",           EFloat,     Tenths(0),               kLive, u"OUT_VOLTAGE_Label", u"OUT_VOLTAGE_Help", kVolt},
    {0x134, u"OUT_VOLTAGE_LIM_HI",    EFloat,     Tenths(9, 32, 30.4),     kEdit, u"OUT_VOLTAGE_LIM_HI_Label", u"OUT_VOLTAGE_LIM_HI_Help", kVolt},
    {0x135, u"OUT_VOLTAGE_LIM_HIHI",  EFloat,     Tenths(9, 32, 30.4),     kEdit, u"OUT_VOLTAGE_LIM_HIHI_Label", u"OUT_VOLTAGE_LIM_HIHI_Help", kVolt},
    {0x136, u"OUT_VOLTAGE_LIM_LO",    EFloat,     Tenths(9, 32, 15),       kEdit, u"OUT_VOLTAGE_LIM_LO_Label", u"OUT_VOLTAGE_LIM_LO_Help", kVolt},
    {0x137, u"OUT_VOLTAGE_LIM_LOLO",  EFloat,     Tenths(9, 32, 15),       kEdit, u"OUT_VOLTAGE_LIM_LOLO_Label", u"OUT_VOLTAGE_LIM_LOLO_Help", kVolt},
    {0x138, u"OUT_VOLTAGE_LIM_ALARM", EBitEnum8,  {kVoltageAlarms},        kLive, u"OUT_VOLTAGE_LIM_ALARM_Label", u"OUT_VOLTAGE_LIM_ALARM_Help"},
    {0x139, u"OUT_VOLTAGE_STATUS",    EEnum8,     {kUpTo<7>},              kLive, u"OUT_VOLTAGE_STATUS_Label", u"OUT_VOLTAGE_STATUS_Help"},
    {0x13A, u"OUT_CURRENT",           EUInt16,    Number(0),               kLive, u"OUT_CURRENT_Label", u"OUT_CURRENT_Help", kMilliampere},
    {0x13B, u"OUT_CURRENT_LIM_HI",    EUInt16,    Number(50, 1050, 500),   kEdit, u"OUT_CURRENT_LIM_HI_Label", u"OUT_CURRENT_LIM_HI_Help", kMilliampere},
    {0x13C, u"OUT_CURRENT_LIM_HIHI",  EUInt16,    Number(50, 1050, 500),   kEdit, u"OUT_CURRENT_LIM_HIHI_Label", u"OUT_CURRENT_LIM_HIHI_Help", kMilliampere},
    {0x13D, u"OUT_CURRENT_LIM_ALARM", EBitEnum8,  {kHighAlarms},           kLive, u"OUT_CURRENT_LIM_ALARM_Label", u"OUT_CURRENT_LIM_ALARM_Help"},
    {0x13E, u"OUT_CURRENT_STATUS",    EEnum8,     {kUpTo<7>},              kLive, u"OUT_CURRENT_STATUS_Label", u"OUT_CURRENT_STATUS_Help"},
    {0x13F, u"SIG_LEV_MIN",           EUInt16,    Number(0),               kLive, u"SIG_LEV_MIN_Label", u"SIG_LEV_MIN_Help", kMillivolt},
    {0x140, u"SIG_LEV_MIN_LIM_LO",    EUInt16,    Number(150, 1000, 230),  kEdit, u"SIG_LEV_MIN_LIM_LO_Label", u"SIG_LEV_MIN_LIM_LO_Help", kMillivolt},
    {0x141, u"SIG_LEV_MIN_LIM_LOLO",  EUInt16,    Number(150, 1000, 230),  kEdit, u"SIG_LEV_MIN_LIM_LOLO_Label", u"SIG_LEV_MIN_LIM_LOLO_Help", kMillivolt},
    {0x142, u"SIG_LEV_LIM_LO_ALARM",  EBitEnum8,  {kLowAlarms},            kLive, u"SIG_LEV_LIM_LO_ALARM_Label", u"SIG_LEV_LIM_LO_ALARM_Help"},
    {0x143, u"SIG_LEV_MIN_STATUS",    EEnum8,     {kUpTo<7>},              kLive, u"SIG_LEV_MIN_STATUS_Label", u"SIG_LEV_MIN_STATUS_Help"},
    {0x144, u"SIG_LEV_MAX",           EUInt16,    Number(0),               kLive, u"SIG_LEV_MAX_Label", u"SIG_LEV_MAX_Help", kMillivolt},
    {0x145, u"SIG_LEV_MAX_LIM_HI",    EUInt16,    Number(150, 2500, 1200), kEdit, u"SIG_LEV_MAX_LIM_HI_Label", u"SIG_LEV_MAX_LIM_HI_Help", kMillivolt},
    {0x146, u"SIG_LEV_MAX_LIM_HIHI",  EUInt16,    Number(150, 2500, 1200), kEdit, u"SIG_LEV_MAX_LIM_HIHI_Label", u"SIG_LEV_MAX_LIM_HIHI_Help", kMillivolt},
    {0x147, u"SIG_LEV_LIM_HI_ALARM",  EBitEnum8,  {kHighAlarms},           kLive, u"SIG_LEV_LIM_HI_ALARM_Label", u"SIG_LEV_LIM_HI_ALARM_Help"},
    {0x148, u"SIG_LEV_MAX_STATUS",    EEnum8,     {kUpTo<7>},              kLive, u"SIG_LEV_MAX_STATUS_Label", u"SIG_LEV_MAX_STATUS_Help"},
    {0x149, u"NOISE",                 EUInt16,    Number(0),               kLive, u"NOISE_Label", u"NOISE_Help", kMillivolt},
    {0x14A, u"NOISE_LIM_HI",          EUInt16,    Number(4, 100, 50),      kEdit, u"NOISE_LIM_HI_Label", u"NOISE_LIM_HI_Help", kMillivolt},
    {0x14B, u"NOISE_LIM_HIHI",        EUInt16,    Number(4, 100, 50),      kEdit, u"NOISE_LIM_HIHI_Label", u"NOISE_LIM_HIHI_Help", kMillivolt},
    {0x14C, u"NOISE_LIM_HI_ALARM",    EBitEnum8,  {kHighAlarms},           kLive, u"NOISE_LIM_HI_ALARM_Label", u"NOISE_LIM_HI_ALARM_Help"},
    {0x14D, u"NOISE_STATUS",          EEnum8,     {kUpTo<7>},              kLive, u"NOISE_STATUS_Label", u"NOISE_STATUS_Help"},
    {0x14E, u"JITTER_PEAK",           EFloat,     Tenths(0),               kLive, u"JITTER_PEAK_Label", u"JITTER_PEAK_Help", kMicrosecond},
    {0x14F, u"JITTER_PEAK_LIM_HI",    EFloat,     Tenths(0.1, 6.4, 3.2),   kEdit, u"JITTER_PEAK_LIM_HI_Label", u"JITTER_PEAK_LIM_HI_Help", kMicrosecond},
    {0x150, u"JITTER_PEAK_LIM_HIHI",  EFloat,     Tenths(0.1, 6.4, 3.2),   kEdit, u"JITTER_PEAK_LIM_HIHI_Label", u"JITTER_PEAK_LIM_HIHI_Help", kMicrosecond},
    {0x151, u"JITTER_PEAK_LIM_ALARM", EBitEnum8,  {kHighAlarms},           kLive, u"JITTER_PEAK_LIM_ALARM_Label", u"JITTER_PEAK_LIM_ALARM_Help"},
    {0x152, u"JITTER_PEAK_STATUS",    EEnum8,     {kUpTo<7>},              kLive, u"JITTER_PEAK_STATUS_Label", u"JITTER_PEAK_STATUS_Help"},
    {0x153, u"OTHER_DIAG",            EBitEnum8,  {kOtherDiagnoses},       kLive, u"OTHER_DIAG_Label", u"OTHER_DIAG_Help"},
    {0x154, u"UNBALANCE",             EBitEnum8,  {kUnbalances},           kLive, u"UNBALANCE_Label", u"UNBALANCE_Help"},
    {0x155, u"STATUS_SEGMENT",        EEnum8,     {kUpTo<7>},              kLive, u"STATUS_SEGMENT_Label", u"STATUS_SEGMENT_Help"},
    {0x156, u"VUR_GENERAL",           EBitEnum8,  {kSupplyStates},         kLive, u"VUR_GENERAL_Label", u"VUR_GENERAL_Help"},
    {0x157, u"VUR_MODE",              EEnum8,     {kUpTo<3>},              kLive, u"VUR_MODE_Label", u"VUR_MODE_Help"},
    {0x158, u"VUR_COMMENT",           EFFVisible, Length(32),              kEdit, u"VUR_COMMENT_Label", u"VUR_COMMENT_Help"},
    {0x159, u"DIS_RED_WARN_VUR",      EEnum8,     {kUpTo<1>},              kEdit, u"DIS_RED_WARN_VUR_Label", u"DIS_RED_WARN_VUR_Help"},
    {0x15A, u"DEV_FAIL_VUR",          EBitEnum8,  {kSupplyFailures},       kLive, u"DEV_FAIL_VUR_Label", u"DEV_FAIL_VUR_Help"},
    {0x15B, u"DIAG_MESSAGE_VUR",      EFFVisible, Length(32),              kLive, u"DIAG_MESSAGE_VUR_Label", u"DIAG_MESSAGE_VUR_Help"},
    {0x15C, u"STATUS_VUR",            EEnum8,     {kUpTo<7>},              kLive, u"STATUS_VUR_Label", u"STATUS_VUR_Help"},
    {{0x15D, u"DEV_DIAG_"}, kFieldDevice, 32},
    {0x17D, u"STATUS_FD",             EEnum8,     {kUpTo<7>},              kLive, u"STATUS_FD_Label", u"STATUS_FD_Help"},
};

// clang-format on
