#include "application/text/UnseenMarks.h"

#include <algorithm>
#include <vector>

#include "document/preferences/WPrefsApp.h"
#include "text/Layout.h"

namespace {

/// Strokes in parts of the type size, from the middle of the character on its baseline.
using Strokes = std::vector<std::vector<RealPoint>>;

struct Mark {
  char32_t character;
  bool (WPrefsApp::*isWanted)() const;
  Strokes strokes;
};

const std::vector<Mark>& marks() {
  static const std::vector<Mark> all{
      {U' ',
       &WPrefsApp::GetDisplaySpaces,
       {{{-.03, .27}, {.03, .27}, {.03, .33}, {-.03, .33}, {-.03, .27}}}},
      {U'\u3000',
       &WPrefsApp::GetDisplaySpaces,
       {{{-.3, .05}, {.3, .05}, {.3, .65}, {-.3, .65}, {-.3, .05}}}},
      {U'\u00A0',
       &WPrefsApp::GetDisplayNonBreakingSpace,
       {{{0, .45}, {.09, .54}, {0, .63}, {-.09, .54}, {0, .45}}}},
      {U'\u2005', &WPrefsApp::GetDisplayQuarterSpace, {{{0, 0}, {0, .6}}}},
      {U'\u2002', &WPrefsApp::GetDisplayEnSpace, {{{-.2, .1}, {-.2, 0}, {.2, 0}, {.2, .1}}}},
      {U'\u2003', &WPrefsApp::GetDisplayEmSpace, {{{-.4, .1}, {-.4, 0}, {.4, 0}, {.4, .1}}}},
      {U'\t',
       &WPrefsApp::GetDisplayTabs,
       {{{-.3, .3}, {.3, .3}}, {{.15, .42}, {.3, .3}, {.15, .18}}}},
      {text::softHyphen,
       &WPrefsApp::GetDisplayOptionalHyphen,
       {{{-.12, .8}, {.12, .8}, {.12, .68}}}},
      {text::lineBreak,
       &WPrefsApp::GetDisplaySoftReturns,
       {{{.25, .6}, {.25, .2}, {-.15, .2}}, {{-.02, .32}, {-.15, .2}, {-.02, .08}}}},
      {text::columnBreak,
       &WPrefsApp::GetDisplayColumnBreak,
       {{{.05, .7}, {.05, .1}}, {{-.08, .25}, {.05, .1}, {.18, .25}}, {{-.15, 0}, {.25, 0}}}},
      {U'\n',
       &WPrefsApp::GetDisplayHardReturns,
       {{{.08, 0}, {.08, .7}},
        {{.24, 0}, {.24, .7}, {-.04, .7}, {-.14, .62}, {-.14, .46}, {-.04, .38}, {.08, .38}}}},
  };
  return all;
}

}  // namespace

geometry::Path unseenMarksOf(const document::Node& text, const WPrefsApp& preferences,
                             double smallestSize) {
  geometry::Path path;
  const double scale = text.transformation.meanScale();
  for (const text::Unseen& unseen : text.details->layout->unseen(text.details->frame)) {
    const auto mark = std::ranges::find(marks(), unseen.character, &Mark::character);
    if (mark == marks().end() || unseen.size * scale < smallestSize ||
        !(preferences.*mark->isWanted)())
      continue;
    const Matrix own{unseen.size, 0, unseen.width / 2, 0, unseen.size, 0};
    const Matrix toPage = then(then(own, unseen.place), text.transformation);
    for (const auto& stroke : mark->strokes) {
      path.moveTo(rounded(toPage.map(stroke.front())));
      for (std::size_t i = 1; i < stroke.size(); ++i) path.lineTo(rounded(toPage.map(stroke[i])));
    }
  }
  return path;
}
