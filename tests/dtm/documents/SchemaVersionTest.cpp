/*
 * Checks how a version text becomes four comparable parts, and that a text which cannot be parsed
 * leaves the parts as they were.
 */
#include "dtm/documents/SchemaVersion.h"
#include "tests/dtm/documents/Documents.h"

TEST(SchemaVersion, ReadsEachDigitBehindThePointAsAPart) {
  struct {
    const char16_t* text;
    SchemaVersion expected;
  } const cases[] = {
      {u"1.21", {1, 2, 1, 9}}, {u"1.2", {1, 2, 9, 9}},     {u"12.345", {12, 3, 4, 5}},
      {u"1.2x", {1, 2, 0, 9}}, {u"1.23456", {1, 2, 3, 4}},
  };
  for (const auto& [text, expected] : cases) {
    // The nines show which parts Parse leaves alone: 1.2 keeps the last two, 1.21 just the last.
    SchemaVersion version{9, 9, 9, 9};
    version.Parse(text);
    EXPECT_EQ(version, expected) << Text(text);
  }
  SchemaVersion version{1, 2, 3, 4};
  EXPECT_EQ(ErrorCode([&] { version.Parse(u"12"); }), 573);
  EXPECT_EQ(ErrorCode([&] { version.Parse(u".2"); }), 550);
  EXPECT_EQ(version, (SchemaVersion{1, 2, 3, 4}));
  EXPECT_LT((SchemaVersion{1, 2, 0, 9}), (SchemaVersion{1, 2, 1, 0}));
}
