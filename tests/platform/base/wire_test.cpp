/*
 * Writes a nested message, reads it back field by field, and cuts or misreads it on purpose. A
 * reader steps with next() and then reads the field it stands on; damage is remembered, so that
 * ok() can be asked at the end.
 */
#include "base/Wire.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <limits>
#include <string>

namespace {

constexpr auto least = std::numeric_limits<std::int64_t>::min();

std::string sample() {
  wire::Writer out;
  out.integer(1, -300);
  out.message(2, [&] {
    out.text(1, std::string(200, 'x'));
    out.message(2, [&] { out.bare(least), out.bare(7); });
  });
  out.matrix(3, {1, 2, 3, 4, 5, 6.5});
  out.fixed(400, 0x8000000000000001);
  return out.take();
}

}  // namespace

TEST(Wire, ReadsBackWhatWasWrittenAndKeepsWhatItDoesNotKnow) {
  const std::string bytes = sample();
  std::string unknown;
  wire::Reader in(bytes);
  ASSERT_TRUE(in.next());
  EXPECT_EQ(in.integer<std::int16_t>(), -300);
  ASSERT_TRUE(in.next());
  // Fields 2, 3 and 4 are copied as they stand, which does not stop them from being read as well.
  // Written behind a new field 1, they give the same bytes as before.
  in.keep(unknown);
  wire::Reader inner(in.bytes());
  ASSERT_TRUE(inner.next());
  EXPECT_EQ(inner.text(), std::string(200, 'x'));
  ASSERT_TRUE(inner.next());
  wire::Reader row(inner.bytes());
  EXPECT_EQ(row.bare(), least);
  EXPECT_EQ(row.bare(), 7);
  EXPECT_TRUE(row.atEnd());
  ASSERT_TRUE(in.next());
  EXPECT_EQ(in.matrix(), (Matrix{1, 2, 3, 4, 5, 6.5}));
  in.keep(unknown);
  ASSERT_TRUE(in.next());
  EXPECT_EQ(in.fixed(), 0x8000000000000001);
  in.keep(unknown);
  EXPECT_FALSE(in.next());
  EXPECT_TRUE(in.ok());

  wire::Writer again;
  again.integer(1, -300);
  again.kept(unknown);
  EXPECT_EQ(again.bytes(), bytes);
}

TEST(Wire, DamageIsNoticed) {
  const std::string bytes = sample();
  // Cut anywhere but between two fields, the bytes are damaged.
  int whole = 0;
  for (std::size_t size = 0; size < bytes.size(); ++size) {
    wire::Reader in(std::string_view(bytes).substr(0, size));
    while (in.next()) {
    }
    // ok() holds for four lengths: 0 and the ends of fields 1, 2 and 3. The full length is not
    // tried.
    whole += in.ok();
  }
  EXPECT_EQ(whole, 4);

  wire::Writer out;
  out.integer(1, 70000);
  out.text(2, "\xFF");
  out.real(3, std::numeric_limits<double>::infinity());
  // Steps to the field of that number and reads it in the given way.
  const auto damagedBy = [&](int field, auto read) {
    wire::Reader in(out.bytes());
    while (field-- > 0) in.next();
    read(in);
    return !in.ok();
  };
  // 70000 does not fit 16 bits, whose highest value is 32767.
  EXPECT_TRUE(damagedBy(1, [](wire::Reader& in) { in.integer<std::int16_t>(); }));
  EXPECT_TRUE(damagedBy(1, [](wire::Reader& in) { in.bytes(); }));
  // What was saved with the name of an old file opens again.
  EXPECT_FALSE(damagedBy(2, [](wire::Reader& in) { EXPECT_EQ(in.text(), "\uFFFD"); }));
  EXPECT_TRUE(damagedBy(3, [](wire::Reader& in) { in.real(); }));
  EXPECT_FALSE(damagedBy(1, [](wire::Reader& in) { in.integer<std::int32_t>(); }));
}
