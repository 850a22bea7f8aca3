/*
 * Checks a tree of colour styles in which a style can have shades that follow its colour. Fills
 * and outlines refer to styles by id and hold a copy of the colour; recolouring a style changes
 * the tree alone, and styles::follow then brings each fill or outline up to date. Further tests
 * cover how shades are worked out for inks and greys, the rules for moving styles, storing them,
 * and the list of colours in use.
 */
#include "styles/ColourStyles.h"

#include <gtest/gtest.h>

#include "styles/ColourUses.h"

using colour::Colour;
using styles::ColourStyle;
using styles::ColourStyleId;
using styles::ColourStyles;

namespace {

const colour::Conversion& plain() {
  return *colour::Conversion::plain();
}

// The id is 0, which no style in a tree has, so adding the style gives it a new one.
ColourStyle named(const char* name, const Colour& colour) {
  return {0, name, false, colour, {}};
}

// Members are initialised in the order they stand in: styles has to come first, and red before
// dark, because dark is added as a shade of red.
struct Sample {
  ColourStyles styles;
  ColourStyleId red = styles.add(named("Red", Colour::rgb(255, 0, 0)));
  ColourStyleId dark = styles.add(named("Dark", Colour::rgb(102, 0, 0)), red);
  ColourStyleId grey = styles.add(named("Grey", Colour::grey(99)));
};

}  // namespace

TEST(ColourStyles, FillsFollowThemAndTheirShades) {
  Sample s;
  fills::Fill fill;
  fill.content = fills::Fountain();
  fill.setStyleOf(0, s.red);
  fill.setStyleOf(1, s.dark);
  fills::Outline outline;
  outline.colourStyle = s.grey;

  // Dark has 102 of the 255 parts of red, that is 40 percent. After the change to blue it keeps
  // this share and becomes 102 parts of blue.
  ASSERT_TRUE(s.styles.recolour(s.red, Colour::rgb(0, 0, 255), plain()));
  EXPECT_TRUE(styles::follow(fill, s.styles));
  EXPECT_EQ(*fill.colour(0), Colour::rgb(0, 0, 255));
  EXPECT_EQ(*fill.colour(1), Colour::rgb(0, 0, 102));
  // The fill already has the new colours, so a second call reports no change. The answer tells
  // whether anything was altered, not whether the fill has styles.
  EXPECT_FALSE(styles::follow(fill, s.styles));
  // Grey was not recoloured, but the outline had only its id so far and gets the colour now.
  EXPECT_TRUE(styles::follow(outline, s.styles));
  EXPECT_EQ(outline.colour, Colour::grey(99));

  // Without its style a fill keeps its colour.
  ASSERT_TRUE(s.styles.remove(s.red));
  // Both links are dropped, the one to the shade as well as the one to its parent, and the last
  // colour stays as a plain one.
  EXPECT_TRUE(styles::follow(fill, s.styles));
  EXPECT_EQ(*fill.colour(1), Colour::rgb(0, 0, 102));
  EXPECT_TRUE(fill.styledColours.empty());
}

TEST(ColourStyles, ShadesOfAnInkKeepTheirTint) {
  const Colour ink = Colour::ofInk("Gold", Colour::cmyk(0, 20, 60, 20));
  ColourStyles styles;
  const auto gold = styles.add(named("Gold", ink));
  const auto half = styles.add(named("Half", ink.withTint(50)), gold);
  const Colour silver = Colour::ofInk("Silver", Colour::grey(180));
  // The shade was half of the old ink, so it turns into half of the new one; only the tint is
  // carried over.
  ASSERT_TRUE(styles.recolour(gold, silver, plain()));
  EXPECT_EQ(styles.find(half)->colour, silver.withTint(50));
}

TEST(ColourStyles, OfMixedColoursAnInkMakesTintsAsDarkAsTheyAre) {
  const Colour ink = Colour::ofInk("Gold", Colour::cmyk(0, 20, 60, 20));
  ColourStyles styles;
  const auto greys = styles.add(named("Greys", Colour::cmyk(0, 0, 0, 50)));
  const auto black = styles.add(named("Black", Colour::black()), greys);
  const auto pale = styles.add(named("Pale", Colour::cmyk(0, 0, 0, 20)), greys);
  const auto white = styles.add(named("White", Colour::rgb(255, 255, 255)), greys);
  // An ink has nothing but tints to offer, so each shade gets the tint that matches its own
  // darkness, whatever the parent's was. Pale has 20 percent black and becomes a tint of 20, not
  // 40, which would be its share of the parent's 50.
  ASSERT_TRUE(styles.recolour(greys, ink, plain()));
  EXPECT_EQ(styles.find(black)->colour, ink);
  EXPECT_EQ(styles.find(pale)->colour, ink.withTint(20));
  EXPECT_EQ(styles.find(white)->colour, ink.withTint(0));
}

