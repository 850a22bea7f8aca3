/*
 * Checks takeOver, which carries the difference between the fill shown and the fill wanted over to
 * a fill that may have colours of its own. Plain gradients go through it first, then
 * transparencies whose levels are gradients. What the shown and the wanted fill share must stay as
 * it was in the own one.
 */
#include "fills/FillChanges.h"

#include <gtest/gtest.h>

#include "fills/LensChanges.h"

namespace {

using colour::Colour;
using fills::Fill;
using fills::Stop;

const Colour red = Colour::rgb(255, 0, 0), green = Colour::rgb(0, 255, 0),
             blue = Colour::rgb(0, 0, 255), white = Colour::white();

Fill gradient(std::vector<Stop> stops) {
  fills::Fountain fountain;
  fountain.stops = std::move(stops);
  Fill fill;
  fill.content = fountain;
  return fill;
}

}  // namespace

TEST(FillChanges, EachGradientKeepsTheColoursThatWereNotChanged) {
  const Fill shown = gradient({{red, 0}, {red, 50}, {red, 100}});
  struct Case {
    const char* what;
    Fill wanted, own, then;
  };
  // The own gradient may have fewer stops than the shown one: a new last colour then goes to its
  // last stop. When wanted has another number of stops than shown, the wanted stops replace the
  // own ones as a whole.
  const Case cases[] = {
      {"one is moved", gradient({{red, 0}, {red, 70}, {red, 100}}),
       gradient({{blue, 0}, {green, 50}, {white, 100}}),
       gradient({{blue, 0}, {green, 70}, {white, 100}})},
      {"the last one is changed", gradient({{red, 0}, {red, 50}, {white, 100}}),
       gradient({{blue, 0}, {green, 100}}), gradient({{blue, 0}, {white, 100}})},
      {"one is added", gradient({{red, 0}, {red, 50}, {green, 60}, {red, 100}}),
       gradient({{blue, 0}, {green, 100}}),
       gradient({{red, 0}, {red, 50}, {green, 60}, {red, 100}})},
  };
  for (const Case& each : cases) {
    Fill own = each.own;
    takeOver(own, shown, each.wanted);
    EXPECT_EQ(own, each.then) << each.what;
  }
}

TEST(FillChanges, LevelsOfATransparencyKeepWhatWasNotChanged) {
  const auto clear = [](const Colour& from, const Colour& to) {
    return fills::Transparency{
        .levels = std::make_shared<const Fill>(gradient({{from, 0}, {to, 100}}))};
  };
  fills::Transparency own = clear(blue, green);
  takeOver(own, clear(red, white), clear(red, green));
  EXPECT_EQ(own, clear(blue, green));
  // Own is still blue to green here. Between shown and wanted the first colour alone differs, so
  // green stays although wanted ends in white.
  takeOver(own, clear(red, white), clear(white, white));
  EXPECT_EQ(own, clear(white, green));
}
