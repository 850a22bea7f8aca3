/*
 * Checks how lengths and other measures are converted, read from what users type, and written for
 * them. Expected lengths are in base units, given through the factors mm and inch. The default
 * locale and the list of custom units are shared by the whole program, so the tests that change
 * them put them back at the end.
 */
#include "base/Units.h"

#include <gtest/gtest.h>

#include <QLocale>

#include "base/Country.h"
#include "base/Geometry.h"

namespace {

constexpr double mm = unitsPerMillimetre;
constexpr double inch = unitsPerInch;

}  // namespace

TEST(Units, ConvertExactly) {
  EXPECT_EQ(units::toBase(3, Unit::inch), 3 * inch);
  EXPECT_EQ(units::convert(25.4, Unit::millimetre, Unit::inch), 1);
  // 11811024 pixels per kilometre are 11811.024 per metre, and times 0.0254 that is 300.00001 per
  // inch, hence the tolerance. A resolution of 0 falls back to 300.
  EXPECT_NEAR(units::fromBase(inch, Unit::pixel, Resolution::perKilometre(11811024)), 300, 1e-4);
  EXPECT_NEAR(units::fromBase(inch, Unit::pixel, Resolution::perInch(0)), 300, 1e-9);
  EXPECT_EQ(units::toBase(1, Unit(3)), units::toBase(1, Unit::pica));
  EXPECT_EQ(units::toBase(45, Unit::degree), 45);
}

TEST(Units, ReadWhatUsersWrite) {
  // A number without a unit is taken in millimetres, so 1 in - 5.4 is 25.4 - 5.4 = 20 mm. A dash
  // without blanks joins feet to inches, 10'-6" being 120 + 6 inches, whereas 1' - 3" subtracts
  // and gives 9. A comma before three digits groups, as in 1,500, but in 12,5 it marks the
  // decimals.
  const struct {
    const char* text;
    double base;
  } cases[] = {
      {"12.5", 12.5 * mm},      {" 12.5 mm ", 12.5 * mm},
      {"12,5MM", 12.5 * mm},    {"3 1/2 in", 3.5 * inch},
      {"1/4\"", 0.25 * inch},   {"5' 3 1/2\"", 63.5 * inch},
      {"10+2.5mm", 12.5 * mm},  {"1 in - 5.4", 20 * mm},
      {"-2 inches", -2 * inch}, {"1 m", 1000 * mm},
      {"1 mi", 63360 * inch},   {"1,500", 1500 * mm},
      {".5", 0.5 * mm},         {"10*2", 20 * mm},
      {"2 * 10 mm", 20 * mm},   {"10 mm*2/-4", -5 * mm},
      {"30*2+1", 61 * mm},      {"3 1/2 in / 2", 1.75 * inch},
      {"10'-6\"", 126 * inch},  {"1'-3-1/2\"", 15.5 * inch},
      {"1' - 3\"", 9 * inch},   {"1/2\"-1/4\"", 0.25 * inch},
      {"3-1/2\"", 3.5 * inch},  {"-1'-6\"", -18 * inch},
      {"(120-80)/2", 20 * mm},  {"100 - 2*(3.5+(1 - 2))", 95 * mm},
      {"(1+2) cm", 30 * mm},    {"(1 in + 4.6 mm)/(1+1)", 15 * mm},
  };
  for (const auto& [text, base] : cases) {
    const auto value = units::parse(text, Unit::millimetre);
    ASSERT_TRUE(value) << text;
    EXPECT_NEAR(*value, base, 1e-6) << text;
    // Fields swallow keys that lead nowhere.
    for (std::string typed = text; !typed.empty(); typed.pop_back())
      EXPECT_TRUE(units::isBeginning(typed, Unit::millimetre)) << typed;
  }
  EXPECT_EQ(*units::parse("50 %", Unit::plain), 50);
  EXPECT_EQ(*units::parse("30°", Unit::degree), 30);
}

TEST(Units, RefuseNonsenseButNotWhatIsStillBeingTyped) {
  const struct {
    const char* text;
    // What can still grow into a value counts as a beginning: 1/0 may become 1/02, and 5 3 may
    // become 5 3/4. No typing on can mend 1.2.3 or 5).
    bool isBeginning;
  } cases[] = {
      {"", true},        {"-", true},        {"3 1/", true}, {"5 m", true},   {"5 millim", true},
      {"10 +", true},    {".", true},        {"x", false},   {"5 x", false},  {"1/0", true},
      {"5 mm x", false}, {"1.2.3", false},   {"5 %", false}, {"5 3", true},   {"1e5", false},
      {"nan", false},    {"5 mm / 2", true}, {"--", true},   {"10*", true},   {"10 mm *x", false},
      {"5 mm 30", true}, {"(1)(", false},    {"5)", false},  {"(5/)", false},
  };
  for (const auto& [text, isBeginning] : cases) {
    EXPECT_EQ(units::isBeginning(text, Unit::millimetre), isBeginning) << text;
  }
  for (const char* text :
       {"", "3 1/", "5 3", "1/0", "5 mm x", "1.2.3", "50 %", "2.57 mm30", "(5", "1.5 300"}) {
    EXPECT_FALSE(units::parse(text, Unit::millimetre)) << text;
  }
}

