#pragma once

#include "tests/ui/ControlTest.h"
#include "ui/framework/controls/FdtControlFactory.h"

/// For controls that show a value, which have the tag 5 here.
class DisplayTest : public ControlTest {
 protected:
  void Give(const Text& attributes, const Text& content = {}) { Update(Data(attributes, content)); }
  static Text Data(const Text& attributes, const Text& content = {}) {
    return u"<ControlData tag='5' " + attributes + u">" + content + u"</ControlData>";
  }
  static XmlNode Element(const Text& xml) { return XmlDocument::Parse(xml).DocumentElement(); }

  /// A control in an empty view, for a test that asks the object itself.
  template <typename Control = IFdtControl>
  std::unique_ptr<Control> Make(const Text& element) {
    IApplicationView* view = Controller().FindView(1);
    if (!view) view = &ShowView({});
    auto made = CFdtControlFactory::CreateControl(Element(element), *view, Controller(),
                                                  Controller().GetCustomControlFactory());
    return std::unique_ptr<Control>(dynamic_cast<Control*>(made.release()));
  }

  /// The lines of the described screen for all things of a kind, without the kind and the name.
  std::vector<std::string> Shown(const Text& kind) const {
    std::vector<std::string> lines;
    for (const Gui::Thing& thing : All(kind, u"5")) lines.push_back(thing.Line().substr(kind.size() + 3).ToUtf8());
    return lines;
  }
  std::vector<int> Icons() const {
    std::vector<int> numbers;
    for (const Gui::Thing& thing : All(u"icon", u"5")) numbers.push_back(thing.icon.value_or(0));
    return numbers;
  }
};
