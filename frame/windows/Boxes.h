#pragma once

#include <QPointer>
#include <QString>
#include <vector>

#include "frame/Printout.h"

class QDialog;
class QMessageBox;
class QWidget;

namespace StandIn {

inline QString AsString(const Text& text) { return QStringView(text.c_str(), text.size()).toString(); }

/// The small windows of the frame, over its large one.
class Boxes {
 public:
  explicit Boxes(QWidget& parent) : parent_(parent) {}

  /// Shows a user message of the DTM, and waits for the button: "buttonYes". Empty when it is no such document.
  Text Ask(const Text& userMessage);
  /// Waits for the frame's own question. True when the user chooses the action.
  bool Confirm(const QString& question, const QString& action);
  /// Returns at once. There is one box for all errors: until the user closes it, it shows the latest, each once.
  void Tell(const Text& error);
  /// How many it has been told so far.
  int ErrorCount() const { return errorCount_; }
  void WaitUntilErrorsAreRead();
  /// Returns at once. It takes the place of the one before.
  void Show(const Printout& printout);

 private:
  QWidget& parent_;
  QPointer<QMessageBox> errorBox_;
  std::vector<Text> errors_;
  int errorCount_ = 0;
  bool hasDroppedErrors_ = false;
  QPointer<QDialog> printout_;
};

}  // namespace StandIn
