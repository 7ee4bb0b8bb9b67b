#pragma once

#include "ui/framework/controls/FdtControlBase.h"

using CSeparator = Gui::Line;

/// A bold heading, and a line behind it to the end of its column. The two windows belong to the control that makes it.
struct Caption {
  static Caption Create(const Gui::Window& parent, const Gui::Rect& rect);
  /// After a change of the text or of the column. The heading widens with the column; it never shrinks.
  void Layout(int columnWidth) const;

  Gui::Label heading;
  CSeparator separator;
};

class CFdtCaptionControl final : public CFdtControlBase {
 public:
  explicit CFdtCaptionControl(const ControlSite& site)
      : CFdtControlBase(site.Plain(), {.controlWidth = 100, .controlHeight = 20}) {}

  void Create() override;
  Text GetTypeName() const override { return u"FdtCaptionControl"; }
  void SetLabel(const Text& text) override;
  void UpdateData(const XmlNode& data) override;
  void SetLabelWidth(int width) override;

 private:
  Gui::Rect GetBoundingRect() const override { return label_.GetRect(); }

  Caption caption_;
};
