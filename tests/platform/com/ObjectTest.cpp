/*
 * Checks reference counting and interface queries of ComObject, the text form of GUIDs, and the
 * values a Variant holds. Both offers two interfaces and counts its living instances, which shows
 * that the object goes with the last reference and not before.
 */
#include <gtest/gtest.h>

#include "platform/com/Object.h"
#include "platform/com/Variant.h"

namespace {

// Derives from IDispatch, so an object with IFirst must answer a query for IDispatch as well.
struct IFirst : IDispatch {
  static constexpr GUID IID = u"{036D1485-387B-11D4-86E1-00E0987270B9}"_guid;
  virtual HRESULT One() = 0;
};
struct ISecond : IUnknown {
  static constexpr GUID IID = u"{7a0aef6a-a9e7-4673-8f45-01b8ac28f55d}"_guid;
  virtual HRESULT Two() = 0;
};

struct IOther : IUnknown {
  static constexpr GUID IID = u"{00000001-0000-0000-C000-000000000046}"_guid;
};

int alive = 0;
class Both final : public ComObject<IFirst, ISecond> {
 public:
  Both() { ++alive; }
  ~Both() override { --alive; }
  HRESULT One() override { return 1; }
  HRESULT Two() override { return 2; }
};

}  // namespace

TEST(ComObject, OffersItsInterfacesAndGoesWithTheLastReference) {
  {
    ComPtr<IFirst> first(new Both);
    const auto second = first.Query<ISecond>();
    // The object must survive this, as second still holds a reference.
    first = nullptr;
    EXPECT_EQ(second->Two(), 2);
    EXPECT_EQ(second.Query<IUnknown>(), second.Query<IFirst>().Query<IUnknown>());
    EXPECT_TRUE(second.Query<IDispatch>());
    EXPECT_FALSE(second.Query<IOther>());
    EXPECT_EQ(alive, 1);
  }
  EXPECT_EQ(alive, 0);
  EXPECT_THROW(ComPtr<IFirst>()->One(), ComError);
}

TEST(Guid, Text) {
  EXPECT_EQ(ISecond::IID.ToText(), u"{7A0AEF6A-A9E7-4673-8F45-01B8AC28F55D}");
  EXPECT_EQ(GUID::Parse(ISecond::IID.ToText()), ISecond::IID);
  // The last group is two digits short, and text that is no GUID gives the zero GUID.
  EXPECT_EQ(GUID::Parse(u"{7A0AEF6A-A9E7-4673-8F45-01B8AC28F55}"), GUID{});
  EXPECT_NE(NewGuid(), NewGuid());
}

TEST(Variant, Values) {
  EXPECT_EQ(Variant(u"a").ToText(), u"a");
  EXPECT_EQ(Variant(-5).ToText(), u"-5");
  EXPECT_EQ(Variant(0.5).ToText(), u"0.5");
  EXPECT_EQ(Variant().ToText(), u"");
  // 4000000000 exceeds the signed 32-bit range and would turn negative if held as such.
  EXPECT_EQ(Variant::Whole(VT_UI4, 4000000000).WholeValue(), 4000000000);
  // The type counts in a comparison, not just the number 1.
  EXPECT_NE(Variant::Whole(VT_UI4, 1), Variant(1));
  EXPECT_THROW(Variant(ComPtr<IUnknown>()).ToText(), ComError);
}
