/*
 * Checks with a fake access that the guard releases exactly once what it obtained, releases
 * nothing it did not obtain, and lets no exception of the release escape.
 */
#include <gtest/gtest.h>

#include "dtm/FF/AutoFFH1AccessRelease.h"

namespace {

struct FakeAccess {
  bool free = true;
  int released = 0;

  bool ObtainOwnership(std::uint32_t) { return free; }
  void ReleaseOwnership() {
    ++released;
    throw CBaseException(Here(), 528);
  }
};

TEST(AutoFFH1AccessRelease, ReleasesOnlyWhatItObtainedAndNeverThrows) {
  FakeAccess access;
  { EXPECT_TRUE(CAutoFFH1AccessRelease(access).IsObtained()); }
  EXPECT_EQ(access.released, 1);
  access.free = false;
  { EXPECT_FALSE(CAutoFFH1AccessRelease(access).IsObtained()); }
  EXPECT_EQ(access.released, 1);
}

}  // namespace
