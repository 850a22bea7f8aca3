#include "print/Faces.h"

#include <algorithm>
#include <optional>
#include <span>

#include "document/FacingPages.h"
#include "document/PageData.h"
#include "document/PaperTypes.h"
#include "document/preferences/WPrefsDoc.h"

namespace print {

namespace {

constexpr Field wholeFace[] = {{0, 0}};
constexpr Field halves[] = {{0, 0}, {1, 0}};
constexpr Field tentFields[] = {{0, 0}, {0, 1, true}};
constexpr Field sideFoldFields[] = {{1, 0}, {1, 1, true}, {0, 1, true}, {0, 0}};
constexpr Field topFoldFields[] = {{1, 0}, {0, 0, true}, {0, 1, true}, {1, 1, true}};

using Slot = std::optional<std::size_t>;

class Arranger {
 public:
  Arranger(const document::Version& version, const std::vector<std::size_t>& pages)
      : version_(version), pages_(pages) {
    for (const document::Node* page : version.pages())
      areas_.push_back(page->details->page->area());
    for (const std::size_t page : pages) largest_.include(areaOf(page));
  }

  std::vector<Face> singles() const {
    std::vector<Face> faces;
    for (const std::size_t page : pages_) {
      const Rect& area = areaOf(page);
      faces.push_back({toUnit(double(area.width())),
                       toUnit(double(area.height())),
                       {{page, Matrix::translation(-area.left, -area.bottom)}}});
    }
    return faces;
  }

  std::vector<Face> spreads() const {
    std::vector<Face> faces;
    for (std::size_t i = 0; i < pages_.size(); ++i) {
      const std::size_t page = pages_[i];
      if (document::isRightPage(version_, page)) {
        faces.push_back(spread({}, page, areaOf(page), areaOf(page)));
        continue;
      }
      const Slot right = at(i + 1) == page + 1 ? at(++i) : Slot();
      faces.push_back(spread(page, right, areaOf(page), areaOf(right.value_or(page))));
    }
    return faces;
  }

  /// More of them along the shorter sides of the pages, so that the sheet is like a page.
  std::vector<Face> grid(int longer, int shorter) const {
    const bool isUpright = largest_.height() >= largest_.width();
    const int columns = isUpright ? longer : shorter;
    const int rows = isUpright ? shorter : longer;
    std::vector<Field> fields;
    for (int row = rows - 1; row >= 0; --row)
      for (int column = 0; column < columns; ++column) fields.push_back({column, row});
    return cards(fields, columns, rows);
  }

  /// Empty pages at the end fill the last sheet.
  std::vector<Face> booklet() const {
    const std::size_t count = (pages_.size() + 3) / 4 * 4;
    std::vector<Face> faces;
    for (std::size_t i = 0; i < count / 2; ++i) {
      const Slot early = at(i);
      const Slot late = at(count - 1 - i);
      faces.push_back(i % 2 == 0 ? spread(late, early, largest_, largest_)
                                 : spread(early, late, largest_, largest_));
    }
    return faces;
  }

  std::vector<Face> cards(std::span<const Field> fields, int columns, int rows) const {
    const double width = double(largest_.width());
    const double height = double(largest_.height());
    std::vector<Face> faces;
    for (std::size_t i = 0; i < pages_.size(); ++i) {
      if (i % fields.size() == 0) faces.push_back({toUnit(columns * width), toUnit(rows * height)});
      const Field& field = fields[i % fields.size()];
      const double turn = field.isUpsideDown ? -1 : 1;
      faces.back().cells.push_back(
          {pages_[i],
           {turn, 0, (field.column + 0.5) * width, 0, turn, (field.row + 0.5) * height}});
    }
    return faces;
  }

 private:
  Slot at(std::size_t place) const { return place < pages_.size() ? Slot(pages_[place]) : Slot(); }

  const Rect& areaOf(std::size_t page) const { return areas_[page % areas_.size()]; }

  /// Both pages touch the fold, with so much room on either side of it.
  Face spread(Slot left, Slot right, const Rect& leftHalf, const Rect& rightHalf) const {
    const double fold = double(leftHalf.width());
    const double bottom = std::min(leftHalf.bottom, rightHalf.bottom);
    Face face{toUnit(fold + double(rightHalf.width())),
              toUnit(std::max(leftHalf.top, rightHalf.top) - bottom)};
    if (left)
      face.cells.push_back({*left, Matrix::translation(fold - areaOf(*left).right, -bottom)});
    if (right)
      face.cells.push_back({*right, Matrix::translation(fold - areaOf(*right).left, -bottom)});
    return face;
  }

  const document::Version& version_;
  const std::vector<std::size_t>& pages_;
  /// Of all pages of the drawing.
  std::vector<Rect> areas_;
  Rect largest_;
};

}  // namespace

std::span<const Field> fieldsOf(Arrangement arrangement) {
  switch (arrangement) {
    case Arrangement::facing:
    case Arrangement::booklet:
      return halves;
    case Arrangement::tentCard:
      return tentFields;
    case Arrangement::sideFoldCard:
      return sideFoldFields;
    case Arrangement::topFoldCard:
      return topFoldFields;
    default:
      return wholeFace;
  }
}

Arrangement arrangementOf(const document::Version& version) {
  const WPrefsDoc& preferences = version.preferences();
  if (preferences.GetPaperSizeType() == document::labelPaper) return Arrangement::labels;
  // Layouts are counted from 1, in the same order.
  return Arrangement(preferences.GetPageLayout() - 1);
}

std::vector<Face> facesOf(const document::Version& version, const std::vector<std::size_t>& pages,
                          Arrangement arrangement) {
  const Arranger arranger(version, pages);
  switch (arrangement) {
    case Arrangement::facing:
      return arranger.spreads();
    case Arrangement::booklet:
      return arranger.booklet();
    case Arrangement::tentCard:
      return arranger.cards(tentFields, 1, 2);
    case Arrangement::sideFoldCard:
    case Arrangement::topFoldCard:
      return arranger.cards(fieldsOf(arrangement), 2, 2);
    case Arrangement::two:
      return arranger.grid(2, 1);
    case Arrangement::four:
      return arranger.grid(2, 2);
    case Arrangement::six:
      return arranger.grid(3, 2);
    case Arrangement::nine:
      return arranger.grid(3, 3);
    case Arrangement::single:
    case Arrangement::labels:
      break;
  }
  return arranger.singles();
}

}  // namespace print
