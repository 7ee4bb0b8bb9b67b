/*
 * Reads a local HTML file into a QTextBrowser and decides whether a followed link stays in this
 * view or goes to the newWindow callback. Clicks and the Return key meet in Follow, which resolves
 * the link against the current page. Local targets go on to Navigate, which the program's own
 * calls enter too, and there the beforeNavigate callback can refuse before anything has changed.
 */
#include "platform/windows/Browser.h"

#include <QFileInfo>
#include <QTextBlock>
#include <QTextBrowser>

#include "platform/text/Paths.h"
#include "platform/windows/detail/WindowData.h"

namespace Gui {

namespace {

constexpr int kPageMargin = 20;

struct BrowserData : Window::Data {
  explicit BrowserData(QWidget* parent) : Data(new QTextBrowser(parent)) {
    // Qt then still reports a clicked link but does not load it itself, so a click cannot get
    // round Navigate and its callback.
    View().setOpenLinks(false);
    View().setContextMenuPolicy(Qt::NoContextMenu);
    View().setTextInteractionFlags(Qt::LinksAccessibleByMouse);
    View().setFrameShape(QFrame::NoFrame);
    View().document()->setDocumentMargin(kPageMargin);
    QObject::connect(&View(), &QTextBrowser::anchorClicked, widget, [this](const QUrl& link) { Follow(link); });
    TakeKeys();
    tabKey = [this](bool backwards) { return SelectNextLink(backwards); };
  }

  QTextBrowser& View() const { return *static_cast<QTextBrowser*>(widget); }

  void Navigate(const Text& address) {
    // Without a callback the page is let through. The callback may end this window, so alive is
    // looked at after it. A refusal leaves the page as it was, and with it the base for relative
    // links.
    if ((beforeNavigate && !beforeNavigate(address)) || !alive) return;
    const QFileInfo file(NativePath(address));
    page = QUrl::fromLocalFile(file.absoluteFilePath());
    // Relative picture names are looked up beside the page, so the folder is set before the HTML
    // comes in.
    View().setSearchPaths({file.absolutePath()});
    View().setHtml(ToQt(Text::FromUtf8(ReadWholeFile(address).value_or(""))));
  }

  void Follow(const QUrl& link) {
    const QUrl target = page.resolved(link);
    // A file address that names a host counts as foreign too. On /docs/a.html the link b.html#x
    // resolves to /docs/b.html#x and stays here.
    if (!target.isLocalFile() || !target.host().isEmpty())
      return newWindow(FromQt(target.toString(QUrl::FullyEncoded)));
    Navigate(FromQt(target.toLocalFile() + (target.hasFragment() ? u'#' + target.fragment() : QString())));
  }

  /// Return follows a selected link. Behind the last one the key goes on to the next window.
  bool SelectNextLink(bool backwards) {
    std::vector<QTextFragment> links;
    for (QTextBlock block = View().document()->begin(); block.isValid(); block = block.next()) {
      for (auto piece = block.begin(); !piece.atEnd(); ++piece) {
        if (!piece.fragment().charFormat().anchorHref().isEmpty()) links.push_back(piece.fragment());
      }
    }
    if (backwards) std::ranges::reverse(links);
    QTextCursor cursor = View().textCursor();
    // With links at 10, 40 and 70 and the one at 40 selected, forwards finds 70; backwards the
    // list is 70, 40, 10 and the first below 40 is 10. Without a selection the first of the list
    // is taken.
    const auto next = std::ranges::find_if(links, [&](const QTextFragment& link) {
      if (!cursor.hasSelection()) return true;
      return backwards ? link.position() < cursor.selectionStart() : link.position() > cursor.selectionStart();
    });
    cursor.clearSelection();
    if (next != links.end()) {
      // The position must end up behind the link: Entered asks for the format of the character
      // before it, which is then the link's last.
      cursor.setPosition(next->position());
      cursor.setPosition(next->position() + next->length(), QTextCursor::KeepAnchor);
    }
    // When no link was left this stores an empty selection, so the next round starts at the
    // outermost link again.
    View().setTextCursor(cursor);
    return next != links.end();
  }

  void Entered() override {
    const QTextCursor cursor = View().textCursor();
    if (cursor.hasSelection()) Follow(cursor.charFormat().anchorHref());
  }

  Text GetText() const override {
    // Pictures stand in the plain text as replacement characters; they go, and runs of white space
    // shrink to one blank.
    return FromQt(View().toPlainText().remove(QChar::ObjectReplacementCharacter).simplified());
  }

  /// The page, and each picture of it that could be loaded.
  void Describe(std::vector<Thing>& things) override {
    things.emplace_back(AsThing(u"page")).text = GetText();
    for (const QTextFormat& format : View().document()->allFormats()) {
      if (!format.isImageFormat()) continue;
      const QString source = format.toImageFormat().name();
      if (View().document()->resource(QTextDocument::ImageResource, source).isNull()) continue;
      Thing& picture = things.emplace_back();
      picture.kind = u"picture";
      picture.name = u"-";
      picture.text = FromQt(source);
      picture.window = Handle();
    }
  }

  QUrl page;
  Slot<bool(const Text&)> beforeNavigate{this};
  Slot<void(const Text&)> newWindow{this};
};

}  // namespace

Browser Browser::Create(const Window& parent, const Rect& rect) { return Browser(Make<BrowserData>(parent, rect)); }

void Browser::Navigate(const Text& address) const {
  if (BrowserData* data = As<BrowserData>(*this)) data->Navigate(address);
}

void Browser::OnBeforeNavigate(std::function<bool(const Text&)> callback) const {
  Connect(*this, &BrowserData::beforeNavigate, std::move(callback));
}

void Browser::OnNewWindow(std::function<void(const Text&)> callback) const {
  Connect(*this, &BrowserData::newWindow, std::move(callback));
}

}  // namespace Gui
