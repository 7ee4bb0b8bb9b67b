#pragma once

#include "frame/Functions.h"
#include "platform/windows/IEmbeddedControl.h"

namespace StandIn {

/// Holds the real controls of a frame's DTM, one for each function, whose name is its invoke id. They lie on top of
/// each other, and only the one in front is shown. The journal gets "online opened", "online does not open", "online
/// closed" and "online stays open". The thread needs a Gui::Application.
class ControlHost final : public IControlHost {
 public:
  static constexpr Gui::Size kSize{1280, 800};

  /// The controls fill the desk; without one, a top-level window that is there while one of them is.
  explicit ControlHost(Frame& frame, const Gui::Window& desk = {});
  ~ControlHost();
  ControlHost(const ControlHost&) = delete;
  ControlHost& operator=(const ControlHost&) = delete;

  /// Makes a control: the one that is registered, if nobody changes it.
  std::function<ComPtr<IUnknown>(const Text& progId)> createControl;
  /// Another control is in front, or one came or went.
  std::function<void()> onChanged;

  // What the user does in the frame. Each first leaves the field that he was typing in.

  /// Opens the control of "online", "offline", "observe" or "about", or brings it to the front. False when it does not
  /// start; raises RunError when there is no such control.
  bool Show(const Text& name);
  /// False when it stays open, or was not.
  bool Dismiss(const Text& name);
  /// What he has typed counts.
  void LeaveField() const;

  bool IsOpen(const Text& name) const override { return Find(name) != nullptr; }
  bool Open(const Text& functionCall) override;
  bool Close(const Text& name) override;
  bool CloseAll() override;
  /// The end for all: a control that refuses it is taken away all the same.
  void Clear();

  /// In the order of their opening.
  std::vector<Function> OpenFunctions() const;
  /// Of the control in front; empty when none is open.
  Text FrontName() const { return front_ ? front_->function.name : Text(); }
  Gui::Window Front() const { return front_ ? front_->window : Gui::Window(); }

 private:
  struct Hosted {
    Function function;
    ComPtr<IDtmActiveXControl> control;
    ComPtr<IEmbeddedControl> embedded;
    ComPtr<IUnknown> dtm;
    Gui::Window window;
    Gui::Window focus;  ///< while another control is in front
    /// Inside Init or PrepareToRelease, which serve calls when they wait or ask.
    bool isCalled = false;
  };
  using HostedPtr = std::shared_ptr<Hosted>;

  HostedPtr Find(const Text& name) const;
  bool Start(const Function& function);
  HostedPtr Create(const Function& function);
  void BringToFront(const HostedPtr& hosted);
  void Remove(const HostedPtr& hosted);
  void Fit() const;

  Frame& frame_;
  Gui::Window desk_;
  Gui::Owned<Gui::Window> ownDesk_;
  std::vector<HostedPtr> controls_;
  HostedPtr front_;
};

}  // namespace StandIn
