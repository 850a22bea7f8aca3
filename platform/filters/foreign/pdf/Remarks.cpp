/*
 * Draws the remarks of a PDF page as content operators, for those kinds it knows how to draw, and
 * answers questions about annotations. lookOfRemark makes one RemarkLook and calls words(), which
 * reads the box, line width and colour, sets the graphics state and then hands over to a drawing
 * method chosen by the subtype. They all append to one buffer, in the coordinates of the remark
 * itself. The operators use the names /M and /F, which resourcesOfRemark defines, so both results
 * belong together.
 */
#include "filters/foreign/pdf/Remarks.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <qpdf/QUtil.hh>
#include <string_view>
#include <vector>

#include "filters/foreign/pdf/Content.h"
#include "filters/foreign/pdf/Function.h"
#include "filters/foreign/pdf/Lexer.h"

namespace foreign::pdf {

namespace {

// Good for one call of words(): the buffer is only added to and never emptied.
class RemarkLook {
 public:
  explicit RemarkLook(QPDFObjectHandle remark) : remark_(std::move(remark)) {}

  std::string words();

 private:
  using Object = QPDFObjectHandle;
  using Numbers = std::vector<double>;

  Object own(const std::string& key) { return remark_.getKey(key); }
  Numbers numbers(const std::string& key) { return numbersOf(own(key)); }
  /// Answers whether there is one.
  bool choose(const Numbers& colour, bool fills);
  void lines(const Numbers& places);
  // Like lines() and ellipse(), leaves the path unpainted, so the caller has to add an operator
  // such as f, S or B.
  void frame(double left, double bottom, double right, double top) {
    lines({left, bottom, right, bottom, right, top, left, top});
    look_ << "h ";
  }
  void ellipse(double left, double bottom, double right, double top);
  void arrow(RealPoint from, RealPoint to);
  void markWords(const std::string& kind);
  void drawLine();
  void write();

