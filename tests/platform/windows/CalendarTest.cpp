/*
 * Clicks through the drop-down calendar of a date picker. A day picked there is told after the
 * popup has gone and when the picker already holds the new date, and the picker does not count as
 * having lost the focus. Once read-only, it opens no calendar.
 */
#include <QApplication>
#include <QTableView>
#include <QTest>

#include "tests/platform/windows/WindowsTest.h"

namespace Gui {
namespace {

using CalendarTest = WindowsTest;

TEST_F(CalendarTest, TellsOfAPickedDayOnceItIsClosedAndStaysShutWhenReadOnly) {
  const DatePicker picker = DatePicker::Create(top, {10, 10, 150, 24});
  picker.SetDate({2024, 5, 1});
  std::vector<Date> picked;
  picker.OnPicked([&] {
    EXPECT_FALSE(QApplication::activePopupWidget());
    picked.push_back(picker.GetDate());
  });
  picker.OnKillFocus([](FocusLoss) { ADD_FAILURE() << "the calendar took the focus"; });
  ASSERT_TRUE(User::Click(picker));
  QWidget* const field = QApplication::focusWidget();
  const auto open = [&] {
    // The click lands 8 pixels from the right edge at half height, since a click in the text would
    // not ask for the calendar.
    QTest::mouseClick(field, Qt::LeftButton, {}, {field->width() - 8, field->height() / 2});
    return QApplication::activePopupWidget();
  };

  const QWidget* const calendar = open();
  ASSERT_TRUE(calendar);
  QTest::mouseClick(calendar->findChild<QTableView*>()->viewport(), Qt::LeftButton);
  EXPECT_THAT(picked, testing::ElementsAre(testing::AllOf(picker.GetDate(), testing::Ne(Date{2024, 5, 1}))));

  picker.SetReadOnly(true);
  EXPECT_FALSE(open());
  // The handler fails the test on a call, so it goes before teardown can take the focus.
  picker.OnKillFocus({});
}

}  // namespace
}  // namespace Gui
