/*
 * Turns names and captions into things on the screen and works them through Gui::User. Lookups
 * start from a fresh Screen() or from the tree's entries, so nothing found is kept from one call
 * to the next. FindFirst ranks the candidates by an ordered list of tests, FindField also accepts
 * things that merely show a value, and the two tree functions search entries by name or by
 * caption. Whatever is not found, or cannot be worked, ends in a RunError with code 2 that names
 * what was wanted.
 */
#include "frame/windows/SimulatedUser.h"

#include <algorithm>
#include <ranges>

#include "frame/Journal.h"
#include "platform/text/Format.h"

namespace StandIn {

namespace {

using Gui::Thing;

void Require(bool isThere, const Text& wanted) {
  if (!isThere) throw RunError(2, u"not on the screen: " + wanted);
}

// Goes depth first: an entry is tested before what lies below it, and its whole branch before its
// next sibling, so the first of several equal names in that order wins. kNoItem as the parent
// stands for the top of the tree; as the result it means not found.
Gui::TreeItem FindByName(const Gui::Tree& tree, Gui::TreeItem parent, const Text& name) {
  for (const Gui::TreeItem item : tree.ChildrenOf(parent)) {
    if (tree.NameOf(item) == name) return item;
    if (const Gui::TreeItem below = FindByName(tree, item, name)) return below;
  }
  return Gui::kNoItem;
}

// Looks at direct children only. An equal caption wins over an earlier one that merely starts
// alike: for "Segment 1", with the children "Segment 10" and "Segment 1", the second is returned.
// Without an equal one it is the first that fits.
Gui::TreeItem FindByCaption(const Gui::Tree& tree, Gui::TreeItem parent, std::u16string_view start) {
  Gui::TreeItem found = Gui::kNoItem;
  for (const Gui::TreeItem item : tree.ChildrenOf(parent)) {
    const Text caption = tree.TextOf(item);
    if (caption == start) return item;
    if (!found && caption.starts_with(start)) found = item;
  }
  return found;
}

}  // namespace

// The outer loop runs over the tests, so their order counts for more than the order on the screen:
// a thing that passes the first test wins over an earlier one that passes only the second. All
// tests see the same snapshot.
Thing SimulatedUser::FindFirst(const Text& wanted, std::initializer_list<Test> tests) const {
  const std::vector<Thing> things = Screen();
  for (const Test& test : tests) {
    if (const auto found = std::ranges::find_if(things, test); found != things.end()) return *found;
  }
  throw RunError(2, u"not on the screen: " + wanted);
}

Thing SimulatedUser::Find(const Text& kind, const Text& name) const {
  // A dialog's field goes by its parameter, and also by its id in the template.
  const auto hasId = [&](const Thing& thing) {
    // Compared as text, so "20" fits the id 20 but "020" does not.
    return thing.window.Id() > 0 && Format(u"%d", thing.window.Id()) == name;
  };
  return FindFirst(kind + u" " + name, {[&](const Thing& thing) { return thing.kind == kind && thing.name == name; },
                                        [&](const Thing& thing) { return thing.kind == kind && hasId(thing); }});
}

// The tree is known by its entries: the window of the first one is taken, so a tree that shows
// none is not found.
Gui::Tree SimulatedUser::FindTree() const {
  return Gui::Tree(FindFirst(u"a tree", {[](const Thing& thing) { return thing.kind == u"entry"; }}).window);
}

void SimulatedUser::SelectView(const Text& viewId) const {
  const Gui::Tree tree = FindTree();
  const Gui::TreeItem item = FindByName(tree, Gui::kNoItem, viewId);
  // The test of item comes first, so that ClickEntry is not called without an entry.
  Require(item && Gui::User::ClickEntry(tree, item), u"entry " + viewId);
}

void SimulatedUser::SelectPath(const Text& path) const {
  const Gui::Tree tree = FindTree();
  const std::vector<Gui::TreeItem> top = tree.ChildrenOf(Gui::kNoItem);
  // A single top entry is the root and is left out of the path. With several or none, the first
  // step is looked for at the top itself.
  Gui::TreeItem item = top.size() == 1 ? top.front() : Gui::kNoItem;
  for (const auto step : std::views::split(path.view(), u'/')) {
    item = FindByCaption(tree, item, {step.begin(), step.end()});
    // This has to stop the walk at once, because kNoItem as the next parent would start again at
    // the top of the tree.
    Require(item, u"entry " + Printed(path));
  }
  Require(Gui::User::ClickEntry(tree, item), u"entry " + Printed(path));
}

void SimulatedUser::ChooseTab(const Text& text) const {
  const Text wanted = u"tab " + Printed(text);
  const Thing tab = FindFirst(wanted, {[&](const Thing& thing) { return thing.kind == u"tab" && thing.text == text; }});
  Require(Gui::User::ClickTab(tab.window, static_cast<int>(tab.part)), wanted);
}

void SimulatedUser::ClickText(const Text& text) const {
  const Text wanted = u"button or link " + Printed(text);
  // Buttons come before links, and within each the text before the tooltip, so a button with the
  // tooltip "Help" wins over a link with the text "Help". Entries and tabs do not count as links;
  // SelectView, SelectPath and ChooseTab work those.
  const auto isButton = [](const Thing& thing) { return thing.kind == u"button"; };
  const auto isLink = [](const Thing& thing) {
    return thing.clickable && thing.kind != u"entry" && thing.kind != u"tab";
  };
  const Thing target = FindFirst(wanted, {[&](const Thing& thing) { return isButton(thing) && thing.text == text; },
                                          [&](const Thing& thing) { return isButton(thing) && thing.tip == text; },
                                          [&](const Thing& thing) { return isLink(thing) && thing.text == text; },
                                          [&](const Thing& thing) { return isLink(thing) && thing.tip == text; }});
  Require(Gui::User::Click(target.window), wanted);
}

void SimulatedUser::ClickField(const Text& name) const {
  const Text wanted = u"button or icon " + name;
  // Several things may share a name, so the tests below rank them: a button, an icon that can be
  // clicked, anything else clickable except a tree entry, and last an icon that cannot be.
  const auto is = [&](const Thing& thing, const char16_t* kind) { return thing.name == name && thing.kind == kind; };
  // An icon that leads nowhere just now takes the click as a disabled button does.
  const Thing target = FindFirst(
      wanted, {[&](const Thing& thing) { return is(thing, u"button"); },
               [&](const Thing& thing) { return is(thing, u"icon") && thing.clickable; },
               [&](const Thing& thing) { return thing.name == name && thing.clickable && thing.kind != u"entry"; },
               [&](const Thing& thing) { return is(thing, u"icon"); }});
  Require(Gui::User::Click(target.window), wanted);
}

Thing SimulatedUser::FindField(const Text& kind, const Text& name) const {
  // Says what may take the place of the wanted kind. An edit or list that can still be changed
  // does not qualify, so typing into a working list is an error and not a silent click.
  const auto onlyShows = [](const Thing& thing) {
    if (thing.kind == u"edit" || thing.kind == u"list") return thing.readOnly || thing.disabled;
    return thing.kind == u"display" || thing.kind == u"led" || thing.kind == u"gauge";
  };
  std::optional<Thing> shown;
  for (const Thing& thing : Screen()) {
    // A thing of the wanted kind ends the search even when a display of the same name came before
    // it.
    if (thing.name == name && thing.kind == kind) return thing;
    if (thing.name == name && !shown && onlyShows(thing)) shown = thing;
  }
  // Find looks once more, now also by window id, and raises the error if that fails too. A thing
  // that only shows the value therefore goes before a match by id.
  return shown ? *shown : Find(kind, name);
}

void SimulatedUser::Type(const Text& name, const Text& text) const {
  Require(Gui::User::Type(FindField(u"edit", name).window, text), u"edit " + name);
}

void SimulatedUser::Pick(const Text& name, const Text& entry) const {
  const Thing field = FindField(u"list", name);
  // Any other kind comes from FindField's second choice. It has no entries to choose from, so it
  // just gets the click.
  Require(field.kind == u"list" ? Gui::User::Pick(field.window, entry) : Gui::User::Click(field.window),
          Printed(entry) + u" in list " + name);
}

void SimulatedUser::Press(const Text& key) const {
  if (!Gui::User::Key(window_, key)) throw RunError(2, u"no such key: " + key);
}

}  // namespace StandIn
