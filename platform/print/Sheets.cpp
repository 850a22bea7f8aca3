#include "print/Sheets.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "document/PageData.h"
#include "document/Reach.h"
#include "document/preferences/WPrefsDoc.h"
#include "names/texts/print.h"

namespace print {

namespace {

/// More tiles of one page, or labels on one sheet, are a mistake.
constexpr double mostPieces = 1000;

Sheet blank(std::int32_t width, std::int32_t height) {
  Sheet sheet;
  sheet.width = width;
  sheet.height = height;
  return sheet;
}

/// Adds what is on one sheet to another, as far as it comes to lie in `window`.
void copyOnto(Sheet& sheet, const Sheet& from, const Matrix& matrix, const Rect& window) {
  for (const Sheet::Place& place : from.places) {
    const Rect seen = matrix.mapBox(place.window).intersected(window);
    if (seen.width() > 0 && seen.height() > 0) {
      sheet.places.push_back({place.page, then(place.toSheet, matrix), seen});
    }
  }
  for (const Margin& margin : from.margins) {
    const Rect seen = matrix.mapBox(margin.window).intersected(window);
    if (seen.width() <= 0 || seen.height() <= 0) continue;
    sheet.margins.push_back(margin);
    sheet.margins.back().toSheet = then(margin.toSheet, matrix);
    sheet.margins.back().window = seen;
  }
}

/// The same on a sheet of another size.
Sheet moved(const Sheet& from, const Matrix& matrix, const Paper& paper) {
  Sheet sheet = blank(paper.width, paper.height);
  sheet.isNegative = from.isNegative;
  copyOnto(sheet, from, matrix, sheet.area());
  if (!from.trimmed.isEmpty() && sheet.area().contains(matrix.mapBox(from.bled))) {
    sheet.trimmed = matrix.mapBox(from.trimmed);
    sheet.bled = matrix.mapBox(from.bled);
  }
  return sheet;
}

/// Notes where a page begins and ends, unless all of them do.
void noteEdges(Margin& margin, const Rect& page) {
  const auto note = [](std::vector<std::int32_t>& places, std::int32_t place, std::int32_t from,
                       std::int32_t to) {
    // A page of an odd size is a unit off its field.
    const auto isThere = [place](std::int32_t other) { return std::abs(other - place) <= 1; };
    if (!isThere(from) && !isThere(to) && std::ranges::none_of(places, isThere))
      places.push_back(place);
  };
  const Rect& cut = margin.cut;
  for (const std::int32_t x : {page.left, page.right}) note(margin.columns, x, cut.left, cut.right);
  for (const std::int32_t y : {page.bottom, page.top}) note(margin.rows, y, cut.bottom, cut.top);
}

/// Whether the paper is the one on which the labels are said to be.
bool isSheetOf(const LabelSheet& labels, const Paper& paper) {
  return std::abs(labels.width - paper.width) <= paperTolerance &&
         std::abs(labels.height - paper.height) <= paperTolerance;
}

class Imposer {
 public:
  Imposer(const document::Version& version, const SheetLayout& layout, const Stock& stock,
          const std::vector<document::NodeId>& objects)
      : version_(version),
        pages_(version.pages()),
        layout_(layout),
        stock_(stock),
        objects_(objects) {}

  Result lay(const Face& face);
  Result layLabels(const std::vector<Face>& labels, std::size_t records);
  /// What was laid is there for each of the records.
  void repeat(std::size_t records);

  std::vector<Sheet> sheets;

 private:
  const document::Node& pageAt(std::size_t page) const { return *pages_[page % pages_.size()]; }
  Rect areaOf(std::size_t page) const { return pageAt(page).details->page->area(); }
  /// For bleed and marks.
  std::int32_t roomAround() const {
    return layout_.bleed + (layout_.marks.needRoom() ? markGap + markLength : 0);
  }
  /// On a sheet that is just large enough for it, its bleed and its marks.
  Sheet cutToSize(const Face& face) const;
  Margin marginOf(const Face& face, const Sheet& piece, const Rect& cut) const;
  /// The room that what is printed of a page takes on it.
  Rect objectsOn(std::size_t page) const;
  /// The part that holds them.
  Sheet aroundObjects(const Sheet& piece) const;
  /// Nothing for a size that the printer lacks.
  std::optional<Paper> paperFor(const Sheet& piece) const;
  Result layTiles(const Sheet& piece, const Paper& paper);
  /// Nothing when nobody says which it is, or the printer lacks it.
  std::optional<Paper> paperForLabels() const;
  /// Around those on a sheet from which they are still to be cut.
  Margin marginOfLabels(const Sheet& sheet) const;

