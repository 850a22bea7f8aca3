/*
 * Sets texts in a font and turns them into curves. A text is split into runs of one direction,
 * HarfBuzz shapes each run, and the glyphs are placed along one line, which is then stretched to
 * the told width and shifted by its anchor. The outlines are scaled, placed and sent through the
 * matrix of the text, into one shape for a port or one path for several texts.
 */
#include "filters/foreign/Letters.h"

#include <hb.h>
#include <unicode/ubidi.h>

#include <memory>

#include "base/Text.h"
#include "filters/foreign/ReadingOrder.h"

namespace foreign {

namespace {

/// What runs one way within a text, in bytes.
struct Run {
  std::size_t from = 0;
  std::size_t size = 0;
  hb_direction_t direction = HB_DIRECTION_INVALID;
};

/// As they stand from left to right.
std::vector<Run> runsOf(const std::string& characters) {
  // Its direction is left open, so that HarfBuzz guesses it from the script. This run also serves
  // when ICU fails.
  const std::vector<Run> whole{{.size = characters.size()}};
  if (!hasLettersThatRunLeft(characters)) return whole;
  const std::u16string read = toUtf16(characters);
  const std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), ubidi_close);
  UErrorCode error = U_ZERO_ERROR;
  ubidi_setPara(order.get(), read.data(), int(read.size()), UBIDI_DEFAULT_LTR, nullptr, &error);
  const int count = ubidi_countRuns(order.get(), &error);
  if (U_FAILURE(error)) return whole;
  // ICU counts UTF-16 units, but runs count UTF-8 bytes: three Hebrew letters are 3 units and 6
  // bytes.
  const auto bytes = [&](int from, int size) {
    return toUtf8(read.substr(std::size_t(from), std::size_t(size))).size();
  };
  std::vector<Run> runs;
  for (int i = 0; i < count; ++i) {
    int start = 0, length = 0;
    const bool runsLeft = ubidi_getVisualRun(order.get(), i, &start, &length) == UBIDI_RTL;
    runs.push_back(
        {bytes(0, start), bytes(start, length), runsLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR});
  }
  return runs;
}

}  // namespace

Text withLetters(const Text& text, fonts::Library& library, bool hasLigatures) {
  Text result = text;
  // A text with a face counts as set already and keeps its letters and width.
  if (text.face) return result;
  result.face = library.find(text.family, text.style).face;
  if (!result.face || text.characters.empty()) return result;

  constexpr hb_feature_t apart[] = {
      {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
      {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
  const double scale = text.size / fonts::em;
  double x = 0;
  hb_buffer_t* buffer = hb_buffer_create();
  for (const Run& run : runsOf(text.characters)) {
    // Resetting drops the direction and script of the run before, which guessing would otherwise
    // keep.
    hb_buffer_reset(buffer);
    // The whole text goes in with the run marked, so that letters at its ends are shaped by their
    // neighbours and clusters count bytes from the start of the text.
    hb_buffer_add_utf8(buffer, text.characters.data(), int(text.characters.size()),
                       unsigned(run.from), int(run.size));
    hb_buffer_set_direction(buffer, run.direction);
    hb_buffer_guess_segment_properties(buffer);
    // Passing 0 features leaves the ligatures of the font on, passing 2 turns both kinds off.
    hb_shape(result.face->shaper(), buffer, apart,
             hasLigatures && !result.face->hasFixedPitch() ? 0 : 2);
    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned i = 0; i < count; ++i) {
      result.letters.push_back({glyphs[i].codepoint, x + places[i].x_offset * scale,
                                glyphs[i].cluster, places[i].y_offset * scale});
      x += places[i].x_advance * scale;
    }
  }
  hb_buffer_destroy(buffer);

  // Another font of the same size may run wider; the letters keep their shapes all the same.
  const double stretch = text.width > 0 && x > 0 ? text.width / x : 1;
  // Told 120 where the letters take 100, all places grow by 1.2. An anchor with the value 1 then
  // moves them back by 60, one with 2 by 120.
  result.width = x * stretch;
  const double before = result.width * static_cast<int>(text.anchor) / 2;
  for (Letter& letter : result.letters) letter.x = letter.x * stretch - before;
  return result;
}

static geometry::Path curvesOf(const Text& text) {
  const double scale = text.size / fonts::em;
  geometry::Path path;
  for (const Letter& letter : text.letters) {
    geometry::Path outline = text.face->outline(letter.glyph).path;
    outline.transform(then({scale, 0, letter.x, 0, scale, letter.y}, text.matrix));
    path.append(outline);
  }
  return path;
}

geometry::Path curvesOf(const std::vector<Text>& texts) {
  geometry::Path path;
  double end = 0;
  for (const Text& text : texts) {
    Text placed = withLetters(text);
    // What goes on with a line is told by the place where the line began.
    const double start = text.continuesLine ? end + text.gap : 0;
    // After a text that ends at 100, a gap of 5 starts the next at 105. The shift comes before the
    // matrix, so it is turned and scaled with the text.
    placed.matrix = then(Matrix::translation(start, text.rise), placed.matrix);
    end = start + placed.width;
    path.append(curvesOf(placed));
  }
  return path;
}

double roomBehind(const fonts::Face& face, fonts::GlyphId glyph) {
  // A glyph without an outline, such as a space, has no edge to measure from.
  const Rect& box = face.outline(glyph).box;
  return box.width() > 0 ? face.advance(glyph) - box.right : 0;
}

void drawLetters(const Text& text, Port& port) {
  if (!text.face) return;
  const auto path = std::make_shared<geometry::Path>(curvesOf(text));
  if (path->isEmpty()) return;
  port.shape({.path = path,
              .matrix = {},
              .rule = geometry::FillRule::nonZero,
              .fill = text.fill,
              .line = text.line});
}

}  // namespace foreign
