/*
 * A string object starts out dirty, turns clean once it is read from XML, and turns dirty again
 * when it is given a value that differs, letter case included.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/StringObject.h"

TEST(StringObject, KnowsWhetherItChanged) {
  CStringObject tag;
  EXPECT_TRUE(tag.IsDirty());
  tag.ReadFromXML(u"FI-101");
  EXPECT_FALSE(tag.IsDirty());
  tag.SetIfDifferent(u"FI-101");
  EXPECT_FALSE(tag.IsDirty());
  tag.SetIfDifferent(u"fi-101");
  EXPECT_TRUE(tag.IsDirty());
  EXPECT_EQ(tag.WriteToXML(), u"fi-101");
}
