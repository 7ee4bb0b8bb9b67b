/*
 * Tests the input fields: text, combo box, address and date. The common rule is that limits,
 * filters and change callbacks concern what the user enters, while a value set by the program goes
 * in unfiltered and untold. The tests type, paste and press keys through User and then compare the
 * content with the log of callbacks.
 */
#include "tests/platform/windows/WindowsTest.h"

namespace Gui {
namespace {

using FieldsTest = WindowsTest;
constexpr Rect kPlace{0, 0, 140, 20};

TEST_F(FieldsTest, LimitAndFiltersBindTheUserAlone) {
  const Edit edit = Edit::Create(top, kPlace);
  edit.SetLimit(4);
  edit.SetUpperCase();
  edit.OnChar([](char16_t character) { return character != u'x'; });
  edit.OnChange(Note("change"));
  edit.SetText(u"longer text");
  EXPECT_EQ(edit.GetText(), u"longer text");
  EXPECT_THAT(Told(), IsEmpty());

  // The filter sees "x" before it turns into upper case and drops it. "A", "B", the blank and "C"
  // fill the limit of 4, so "d" is lost, and the four accepted characters give four changes.
  User::Type(edit, u"axb cd");
  EXPECT_EQ(edit.GetText(), u"AB C");
  EXPECT_EQ(Told().size(), 4u);
  // A paste ends at the first line break, whichever kind it is.
  for (const Text line : {u"25\n", u"25\r\n6"}) {
    User::Paste(edit, line);
    EXPECT_EQ(edit.GetText(), u"25");
  }
  // The character filter does not apply to a paste, but the limit and the upper case do: six "x"
  // become four "X".
  User::Paste(edit, u"xxxxxx");
  EXPECT_EQ(edit.GetText(), u"XXXX");
  edit.OnPaste([](const Text& text) { return text.substr(1); });
  User::Paste(edit, u"123");
  EXPECT_EQ(edit.GetText(), u"23");

  EXPECT_TRUE(edit.IsModified());
  edit.SetText(u"23");
  EXPECT_FALSE(edit.IsModified());
  // Setting the text that is already there clears the modified mark but leaves the caret at 2; a
  // different text sends it to the start.
  EXPECT_EQ(edit.Selection(), std::pair(2, 2));
  edit.SetText(u"45");
  EXPECT_EQ(edit.Selection(), std::pair(0, 0));
}

TEST_F(FieldsTest, ReadOnlyAndDisabledFieldsTakeNoText) {
  const Edit locked = Edit::Create(top, kPlace), open = Edit::Create(top, kPlace);
  locked.SetText(u"1");
  locked.SetReadOnly(true);
  locked.OnEnter(Note("enter"));
  for (const Text text : {u"2", u""}) User::Type(locked, text);
  User::Paste(locked, u"3");
  User::Key(top, u"Return");
  EXPECT_THAT(Told(), ElementsAre("enter"));

  locked.SetReadOnly(false);
  locked.Enable(false);
  User::Type(open, u"4");
  EXPECT_TRUE(User::Type(locked, u"5"));
  // The "5" reaches neither field: the disabled one keeps "1" and the one typed into before keeps
  // "4".
  EXPECT_EQ(locked.GetText() + open.GetText(), u"14");
}

TEST_F(FieldsTest, AListTellsEveryChoiceOfTheUserOnce) {
  const ComboBox list = ComboBox::Create(top, {0, 0, 100, 200});
  for (int index = 0; index < 20; ++index) list.Add(Text::FromUtf8(std::to_string(index)), index * 10);
  EXPECT_EQ(list.Selection(), -1);
  list.OnEnter(Note("enter"));
  list.OnChosen([&](bool fromList) {
    EXPECT_FALSE(list.IsOpen());
    told.push_back(list.GetText().ToUtf8() + (fromList ? " list" : " key"));
  });

  list.Select(3);
  // Picking the entry that is already selected is told as well, unlike Select by the program.
  User::Pick(list, u"3");
  User::Pick(list, u"17");
  User::Key(top, u"Down");
  User::OpenList(list);
  // Down moves to 19 in the open list, the first Return takes it and closes the list, and the
  // second reaches OnEnter.
  for (const Text key : {u"Down", u"Return", u"Return"}) User::Key(top, key);
  EXPECT_FALSE(User::Pick(list, u"20"));
  EXPECT_THAT(Told(), ElementsAre("3 list", "17 list", "18 key", "19 list", "enter"));

  list.SetReadOnly(true);
  User::Pick(list, u"1");
  User::Key(top, u"Up");
  // The data is ten times the index, so 190 shows that entry 19 survived the pick and the key.
  EXPECT_EQ(list.DataAt(list.Selection()), 190);
  EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(FieldsTest, AnAddressHasTheFocusAsOne) {
  const AddressEdit address = AddressEdit::Create(top, kPlace);
  const Edit next = Edit::Create(top, kPlace);
  address.OnKillFocus([&](FocusLoss) { told.push_back("lost"); });
  address.OnEnter(Note("enter"));
  EXPECT_TRUE(address.IsBlank());
  User::Type(address, u"1.2.3.4");
  User::Type(address, u"192.268.x0.255");
  User::Paste(address, u"7");
  // The 8 of "268" is refused because it would exceed 255, which leaves 26, and the "x" is
  // dropped. The pasted "7" changes nothing.
  EXPECT_THAT(address.Address(), ElementsAre(192, 26, 0, 255));
  User::Key(top, u"Return");
  User::Key(top, u"Tab");
  EXPECT_TRUE(next.HasFocus());
  // Moving between the numbers was not told as a loss, and a single Tab leaves the address as a
  // whole.
  EXPECT_THAT(Told(), ElementsAre("enter", "lost"));
}

TEST_F(FieldsTest, ADateIsARealDay) {
  const DatePicker picker = DatePicker::Create(top, kPlace);
  picker.OnChange(Note("change"));
  EXPECT_TRUE(picker.SetDate({2024, 2, 29}));
  // 2023 has no 29 February, so the call fails and the earlier date stays.
  EXPECT_FALSE(picker.SetDate({2023, 2, 29}));
  EXPECT_EQ(picker.GetDate(), (Date{2024, 2, 29}));
  picker.SetDate({2024, 3, 1});
  EXPECT_THAT(Told(), IsEmpty());
  User::Type(picker, u"1999-12-31");
  EXPECT_EQ(picker.GetDate(), (Date{1999, 12, 31}));
  EXPECT_THAT(Told(), testing::Contains("change"));
}

}  // namespace
}  // namespace Gui
