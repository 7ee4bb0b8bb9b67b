/*
 * Lists the objects that the TB_VXM block has after the fourteen from the two shared heads.
 * SUPPLY_A therefore gets place 14, counted from 0, and with the block's first index 2800 the
 * index 2814. The place decides the index and the code decides the id, so a row put in the middle
 * shifts the index of the later ones even if their codes stay. kSegmentStatus holds the members of
 * the last row, which is expanded eight times and so counts as eight objects.
 */
#pragma once

#include "dtm/DtmSpecific/EntryLists.h"

// The transducer block of the device itself, behind what it shares with the others.

// clang-format off

/// What the device says of each of its segments.
constexpr ValueRow kSegmentStatus[] = {
    {0x12, u"SEGMENT_TAG_N",    EFFVisible, Length(32), kLive, u"SEGMENT_TAG_N_Label", u"SEGMENT_TAG_N_Help"},
    {0x13, u"STATUS_VUR_N",     EEnum8,     {kUpTo<7>}, kLive, u"STATUS_VUR_N_Label", u"STATUS_VUR_N_Help"},
    {0x14, u"STATUS_SEGMENT_N", EEnum8,     {kUpTo<7>}, kLive, u"STATUS_SEGMENT_N_Label", u"STATUS_SEGMENT_N_Help"},
    {0x15, u"STATUS_FD_N",      EEnum8,     {kUpTo<7>}, kLive, u"STATUS_FD_N_Label", u"STATUS_FD_N_Help"},
};

// Codes rise by one from row to row, and the SUPPLY_B rows repeat those of SUPPLY_A seven codes
// further on: 0x10E becomes 0x115. The last row stands for eight objects, with the codes 0x123 to
// 0x12A and the names SEG_STATUS_1 to SEG_STATUS_8, so the next free code is 0x12B. STATUS_VUR_N
// of SEG_STATUS_3 gets the id 0x01125013: block code 1, object code 0x123 + 2, member code 0x13.
constexpr ObjectRow kDeviceRows[] = {
    {0x10E, u"SUPPLY_A",            EFloat,     Tenths(0, 65, 0),        kLive, u"SUPPLY_A_Label", u"SUPPLY_A_Help", kVolt},
    {0x10F, u"SUPPLY_A_LIMIT_HIHI", EFloat,     Tenths(18, 65, 30),      kEdit, u"SUPPLY_A_LIMIT_HIHI_Label", u"SUPPLY_A_LIMIT_HIHI_Help", kVolt},
    {0x110, u"SUPPLY_A_LIMIT_HI",   EFloat,     Tenths(18, 65, 30),      kEdit, u"SUPPLY_A_LIMIT_HI_Label", u"SUPPLY_A_LIMIT_HI_Help", kVolt},
    {0x111, u"SUPPLY_A_LIMIT_LO",   EFloat,     Tenths(18, 65, 19),      kEdit, u"SUPPLY_A_LIMIT_LO_Label", u"SUPPLY_A_LIMIT_LO_Help", kVolt},
    {0x112, u"SUPPLY_A_LIMIT_LOLO", EFloat,     Tenths(18, 65, 19),      kEdit, u"SUPPLY_A_LIMIT_LOLO_Label", u"SUPPLY_A_LIMIT_LOLO_Help", kVolt},
    {0x113, u"SUPPLY_A_ALARM",      EBitEnum8,  {kVoltageAlarms},        kLive, u"SUPPLY_A_ALARM_Label", u"SUPPLY_A_ALARM_Help"},
    {0x114, u"SUPPLY_A_STATUS",     EEnum8,     {kUpTo<7>},              kLive, u"SUPPLY_A_STATUS_Label", u"SUPPLY_A_STATUS_Help"},
    {0x115, u"SUPPLY_B",            EFloat,     Tenths(0, 65, 0),        kLive, u"SUPPLY_B_Label", u"SUPPLY_B_Help", kVolt},
    {0x116, u"SUPPLY_B_LIMIT_HIHI", EFloat,     Tenths(18, 65, 30),      kEdit, u"SUPPLY_B_LIMIT_HIHI_Label", u"SUPPLY_B_LIMIT_HIHI_Help", kVolt},
    {0x117, u"SUPPLY_B_LIMIT_HI",   EFloat,     Tenths(18, 65, 30),      kEdit, u"SUPPLY_B_LIMIT_HI_Label", u"SUPPLY_B_LIMIT_HI_Help", kVolt},
    {0x118, u"SUPPLY_B_LIMIT_LO",   EFloat,     Tenths(18, 65, 19),      kEdit, u"SUPPLY_B_LIMIT_LO_Label", u"SUPPLY_B_LIMIT_LO_Help", kVolt},
    {0x119, u"SUPPLY_B_LIMIT_LOLO", EFloat,     Tenths(18, 65, 19),      kEdit, u"SUPPLY_B_LIMIT_LOLO_Label", u"SUPPLY_B_LIMIT_LOLO_Help", kVolt},
    {0x11A, u"SUPPLY_B_ALARM",      EBitEnum8,  {kVoltageAlarms},        kLive, u"SUPPLY_B_ALARM_Label", u"SUPPLY_B_ALARM_Help"},
    {0x11B, u"SUPPLY_B_STATUS",     EEnum8,     {kUpTo<7>},              kLive, u"SUPPLY_B_STATUS_Label", u"SUPPLY_B_STATUS_Help"},
    {0x11C, u"RED_SUPPLY_ENABLE",   EEnum8,     {kUpTo<1>},              kLive, u"RED_SUPPLY_ENABLE_Label", u"RED_SUPPLY_ENABLE_Help"},
    {0x11D, u"RESET_VXM_LIMITS",    EEnum8,     {kUpTo<3>},              kEdit, u"RESET_VXM_LIMITS_Label", u"RESET_VXM_LIMITS_Help"},
    {0x11E, u"GRENZWERT_HYSTERESE", EUInt8,     Number(2),               kEdit, u"GRENZWERT_HYSTERESE_Label", u"GRENZWERT_HYSTERESE_Help", kPercent},
    {0x11F, u"DEV_FAILURE_VXM",     EEnum8,     {kUpTo<1>},              kLive, u"DEV_FAILURE_VXM_Label", u"DEV_FAILURE_VXM_Help"},
    {0x120, u"DEV_FAILURE_DETAILS", EBitEnum32, {kBits<31, 15, kError>}, kLive, u"DEV_FAILURE_DETAILS_Label", u"DEV_FAILURE_DETAILS_Help"},
    {0x121, u"DIAG_MESSAGE_VXM",    EFFVisible, Length(32),              kLive, u"DIAG_MESSAGE_VXM_Label", u"DIAG_MESSAGE_VXM_Help"},
    {0x122, u"STATUS_VXM",          EEnum8,     {kUpTo<7>},              kLive, u"STATUS_VXM_Label", u"STATUS_VXM_Help"},
    {{0x123, u"SEG_STATUS_"}, kSegmentStatus, 8},
};

// clang-format on
