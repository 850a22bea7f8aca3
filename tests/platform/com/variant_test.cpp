#include "com/Variant.h"

#include <gtest/gtest.h>

#include "com/Dispatch.h"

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
      {com::Null(), VT_I4, DISP_E_TYPEMISMATCH},
      {40000.0, VT_I2, DISP_E_OVERFLOW},
      {-1.0, VT_UI1, DISP_E_OVERFLOW},
      {1e300, VT_R4, DISP_E_OVERFLOW},
      {1e300, VT_CY, DISP_E_OVERFLOW},
      {1e9, VT_DATE, DISP_E_OVERFLOW},
      {"2026-02-30", VT_DATE, DISP_E_TYPEMISMATCH},
      {1.0, VT_DISPATCH, DISP_E_TYPEMISMATCH},
      {ComPtr<IDispatch>(), VT_R8, DISP_E_TYPEMISMATCH},
  };
  for (const auto& [value, type, code] : cases) {
    try {
      value.to(type);
      ADD_FAILURE() << type;
    } catch (const com::Error& error) {
      EXPECT_EQ(error.code, code) << type;
    }
  }
}

TEST(Variant, ArraysAreValuesWithBounds) {
  SAFEARRAY table({{1, 2}, {-1, 3}}, VT_I4);
  table.set({2, 1}, 7.0);
  SAFEARRAY copy = table;
  copy.set({2, 1}, "8");
  EXPECT_EQ(table.at({2, 1}).toInteger(), 7);
  EXPECT_EQ(copy.at({2, 1}).toInteger(), 8);
  EXPECT_EQ(VARIANT(copy).type(), VT_ARRAY | VT_I4);
  EXPECT_THROW(table.at({0, 0}), com::Error);
  EXPECT_THROW(table.at({1}), com::Error);
  EXPECT_THROW(SAFEARRAY({{0, 1u << 31}, {0, 1u << 31}}, VT_I4), com::Error);
}
