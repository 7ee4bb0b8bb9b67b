/*
 * Checks which pairs of name and id a lookup service keeps when either is registered twice, and
 * what stays once a name is taken away.
 */
#include <gtest/gtest.h>

#include "dtm/DeviceModel/CommonServices.h"
#include "dtm/foundation/BaseException.h"

TEST(LookupService, KeepsTheFirstNameAndTheFirstId) {
  CLookupService names;
  // The id is shown as a signed 32-bit number, so 0xFFFFFFFF reads as -1.
  EXPECT_EQ(names.GetNameForId(0xFFFFFFFF), u"No name for -1");
  names.Register(5, u"A");
  // A second name for 5 leads to the id, but the id still answers with the first.
  names.Register(5, u"B");
  names.Register(6, u"A");
  EXPECT_EQ(names.GetNameForId(5), u"A");
  EXPECT_EQ(names.GetNameForId(6), u"A");
  EXPECT_EQ(names.GetIDForName(u"A"), 5u);
  EXPECT_EQ(names.GetIDForName(u"B"), 5u);
  EXPECT_FALSE(names.HasName(u"a"));

  // Names are case-sensitive, so this removes nothing.
  names.Unregister(u"a");
  // Takes id 5 away with the name, while "A" still leads to 5.
  names.Unregister(u"B");
  EXPECT_FALSE(names.HasId(5));
  EXPECT_EQ(names.GetIDForName(u"A"), 5u);
  try {
    names.GetIDForName(u"B");
    ADD_FAILURE();
  } catch (const CBaseException& failure) {
    EXPECT_EQ(failure.GetErrorText(), u"no id for name B found");
  }
}
