#include "print/Margin.h"

#include <algorithm>
#include <cmath>

#include "geometry/Shapes.h"

namespace print {

namespace {

using colour::Colour;
using geometry::Path;

constexpr double lineWidth = 0.1 * unitsPerMillimetre;
constexpr std::int32_t half = markLength / 2;
constexpr std::int32_t largestPatch = 5 * unitsPerMillimetre;
constexpr double letterSize = 2.4 * unitsPerMillimetre;
constexpr double reportSize = 3.5 * unitsPerMillimetre;
/// Of letters, measured by their size.
constexpr double usualWidth = 0.6;

class Draughtsman {
 public:
  Draughtsman(const Margin& margin, const MarginInks& inks, foreign::Port& to)
      : margin_(margin),
        inks_(inks),
        to_(to),
        // Lines are as fine on a sheet on which the page is smaller.
        pen_{.width = lineWidth / std::max(margin.toSheet.meanScale(), 1e-3)} {}

  void line(Point from, Point end) {
    lines_.moveTo(from);
    lines_.lineTo(end);
  }
  void cropMarks(bool onlyOutside) {
    std::vector<std::int32_t> across{margin_.cut.left, margin_.cut.right};
    std::vector<std::int32_t> up{margin_.cut.bottom, margin_.cut.top};
    if (!onlyOutside) {
      across.insert(across.end(), margin_.columns.begin(), margin_.columns.end());
      up.insert(up.end(), margin_.rows.begin(), margin_.rows.end());
    }
    const Rect inner = margin_.bled.grown(markGap);
    const Rect outer = inner.grown(markLength);
    for (const std::int32_t y : up) {
      line({outer.left, y}, {inner.left, y});
      line({inner.right, y}, {outer.right, y});
    }
    for (const std::int32_t x : across) {
      line({x, outer.bottom}, {x, inner.bottom});
      line({x, inner.top}, {x, outer.top});
    }
  }

  /// A mark for a fold in the middle of a side would not be seen below one of these, so they stand
  /// beside it.
  void registrationMarks(Marks::Registration kind, bool areFoldsMarked) {
    const Rect middle = margin_.bled.grown(markGap + half);
    const auto besideFolds = [&](std::int32_t place, const std::vector<std::int32_t>& folds) {
      const bool isOnFold = areFoldsMarked && std::ranges::any_of(folds, [&](std::int32_t fold) {
                              return std::abs(fold - place) < half;
                            });
      return isOnFold ? place - markLength : place;
    };
    const Point cut = rounded(margin_.cut.centre());
    const Point centre{besideFolds(cut.x, margin_.columns), besideFolds(cut.y, margin_.rows)};
    for (const Point at : {Point{centre.x, middle.top}, Point{centre.x, middle.bottom},
                           Point{middle.left, centre.y}, Point{middle.right, centre.y}})
      registrationMark(at, kind);
  }

  /// Beside each other down one side, from the upper corner to the mark in its middle.
  void patches(const std::vector<Colour>& colours, bool isLeft) {
    if (colours.empty()) return;
    const std::int32_t room = margin_.cut.height() / 2 - markLength;
    const std::int32_t side = std::min(largestPatch, room / std::int32_t(colours.size()));
    if (side <= 0) return;
    const Rect inner = margin_.bled.grown(markGap);
    std::int32_t top = margin_.cut.top - unitsPerMillimetre;
    for (const Colour& colour : colours) {
      const std::int32_t left = isLeft ? inner.left - largestPatch : inner.right;
      area(geometry::rectangle({left, top, left + largestPatch, top - side}), colour);
      top -= side;
    }
  }

  /// Along the lower edge, left or right of its middle.
  void words(const std::string& text, bool isLeft, bool areWithin) {
    if (text.empty()) return;
    constexpr std::int32_t gap = markLength;
    const double centre = margin_.cut.centre().x;
    const double room = margin_.cut.width() / 2.0 - 1.5 * gap;
    const double size = std::min(letterSize, room / (usualWidth * double(text.size())));
    if (size < 1) return;
    const double baseline =
        areWithin ? margin_.cut.bottom + gap / 2.0 : margin_.bled.bottom - markGap - half;
    letters(text, {isLeft ? margin_.cut.left + gap / 2.0 : centre + gap, baseline}, size);
  }

