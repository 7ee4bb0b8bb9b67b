#pragma once

#include <cstdint>
#include <iterator>

#include "ui/framework/util/SharedIcons.h"

/// The values of a status parameter run from 0, nothing to report, to this one, a failure.
constexpr std::uint32_t kHighestStatusValue = 7;

/// The offline control has the four signs of trouble under numbers of its own.
enum class StatusIconSet { Online, Offline };

/// The number of the icon that stands for a status value. An unknown value gets the blank one: it must never pass for
/// the value that was shown before.
constexpr int StatusValueIcon(std::uint32_t status, StatusIconSet set = StatusIconSet::Online) {
  constexpr struct {
    int online, offline;
  } kIcons[] = {
      {Icons::kBlank, Icons::kBlank},
      {Icons::kDiagnosisDeactivated, Icons::kDiagnosisDeactivated},
      {Icons::kGood, Icons::kGood},
      {Icons::kMaintenance, Icons::kOfflineMaintenance},
      {Icons::kMaintenance, Icons::kOfflineMaintenance},
      {Icons::kOffSpecification, Icons::kOfflineOffSpecification},
      {Icons::kFunctionCheck, Icons::kOfflineFunctionCheck},
      {Icons::kFailure, Icons::kOfflineFailure},
  };
  static_assert(std::size(kIcons) == kHighestStatusValue + 1);
  if (status > kHighestStatusValue) return Icons::kBlank;
  return set == StatusIconSet::Online ? kIcons[status].online : kIcons[status].offline;
}
