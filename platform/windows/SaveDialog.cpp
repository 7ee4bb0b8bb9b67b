#include "platform/windows/SaveDialog.h"

#include <QFileDialog>
#include <QFileInfo>
#include <QMessageBox>
#include <QPointer>
#include <QStandardPaths>
#include <QTimer>

#include "platform/text/Paths.h"
#include "platform/windows/detail/Conversions.h"
#include "platform/windows/detail/WindowData.h"

namespace Gui {

namespace {

SaveDialogStandIn::Answer standIn;

QWidget* TopOf(const Window& window) { return window.Get()->widget->window(); }

/// Runs a dialog, and deletes it unless it went with its parent meanwhile. Gives what "take" reads off it, if it was
/// not cancelled.
template <typename Dialog, typename Take>
auto RunModal(Dialog* created, const Window& owner, Take take) {
  // The dialog is a child of the owner's top window and may be deleted with it during exec; this
  // pointer then becomes null.
  const QPointer<Dialog> dialog(created);
  // A window tells nobody of its end.
  auto* const watch = new QTimer(dialog);
  QObject::connect(watch, &QTimer::timeout, dialog, [&] {
    if (!owner) dialog->reject();
  });
  watch->start(200);
  // The dialog and the owner are checked after exec, as either may have ended within it. Otherwise
  // the answer is a default one: an empty path, or false.
  const bool isAnswered = dialog->exec() != QDialog::Rejected && dialog && owner;
  const auto answer = isAnswered ? take(*dialog) : decltype(take(*dialog))();
  delete dialog;
  return answer;
}

bool Confirm(const QFileInfo& file, const Window& owner) {
  const QString question = file.exists() ? QStringLiteral("%1 already exists.\nDo you want to replace it?")
                                         : QStringLiteral("%1 does not exist.\nDo you want to create it?");
  auto* const box = new QMessageBox(QMessageBox::Question, QStringLiteral("Save As"), question.arg(file.fileName()),
                                    QMessageBox::Yes | QMessageBox::No, TopOf(owner));
  // A file name may contain characters that would otherwise be read as markup.
  box->setTextFormat(Qt::PlainText);
  // The Enter key alone creates a new file, but does not replace an existing one.
  box->setDefaultButton(file.exists() ? QMessageBox::No : QMessageBox::Yes);
  return RunModal(box, owner, [](QMessageBox& answered) { return answered.result() == QMessageBox::Yes; });
}

}  // namespace

Text DocumentsFolder() { return QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation).toStdU16String(); }

Text SaveDialog::Run(const Window& owner) const {
  if (standIn) return SaveDialogStandIn::Answer(standIn)(*this);
  QString startFolder = QString::fromStdString(NativePath(folder).string());
  if (!QFileInfo(startFolder).isDir()) startFolder = QDir::homePath();
  QString startName = ToQt(name);
  while (owner) {
    auto* const dialog = new QFileDialog(TopOf(owner), QStringLiteral("Save As"), startFolder, ToQt(filter));
    dialog->setAcceptMode(QFileDialog::AcceptSave);
    dialog->setOption(QFileDialog::DontConfirmOverwrite);  // asked below, when the name has its extension
    dialog->setDefaultSuffix(ToQt(extension));
    dialog->selectFile(startName);
    const QString path = RunModal(dialog, owner, [](QFileDialog& chosen) { return chosen.selectedFiles().value(0); });
    // Empty after cancelling and also when the owner has gone, so Confirm is reached only with a
    // live owner.
    if (path.isEmpty()) break;
    const QFileInfo file(path);
    if (Confirm(file, owner)) return path.toStdU16String();
    // Refused, so the next dialog opens in the same folder with the same name.
    startFolder = file.absolutePath();
    startName = file.fileName();
  }
  return {};
}

SaveDialogStandIn::SaveDialogStandIn(Answer answer) : before_(std::exchange(standIn, std::move(answer))) {}

SaveDialogStandIn::~SaveDialogStandIn() { standIn = std::move(before_); }

}  // namespace Gui
