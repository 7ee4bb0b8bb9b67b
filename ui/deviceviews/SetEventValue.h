#pragma once

#include <optional>

#include "dtm/foundation/Conversions.h"
#include "ui/framework/model/UIEvents.h"

/// The value that the user has set, as the DTM takes it. Nothing for an empty choice.
inline std::optional<Text> ValueOf(const CSetEvent& event) {
  const auto tagOf = [](const CChoice& choice) {
    return choice.IsEmpty() ? std::nullopt : std::optional(choice.GetTag());
  };
  switch (event.GetKind()) {
    case EventKind::TextDataSet:
      return static_cast<const CTextDataSetEvent&>(event).GetText();
    case EventKind::GenericSet:
      return static_cast<const CGenericSetEvent&>(event).GetValue();
    case EventKind::BitEnumSet:
      return CConversions::ToString(static_cast<std::uint32_t>(static_cast<const CBitEnumSetEvent&>(event).GetValue()));
    case EventKind::ComboBoxSet:
      return tagOf(static_cast<const CComboBoxSetEvent&>(event).GetChoice());
    case EventKind::OptionSet:
      return tagOf(static_cast<const COptionSetEvent&>(event).GetChoice());
    default:
      return std::nullopt;
  }
}
