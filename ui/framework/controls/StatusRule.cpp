/*
 * Reduces the state of a value to one level and shows it as icon and tooltip. LevelOf picks the
 * level, which then serves as index into the table of signs.
 */
#include "ui/framework/controls/StatusRule.h"

#include "ui/framework/model/TextProvider.h"
#include "ui/framework/util/SharedIcons.h"

namespace {

struct Sign {
  int icon;
  std::optional<UiText> text;
};

// Indexed by StatusLevel, so the order must follow the levels' numbers.
constexpr Sign kSigns[] = {
    {Icons::kBlank, {}},
    {Icons::kRefreshing, UiText::ValueRefreshing},
    {Icons::kDataSet, UiText::DataSetValue},
    {Icons::kModified, UiText::ValueModified},
    {Icons::kInvalid, UiText::InvalidModified},
    {Icons::kNotAvailable, UiText::ValueNotAvailable},
};

// A level outside the table gets the blank first sign.
const Sign& SignOf(StatusLevel level) { return kSigns[level > 0 && level <= kLevelNotAvailable ? level : 0]; }

}  // namespace

StatusLevel LevelOf(const ValueState& state) {
  // The first condition that holds wins: a modified value with an error shows as invalid.
  if (!state.available) return kLevelNotAvailable;
  if (state.error) return kLevelInvalid;
  if (state.modified) return kLevelModified;
  if (state.ofDataSet) return kLevelDataSet;
  return state.refreshing ? kLevelRefreshing : kLevelNormal;
}

int IconOf(StatusLevel level) { return SignOf(level).icon; }

Text GetStatusText(StatusLevel level, const ITextResource& texts) {
  const std::optional<UiText> text = SignOf(level).text;
  return text ? texts.GetText(*text) : Text();
}

StatusLevel ShowValueState(const Gui::Picture& icon, const ValueState& state, const ITextResource* texts) {
  const StatusLevel level = LevelOf(state);
  icon.SetImage(CSharedIcons::GetIcon(IconOf(level)));
  // LevelOf returns kLevelInvalid just when an error is set, so it can be read here, even without
  // text resources.
  icon.SetToolTip(level == kLevelInvalid ? *state.error : texts ? GetStatusText(level, *texts) : Text());
  return level;
}
