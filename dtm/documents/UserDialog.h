#pragma once

#include "dtm/foundation/IContainerServices.h"
#include "interfaces/UserMessages.h"

/// Messages and questions that the frame shows to the user. The calls wait for the user.
class CUserDialog {
 public:
  explicit CUserDialog(IContainerServices& frame) : frame_(frame) {}

  /// Shows a message with the button OK. One that the frame cannot show is lost.
  void ShowDialog(EMessageType type, const Text& title, const Text& message);
  /// Never fails: kAnswerNone when there is no answer.
  EMessageAnswer ShowDialog(EMessageType type, const Text& title, const Text& message, EMessageButtons buttons,
                            EDefaultButton defaultButton) noexcept;

 private:
  /// Gives the frame's answer document.
  Text Show(EMessageType type, const Text& title, const Text& message, EMessageButtons buttons,
            EDefaultButton defaultButton);

  IContainerServices& frame_;
};
