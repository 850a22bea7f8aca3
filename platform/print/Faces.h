// Pages as they stand together on one side of a printed piece, before that is laid on paper.
#pragma once

#include <span>
#include <vector>

#include "document/Version.h"

namespace print {

enum class Arrangement {
  single,
  /// Left and right pages side by side, as in a book that lies open.
  facing,
  /// In the order in which sheets that are printed on both sides fold into a booklet.
  booklet,
  /// Two pages back to back, folded at the top.
  tentCard,
  /// Four pages on a sheet that is folded twice, and opens at the side or at the bottom.
  sideFoldCard,
  topFoldCard,
  /// As many as there is room for. Sheets.h counts them.
  labels,
  /// So many on a sheet, as they are read.
  two,
  four,
  six,
  nine
};

/// Where a page stands among the equal fields of a face, counted from the lower left.
struct Field {
  int column = 0;
  int row = 0;
  bool isUpsideDown = false;
};
/// Of one side, in the order of the pages.
std::span<const Field> fieldsOf(Arrangement arrangement);

/// The one that the set-up of a drawing's pages asks for.
Arrangement arrangementOf(const document::Version& version);

struct Face {
  struct Cell {
    /// Among the pages of the drawing, from 0.
    std::size_t page = 0;
    Matrix toFace;
  };

  /// Its lower left corner is the zero point.
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::vector<Cell> cells = {};
};

/// `pages` are counted from 0. Labels come one on each face.
std::vector<Face> facesOf(const document::Version& version, const std::vector<std::size_t>& pages,
                          Arrangement arrangement);

}  // namespace print
