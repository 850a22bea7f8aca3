// The texts of pages.
#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "filters/foreign/Mapping.h"
#include "filters/foreign/ReadingOrder.h"
#include "filters/foreign/Signs.h"
#include "filters/foreign/pdf/FontProgram.h"
#include "filters/foreign/pdf/Inflate.h"
#include "filters/foreign/pdf/Interpreter.h"
#include "geometry/Shapes.h"

namespace foreign::pdf {

/// Many plots draw their points as dots of a font that hardly any machine has: another one's lie
/// beside their place. What is no more than filled may be the dot before a line of a list.
static bool isPointOfPlot(const ReadFont& font, unsigned code, const Line& line) {
  return code == 'l' && font.family == "Zapf Dingbats" && !line.isNone();
}

// The ellipse is given in parts of 100000 of the letter's size and scaled down here: 3500 becomes
// 0.035 and 75700 becomes 0.757.
static geometry::Path pointOfPlot(const Matrix& letterToPage) {
  constexpr double parts = 100000;
  geometry::Path point = geometry::ellipse({3500, 70800, 75700, -1400});
  point.transform(then(Matrix::scaling(1 / parts, 1 / parts), letterToPage));
  return point;
}

// Returns whether the operation was one of those for texts. Spaces, size and font stay in state_
// from one text to the next, while BT sets the two matrices anew.
bool Interpreter::applyToText(std::uint32_t operation, Object& resources) {
  switch (operation) {
    case op("BT"):
      // Those of one text cut out together, and not each other.
      clip();
      text_ = line_ = {};
      return true;
    case op("ET"):
      return true;
    case op("Tc"):
      state_.letterSpace = number(0);
      return true;
    case op("Tw"):
      state_.wordSpace = number(0);
      return true;
    case op("Tz"):
      state_.stretch = number(0) / 100;
      return true;
    case op("TL"):
      state_.lineHeight = number(0);
      return true;
    case op("Ts"):
      state_.rise = number(0);
      return true;
    case op("Tr"):
      // The range matters to show, which takes the painting from the rest by 4 and the cutting
      // from 4 upwards.
      state_.textMode = std::clamp(toUnit(number(0)), 0, 7);
      return true;
    case op("Tf"): {
      Object font = member(member(resources, "/Font"), '/' + word(0));
      state_.size = number(1);
      // Emptied first, so that after an unknown font show draws nothing, rather than going on with
      // the font before.
      state_.font = nullptr;
      if (font.isDictionary()) {
        auto& known = fonts_[font.getObjGen()];
        // A direct font has no id of its own, so what is kept under its key may be another font,
        // and it is read anew.
        if (!known || !font.isIndirect()) known = ReadFont::read(font);
        state_.font = known;
      }
      return true;
    }
    case op("TD"):
      // The sign is turned because T* moves by the negative line height: an operand of -14 gives
      // 14, and T* goes down by 14 again.
      state_.lineHeight = -number(1);
      [[fallthrough]];
    case op("Td"):
      moveLine(number(0), number(1));
      return true;
    case op("T*"):
      moveLine(0, -state_.lineHeight);
      return true;
    case op("Tm"):
      // The operands come column by column, but Matrix is filled row by row. From 1 0 0 1 72 700
      // it becomes 1, 0, 72 and 0, 1, 700.
      text_ = line_ = {number(0), number(2), number(4), number(1), number(3), number(5)};
      return true;
    case op("Tj"):
      show(word(0));
      return true;
    case op("'"):
      moveLine(0, -state_.lineHeight);
      show(word(0));
      return true;
    case op("\""):
      state_.wordSpace = number(0);
      state_.letterSpace = number(1);
      moveLine(0, -state_.lineHeight);
      show(word(2));
      return true;
    case op("TJ"):
      for (std::size_t i = 0; i < count_; ++i) {
        if (operands_[i].kind == Token::Kind::text) {
          show(word(i));
        } else {
          // Numbers count in thousandths of the size, and positive ones move back: 120 at size 10
          // without stretch is a shift of -1.2. Only text_ moves, so the next line still starts
          // from line_.
          const double shift = -number(i) / 1000 * state_.size * state_.stretch;
          text_ = then(Matrix::translation(shift, 0), text_);
        }
      }
      return true;
    default:
      return false;
  }
}

// Adds the letters gathered for cutting to the clip as one part and returns it. They are taken out
// on the way, so a second call does not add them again. Use this where those letters must already
// cut.
const Clip& Interpreter::clip() {
  if (state_.clipTexts.empty()) return state_.clip;
  std::vector<Text> letters = std::exchange(state_.clipTexts, {});
  geometry::Box room;
  for (Text& text : letters) {
    putInReadingOrder(text);
    // Generous, for letters reach below the line and above their size: at size 10 it goes from -5
    // to 15 around the baseline.
    const geometry::Box line(0, -text.size / 2, text.width, 1.5 * text.size);
    room.include(mapped(line, text.matrix));
  }
  state_.clip.parts.push_back({std::make_shared<geometry::Path>(pathOf(room)),
                               geometry::FillRule::nonZero,
                               std::make_shared<const std::vector<Text>>(std::move(letters))});
  return state_.clip;
}

void Interpreter::show(std::string bytes) {
  // Held here because drawLetter runs other content in the middle of the loop, while the reference
  // below must stay valid.
  const std::shared_ptr<const ReadFont> held = state_.font;
  if (!held) return;
  const ReadFont& font = *held;
  const Matrix toPage = then({1, 0, 0, 0, 1, state_.rise}, then(text_, state_.toPage));
  // How much the page enlarges the height of letters. With a size of 1 and a text matrix of 12,
  // the text gets the size 12.
  const double height = std::hypot(toPage.b, toPage.e);
  const double turned = state_.size < 0 ? -1 : 1;
  // It is a divisor below, so 0 counts as no stretch.
  const double stretch = state_.stretch == 0 ? 1 : state_.stretch;

  Text text;
  text.family = isOfSigns(font.family) ? "serif" : font.family;
  text.style = font.style;
  text.likeness = font.likeness;
  text.size = std::abs(state_.size) * height;
  // The modes from 4 on paint as those from 0 on and cut as well: 6 fills, draws the line and
  // joins the clip.
  const int mode = state_.textMode % 4;
  if (mode == 0 || mode == 2) text.fill = paintOf(state_.fill);
  if (mode == 1 || mode == 2) text.line = lineOf();
  const bool isClip = state_.textMode >= 4;
  const bool isSeen = (!text.fill.isNone() || !text.line.isNone() || isClip) && text.size > 0;
  // Letters are as high as the size says; what stretches them stands in the matrix.
  const double toText = height / stretch * turned;

  const double blank = font.blankWidth * text.size;
  std::size_t blanksBefore = 0;
  // Hands on the letters gathered so far and empties the text for the next ones. With none
  // gathered it does nothing, so it can be called at any break.
  const auto finish = [&] {
    if (text.characters.empty()) return;
    const RealPoint middle = text.matrix.map(RealPoint{text.width / 2, text.size / 4});
    const auto link = std::ranges::find_if(
        links_, [middle](const Link& each) { return each.room.contains(middle); });
    text.address = link == links_.end() ? std::string() : link->address;
    if (isClip) state_.clipTexts.push_back(text);
    // Here it is state_.clip and not clip(), which would let the letters of this very text cut it.
    if (!text.fill.isNone() || !text.line.isNone()) {
      composer_->text(text, state_.clip, state_.effect, blank, blanksBefore);
    }
    text.characters.clear();
    text.blanks.clear();
  };
  Shape curves{
      .path = {}, .rule = geometry::FillRule::nonZero, .fill = text.fill, .line = text.line};
  geometry::Path outlines;
  const bool hasOutlines = font.program && font.program->isSound();
  double x = 0;
  double start = 0;
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    unsigned code = static_cast<unsigned char>(bytes[i]);
    if (font.isWide && i + 1 < bytes.size()) {
      // Two bytes make one code, the high one first: 1 and 2 give 258. A last byte without a
      // partner stands for itself.
      code = code << 8 | static_cast<unsigned char>(bytes[++i]);
    }
    const auto known = font.widths.find(code);
    const double width =
        (known == font.widths.end() ? font.usualWidth : known->second) * state_.size * stretch;
    const auto character = font.characters.find(code);
    const std::string itself =
        font.isInUnicode ? toUtf8(std::u16string(1, static_cast<char16_t>(code))) : std::string();
    const bool isKnown = character != font.characters.end() || !itself.empty();
    const std::string_view letter = character != font.characters.end()
                                        ? std::string_view(character->second)
                                    : isKnown ? std::string_view(itself)
                                              : "\uFFFD";
    // Blanks are known by their room, for many programs write none.
    const bool isBlank = letter == " " || letter == "\t" || letter == "\u00A0";
    const Matrix letterToPage = then({state_.size * stretch, 0, x, 0, state_.size, 0}, toPage);
    const auto glyph = font.glyphs.find(code);
    geometry::Path outline;
    // What stands for no character keeps at least its look.
    if (isSeen && !isKnown && hasOutlines)
      outline =
          font.program->outline(glyph == font.glyphs.end() ? code : glyph->second, letterToPage);
    else if (isSeen && !hasOutlines && isPointOfPlot(font, code, text.line))
      outline = pointOfPlot(letterToPage);
    if (isSeen && font.isDrawn()) {
      drawLetter(code, letterToPage);
    } else if (!outline.isEmpty()) {
      // The text before ends here, so that its letters do not run on across the outline.
      finish();
      outlines.append(outline);
    } else if (isSeen && !isBlank && (isKnown || !hasOutlines)) {
      // The room between the end of the text so far and this letter, in the text's own measure.
      // Too wide a gap starts a new text, a smaller one becomes blanks, and a tiny one is ignored.
      const double gap = (x - start) * toText - text.width;
      if (gap > widestBetweenWords(text.size, blank, blanks_)) finish();
      if (text.characters.empty()) {
        start = x;
        blanksBefore = blanks_;
        const RealPoint origin = toPage.map(RealPoint{x, 0});
        // The height is divided out because text.size holds it, and the stretch stays. At size 12
        // and stretch 0.5, a letter half as wide as its size moves x by 3; toText is 2, so
        // text.width grows by 6, and the 0.5 in the matrix makes it 3 on the page again.
        text.matrix = {toPage.a / toText, toPage.b / height * turned, origin.x,
                       toPage.d / toText, toPage.e / height * turned, origin.y};
      } else if (gap > narrowestBlank * text.size) {
        const double letterSpace = std::max(state_.letterSpace * stretch * toText, 0.0);
        addBlanks(text, (x - start) * toText,
                  blanks_ > 0 ? blanks_ : blanksIn(gap, blank, letterSpace));
      }
      text.characters += asOnPage(letter);
      text.width = (x - start + width) * toText;
    }
    // The count is kept beyond this call, so a blank at the end of one string still counts before
    // the first letter of the next.
    blanks_ = isBlank ? blanks_ + 1 : 0;
    // The word space belongs to the code 32 of fonts with one byte a letter, not to whatever else
    // looks blank.
    x += width +
         (state_.letterSpace + (code == 32 && !font.isWide ? state_.wordSpace : 0)) * stretch;
  }
  finish();
  // The outlines of the whole string become one shape, drawn after its texts.
  if (outlines.points.size() > 1) {
    curves.path = std::make_shared<geometry::Path>(std::move(outlines));
    composer_->shape(curves, state_.clip, state_.effect);
  }
  // Also done for letters that are not seen, so that what follows keeps its place.
  text_ = then(Matrix::translation(x, 0), text_);
}

void Interpreter::drawLetter(unsigned code, const Matrix& toPage) {
  const std::shared_ptr<const ReadFont> font = state_.font;
  const auto drawing = font->drawings.find(code);
  if (drawing == font->drawings.end()) return;
  // A copy, so that what the letter's content changes does not reach the text around it. Its font
  // brings its own resources.
  State inside = state_;
  inside.toPage = then(font->drawingMatrix, toPage);
  runInside(contentOf(drawing->second), font->resources, std::move(inside), base_);
}

}  // namespace foreign::pdf
