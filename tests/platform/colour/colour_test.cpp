/*
 * Checks when two colours count as equal, and what is left of palette colours whose palette or
 * number is unknown.
 */
#include "colour/Colour.h"

#include <gtest/gtest.h>

#include <unordered_set>

namespace colour {

TEST(Colour, InksAreTheSameByNameAndLook) {
  const Colour varnish = Colour::ofInk("Varnish", Colour::cmyk(0, 0, 10, 0), 40);
  EXPECT_EQ(varnish, Colour::ofInk("Varnish", Colour::cmyk(0, 0, 10, 0), 40));
  EXPECT_NE(varnish, Colour::ofInk("Varnish", Colour::cmyk(0, 0, 20, 0), 40));
  EXPECT_NE(varnish, varnish.withTint(50));
  EXPECT_EQ(varnish.ink()->name, "Varnish");
  EXPECT_EQ(varnish.tint(), 40);

  // The tint of 40 is varnish once more, so five entries leave four. The two RGB colours differ in
  // the order of their parts alone.
  std::unordered_set<Colour> distinct{varnish, varnish.withTint(50), varnish.withTint(40),
                                      Colour::rgb(0, 0, 10), Colour::rgb(0, 10, 0)};
  EXPECT_EQ(distinct.size(), 4u);
}

TEST(Colour, PaletteColoursAreKeptByNumberEvenWhereNoPaletteKnowsThem) {
  const Colour black = Colour::ofPalette(36, 18);
  EXPECT_EQ(black.model(), Model::fixedPalette);
  ASSERT_TRUE(black.ink());
  EXPECT_EQ(black.ink()->look, Colour::black());
  // Neither 19 nor -1 is a colour of this palette, so there is no ink.
  EXPECT_EQ(black.with(0, 19).ink(), nullptr);
  EXPECT_EQ(black.with(0, -1).ink(), nullptr);

  const Colour unknown = Colour::ofPalette(3, 12, 50);
  // The number and the tint are kept in a spot colour, though no ink is found for them.
  EXPECT_EQ(unknown.model(), Model::spot);
  EXPECT_EQ(unknown[0], 12);
  EXPECT_EQ(unknown.tint(), 50);
  EXPECT_EQ(unknown.ink(), nullptr);

  EXPECT_TRUE(Colour::ofPalette(25, 1).isNone());
}

}  // namespace colour
