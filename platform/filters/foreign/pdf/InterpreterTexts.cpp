// The texts of pages.
#include <cmath>
#include <qpdf/Buffer.hh>

#include "filters/foreign/pdf/Interpreter.h"

namespace foreign::pdf {

bool Interpreter::applyToText(std::uint32_t operation, Object& resources) {
  switch (operation) {
    case op("BT"):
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
      state_.textMode = static_cast<int>(number(0));
      return true;
    case op("Tf"): {
      Object font = member(member(resources, "/Font"), '/' + word(0));
      state_.size = number(1);
      state_.font = nullptr;
      if (font.isDictionary()) {
        auto& known = fonts_[font.getObjGen()];
        if (!known || !font.isIndirect()) known = ReadFont::read(font);
        state_.font = known;
      }
      return true;
    }
    case op("TD"):
      state_.lineHeight = -number(1);
      [[fallthrough]];
    case op("Td"):
      moveLine(number(0), number(1));
      return true;
    case op("T*"):
      moveLine(0, -state_.lineHeight);
      return true;
    case op("Tm"):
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
          // Drawn letters run contents of their own, which take the operands' place.
          const std::string bytes = operands_[i].text;
          show(bytes);
        } else {
          const double shift = -number(i) / 1000 * state_.size * state_.stretch;
          text_ = then(Matrix::translation(shift, 0), text_);
        }
      }
      return true;
    default:
      return false;
  }
}

void Interpreter::show(const std::string& bytes) {
  if (!state_.font) return;
  const ReadFont& font = *state_.font;
  const Matrix toPage = then({1, 0, 0, 0, 1, state_.rise}, then(text_, state_.toPage));
  const double height = std::hypot(toPage.b, toPage.e);
  const double turned = state_.size < 0 ? -1 : 1;
  const double stretch = state_.stretch == 0 ? 1 : state_.stretch;

  Text text;
  text.family = font.family;
  text.style = font.style;
  text.size = std::abs(state_.size) * height;
  const int mode = state_.textMode % 4;
  if (mode == 0 || mode == 2) text.fill = paintOf(state_.fill);
  if (mode == 1 || mode == 2) text.line = lineOf();
  const bool isClip = state_.textMode >= 4;
  const bool isSeen = (!text.fill.isNone() || !text.line.isNone() || isClip) && text.size > 0;
  // Letters are as high as the size says; what stretches them stands in the matrix.
  const double toText = height / stretch * turned;

  double x = 0;
  double start = 0;
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    unsigned code = static_cast<unsigned char>(bytes[i]);
    if (font.isWide && i + 1 < bytes.size()) {
      code = code << 8 | static_cast<unsigned char>(bytes[++i]);
    }
    const auto known = font.widths.find(code);
    const double width =
        (known == font.widths.end() ? font.usualWidth : known->second) * state_.size * stretch;
    const auto character = font.characters.find(code);
    const std::string_view letter =
        character == font.characters.end() ? "\uFFFD" : std::string_view(character->second);
    // Blanks are known by their room, for many programs write none.
    const bool isBlank = letter == " " || letter == "\t" || letter == "\u00A0";
    if (isSeen && font.isDrawn()) {
      drawLetter(code, then(Matrix{state_.size * stretch, 0, x, 0, state_.size, 0}, toPage));
    } else if (isSeen && !isBlank) {
      if (text.characters.empty()) {
        start = x;
        const RealPoint origin = toPage.map(RealPoint{x, 0});
        text.matrix = {toPage.a / toText, toPage.b / height * turned, origin.x,
                       toPage.d / toText, toPage.e / height * turned, origin.y};
      } else if ((x - start) * toText - text.width > 0.15 * text.size) {
        text.characters += ' ';
      }
      text.characters += letter;
      text.width = (x - start + width) * toText;
    }
    x += width +
         (state_.letterSpace + (code == 32 && !font.isWide ? state_.wordSpace : 0)) * stretch;
  }
  if (isClip && !text.characters.empty()) state_.clipTexts.push_back(text);
  if (!text.characters.empty() && (!text.fill.isNone() || !text.line.isNone())) {
    composer_->text(text, state_.clip, state_.effect);
  }
  text_ = then(Matrix::translation(x, 0), text_);
}

void Interpreter::drawLetter(unsigned code, const Matrix& toPage) {
  const std::shared_ptr<const ReadFont> font = state_.font;
  const auto drawing = font->drawings.find(code);
  if (drawing == font->drawings.end() || depth_ >= deepest) return;
  ++depth_;
  const State before = state_;
  const Matrix text = text_;
  const Matrix line = line_;
  state_.toPage = then(font->drawingMatrix, toPage);
  Object letter = drawing->second;
  const auto bytes = letter.getStreamData(qpdf_dl_all);
  const std::size_t count = count_;
  const std::vector<Token> operands = operands_;
  run({reinterpret_cast<const char*>(bytes->getBuffer()), bytes->getSize()}, font->resources);
  operands_ = operands;
  count_ = count;
  state_ = before;
  text_ = text;
  line_ = line;
  --depth_;
}

}  // namespace foreign::pdf
