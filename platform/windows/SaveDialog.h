#pragma once

#include "platform/windows/Window.h"

namespace Gui {

/// Where the user keeps his documents; empty when that is not known.
Text DocumentsFolder();

/// Asks the user where to save a file.
struct SaveDialog {
  /// The folder to start in; one that does not exist gives the user's home.
  Text folder;
  /// The name to propose, if any.
  Text name;
  /// The one type of file, with its pattern: "Comma Separated Values (*.csv)".
  Text filter;
  /// Added to a name that has none: "csv".
  Text extension;

  /// The full path, once the user has agreed to replace or to create that file; empty when he cancels. Modal: timers
  /// and posted calls go on meanwhile, and one of them may destroy the owner, which cancels the dialog.
  Text Run(const Window& owner) const;
};

/// While it lives, it answers in the user's place, and no dialog opens. They nest.
class SaveDialogStandIn {
 public:
  using Answer = std::function<Text(const SaveDialog& dialog)>;
  explicit SaveDialogStandIn(Answer answer);
  ~SaveDialogStandIn();
  SaveDialogStandIn(const SaveDialogStandIn&) = delete;
  SaveDialogStandIn& operator=(const SaveDialogStandIn&) = delete;

 private:
  Answer before_;
};

}  // namespace Gui
