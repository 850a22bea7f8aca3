/*
 * Checks reference counting and interface lookup through ComPtr, then the text form of GUIDs. One
 * object with two interfaces reports its end through a flag that lives outside it, so the test can
 * see which reference was the last.
 */
#include "com/Unknown.h"

#include <gtest/gtest.h>

namespace {

struct IPen : IUnknown {
  static constexpr IID iid = "{11111111-0000-0000-0000-000000000001}"_guid;
  virtual int width() = 0;
};

struct ICap : IUnknown {
  static constexpr IID iid = "{11111111-0000-0000-0000-000000000002}"_guid;
  virtual int shape() = 0;
};

struct PenWithCap : Implements<IPen, ICap> {
  explicit PenWithCap(bool& alive) : alive_(alive) { alive = true; }
  ~PenWithCap() override { alive_ = false; }
  int width() override { return 7; }
  int shape() override { return 3; }
  bool& alive_;
};

}  // namespace

TEST(Com, AnObjectAnswersForEachInterfaceAndDiesWithItsLastReference) {
  bool alive = false;
  ComPtr<IPen> pen = makeCom<PenWithCap>(alive);
  ComPtr<ICap> cap = pen.as<ICap>();
  ASSERT_TRUE(cap);
  EXPECT_EQ(cap->shape(), 3);

  // Starts non-null, so the null seen below must have been written by the failing call.
  void* nothing = &alive;
  EXPECT_EQ(pen->QueryInterface("{11111111-0000-0000-0000-000000000003}"_guid, &nothing),
            E_NOINTERFACE);
  EXPECT_EQ(nothing, nullptr);

  pen.reset();
  EXPECT_TRUE(alive);
  // The temporary IPen reference ends with the statement, which leaves cap as the sole owner.
  EXPECT_EQ(cap.as<IPen>()->width(), 7);
  cap = nullptr;
  EXPECT_FALSE(alive);
}

TEST(Com, GuidsReadBackFromTheirText) {
  constexpr GUID guid = "{5F85CCE2-041C-11D4-B32E-00A0C9E8A837}"_guid;
  EXPECT_EQ(toText(guid), "5f85cce2-041c-11d4-b32e-00a0c9e8a837");
  EXPECT_EQ(parseGuid(toText(guid)), guid);
  // One hex digit short; the next text has a plus where a dash belongs.
  EXPECT_FALSE(parseGuid("5f85cce2-041c-11d4-b32e-00a0c9e8a83"));
  EXPECT_FALSE(parseGuid("5f85cce2+041c-11d4-b32e-00a0c9e8a837"));
}