  const document::Version& version_;
  const std::vector<const document::Node*> pages_;
  const SheetLayout& layout_;
  const Stock& stock_;
  const std::vector<document::NodeId>& objects_;
  /// Of the record that is being laid.
  std::size_t firstPage_ = 0;
};

Sheet Imposer::cutToSize(const Face& face) const {
  const std::int32_t room = roomAround();
  Sheet sheet = blank(face.width + 2 * room, face.height + 2 * room);
  const Rect cut = sheet.area().grown(-room);
  const Rect bled = cut.grown(layout_.bleed);
  for (const Face::Cell& cell : face.cells) {
    const Matrix toSheet = then(cell.toFace, Matrix::translation(room, room));
    // Nothing bleeds over a fold. A page of an odd size is a unit off its field.
    Rect window = toSheet.mapBox(areaOf(cell.page));
    if (window.left <= cut.left + 1) window.left = bled.left;
    if (window.top >= cut.top - 1) window.top = bled.top;
    if (window.right >= cut.right - 1) window.right = bled.right;
    if (window.bottom <= cut.bottom + 1) window.bottom = bled.bottom;
    sheet.places.push_back({firstPage_ + cell.page, toSheet, window});
  }
  if (layout_.marks.areAny()) sheet.margins = {marginOf(face, sheet, cut)};
  if (room > 0) {
    // It is cut where its marks are.
    sheet.trimmed = sheet.margins.empty() ? cut : sheet.margins[0].cut;
    sheet.bled = sheet.margins.empty() ? bled : sheet.margins[0].bled;
  }
  return sheet;
}

Rect Imposer::objectsOn(std::size_t page) const {
  Rect room;
  if (objects_.empty()) {
    for (const document::Node* const object :
         version_.drawn(pageAt(page), areaOf(page).grown(layout_.bleed)))
      room.include(version_.paintedBox(*object));
  }
  // Their bodies and other effects are printed with them.
  for (const document::NodeId id :
       nodesMeant(version_, objects_, {}, document::Partners::together)) {
    const document::Node* const object = version_.find(id);
    const document::Node* const holder = object ? version_.pageOf(*object) : nullptr;
    if (holder == &pageAt(page) || holder == &version_.masterPage())
      room.include(version_.paintedBox(*object));
  }
  return room;
}

Sheet Imposer::aroundObjects(const Sheet& piece) const {
  Rect room;
  for (const Sheet::Place& place : piece.places)
    room.include(place.toSheet.mapBox(objectsOn(place.page)));
  room = room.grown(roomAround()).intersected(piece.area());
  if (room.width() <= 0 || room.height() <= 0) return piece;
  Sheet part = blank(toUnit(double(room.width())), toUnit(double(room.height())));
  copyOnto(part, piece, Matrix::translation(-room.left, -room.bottom), part.area());
  return part;
}

Margin Imposer::marginOf(const Face& face, const Sheet& piece, const Rect& cut) const {
  Margin margin{.cut = cut, .bled = cut.grown(layout_.bleed), .window = piece.area()};
  Rect printed;
  for (const Face::Cell& cell : face.cells) {
    const Matrix toPiece = then(cell.toFace, Matrix::translation(cut.left, cut.bottom));
    const Rect area = toPiece.mapBox(areaOf(cell.page));
    noteEdges(margin, area);
    margin.pages.push_back(firstPage_ + cell.page);
    if (!layout_.marks.areAroundObjects) continue;
    const Rect objects = objectsOn(cell.page);
    if (!objects.isEmpty()) printed.include(toPiece.mapBox(objects).intersected(margin.bled));
  }
  if (printed.width() > 0 && printed.height() > 0) margin.cut = margin.bled = printed;
  return margin;
}

std::optional<Paper> Imposer::paperFor(const Sheet& piece) const {
  const auto asThePiece = [&](const Paper& paper) {
    return piece.width > piece.height ? paper.turned() : paper;
  };
  if (layout_.paperWidth == 0) {
    return stock_.suiting(piece.width, piece.height).value_or(asThePiece(stock_.usual));
  }
  const std::optional<Paper> chosen = stock_.holding(layout_.paperWidth, layout_.paperHeight);
  return chosen ? std::optional(asThePiece(*chosen)) : std::nullopt;
}

Result Imposer::lay(const Face& face) {
  Sheet piece = cutToSize(face);
  std::optional<Paper> paper = paperFor(piece);
  if (!paper) return Result::failure(texts::printNoSuchPaper);
  const bool isGrid = layout_.arrangement >= Arrangement::two;
  // Where only bleed and marks have no room, they are cut off, and not the page into pieces.
  const double around = isGrid ? 0 : 2 * roomAround();
  const auto isTooLarge = [&] {
    return piece.width - around > paper->width + paperTolerance ||
           piece.height - around > paper->height + paperTolerance;
  };
  const bool isSingle = layout_.arrangement == Arrangement::single;
  if (isSingle && !objects_.empty() && layout_.fit != SheetLayout::Fit::fitted && isTooLarge()) {
    piece = aroundObjects(piece);
    paper = paperFor(piece);
  }
  const bool isTiled = layout_.fit == SheetLayout::Fit::tiled;
  if (isSingle && isTiled && isTooLarge()) return layTiles(piece, *paper);

  // Who wants several pages on a sheet wants them smaller, and not the sheet in pieces.
  const bool isFitted =
      layout_.fit == SheetLayout::Fit::fitted || (isTooLarge() && (isTiled || isGrid));
  Rect room = isFitted ? paper->reach() : blank(paper->width, paper->height).area();
  // The folds lie in the middle, and backs behind their fronts.
  if (!isSingle) {
    room = room.intersected({paper->width - room.right, paper->height - room.bottom,
                             paper->width - room.left, paper->height - room.top});
  }
  const double scale =
      isFitted ? std::min(double(room.width()) / piece.width, double(room.height()) / piece.height)
               : 1;
  const RealPoint corner = room.centre() - piece.area().centre() * scale;
  sheets.push_back(moved(piece, {scale, 0, corner.x, 0, scale, corner.y}, *paper));
  return {};
}

Result Imposer::layTiles(const Sheet& piece, const Paper& either) {
  const double overlap = layout_.overlap;
  const auto count = [overlap](double length, std::int64_t room) {
    const double step = double(room) - overlap;
    return step > 0 ? std::max(1.0, std::ceil((length - overlap - paperTolerance) / step))
                    : 2 * mostPieces;
  };
  const auto tilesOn = [&](const Paper& paper) {
    return count(piece.width, paper.reach().width()) * count(piece.height, paper.reach().height());
  };
  const Paper other = either.turned();
  const Paper& paper = tilesOn(other) < tilesOn(either) ? other : either;
  if (tilesOn(paper) > mostPieces) return Result::failure(texts::printTooManyTiles);
  const Rect reach = paper.reach();
  for (int row = 0; row < count(piece.height, reach.height()); ++row) {
    for (int column = 0; column < count(piece.width, reach.width()); ++column) {
      const double x = reach.left - column * (double(reach.width()) - overlap);
      const double y = reach.top - piece.height + row * (double(reach.height()) - overlap);
      copyOnto(sheets.emplace_back(blank(paper.width, paper.height)), piece,
               Matrix::translation(x, y), reach);
    }
  }
  return {};
}

std::optional<Paper> Imposer::paperForLabels() const {
  const LabelSheet& wanted = layout_.labels;
  std::optional<Paper> paper = stock_.usual;
  if (layout_.paperWidth > 0) {
    paper = stock_.holding(layout_.paperWidth, layout_.paperHeight);
  } else if (wanted.width > 0) {
    paper = stock_.holding(wanted.width, wanted.height);
    if (paper && !isSheetOf(wanted, *paper)) paper.reset();
  }
  return paper && paper->width > 0 ? paper : std::nullopt;
}

Margin Imposer::marginOfLabels(const Sheet& sheet) const {
  Margin margin{.isCutApart = true, .window = sheet.area()};
  std::vector<Rect> labels;
  for (const Sheet::Place& place : sheet.places) {
    labels.push_back(place.toSheet.mapBox(areaOf(place.page)));
    margin.cut.include(labels.back());
    if (std::ranges::count(margin.pages, place.page) == 0) margin.pages.push_back(place.page);
  }
  for (const Rect& label : labels) noteEdges(margin, label);
  margin.bled = margin.cut.grown(layout_.bleed);
  return margin;
}

Result Imposer::layLabels(const std::vector<Face>& labels, std::size_t records) {
  const LabelSheet& wanted = layout_.labels;
  const std::optional<Paper> paper = paperForLabels();
  if (!paper) return Result::failure(texts::printLabelPaper);
  const double width = std::ranges::max(labels, {}, &Face::width).width;
  const double height = std::ranges::max(labels, {}, &Face::height).height;
  const RealPoint pitch{width + wanted.gapAcross, height + wanted.gapDown};
  const double around = isSheetOf(wanted, *paper) ? 0 : 2 * roomAround();
  const auto count = [around](int wish, double length, double gap, double pitch) {
    if (wish == 0) length -= around;
    const int most = int(std::clamp((length + gap + paperTolerance) / pitch, 0.0, 2 * mostPieces));
    return wish == 0 ? most : wish <= most ? wish : 0;
  };
  const auto columnsOn = [&](const Paper& on) {
    return count(wanted.columns, on.width, wanted.gapAcross, pitch.x);
  };
  const auto rowsOn = [&](const Paper& on) {
    return count(wanted.rows, on.height, wanted.gapDown, pitch.y);
  };
  // Sheets of labels are described upright; one lies across only where nothing else fits.
  const Paper on = columnsOn(*paper) * rowsOn(*paper) > 0 ? *paper : paper->turned();
  const auto columns = std::size_t(columnsOn(on));
  const auto rows = std::size_t(rowsOn(on));
  const std::size_t perSheet = columns * rows;
  if (perSheet == 0 || perSheet > mostPieces) return Result::failure(texts::printLabelsUnfit);

  // The middle of the first label.
  const RealPoint first =
      isSheetOf(wanted, on)
          ? RealPoint{wanted.left + width / 2, on.height - wanted.top - height / 2}
          : RealPoint{(on.width - double(columns - 1) * pitch.x) / 2,
                      (on.height + double(rows - 1) * pitch.y) / 2};
  // Half of each gap belongs to either label.
  const std::int32_t across = std::min(layout_.bleed, wanted.gapAcross / 2);
  const std::int32_t down = std::min(layout_.bleed, wanted.gapDown / 2);
  const std::size_t all = records > 0          ? labels.size() * records
                          : labels.size() == 1 ? perSheet
                                               : labels.size();
  for (std::size_t i = 0; i < all; ++i) {
    if (i % perSheet == 0) sheets.push_back(blank(on.width, on.height));
    const std::size_t page = labels[i % labels.size()].cells.front().page;
    if (records > 0) firstPage_ = i / labels.size() * pages_.size();
    const std::size_t column = i % columns, row = i % perSheet / columns;
    const Matrix toSheet =
        Matrix::translation(first.x + double(column) * pitch.x, first.y - double(row) * pitch.y);
    Rect window = toSheet.mapBox(areaOf(page));
    window.left -= column == 0 ? layout_.bleed : across;
    window.right += column + 1 == columns ? layout_.bleed : across;
    window.top += row == 0 ? layout_.bleed : down;
    window.bottom -= row + 1 == rows ? layout_.bleed : down;
    sheets.back().places.push_back({firstPage_ + page, toSheet, window});
  }
  if (layout_.marks.areAny() && !isSheetOf(wanted, on))
    for (Sheet& sheet : sheets) sheet.margins = {marginOfLabels(sheet)};
  return {};
}

void Imposer::repeat(std::size_t records) {
  const std::vector<Sheet> first = sheets;
  for (std::size_t record = 1; record < records; ++record) {
    for (Sheet sheet : first) {
      for (Sheet::Place& place : sheet.places) place.page += record * pages_.size();
      for (Margin& margin : sheet.margins)
        for (std::size_t& page : margin.pages) page += record * pages_.size();
      sheets.push_back(std::move(sheet));
    }
  }
}

}  // namespace

Outcome<std::vector<Sheet>> sheetsOf(const document::Version& version,
                                     const std::vector<std::size_t>& pages,
                                     const SheetLayout& layout, const Stock& stock,
                                     std::size_t records,
                                     const std::vector<document::NodeId>& objects) {
  if (pages.empty()) return Result::failure(texts::printPages);
  const std::vector<Face> faces = facesOf(version, pages, layout.arrangement);
  Imposer imposer(version, layout, stock, objects);
  if (layout.arrangement == Arrangement::labels) {
    if (Result laid = imposer.layLabels(faces, records); !laid) return laid;
  } else {
    for (const Face& face : faces) {
      if (Result laid = imposer.lay(face); !laid) return laid;
    }
    imposer.repeat(records);
  }
  for (Sheet& sheet : imposer.sheets) {
    sheet.isNegative = layout.isNegative;
    if (layout.isMirrored)
      sheet = moved(sheet, {-1, 0, double(sheet.width), 0, 1, 0}, {sheet.width, sheet.height});
  }
  return std::move(imposer.sheets);
}

Sheet upright(Sheet sheet) {
  if (sheet.width <= sheet.height) return sheet;
  return moved(sheet, {0, -1, double(sheet.height), 1, 0, 0}, {sheet.height, sheet.width});
}

}  // namespace print
