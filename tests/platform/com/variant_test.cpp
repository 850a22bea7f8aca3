/*
 * Checks conversions between VARIANT types, the error codes of refused ones, and that arrays,
 * texts and records behave as values. The two conversion tests run tables of cases through to();
 * the others change one copy and look at the other, or assign a value from a part of itself.
 */
#include "com/Variant.h"

#include <gtest/gtest.h>

#include "com/Dispatch.h"
#include "com/Record.h"
#include "com/SafeArray.h"

// Halves round to the even neighbour: 2.5 gives 2 and 3.5 gives 4. Currency counts
// ten-thousandths, so 12.34567 becomes 123457. A date counts days from 30 December 1899 with the
// time as its fraction, .75 being 18:00. The fraction runs forward in negative dates too: -1.25 is
// 29 December, 06:00.
TEST(Variant, ConvertsAsMacrosExpect) {
  const struct {
    VARIANT value;
    VARTYPE type;
    VARIANT expected;
  } cases[] = {
      {2.5, VT_I4, std::int32_t(2)},
      {3.5, VT_I4, std::int32_t(4)},
      {true, VT_I2, std::int16_t(-1)},
      {" 12 ", VT_R8, 12.0},
      {"&H1F", VT_I4, std::int32_t(31)},
      {"TRUE", VT_BOOL, true},
      {"0", VT_BOOL, false},
      {VARIANT(), VT_BSTR, ""},
      {VARIANT(), VT_I4, std::int32_t(0)},
      {0.1, VT_BSTR, "0.1"},
      {1e20, VT_BSTR, "1E+20"},
      {12.34567, VT_CY, com::Currency{123457}},
      {com::Currency{12500}, VT_BSTR, "1.25"},
      {"2026-12-26 18:00", VT_DATE, com::Date{46382.75}},
      {com::Date{46382.75}, VT_BSTR, "2026-12-26 18:00:00"},
      {com::Date{-1.25}, VT_BSTR, "1899-12-29 06:00:00"},
      {com::Date{0.5}, VT_BSTR, "12:00:00"},
      {"12/26/2026 6:00 PM", VT_DATE, com::Date{46382.75}},
      {"26 Dec 2026", VT_DATE, com::Date{46382}},
      {"December 26, 2026 18:00", VT_DATE, com::Date{46382.75}},
      {"6 pm", VT_DATE, com::Date{0.75}},
      {"-922337203685477.5808", VT_CY, com::Currency{INT64_MIN}},
      {com::Currency{INT64_MIN}, VT_BSTR, "-922337203685477.5808"},
  };
  for (const auto& [value, type, expected] : cases) {
    const VARIANT got = value.to(type);
    EXPECT_EQ(got.type(), type);
    EXPECT_EQ(got.toText(), expected.toText());
  }
}

TEST(Variant, WhatDoesNotFitIsRefused) {
  const struct {
    VARIANT value;
    VARTYPE type;
    HRESULT code;
  } cases[] = {
      {"twelve", VT_I4, DISP_E_TYPEMISMATCH},
      {"inf", VT_R8, DISP_E_TYPEMISMATCH},
      {com::Null(), VT_I4, com::basicError(94)},
      {40000.0, VT_I2, DISP_E_OVERFLOW},
      {-1.0, VT_UI1, DISP_E_OVERFLOW},
      {1e300, VT_R4, DISP_E_OVERFLOW},
      {1e300, VT_CY, DISP_E_OVERFLOW},
      {1e9, VT_DATE, DISP_E_OVERFLOW},
      {"2026-02-30", VT_DATE, DISP_E_TYPEMISMATCH},
      {1.0, VT_DISPATCH, DISP_E_TYPEMISMATCH},
      {"13/13/2026", VT_DATE, DISP_E_TYPEMISMATCH},
      {VARIANT::nothing(), VT_R8, com::basicError(91)},
  };
  for (const auto& [value, type, code] : cases) {
    try {
      value.to(type);
      // Reached only if to() has not thrown.
      ADD_FAILURE() << type;
    } catch (const com::Error& error) {
      EXPECT_EQ(error.code, code) << type;
    }
  }
}

TEST(Variant, ArraysAreValuesWithBounds) {
  // A bound is a lower index and a count: 1 to 2, then -1 to 1.
  SAFEARRAY table(std::vector<SAFEARRAY::Bound>{{1, 2}, {-1, 3}}, VT_I4);
  table.set({2, 1}, 7.0);
  SAFEARRAY copy = table;
  copy.set({2, 1}, "8");
  EXPECT_EQ(table.at({2, 1}).toInteger(), 7);
  EXPECT_EQ(copy.at({2, 1}).toInteger(), 8);
  EXPECT_EQ(VARIANT(copy).type(), VT_ARRAY | VT_I4);
  // Index 0 lies below the first lower bound, 1; the next access gives one index for two
  // dimensions.
  EXPECT_THROW(table.at({0, 0}), com::Error);
  EXPECT_THROW(table.at({1}), com::Error);
  using Bounds = std::vector<SAFEARRAY::Bound>;
  // 2^62 elements of four bytes are 2^64 bytes, which wraps to 0 in 64 bits.
  EXPECT_THROW(SAFEARRAY(Bounds{{0, 1u << 31}, {0, 1u << 31}}, VT_I4), com::Error);

  // The second dimension grows from 3 to 4: {2, 1} keeps its 7 and the new {2, 2} starts at 0.
  const com::ArrayContent larger = table.content().resized({{1, 2}, {-1, 4}});
  EXPECT_EQ(larger.at(larger.placeOf(std::vector{2, 1})).toInteger(), 7);
  EXPECT_EQ(larger.at(larger.placeOf(std::vector{2, 2})).toInteger(), 0);
}

TEST(Variant, CopiesDoNotSeeChanges) {
  VARIANT text = "abc";
  const VARIANT copy = text;
  text.ownText() += u"d";
  EXPECT_EQ(text.toText(), "abcd");
  EXPECT_EQ(copy.toText(), "abc");

  const auto type = std::make_shared<const com::RecordType>(
      com::RecordType{"Point", {"X", "Name"}, {1.5, VARIANT()}});
  com::Record point(type), other = point;
  point.set(0, "2.5");
  EXPECT_EQ(point[0].toDouble(), 2.5);
  EXPECT_EQ(other[0].toDouble(), 1.5);
  VARIANT value = point;
  value.ownRecord().fields[0] = VARIANT(3.5);
  EXPECT_EQ(point[0].toDouble(), 2.5);
}

TEST(Variant, AValueMayComeFromInsideItself) {
  VARIANT list = SAFEARRAY(std::vector<VARIANT>{SAFEARRAY({"inner"})});
  // The source lives inside the array that this assignment replaces, so it has to outlast the
  // release of the old content. The move below asks the same.
  list = list.arrayContent().values[0];
  EXPECT_EQ(list.arrayContent().at(0).toText(), "inner");
  list = std::move(list.ownArray().values[0]);
  EXPECT_EQ(list.toText(), "inner");
}