TEST(Units, ALimitIsToldInTheUsersUnit) {
  // 3 inches are 76.2 mm and so above the limit, which is given in base units but told in
  // millimetres.
  const auto refused = units::parse("3 in", Unit::millimetre, {}, {0, 50 * mm});
  EXPECT_EQ(refused.reason(), "The value must lie between 0 mm and 50 mm.");
  // Small as it is, the lowest value is not 0.
  EXPECT_EQ(units::parse("0", Unit::millimetre, {}, {1, 50 * mm}).reason(),
            "The value must lie between 0.001 mm and 50 mm.");
}

TEST(Units, HalvesAreRoundedAwayFromZero) {
  // 0.365 m is a half at two decimals and gives 0.37, though the nearest double lies just below
  // it.
  EXPECT_EQ(units::format(365 * mm, Unit::metre, {.decimals = 2}), "0.37 m");
  EXPECT_EQ(units::format(-12.25 * mm, Unit::millimetre, {.decimals = 1}), "-12.3 mm");
  EXPECT_EQ(units::format(0.1 * mm, Unit::millimetre, {.decimals = 15}), "0.1 mm");
}

TEST(Units, NumbersFollowTheCountry) {
  EXPECT_EQ(units::format(12.5 * mm, Unit::millimetre), "12.5 mm");
  // What rounds to nothing loses its sign too.
  EXPECT_EQ(units::format(-0.001 * mm, Unit::millimetre, {.decimals = 2, .withName = false}), "0");
  EXPECT_EQ(units::format(1200 * mm, Unit::millimetre, {.grouped = true}), "1,200 mm");
  EXPECT_EQ(units::format(-0.001 * mm, Unit::millimetre, {.decimals = 2, .padded = true}),
            "0.00 mm");
  // With both marks in one number, the last is the decimal one, whatever the country: 1.234,5 and
  // 1,234.5 are the same.
  EXPECT_EQ(*units::parse("1.234,5", Unit::millimetre), 1234.5 * mm) << "from another country";
  for (const char* const grouped : {"12 500,5", "12\u00a0500.5", "12\u202f500,5", "12\u2019500.5"})
    EXPECT_EQ(*units::parse(grouped, Unit::count), 12500.5) << grouped;
  EXPECT_EQ(*units::parse("1 000 000 mm", Unit::inch), 1e6 * mm);
  EXPECT_EQ(*units::parse("3 125/1000", Unit::count), 3.125);

  const QLocale before;
  QLocale::setDefault(QLocale(QLocale::German, QLocale::Germany));
  EXPECT_EQ(units::format(1234.5 * mm, Unit::millimetre, {.grouped = true}), "1.234,5 mm");
  EXPECT_EQ(*units::parse("1.234,5", Unit::millimetre), 1234.5 * mm);
  EXPECT_EQ(*units::parse("1,234.5", Unit::millimetre), 1234.5 * mm);
  EXPECT_EQ(*units::parse("12.5", Unit::millimetre), 12.5 * mm);
  EXPECT_EQ(units::ofCountry(), Unit::millimetre);
  EXPECT_EQ(languageOfUser(), "de-DE");
  QLocale::setDefault(QLocale::c());
  EXPECT_EQ(languageOfUser(), "en-US");
  QLocale::setDefault(before);
}

TEST(Units, CustomUnitsRestOnOthersAndKeepTheirCodes) {
  ASSERT_TRUE(units::setCustomUnits({{"modules", "mod", 100, Unit::millimetre}}));
  const Unit module = Unit::firstCustom;
  const Unit bay = *units::define({"bays", "bay", 12, module});
  // A bay is 12 modules of 100 mm, thus 1200 mm, and builtInBelow() goes down that chain to
  // millimetres.
  EXPECT_EQ(units::toBase(2, bay), 2400 * mm);
  EXPECT_EQ(units::builtInBelow(bay), Unit::millimetre);
  EXPECT_EQ(*units::parse("1 bay + 1 mod", Unit::inch), 1300 * mm);

  // Refused are an empty name, a name that differs from bays in case alone, a size of 0, and a
  // unit that does not exist.
  for (const units::Custom& bad : {units::Custom{"", "z", 1, Unit::inch},
                                   {"Bays", "z", 1, Unit::inch},
                                   {"z", "z", 0, Unit::inch},
                                   {"z", "z", 1, Unit(99)}}) {
    EXPECT_FALSE(units::define(bad)) << bad.name;
  }
  const auto kept = units::customUnits();
  // The unit would rest on itself, as the first in the list gets the code firstCustom. A refused
  // list leaves the old one in force.
  EXPECT_FALSE(units::setCustomUnits({{"z", "z", 1, Unit::firstCustom}}));
  EXPECT_EQ(units::customUnits(), kept);
  ASSERT_TRUE(units::setCustomUnits({}));
  EXPECT_FALSE(units::isValid(bay));
}
