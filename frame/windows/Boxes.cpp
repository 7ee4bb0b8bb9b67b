/*
 * Puts the frame's small windows over its main one. Ask and Confirm wait in exec() for an answer,
 * while Tell and Show return at once and keep one window each. Those two are held by QPointers,
 * which turn null when Qt deletes the window. Tell gathers its errors in a list, which lasts as
 * long as its box stays visible.
 */
#include "frame/windows/Boxes.h"

#include <QDialogButtonBox>
#include <QMessageBox>
#include <QPushButton>
#include <QTextBrowser>
#include <QVBoxLayout>

#include "platform/xml/Xml.h"

namespace StandIn {

namespace {

/// A set of buttons is named by all its words: "buttonsYesNoCancel". They stand here as in the box, from the left.
constexpr std::pair<const char16_t*, QMessageBox::StandardButton> kButtons[] = {
    {u"Yes", QMessageBox::Yes},       {u"Ok", QMessageBox::Ok}, {u"Retry", QMessageBox::Retry},
    {u"Ignore", QMessageBox::Ignore}, {u"No", QMessageBox::No}, {u"Abort", QMessageBox::Abort},
    {u"Cancel", QMessageBox::Cancel}};

// A type that is not listed, or a missing one, gets the information icon.
QMessageBox::Icon IconOf(const Text& type) {
  if (type == u"messageQuestion") return QMessageBox::Question;
  if (type == u"messageExclamation") return QMessageBox::Warning;
  return type == u"messageStop" ? QMessageBox::Critical : QMessageBox::Information;
}

}  // namespace

Text Boxes::Ask(const Text& userMessage) try {
  const XmlNode message = XmlDocument::Parse(userMessage).SelectSingleNode(u"//FDTUserMessage");
  if (!message) return {};
  QStringList lines;
  for (const XmlNode& line : message.SelectNodes(u"TextLine")) lines << AsString(line.GetAttribute(u"fdt:string"));
  QMessageBox box(IconOf(message.GetAttribute(u"messageType")), AsString(message.GetAttribute(u"title")),
                  lines.join('\n'), QMessageBox::NoButton, &parent_);
  box.setTextFormat(Qt::PlainText);
  for (const auto& [word, button] : kButtons) {
    // Looks for each word inside the name: "buttonsYesNoCancel" contains Yes, No and Cancel, so
    // three buttons are added.
    if (message.GetAttribute(u"messageButtons").find(word) != Text::npos) box.addButton(button);
  }
  // A second pass, as the default and the tab order need buttons that exist. Each button is linked
  // to the one before it, so Tab walks them in the order of the table.
  QWidget* before = nullptr;
  for (const auto& [word, button] : kButtons) {
    if (!box.button(button)) continue;
    if (message.GetAttribute(u"messageDefault").ends_with(word)) box.setDefaultButton(button);
    if (before) QWidget::setTabOrder(before, box.button(button));
    before = box.button(button);
  }
  const int pressed = box.exec();
  for (const auto& [word, button] : kButtons) {
    if (pressed == button) return Text(u"button") + word;
  }
  return u"nobutton";
} catch (const XmlParseError&) {
  return {};
}

bool Boxes::Confirm(const QString& question, const QString& action) {
  QMessageBox box(QMessageBox::Warning, parent_.windowTitle(), question, QMessageBox::NoButton, &parent_);
  box.setTextFormat(Qt::PlainText);
  // This button has no standard value that exec() could return, so the answer is read from
  // clickedButton() below.
  const QAbstractButton* const confirms = box.addButton(action, QMessageBox::DestructiveRole);
  // Both Enter and Escape lead to "Stay", so a hasty key does not confirm.
  box.setDefaultButton(box.addButton("Stay", QMessageBox::RejectRole));
  box.exec();
  return box.clickedButton() == confirms;
}

void Boxes::Tell(const Text& error) {
  constexpr std::size_t kMostErrors = 5;
  if (!errorBox_) {
    errorBox_ = new QMessageBox(QMessageBox::Warning, "Message", {}, QMessageBox::Ok, &parent_);
    errorBox_->setTextFormat(Qt::PlainText);
    errorBox_->setModal(false);
  }
  // A box that was closed counts as read, so its list starts anew. errorCount_ goes on, so that a
  // caller can compare it before and after some work.
  if (!errorBox_->isVisible()) {
    errors_.clear();
    hasDroppedErrors_ = false;
  }
  ++errorCount_;
  // An error that is told again moves to the end: A, B, A shows B, A, while the count rises by
  // three.
  std::erase(errors_, error);
  errors_.push_back(error);
  // With five shown, a sixth different one pushes out the oldest.
  if (errors_.size() > kMostErrors) {
    errors_.erase(errors_.begin());
    hasDroppedErrors_ = true;
  }
  QStringList paragraphs;
  if (hasDroppedErrors_) paragraphs << "(Earlier messages are left out.)";
  for (const Text& shown : errors_) paragraphs << AsString(shown);
  errorBox_->setText(paragraphs.join("\n\n"));
  errorBox_->show();
}

void Boxes::WaitUntilErrorsAreRead() {
  if (!errorBox_ || !errorBox_->isVisible()) return;
  errorBox_->hide();  // a box that is shown does not become modal
  errorBox_->exec();
}

void Boxes::Show(const Printout& printout) {
  // Deleting a null pointer does nothing, so this also holds for the first printout and for one
  // that was closed.
  delete printout_;
  printout_ = new QDialog(&parent_);
  printout_->setAttribute(Qt::WA_DeleteOnClose);
  printout_->setWindowTitle("Printout: " + AsString(printout.title));
  auto* const page = new QTextBrowser;
  page->document()->setDocumentMargin(20);
  page->setHtml(AsString(printout.html));
  auto* const buttons = new QDialogButtonBox(QDialogButtonBox::Close);
  QObject::connect(buttons, &QDialogButtonBox::rejected, printout_, &QDialog::close);
  auto* const layout = new QVBoxLayout(printout_);
  layout->addWidget(page);
  layout->addWidget(buttons);
  constexpr QSize kPage(720, 760), kMargin(40, 60);
  // Over a parent of 800 x 600 the page gets 720 x 540: its own width, and the parent's height
  // less 60.
  printout_->resize(kPage.boundedTo(parent_.size() - kMargin));
  printout_->show();
  // That its values are not the device's was said a moment ago, and would lie under it.
  if (errorBox_ && errorBox_->isVisible()) errorBox_->raise();
}

}  // namespace StandIn
