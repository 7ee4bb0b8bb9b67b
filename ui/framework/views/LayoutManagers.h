#pragma once

#include <memory>
#include <vector>

#include "ui/framework/controls/IFdtControl.h"
#include "ui/framework/model/IApplicationView.h"

/// Places the controls of a view, which owns both, and tells the view how large its content is.
class ILayoutManager {
 public:
  virtual ~ILayoutManager() = default;
  void AddItem(ILayoutItem& item) { items_.push_back(&item); }
  /// Every place is shifted by minus the origin.
  virtual void DoLayout(Gui::Point origin) = 0;

 protected:
  explicit ILayoutManager(IApplicationViewLayout& view) : view_(view) {}

  IApplicationViewLayout& view_;
  std::vector<ILayoutItem*> items_;
};

/// One below the other; neighbours of one group share a row.
class CSingleColumnLayout final : public ILayoutManager {
 public:
  explicit CSingleColumnLayout(IApplicationViewLayout& view) : ILayoutManager(view) {}
  void DoLayout(Gui::Point origin) override;
};

/// Two columns, each filled from the top; an item that begins a new row starts level with the lower one.
class CDoubleColumnLayout final : public ILayoutManager {
 public:
  CDoubleColumnLayout(IApplicationViewLayout& view, bool hasVerticalDivider)
      : ILayoutManager(view), hasVerticalDivider_(hasVerticalDivider) {}
  void DoLayout(Gui::Point origin) override;

 private:
  int GetColumnWidth(int column) const;

  const bool hasVerticalDivider_;
  Gui::Owned<Gui::Window> divider_;
};

/// Leaves the controls where their descriptions put them.
class CDummyLayout final : public ILayoutManager {
 public:
  explicit CDummyLayout(IApplicationViewLayout& view) : ILayoutManager(view) {}
  void DoLayout(Gui::Point origin) override;

 private:
  Gui::Size extent_;
};

class CLayoutManagerFactory {
 public:
  /// Null for a name that is not exactly one of the three.
  static std::unique_ptr<ILayoutManager> CreateLayoutManager(const Text& name, IApplicationViewLayout& view,
                                                             bool verticalDivider);
};
