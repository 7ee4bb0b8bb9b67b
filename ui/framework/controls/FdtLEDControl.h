#pragma once

#include <list>

#include "ui/framework/controls/FdtCaptionControl.h"
#include "ui/framework/controls/LedEntry.h"

/// The bits of a value as a column of LEDs, one for each bit enumerator of the control data, behind a label and a
/// status icon. An error comes from the attribute "inconsistentFlag" alone.
class CFdtLEDControl : public CFdtControlBase {
 public:
  explicit CFdtLEDControl(const ControlSite& site,
                          const RowMetrics& metrics = {.controlWidth = 20, .controlHeight = 20})
      : CFdtControlBase(site, metrics) {}

  void Create() override;
  void Destroy() override;
  Text GetTypeName() const override { return u"FdtLEDControl"; }
  void UpdateData(const XmlNode& data) override;
  void EnableInput(bool enable) override;
  Gui::Size GetSize() const override;

  /// Null when there is no LED for that bit.
  const CLedEntry* FindEntry(std::uint32_t value) const;

 protected:
  /// Brings the LEDs up to date.
  virtual void ShowBits(const std::vector<XmlNode>& enumerators, std::uint32_t value);
  /// The same for one, which is made when it is new.
  void ShowBit(const XmlNode& enumerator, std::uint32_t value);
  /// Of a ControlData or BitEnumerator element; 0 when it has none.
  static std::uint32_t ValueOf(const XmlNode& node);

 private:
  void UpdateStatus() override;
  /// The status icon's place, were it at the top of the first LED's row and not in its middle.
  Gui::Rect IconCell() const;
  Gui::Rect GetBoundingRect() const override;
  bool HasEnumeratorSetChanged(const std::vector<XmlNode>& enumerators) const;
  CLedEntry& AddEntry(std::uint32_t value);
  void DestroyEntries();

  std::list<CLedEntry> entries_;
};

/// The same under a bold caption, which a line continues to the end of the column.
class CFdtLEDControl2 final : public CFdtLEDControl {
 public:
  explicit CFdtLEDControl2(const ControlSite& site)
      : CFdtLEDControl(site, {.labelWidth = 0, .controlWidth = 100, .controlHeight = 20}) {}

  void Create() override;
  Text GetTypeName() const override { return u"FdtLEDControl2"; }
  void SetLabel(const Text& text) override;
  void SetLabelWidth(int width) override;

 private:
  Caption caption_;
};

/// The LED of one bit, behind a status icon. Several of these show the bits of one parameter.
class CFdtBitControl final : public CFdtLEDControl {
 public:
  explicit CFdtBitControl(const ControlSite& site)
      : CFdtLEDControl(site, {.labelWidth = 0, .controlWidth = 20, .controlHeight = 20}) {}

  void SetBitMask(std::uint32_t mask) { mask_ = mask; }
  void Create() override { CreateStatusIcon(); }
  Text GetTypeName() const override { return u"FdtBitControl"; }

 private:
  /// The LED stays when its bit is no longer listed.
  void ShowBits(const std::vector<XmlNode>& enumerators, std::uint32_t value) override;

  std::uint32_t mask_ = 0;
};
