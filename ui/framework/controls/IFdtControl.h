#pragma once

#include "platform/windows/Window.h"
#include "platform/xml/Xml.h"
#include "ui/framework/model/States.h"

class IApplicationView;
class IUIController;

/// A control, as a layout manager sees it. Places are those in the view's content, however far it is scrolled.
class ILayoutItem {
 public:
  virtual ~ILayoutItem() = default;

  /// Of the rectangle around all its windows.
  virtual Gui::Size GetSize() const = 0;
  virtual Gui::Point GetPosition() const = 0;
  virtual void SetPosition(Gui::Point place) = 0;
  /// Right after a layout has moved it.
  virtual void OnLayoutDone() {}
  /// The width of the column that it stands in.
  virtual void SetLabelWidth(int /*width*/) {}

  /// Neighbours of one group share a row; 0 is none.
  int GetGroup() const { return group_; }
  void SetGroup(int group) { group_ = group; }
  bool IsNewRow() const { return newRow_; }
  void SetNewRow(bool newRow) { newRow_ = newRow; }
  int GetColumn() const { return column_; }
  void SetColumn(int column) { column_ = column; }

 private:
  int group_ = 0;
  bool newRow_ = true;
  int column_ = 0;
};

/// Shows one parameter in a view, which owns it. Deleting it destroys the windows that it has made.
class IFdtControl : public ILayoutItem {
 public:
  /// Makes the windows, as children of the view's.
  virtual void Create() = 0;
  virtual void Destroy() = 0;
  virtual void SetLabel(const Text& label) = 0;
  /// The name of its element in a layout description.
  virtual Text GetTypeName() const = 0;
  virtual std::uint32_t GetControlId() const = 0;
  /// Links it to its ControlData element. A control without one gets no data.
  virtual Text GetTag() const = 0;
  virtual void SetViewId(ViewId /*viewId*/) {}

  virtual void UpdateData(const XmlNode& /*controlData*/) {}
  /// The right to write may have changed.
  virtual void UpdateEditState() {}
  virtual StatusLevel GetStatusLevel() const = 0;
  /// See InputLevelOf.
  virtual StatusLevel GetInputLevel() const = 0;
  virtual bool GetShowInstanceDatasetIcon() const { return false; }
  virtual void SetShowInstanceDatasetIcon(bool /*show*/) {}

  // For the placeholder of a custom dialog. A view calls them on all its controls: the first three when it is
  // activated, in this order, the fourth when it is deactivated, the last before its window goes.
  virtual void AttachToView(IApplicationView& /*view*/) {}
  virtual void UpdatePosition() {}
  virtual void ActivateDialog() {}
  virtual void DeactivateDialog() {}
  virtual void SetOwnerWindow(const Gui::Window& /*owner*/) {}
  virtual bool IsCustomDialogControl() const { return false; }
};

/// Builds the controls whose types the framework's factory does not know.
class ICustomFdtControlFactory {
 public:
  virtual ~ICustomFdtControlFactory() = default;
  /// Null for an element that it does not know either.
  virtual std::unique_ptr<IFdtControl> CreateControl(const XmlNode& element, IApplicationView& view,
                                                     IUIController& controller) = 0;
};

/// The label width of the controls that are made now. A view that measures its labels changes it for its own.
inline int DefaultLabelWidth = 100;
