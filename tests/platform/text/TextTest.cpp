/*
 * Checks the UTF-16 class Text, its conversions to and from UTF-8 and ANSI, and the printf-like
 * Format and scanf-like Scan built around it.
 */
#include <gtest/gtest.h>

#include "platform/text/Format.h"
#include "platform/text/Text.h"

TEST(Text, NullIsTheEmptyText) {
  EXPECT_EQ(Text(), u"");
  EXPECT_EQ(Text(static_cast<const char16_t*>(nullptr)), Text(u""));
  EXPECT_STREQ(reinterpret_cast<const char*>(Text().c_str()), "");
}

TEST(Text, CopiesKeepTheirValueWhenOneGrows) {
  Text a = u"ab";
  const Text b = a;
  a += u"c";
  // Source and target are the same text, and in the loop below a view into it; growing must not
  // lose what is still to be copied. The length ends at 6 + 100 * 3 = 306.
  a += a;
  EXPECT_EQ(a, u"abcabc");
  EXPECT_EQ(b, u"ab");
  for (int i = 0; i < 100; ++i) a += a.view().substr(0, 3);
  EXPECT_EQ(a.size(), 306u);
  EXPECT_TRUE(a.ends_with(u"abcabc"));
}

TEST(Text, SortsByCodeUnit) {
  EXPECT_LT(Text(u"B"), Text(u"a"));
  EXPECT_LT(Text(u"Ab"), Text(u"Abc"));
  EXPECT_LT(Text(u"\xD83D\xDE00"), Text(u"\xFF21"));  // a surrogate pair sorts before, although its character is higher
}

TEST(Text, Utf8AnywhereInALongText) {
  // Moves a two-byte and a three-byte character through the offsets 0 to 199, so a conversion that
  // works in blocks meets them at differing places.
  for (std::size_t before = 0; before < 200; ++before) {
    const Text text = Text(before, u'a') + u"\u0100\u20AC" + Text(200 - before, u'b');
    const std::string utf8 = std::string(before, 'a') + "\xC4\x80\xE2\x82\xAC" + std::string(200 - before, 'b');
    EXPECT_EQ(text.ToUtf8(), utf8);
    EXPECT_EQ(Text::FromUtf8(utf8), text);
  }
}

TEST(Text, Utf8AndAnsi) {
  const Text text = u"a\u00E9\u20AC\U0001F600";
  EXPECT_EQ(text.ToUtf8(), "a\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80");
  EXPECT_EQ(Text::FromUtf8(text.ToUtf8()), text);
  // The last character has no ANSI form, and each half of its surrogate pair becomes a question
  // mark.
  EXPECT_EQ(text.ToAnsi(), "a\xE9\x80??");
  EXPECT_EQ(Text::FromAnsi("a\xE9\x80"), u"a\u00E9\u20AC");
  EXPECT_EQ(Text::FromAnsi("\x81\x9F").ToAnsi(), "\x81\x9F");
  // overlong, cut short, a lone surrogate, a lone continuation
  EXPECT_EQ(Text::FromUtf8("\xC0\xAF"), u"\uFFFD\uFFFD");
  EXPECT_EQ(Text::FromUtf8("\xE2\x82"), u"\uFFFD\uFFFD");
  EXPECT_EQ(Text::FromUtf8("\xED\xA0\x80 \x80"), u"\uFFFD\uFFFD\uFFFD \uFFFD");
}

TEST(Format, MatchesPrintf) {
  EXPECT_EQ(Format(u"%04d-%02d %5.1f|%-4u|%X", 7, 3, 30.44, 9u, 255), u"0007-03  30.4|9   |FF");
  EXPECT_EQ(Format(u"%d %u %x", -1, -1, -1), u"-1 4294967295 ffffffff");
  // No length prefix is needed: 1 << 40 keeps all its digits with a plain %u.
  EXPECT_EQ(Format(u"%d %u", 4026531840u, std::uint64_t{1} << 40), u"4026531840 1099511627776");
  EXPECT_EQ(Format(u"%01.2f %.18g %G %g", -0.001, 0.1, 1e10, 1e-7), u"-0.00 0.100000000000000006 1E+10 1e-07");
  EXPECT_EQ(Format(u"%05d|%+d|%s|%5s|100%%", -42, 5, Text(u"x"), u"ab"), u"-0042|+5|x|   ab|100%");
}

TEST(Format, LeavesAPlaceholderWithoutItsArgument) {
  EXPECT_EQ(Format(u"##KEY", 5), u"##KEY");
  // A number does not fit %s, and the %d after it stays unfilled too.
  EXPECT_EQ(Format(u"%s and %d", 5), u"%s and %d");
  EXPECT_EQ(Format(u"%n %5", 5), u"%n %5");
  // The huge width is cut to 1000 characters.
  EXPECT_EQ(Format(u"%99999999d", 1).size(), 1000u);
}

TEST(Scan, ReadsFieldsOfAPattern) {
  std::int32_t y = 0, m = 0, d = -1;
  EXPECT_EQ(Scan(u"2008-1- 5x", u"%04d-%02d-%02d", {&y, &m, &d}), 3);
  EXPECT_EQ(y * 10000 + m * 100 + d, 20080105);
  // %04d reads at most four digits, 2008; the next character is 1 and not the dash, so one field
  // counts.
  EXPECT_EQ(Scan(u"20081", u"%04d-%02d", {&y, &m}), 1);
  EXPECT_EQ(Scan(u"-7Days", u"%dDays-%d", {&y, &m}), 1);
  EXPECT_EQ(y, -7);
  // The second number, 2147483648, is one above INT32_MAX and is not counted.
  EXPECT_EQ(Scan(u"-2147483648-2147483648", u"%d-%d", {&y, &m}), 1);
  EXPECT_EQ(y, INT32_MIN);
}
