#pragma once

#include "ui/framework/controls/FdtControlBase.h"

using CSeparator = Gui::Line;

/// A bold heading, and a line behind it to the end of its column.
class CFdtCaptionControl final : public CFdtControlBase {
 public:
  explicit CFdtCaptionControl(const ControlSite& site)
      : CFdtControlBase(site.Plain(), {.controlWidth = 100, .controlHeight = 20}) {}

  void Create() override;
  Text GetTypeName() const override { return u"FdtCaptionControl"; }
  void SetLabel(const Text& text) override;
  void UpdateData(const XmlNode& data) override;
  /// Widens the heading; it never shrinks.
  void SetLabelWidth(int width) override;

 private:
  Gui::Rect GetBoundingRect() const override { return label_.GetRect(); }
  void LayoutSeparator();

  CSeparator separator_;
};
