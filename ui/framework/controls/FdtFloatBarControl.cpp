/*
 * Shows a value, its minimum and its maximum as texts and places the value on a bar as a
 * percentage. Create lays out the windows for one of two orientations, which must be chosen
 * before. UpdateData then stores text and number for each figure it receives, and the bar and the
 * validation both work from the stored numbers.
 */
#include "ui/framework/controls/FdtFloatBarControl.h"

#include <cmath>

#include "ui/framework/controls/NumberPatterns.h"
#include "ui/framework/model/IUIController.h"

namespace {

constexpr int kGap = 5, kBoundHeight = 32;
/// Puts the minimum's line of text beside the foot of a vertical bar.
constexpr int kBoundRise = 16;

}  // namespace

void CFdtFloatBarControl::Create() {
  const int width = metrics_.labelWidth, height = metrics_.labelHeight;
  // With a label height of 24, row is 29: a horizontal control has its label and value at 0, the
  // bar at 29 and the bounds at 58.
  const int left = RowMetrics::kIconSize + kGap, row = height + kGap;
  const auto text = [this](const Gui::Rect& rect, Gui::Align align = Gui::Align::Left) {
    const Gui::Label label = AddWindow(Gui::Label::Create(ViewWindow(), rect));
    label.SetAlignment(align);
    return label;
  };

  CreateStatusIcon();
  statusIcon_.MoveTo({});
  label_ = text({left, 0, width, height});
  value_.window =
      vertical_ ? text({left, row, width, height}) : text({left + width + kGap, 0, width, height}, Gui::Align::Right);
  value_.window.SetFont(Gui::kBoldFont);

  // A vertical bar is as wide as a label is high. A horizontal one spans the label, the gap and
  // the value, so its right edge meets that of the value.
  const Gui::Rect bar =
      vertical_ ? Gui::Rect{left, 2 * row, height, width * 3 / 2} : Gui::Rect{left, row, 2 * width + kGap, height};
  bar_ = AddWindow(Gui::ProgressBar::Create(ViewWindow(), bar, vertical_));
  if (vertical_) {
    minimum_.window = text({bar.Right() + kGap, bar.Bottom() - kBoundRise, width / 2, kBoundHeight});
    maximum_.window = text({bar.Right() + kGap, bar.y, width / 2, kBoundHeight});
  } else {
    minimum_.window = text({left, 2 * row, width / 2, kBoundHeight});
    maximum_.window = text({bar.Right() - width / 2, 2 * row, width / 2, kBoundHeight}, Gui::Align::Right);
  }
}

void CFdtFloatBarControl::UpdateData(const XmlNode& data) {
  UpdateQuietly([&] {
    ApplyAvailable(data);
    const Text unit = data.GetAttribute(u"unit");
    for (const auto& [figure, path] :
         {std::pair{&value_, u"./@value"}, {&minimum_, u"./@min"}, {&maximum_, u"./@max"}}) {
      const std::optional<Text> text = CGlobalUtilities::FindXmlValue(data, path);
      // A figure that is missing keeps its text and number, so data with only a value are judged
      // against the earlier bounds.
      if (!text) continue;
      figure->window.SetText(*text + unit);
      // Read from the text without the unit. A text that is no number empties the figure, even if
      // it held a number before.
      figure->number = NumberIn(*text);
    }
    UpdateBar();
    ApplySemanticError(data);
    ApplyLabel(data, label_);
    ApplyTooltip(data, label_);
    ApplyRefreshing(data);
    ApplyEnabled(data);
    ApplyVisible(data);
    UpdateStatus();
  });
}

// Both bounds count as inside. Until all three figures are numbers the result is false, so the
// value is reported as invalid.
bool CFdtFloatBarControl::IsInRange() const {
  return HasNumbers() && *minimum_.number <= *value_.number && *value_.number <= *maximum_.number;
}

void CFdtFloatBarControl::UpdateBar() {
  // The bar stays where it was when a number is missing.
  if (!HasNumbers()) return;
  const double value = *value_.number, minimum = *minimum_.number, maximum = *maximum_.number;
  if (!IsInRange()) return bar_.SetPosition(value < minimum ? 0 : 100);
  // With bounds 10 and 20, 15 gives 50, while 5 and 25 have already been set to 0 and 100 above.
  // Equal bounds give 0/0, which must not be cast to int and is shown as 0. Fractions are cut off:
  // 2 between 0 and 3 gives 66.
  const double percent = (value - minimum) * 100 / (maximum - minimum);
  bar_.SetPosition(std::isfinite(percent) ? static_cast<int>(percent) : 0);
}

std::optional<Text> CFdtFloatBarControl::GetValidationError() {
  if (IsInRange()) return std::nullopt;
  return controller_.GetTextResource().GetText(u"FdtFloatBarControl_Value_Out_Of_Range");
}
