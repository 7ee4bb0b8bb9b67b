/*
 * Builds plain Qt counterparts of windows and plots, to measure what making and painting them
 * costs at least. BareWidgets turns a window into a tree of Plans, which copy texts, icons and
 * pictures instead of referring to the model, so the model may be closed before Make. ShowTextsOf
 * needs the widgets that Make has built, and Remove takes them away again. Painting happens while
 * events are processed, so Make, ShowTextsOf and Paint end in AwaitPainting, which throws if no
 * paint event came.
 */
#include "bench/WindowFloors.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <QPushButton>
#include <QScrollBar>
#include <QTabBar>
#include <QTreeWidget>

#include "bench/Comparison.h"
#include "platform/windows/Application.h"
#include "platform/windows/detail/WindowData.h"

namespace {

using MakeWidget = std::function<QWidget*(QWidget* parent)>;

struct Plan {
  MakeWidget make;
  QRect place;
  bool isHidden;
  std::vector<Plan> children = {};
};

MakeWidget PlanTree(const QTreeWidget& model) {
  // clone copies the items below as well. Each tree made later gets clones of its own from this
  // copy, since a tree owns the items added to it.
  const std::shared_ptr<const QTreeWidgetItem> root(model.invisibleRootItem()->clone());
  return [root](QWidget* parent) {
    auto* const tree = new QTreeWidget(parent);
    tree->setHeaderHidden(true);
    tree->setUniformRowHeights(true);
    for (int index = 0; index < root->childCount(); ++index) tree->addTopLevelItem(root->child(index)->clone());
    tree->expandAll();
    return tree;
  };
}

MakeWidget PlanTabs(const QTabBar& model) {
  QStringList texts;
  for (int index = 0; index < model.count(); ++index) texts << model.tabText(index);
  return [texts](QWidget* parent) {
    auto* const tabs = new QTabBar(parent);
    for (const QString& text : texts) tabs->addTab(text);
    return tabs;
  };
}

/// Of those that the window layer paints itself.
MakeWidget PlanLabel(QWidget& model, const QString& text) {
  // A visible model without text is grabbed once, here, so that its own painting is not part of
  // the floor. A hidden one without text becomes an empty label.
  const QPixmap picture = text.isEmpty() && model.isVisible() ? model.grab() : QPixmap();
  return [text, picture](QWidget* parent) {
    auto* const label = new QLabel(parent);
    label->setTextFormat(Qt::PlainText);
    picture.isNull() ? label->setText(text) : label->setPixmap(picture);
    return label;
  };
}

/// Empty for a widget that only holds others. The rest bring their own parts.
MakeWidget PlanStockWidget(QWidget& model) {
  if (const auto* edit = qobject_cast<QLineEdit*>(&model)) {
    return [text = edit->text()](QWidget* parent) { return new QLineEdit(text, parent); };
  }
  if (const auto* button = qobject_cast<QAbstractButton*>(&model)) {
    return
        [icon = button->icon(), text = button->text()](QWidget* parent) { return new QPushButton(icon, text, parent); };
  }
  if (const auto* bar = qobject_cast<QScrollBar*>(&model)) {
    return [way = bar->orientation()](QWidget* parent) { return new QScrollBar(way, parent); };
  }
  if (qobject_cast<QComboBox*>(&model)) return [](QWidget* parent) { return new QComboBox(parent); };
  if (const auto* tree = qobject_cast<QTreeWidget*>(&model)) return PlanTree(*tree);
  if (const auto* tabs = qobject_cast<QTabBar*>(&model)) return PlanTabs(*tabs);
  const Gui::Window::Data* const window = Gui::Window::Data::Of(&model);
  const bool isPainted = dynamic_cast<Gui::PlainWidget*>(&model) && model.children().empty();
  return isPainted ? PlanLabel(model, Gui::ToQt(window->text)) : nullptr;
}

Plan PlanWidget(QWidget& model) {
  Plan plan{PlanStockWidget(model), model.geometry(), model.isHidden()};
  // The descent ends at a stock widget: planning its inner widgets too would make them twice.
  if (plan.make) return plan;
  plan.make = [](QWidget* parent) { return new QWidget(parent); };
  for (QWidget* child : model.findChildren<QWidget*>(Qt::FindDirectChildrenOnly)) {
    plan.children.push_back(PlanWidget(*child));
  }
  return plan;
}

QWidget* Make(const Plan& plan, QWidget* parent) {
  QWidget* const widget = plan.make(parent);
  widget->setGeometry(plan.place);
  if (plan.isHidden) widget->hide();
  for (const Plan& child : plan.children) Make(child, widget);
  return widget;
}

class TopLevel : public QWidget {
 public:
  void Show(QSize size) {
    resize(size);
    show();
    AwaitPainting();
  }
  void AwaitPainting() {
    // Cleared first, so that only a paint event from the processing below counts.
    isPainted_ = false;
    Gui::Application::ProcessEvents();
    Require(isPainted_, "paint a floor");
  }