  Object remark_;
  Content look_;
  double width_ = 1;
};

// The count of numbers tells the model: 1 is grey, 3 RGB, 4 CMYK. With any other count nothing is
// written and the colour set before stays. Operators for fills are the small letters, so RG
// becomes rg.
bool RemarkLook::choose(const Numbers& colour, bool fills) {
  const std::string_view model = colour.size() == 1   ? "G "
                                 : colour.size() == 3 ? "RG "
                                 : colour.size() == 4 ? "K "
                                                      : "";
  if (model.empty()) return false;
  for (const double part : colour) look_ << part;
  for (const char c : model) look_ << (fills && c != ' ' ? char(c - 'A' + 'a') : c);
  return true;
}

void RemarkLook::lines(const Numbers& places) {
  for (std::size_t i = 0; i + 1 < places.size(); i += 2)
    look_ << places[i] << places[i + 1] << (i == 0 ? "m " : "l ");
}

void RemarkLook::ellipse(double left, double bottom, double right, double top) {
  // The share of the radius at which the control points of a Bézier curve lie so that it comes
  // close to a quarter of a circle.
  constexpr double bow = 0.5523;
  const double x = (left + right) / 2, y = (bottom + top) / 2;
  look_ << right << y << "m ";
  // A quarter from each of these directions to the next.
  constexpr double ways[] = {1, 0, -1, 0, 1};
  for (int i = 0; i < 4; ++i) {
    // Each quarter turns to the left: for i = 0 from (1, 0) to (0, 1), with control points (1,
    // 0.5523) and (0.5523, 1). The fifth entry of `ways` lets the last quarter end where the first
    // began.
    const double fromX = ways[i], fromY = ways[(i + 3) % 4], toX = ways[i + 1], toY = fromX;
    const auto place = [&](double across, double up) {
      look_ << x + across * (right - x) << y + up * (top - y);
    };
    place(fromX + bow * toX, fromY + bow * toY);
    place(toX + bow * fromX, toY + bow * fromY);
    place(toX, toY);
    look_ << "c ";
  }
  look_ << "h ";
}

void RemarkLook::arrow(RealPoint from, RealPoint to) {
  const RealPoint way = to - from;
  const double length = std::hypot(way.x, way.y);
  if (length == 0) return;
  // The head grows with the line. At width 1 it is 7 long: from (0, 0) to (10, 0), `back` is (3,
  // 0) and the corners are (3, 3.5) and (3, -3.5).
  const RealPoint along = way * ((4 + 3 * width_) / length), back = to - along;
  lines({back.x - along.y / 2, back.y + along.x / 2, to.x, to.y, back.x + along.y / 2,
         back.y - along.x / 2});
  look_ << "S ";
}

void RemarkLook::markWords(const std::string& kind) {
  // The upper corners of each piece, from the left, and the lower ones.
  const Numbers all = numbers("/QuadPoints");
  for (std::size_t i = 0; i + 7 < all.size(); i += 8) {
    const double* const at = &all[i];
    if (kind == "/Highlight") {
      // The lower right corner comes before the lower left one, to go round the piece; in the
      // stored order the outline would cross itself.
      lines({at[0], at[1], at[2], at[3], at[6], at[7], at[4], at[5]});
      look_ << "f ";
    } else {
      // Between the lower corners at 0 and the upper ones at 1: with heights 100 and 112 a
      // strike-out lies at 106. Squiggly lines are drawn straight, as underlines are.
      const double up = kind == "/StrikeOut" ? 0.5 : 0;
      const auto between = [&](int corner) { return at[corner + 4] * (1 - up) + at[corner] * up; };
      lines({between(0), between(1), between(2), between(3)});
      look_ << "S ";
    }
  }
}

void RemarkLook::drawLine() {
  const Numbers ends = numbers("/L");
  if (ends.size() != 4) return;
  lines(ends);
  look_ << "S ";
  Object heads = own("/LE");
  const auto hasArrow = [&](int end) {
    if (!heads.isArray() || heads.getArrayNItems() != 2) return false;
    Object head = heads.getArrayItem(end);
    // Matches every name with this ending, and all of them get the same open head; other line ends
    // are left out.
    return head.isName() && head.getName().ends_with("Arrow");
  };
  const RealPoint from{ends[0], ends[1]}, to{ends[2], ends[3]};
  if (hasArrow(0)) arrow(to, from);
  if (hasArrow(1)) arrow(from, to);
}

/// In lines for which the box has room.
void RemarkLook::write() {
  Object contents = own("/Contents"), style = own("/DA");
  const Numbers box = numbers("/Rect");
  if (!contents.isString()) return;
  double size = 12;
  Numbers colour{0};
  if (style.isString()) {
    const std::string operators = style.getStringValue();
    Lexer lexer(operators);
    Numbers operands;
    for (Token token; lexer.next(token);) {
      if (token.kind != Token::Kind::operation) {
        operands.push_back(token.number);
        continue;
      }
      // Operands gather until their operator comes, so "/F 10 Tf 1 0 0 rg" gives size 10 and red.
      // A size of 0 keeps the 12, which also keeps the division for `room` sound.
      if (token.text == "Tf" && !operands.empty() && operands.back() > 0) size = operands.back();
      if (token.text == "g" || token.text == "rg" || token.text == "k") colour = operands;
      operands.clear();
    }
  }
  std::string words;
  // The font of resourcesOfRemark has this encoding; characters it lacks become question marks.
  QUtil::utf8_to_win_ansi(contents.getUTF8Value(), words, '?');
  choose(colour, true);
  look_ << "BT /F " << size << "Tf " << 1.2 * size << "TL " << std::min(box[0], box[2]) + 3
        << std::max(box[1], box[3]) - 2 - size << "Td ";
  // Takes a character to be half as wide as the size: a box of 126 at size 12 has room for (126 -
  // 6) / 6 = 20. The lower bound keeps the count positive in narrow boxes, so the loop moves on.
  const auto room = std::size_t(std::clamp((std::abs(box[2] - box[0]) - 6) / (size / 2), 4.0, 1e4));
  for (std::size_t at = 0; at < words.size();) {
    std::size_t end = std::min(words.find_first_of("\r\n", at), words.size());
    if (end - at > room) {
      // The blank may stand just after a full line. A word longer than the room has none to break
      // at and is cut.
      const std::size_t blank = words.rfind(' ', at + room);
      end = blank == words.npos || blank <= at ? at + room : blank;
    }
    look_ << Object::newString(words.substr(at, end - at)).unparse() << " Tj T* ";
    at = end;
    // Both characters are one break; taken singly they would leave an empty line.
    if (words.compare(at, 2, "\r\n") == 0)
      at += 2;
    else if (at < words.size() && Lexer::isBlank(words[at]))
      ++at;
  }
  look_ << "ET ";
}

std::string RemarkLook::words() {
  Object subtype = own("/Subtype");
  const std::string kind = subtype.isName() ? subtype.getName() : "";
  const Numbers room = numbers("/Rect");
  // write() reads all four numbers of the box without asking again, so this has to come first.
  if (room.size() != 4) return "";
  const double left = std::min(room[0], room[2]), right = std::max(room[0], room[2]);
  const double bottom = std::min(room[1], room[3]), top = std::max(room[1], room[3]);
  if (const Numbers border = numbers("/Border"); border.size() > 2) width_ = border[2];
  // Read after /Border, so that its width wins where both are there.
  if (Object border = own("/BS"); border.isDictionary() && border.getKey("/W").isNumber())
    width_ = border.getKey("/W").getNumericValue();
  const Numbers colour = numbers("/C");
  look_ << "/M gs " << width_ << "w 1 J 1 j ";
  choose(colour, false);

  if (kind == "/Highlight" || kind == "/Underline" || kind == "/StrikeOut" || kind == "/Squiggly") {
    if (!choose(colour, true)) look_ << "1 1 0 rg ";
    markWords(kind);
  } else if (kind == "/Square" || kind == "/Circle") {
    const bool isFilled = choose(numbers("/IC"), true);
    // Moved inwards by half the line, so the stroke stays in the box: with width 2 and left 10 the
    // path runs at 11 and the ink covers 10 to 12.
    const double half = width_ / 2;
    const auto draw = kind == "/Circle" ? &RemarkLook::ellipse : &RemarkLook::frame;
    (this->*draw)(left + half, bottom + half, right - half, top - half);
    // In PDF a width of 0 still draws the thinnest line, so there the path is only filled, or
    // dropped with n.
    look_ << (width_ == 0 ? isFilled ? "f" : "n" : isFilled ? "B" : "S");
  } else if (kind == "/Line") {
    drawLine();
  } else if (kind == "/Ink") {
    Object strokes = own("/InkList");
    for (Object& each : strokes.isArray() ? strokes.getArrayAsVector() : std::vector<Object>()) {
      lines(numbersOf(each));
      look_ << "S ";
    }
  } else if (kind == "/Polygon" || kind == "/PolyLine") {
    lines(numbers("/Vertices"));
    look_ << (kind == "/Polygon" ? "s" : "S");
  } else if (kind == "/FreeText") {
    if (choose(colour, true)) {
      frame(left, bottom, right, top);
      look_ << "f ";
    }
    write();
  } else if (kind == "/Text") {
    // A small sheet with two lines.
    if (!choose(colour, true)) look_ << "1 1 0 rg ";
    // Replaces the line colour and width set above, so the sheet has a thin black edge whatever
    // its fill.
    look_ << "0 G 1 w ";
    frame(left, top - 18, left + 18, top);
    look_ << "B ";
    for (const double down : {6, 12}) lines({left + 4, top - down, left + 14, top - down});
    look_ << "S";
  } else {
    // /Caret and /Stamp end here too, though isRemark counts them; the state already written is
    // dropped.
    return "";
  }
  return look_.bytes();
}

}  // namespace

std::string lookOfRemark(QPDFObjectHandle remark) {
  return remark.isDictionary() ? RemarkLook(remark).words() : "";
}

QPDFObjectHandle resourcesOfRemark(QPDFObjectHandle remark) {
  QPDFObjectHandle all = QPDFObjectHandle::parse(
      "<</ExtGState<</M<<>>>>/Font<</F<</Type/Font/Subtype/Type1/BaseFont/Helvetica"
      "/Encoding/WinAnsiEncoding>>>>>>");
  QPDFObjectHandle look = all.getKey("/ExtGState").getKey("/M");
  if (QPDFObjectHandle kind = remark.getKey("/Subtype");
      kind.isName() && kind.getName() == "/Highlight")
    look.replaceKey("/BM", QPDFObjectHandle::newName("/Multiply"));
  if (QPDFObjectHandle opacity = remark.getKey("/CA"); opacity.isNumber()) {
    // The first key is for fills, the second for lines; a remark has one opacity for both.
    look.replaceKey("/ca", opacity);
    look.replaceKey("/CA", opacity);
  }
  return all;
}

bool isRemark(QPDFObjectHandle annotation) {
  if (!annotation.isDictionary()) return false;
  constexpr std::string_view kinds[] = {
      "/Text", "/Highlight", "/Underline", "/StrikeOut", "/Square", "/Squiggly", "/Circle",
      "/Line", "/Ink",       "/Polygon",   "/PolyLine",  "/Caret",  "/FreeText", "/Stamp"};
  QPDFObjectHandle kind = annotation.getKey("/Subtype");
  return kind.isName() && std::ranges::count(kinds, kind.getName()) > 0;
}

bool isForSearches(QPDFObjectHandle annotation) {
  if (!annotation.isDictionary()) return false;
  QPDFObjectHandle author = annotation.getKey("/T");
  return author.isString() && author.getUTF8Value() == "AutoCAD SHX Text";
}

std::string wordsOfRemark(QPDFObjectHandle remark) {
  QPDFObjectHandle words = remark.getKey("/Contents");
  // The words of such a remark are drawn by write() and so are not given again. The subtype has to
  // be a name, as isRemark makes sure.
  const bool areSeen = remark.getKey("/Subtype").getName() == "/FreeText";
  return words.isString() && !areSeen ? words.getUTF8Value() : "";
}

}  // namespace foreign::pdf
