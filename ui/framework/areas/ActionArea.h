/*
 * Declares the bar of action buttons that the frame places and clients fill through IActionArea.
 * Clients know a button by its id, which is also the id of the action event its click fires, so
 * ids must differ within the bar.
 */
#pragma once

#include "platform/windows/Widgets.h"
#include "ui/framework/areas/FrameArea.h"
#include "ui/framework/model/Areas.h"

/// Looks like the default button while it has the focus, and Return then clicks it.
using CAtlButtonBase = Gui::Button;

class CActionArea final : public CFrameArea, public IActionArea {
 public:
  explicit CActionArea(IUIController& controller);
  void Create(const Gui::Window& parent) override;

  bool AddButton(int id, const Text& label, Side side = Side::Right, bool fitToText = false) override;
  bool AddButton(int id, const Text& label, Side side, const Gui::Rect& rect) override;
  bool RemoveButton(int id) override;
  // Does no layout; the next change or resize does it.
  void RemoveAllButtons() override { entries_.clear(); }
  bool SetButtonText(int id, const Text& label) override;
  void EnableButton(int id, bool enable) override { FindButton(id).Enable(enable); }
  void EnableAllButtons(bool enable) override;
  void ShowHelpButton(bool show) override;
  bool SetImage(const Text& path) override;
  void SetInfoText(const Text& text, const Gui::Font& font, Gui::Color color) override;

 private:
  // The position in the vector is the order on screen for both sides.
  struct ActionEntry {
    int id;
    Side side;
    Gui::Owned<CAtlButtonBase> button;
  };

  // Empty when no button has the id.
  Gui::Window FindButton(int id) const;
  void Fire(int actionId);
  void RecalcLayout();

  std::vector<ActionEntry> entries_;
  Gui::Picture help_;
  /// At most one of the two is shown.
  Gui::Picture infoPicture_;
  Gui::Label infoText_;
  // Measured when the text is set, with the small margin included; zero stands for no text.
  int infoTextWidth_ = 0;
};