  /// Along the upper edge, in three lines left and right of its middle.
  void plateName(const MarginInks& plate, bool isWithin) {
    if (plate.name.empty()) return;
    constexpr std::int32_t gap = markLength / 2;
    constexpr double line = markLength / 3.0;
    const double columns = std::ceil(double(plate.count) / 6);
    const double room = (margin_.cut.width() / 2.0 - 2 * gap) / columns;
    const double size = std::min(0.75 * line, room / (usualWidth * double(plate.name.size() + 1)));
    if (size < 1) return;
    const double column = double(plate.number / 3);
    const double left = column < columns ? margin_.cut.left + gap + column * room
                                         : margin_.cut.centre().x + gap + (column - columns) * room;
    const double top = isWithin ? margin_.cut.top - gap : margin_.bled.top + markGap + markLength;
    letters(plate.name, {left, top - double(plate.number % 3 + 1) * line + 0.25 * line}, size);
  }

  void lines(const std::vector<std::string>& all) {
    double baseline = margin_.cut.top - reportMargin;
    for (const std::string& line : all) {
      baseline -= reportLine;
      letters(line, {double(margin_.cut.left) + reportMargin, baseline}, reportSize);
    }
  }

  void finish() {
    if (lines_.isEmpty()) return;
    foreign::Shape all;
    all.path = std::make_shared<const Path>(std::move(lines_));
    all.line = {.pen = pen_, .colour = inks_.all};
    to_.shape(all);
  }

 private:
  void letters(const std::string& text, RealPoint start, double size) {
    foreign::Text words{.characters = text, .family = "Noto Sans", .style = {}, .size = size};
    words.matrix = Matrix::translation(start.x, start.y);
    words.fill.colour = inks_.all;
    to_.text(words);
  }
  void area(Path path, const Colour& colour) {
    foreign::Shape shape;
    shape.path = std::make_shared<const Path>(std::move(path));
    shape.fill.colour = colour;
    to_.shape(shape);
  }

  void registrationMark(Point at, Marks::Registration kind) {
    using enum Marks::Registration;
    constexpr std::int32_t radius = half * 2 / 3;
    const Rect box = Rect{at.x, at.y, at.x, at.y}.grown(radius);
    const std::int32_t arm = kind == longCross ? half * 4 / 3 : half;
    line({at.x - arm, at.y}, {at.x + arm, at.y});
    line({at.x, at.y - arm}, {at.x, at.y + arm});
    if (kind == circle || kind == longCross || kind == halved)
      lines_.append(geometry::ellipse(box));
    if (kind == square) lines_.append(geometry::rectangle(box));
    if (kind == halved) {
      // Two quarters that face each other: the least shift is seen between them.
      for (const int side : {-1, 1}) {
        Path quarter;
        constexpr double arc = 0.5522847498;
        const auto place = [&](double x, double y) {
          return Point{at.x + toUnit(side * x * radius), at.y + toUnit(side * y * radius)};
        };
        quarter.moveTo(at);
        quarter.lineTo(place(1, 0));
        quarter.curveTo(place(1, arc), place(arc, 1), place(0, 1));
        quarter.close();
        area(std::move(quarter), inks_.all);
      }
    }
  }

  const Margin& margin_;
  const MarginInks& inks_;
  foreign::Port& to_;
  const geometry::Pen pen_;
  Path lines_;
};

}  // namespace

void draw(const Margin& margin, const Marks& marks, const std::string& fileInfo,
          const std::string& pageNumbers, const MarginInks& inks, foreign::Port& to) {
  Draughtsman hand(margin, inks, to);
  if (!margin.report.empty()) return hand.lines(margin.report);
  const bool areOnlyOutside = marks.areOnlyOutside && !margin.isCutApart;
  if (marks.hasCropMarks) hand.cropMarks(areOnlyOutside);
  if (marks.hasRegistration)
    hand.registrationMarks(marks.registration, marks.hasCropMarks && !areOnlyOutside);
  if (marks.hasColourBar) {
    std::vector<Colour> colours;
    for (const auto& [c, m, y, k] : {std::array{100, 0, 0, 0},
                                     {0, 100, 0, 0},
                                     {0, 0, 100, 0},
                                     {0, 0, 0, 100},
                                     {0, 100, 100, 0},
                                     {100, 0, 100, 0},
                                     {100, 100, 0, 0}})
      colours.push_back(inks.mixed(c, m, y, k));
    colours.insert(colours.end(), inks.spots.begin(), inks.spots.end());
    hand.patches(colours, true);
  }
  if (marks.hasScale) {
    std::vector<Colour> tints;
    for (const int percent : marks.tints) tints.push_back(inks.tint(percent));
    hand.patches(tints, false);
  }
  hand.words(fileInfo, true, marks.areWordsWithin);
  hand.words(pageNumbers, false, marks.areWordsWithin);
  hand.plateName(inks, marks.areWordsWithin);
  hand.finish();
}

}  // namespace print