TEST(ColourStyles, OfAGreyHaveGreysAsShades) {
  Sample s;
  const auto tinted = s.styles.add(named("Tinted", Colour::rgb(90, 95, 100)), s.grey);
  ASSERT_TRUE(s.styles.recolour(s.grey, Colour::grey(60), plain()));
  // The change from one grey to another leaves this slightly blue shade as it was.
  EXPECT_EQ(s.styles.find(tinted)->colour, Colour::rgb(90, 95, 100));
  ASSERT_TRUE(s.styles.recolour(s.red, Colour::grey(99), plain()));
  // Here the parent loses its hue, and the shade must not keep the red it had.
  EXPECT_TRUE(styles::isGrey(s.styles.find(s.dark)->colour, plain()));
  // The pale blue must come out without its hue, yet still be told apart from white.
  const Colour pale = styles::shadeOf(Colour::white(), Colour::rgb(155, 155, 255), plain());
  EXPECT_TRUE(styles::isGrey(pale, plain()));
  EXPECT_FALSE(plain().looksSame(pale, Colour::white()));
}

TEST(ColourStyles, StandInATreeOfTwoLevels) {
  Sample s;
  EXPECT_EQ(s.styles.parentOf(s.dark)->id, s.red);
  // Dark is a shade already and cannot have shades itself. A refused add answers with 0.
  EXPECT_EQ(s.styles.add(named("Deeper", Colour::black()), s.dark), 0u);
  // Red still has a shade, which would end up on a third level. A style cannot be placed before
  // itself either.
  EXPECT_FALSE(s.styles.move(s.red, s.grey));
  EXPECT_FALSE(s.styles.move(s.red, 0, s.red));
  // The order matters: once dark stands on the top level, before red, red has no shades left and
  // may go below grey.
  ASSERT_TRUE(s.styles.move(s.dark, 0, s.red));
  EXPECT_EQ(s.styles.all()[0].id, s.dark);
  ASSERT_TRUE(s.styles.move(s.red, s.grey));
  EXPECT_EQ(s.styles.parentOf(s.red)->id, s.grey);

  // A copy is another style.
  const auto copy = s.styles.add(*s.styles.find(s.dark));
  EXPECT_NE(copy, s.dark);
  // The search passes over the style it is given, else the copy would find itself.
  EXPECT_EQ(s.styles.twinOf(*s.styles.find(copy), 0, true, true)->id, s.dark);
  // Grey has one shade, red, so nothing named "Dark" stands below it.
  EXPECT_EQ(s.styles.twinOf(named("Dark", Colour::white()), s.grey, false, true), nullptr);
}

TEST(ColourStyles, ReadBackEqualAndFailWhenDamaged) {
  const Sample s;
  const std::string bytes = toBytes(s.styles);
  const auto read = styles::colourStylesFrom(bytes);
  ASSERT_TRUE(read);
  EXPECT_EQ(*read, s.styles);
  // Every shorter piece has to fail, the empty one too. A cut must not pass for a list with fewer
  // styles.
  for (std::size_t size = 0; size < bytes.size(); ++size) {
    EXPECT_FALSE(styles::colourStylesFrom(bytes.substr(0, size)));
  }
}

TEST(ColourUses, ListEachColourOnceByItsHue) {
  const Colour blue = Colour::rgb(0, 0, 255);
  const Colour ink = Colour::ofInk("Gold", Colour::grey(9));
  const fills::FillPtr fills[] = {
      std::make_shared<fills::Fill>(blue), std::make_shared<fills::Fill>(ink),
      std::make_shared<fills::Fill>(fills::defaultFill(fills::FillKind::texture))};
  const fills::OutlinePtr outlines[] = {std::make_shared<fills::Outline>(1, Colour::rgb(9, 3, 0)),
                                        std::make_shared<fills::Outline>(2, blue),
                                        std::make_shared<fills::Outline>(fills::Outline::none())};
  const auto uses = styles::colourUses(fills, outlines, plain());
  // Blue is used by a fill and by an outline but counts once. The ink goes to the spot colours.
  ASSERT_EQ(uses.process.size(), 2u);
  EXPECT_EQ(uses.process[0].hue, 20);
  EXPECT_EQ(uses.process[1].colour, blue);
  EXPECT_EQ(uses.spot.size(), 1u);
  EXPECT_TRUE(uses.isIncomplete);
  // The hue of (9, 3, 0) is 60 * 3 / 9 = 20 and that of blue is 240. Hues form a circle, so the
  // two are 140 apart, not 220, and 140 itself still counts as near.
  EXPECT_EQ(styles::neighboursOf(uses.process[0], uses.process, 139), 0);
  EXPECT_EQ(styles::neighboursOf(uses.process[0], uses.process, 140), 1);
}

TEST(ColourStyles, OfDamagedFilesGetNamesOfTheirOwn) {
  ColourStyle style = named("Red", Colour::rgb(255, 0, 0));
  style.id = 7;
  style.shades = {named("Dark", Colour::rgb(102, 0, 0)), named("Deep", Colour::rgb(50, 0, 0))};
  // Parent and shades all claim the id 7. The parent keeps it and each shade gets another, so that
  // finding a style by its id has one answer.
  for (ColourStyle& shade : style.shades) shade.id = 7;
  ColourStyles styles;
  ASSERT_EQ(styles.add(style), 7u);
  const auto& shades = styles.find(7)->shades;
  EXPECT_NE(shades[0].id, 7u);
  EXPECT_NE(shades[0].id, shades[1].id);
}
