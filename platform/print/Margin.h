// What stands around a page for those who print, fold and cut it: marks, bars and words.
#pragma once

#include <string>
#include <vector>

#include "filters/foreign/Port.h"

namespace print {

struct Marks {
  enum class Registration { circle, longCross, square, halved, cross };

  bool hasCropMarks = false;
  /// Or there are marks for the folds between pages, too.
  bool areOnlyOutside = true;
  bool hasRegistration = false;
  Registration registration = Registration::circle;
  /// All inks, and what two of the process give.
  bool hasColourBar = false;
  /// Tints in percent, to be measured.
  bool hasScale = false;
  std::vector<int> tints = {10, 20, 30, 40, 50, 60, 70, 80, 90, 100};
  bool hasFileInfo = false;
  /// In the place of the drawing's title.
  std::string jobName = {};
  bool hasPageNumbers = false;
  /// The words stand on the page, and are not cut off.
  bool areWordsWithin = false;
  /// What is printed is framed by the marks, and not the page.
  bool areAroundObjects = false;

  bool needRoom() const {
    return hasCropMarks || hasRegistration || hasColourBar || hasScale ||
           ((hasFileInfo || hasPageNumbers) && !areWordsWithin);
  }
  bool areAny() const { return needRoom() || hasFileInfo || hasPageNumbers; }
  friend bool operator==(const Marks&, const Marks&) = default;
};

/// Marks stand apart from the page, so that none is left on it.
constexpr std::int32_t markGap = 2 * unitsPerMillimetre;
constexpr std::int32_t markLength = 6 * unitsPerMillimetre;

// Of a sheet that holds a report.
constexpr std::int32_t reportMargin = 15 * unitsPerMillimetre;
constexpr std::int32_t reportLine = 6 * unitsPerMillimetre;

/// Of one piece of paper that is cut out, in the piece's own coordinates.
struct Margin {
  Rect cut;
  Rect bled;
  /// Where it is folded, or cut into pages.
  std::vector<std::int32_t> columns = {};
  std::vector<std::int32_t> rows = {};
  /// There it is always cut.
  bool isCutApart = false;
  std::vector<std::size_t> pages = {};
  /// Lines that stand on a sheet of their own, and no marks.
  std::vector<std::string> report = {};

  Matrix toSheet = {};
  /// The part of the sheet on which it is seen.
  Rect window = {};
};

/// In which colours it is printed.
struct MarginInks {
  /// What a plate says of itself, and which of the sheet's plates it is: none hides the words of
  /// another.
  std::string name = {};
  std::size_t number = 0;
  std::size_t count = 1;
  colour::Colour all = colour::Colour::registration();
  /// Of the process inks in percent.
  std::function<colour::Colour(int cyan, int magenta, int yellow, int black)> mixed =
      &colour::Colour::cmyk;
  /// Of the inks beside these.
  std::vector<colour::Colour> spots = {};
  /// In percent, of what is measured.
  std::function<colour::Colour(int percent)> tint = [](int percent) {
    return colour::Colour::cmyk(0, 0, 0, percent);
  };
};

/// Both words may be empty.
void draw(const Margin& margin, const Marks& marks, const std::string& fileInfo,
          const std::string& pageNumbers, const MarginInks& inks, foreign::Port& to);

}  // namespace print
