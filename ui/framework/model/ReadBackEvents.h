/*
 * Lets a control ask the edit model for its current value. The raiser builds an event that names
 * the control, the model fills in the answer through the setters, and the raiser reads it from the
 * same object afterwards. CGetEvent holds what all kinds share, and each derived class adds the
 * value itself.
 */
#pragma once

#include "ui/framework/model/UIEvents.h"

/// The twins of the set events: they name a control, and the edit model fills in its value. They have no handlers; a
/// model that answers one tells it by its kind in HandleEvent.
class CGetEvent : public CUIEventBase {
 public:
  // HandleEvent of CEditModelBase ends here and reports the event as unhandled. A model that wants
  // to answer must override it, test GetKind and cast to the class of that kind.
  bool Accept(IUIEventCallback&) override { return false; }

  ViewId GetViewId() const { return source_.viewId; }
  std::uint32_t GetControlId() const { return source_.controlId; }
  const Text& GetTag() const { return source_.tag; }
  void SetValid(bool valid) { isValid_ = valid; }
  bool IsValid() const { return isValid_; }
  void SetShowInstanceDatasetIcon(bool show) { source_.showInstanceDatasetIcon = show; }
  bool GetShowInstanceDatasetIcon() const { return source_.showInstanceDatasetIcon; }
  // Has to be called on its own: the setters of values do not mark the event as answered.
  void SetAnswered() { isAnswered_ = true; }
  bool IsAnswered() const { return isAnswered_; }

 protected:
  CGetEvent(EventKind kind, ViewId viewId, std::uint32_t controlId, const Text& tag)
      : CUIEventBase(kind), source_{viewId, controlId, tag} {}

 private:
  EventSource source_;
  // True from the start, so an event that nobody answered looks valid, too; IsAnswered tells the
  // two apart.
  bool isValid_ = true;
  bool isAnswered_ = false;
};

class CTextDataGetEvent final : public CGetEvent {
 public:
  CTextDataGetEvent(ViewId viewId, std::uint32_t controlId, const Text& tag)
      : CGetEvent(EventKind::TextDataGet, viewId, controlId, tag) {}
  const Text& GetText() const { return text_; }
  void SetText(const Text& text) { text_ = text; }
  const Text& GetAdditionalText() const { return additionalText_; }
  void SetAdditionalText(const Text& text) { additionalText_ = text; }

 private:
  Text text_, additionalText_;
};

class CComboBoxGetEvent final : public CGetEvent {
 public:
  CComboBoxGetEvent(ViewId viewId, std::uint32_t controlId, const Text& tag)
      : CGetEvent(EventKind::ComboBoxGet, viewId, controlId, tag) {}
  CChoiceCollection& GetChoices() { return choices_; }
  // Copies the whole collection, its selected index included, over whatever was there.
  void SetChoices(const CChoiceCollection& choices) {
    choices_ = choices;
    areChoicesSet_ = true;
  }
  /// By SetChoices; a change in place does not count.
  bool AreChoicesSet() const { return areChoicesSet_; }
  const Text& GetAdditionalText() const { return additionalText_; }
  void SetAdditionalText(const Text& text) { additionalText_ = text; }

 private:
  CChoiceCollection choices_;
  bool areChoicesSet_ = false;
  Text additionalText_;
};

class CBitEnumGetEvent final : public CGetEvent {
 public:
  CBitEnumGetEvent(ViewId viewId, std::uint32_t controlId, const Text& tag)
      : CGetEvent(EventKind::BitEnumGet, viewId, controlId, tag) {}
  std::uint32_t GetBitValue() const { return value_; }
  void SetBitValue(std::uint32_t value) { value_ = value; }

 private:
  std::uint32_t value_ = 0;
};

class COptionGetEvent final : public CGetEvent {
 public:
  // Here the raiser brings the choices, and the model can select one in place, as with
  // SelectByTag. A tag that is not among them leaves the selected index at -1.
  COptionGetEvent(ViewId viewId, std::uint32_t controlId, const Text& tag, CChoiceCollection choices)
      : CGetEvent(EventKind::OptionGet, viewId, controlId, tag), choices_(std::move(choices)) {}
  CChoiceCollection& GetChoices() { return choices_; }

 private:
  CChoiceCollection choices_;
};

using CTextDataGetEventImpl = CTextDataGetEvent;
using CComboBoxGetEventImpl = CComboBoxGetEvent;
using CBitEnumGetEventImpl = CBitEnumGetEvent;
using COptionGetEventImpl = COptionGetEvent;