 protected:
  void paintEvent(QPaintEvent*) override { isPainted_ = true; }

 private:
  bool isPainted_ = false;
};

// Used on the model and on its copy alike, so that an index means the same field in both.
QList<QLineEdit*> FieldsInSight(const QWidget& widget) {
  QList<QLineEdit*> fields = widget.findChildren<QLineEdit*>();
  fields.removeIf([](const QLineEdit* field) { return !field->isVisible(); });
  return fields;
}

}  // namespace

struct BareWidgets::Data {
  Plan plan;
  QStringList texts;  ///< of the fields in sight
  TopLevel top;
  // Also a child of top, so it must stay declared after it: destroyed first, it takes itself off
  // its parent, which would otherwise delete it a second time.
  std::unique_ptr<QWidget> made;
  QList<QLineEdit*> fields;
};

BareWidgets::BareWidgets(const Gui::Window& model) : data_(std::make_unique<Data>()) {
  QWidget& widget = *model.Get()->widget;
  data_->plan = PlanWidget(widget);
  // The model's place within its own parent could push the copy out of the top window, which is
  // only as large as the model.
  data_->plan.place.moveTo(0, 0);
  for (const QLineEdit* field : FieldsInSight(widget)) data_->texts << field->text();
  // Shown and painted empty now, so that Make does not pay for opening the window.
  data_->top.Show(widget.size());
}

BareWidgets::~BareWidgets() = default;

void BareWidgets::Make() {
  data_->made.reset(::Make(data_->plan, &data_->top));
  // A child added to a window that is already shown stays hidden until it is shown itself.
  data_->made->show();
  data_->top.AwaitPainting();
}

void BareWidgets::Remove() {
  // These point to widgets that the next line deletes.
  data_->fields.clear();
  data_->made.reset();
  Gui::Application::ProcessEvents();
}

// At least one text must differ from what is shown, or nothing is painted and the wait throws. The
// other must hold a text for each field here.
void BareWidgets::ShowTextsOf(const BareWidgets& other) {
  if (data_->fields.empty()) data_->fields = FieldsInSight(*data_->made);
  for (qsizetype index = 0; index < data_->fields.size(); ++index) {
    const QString& text = other.data_->texts.at(index);
    if (data_->fields[index]->text() != text) data_->fields[index]->setText(text);
  }
  data_->top.AwaitPainting();
}

struct BarePolylines::Widget : TopLevel {
  void paintEvent(QPaintEvent* event) override {
    // Sets the flag that AwaitPainting checks.
    TopLevel::paintEvent(event);
    QPainter painter(this);
    painter.fillRect(rect(), Qt::white);
    for (const QPolygonF& curve : curves) painter.drawPolyline(curve);
  }
  std::vector<QPolygonF> curves;
};

BarePolylines::BarePolylines(const Gui::Plot& model) : widget_(std::make_unique<Widget>()) {
  const auto [width, height] = model.ClientSize();
  const Gui::Plot::XAxis time = model.GetXAxis();
  const std::vector<Gui::Plot::YAxis> axes = model.YAxes();
  for (const Gui::Plot::Channel& channel : model.Channels()) {
    const Gui::Plot::YAxis& axis = *std::ranges::find(axes, channel.yAxis, &Gui::Plot::YAxis::name);
    QPolygonF& curve = widget_->curves.emplace_back();
    for (const Gui::Plot::Sample& sample : model.Samples(channel.name)) {
      // The plot may hold samples from before its visible span; they would land left of the
      // window.
      if (sample.time < time.start) continue;
      // Scales to the window, where y grows downwards. With a start of 100, a span of 50 and a
      // width of 200, time 150 lands at x = 200; a value at the start of its axis lands on the
      // bottom edge.
      curve << QPointF((sample.time - time.start) / time.span * width,
                       (1 - (sample.value - axis.start) / axis.span) * height);
    }
  }
  // The paint event fills the whole area itself, so Qt need not erase the background first, which
  // would count as work.
  widget_->setAttribute(Qt::WA_OpaquePaintEvent);
  widget_->Show({width, height});
}

BarePolylines::~BarePolylines() = default;

void BarePolylines::Paint() {
  widget_->update();
  widget_->AwaitPainting();
}
