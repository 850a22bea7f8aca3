// Lays pages on the paper that they are printed on: as they are, made to fit, as tiles of several
// sheets that are glued together, or as labels; with marks for the knife.
#pragma once

#include "base/Result.h"
#include "document/LabelSheet.h"
#include "filters/foreign/PrintSheet.h"
#include "print/Faces.h"
#include "print/Margin.h"
#include "print/Paper.h"

namespace print {

struct Sheet : foreign::PrintSheet {
  std::vector<Margin> margins = {};
};

struct SheetLayout {
  enum class Fit {
    /// In full size, on several sheets where one is too small.
    tiled,
    /// Larger or smaller, as far as the printer reaches.
    fitted,
    /// In full size, in the middle of one sheet.
    cut
  };

  Arrangement arrangement = Arrangement::single;
  /// Upright; 0 for sheets as large as what is printed on them, if the printer has such.
  std::int32_t paperWidth = 0;
  std::int32_t paperHeight = 0;
  Fit fit = Fit::tiled;
  /// How far tiles overlap.
  std::int32_t overlap = 10 * unitsPerMillimetre;
  /// What lies beside the page is printed up to this distance.
  std::int32_t bleed = 0;
  Marks marks = {};
  /// For film that is laid on the plate with its printed side down.
  bool isMirrored = false;
  bool isNegative = false;
  /// One page fills them all; several, and those of records, come one after the other.
  LabelSheet labels = {};

  friend bool operator==(const SheetLayout&, const SheetLayout&) = default;
};

/// `pages` are counted from 0, and so are those on the sheets. A sheet lies across where that suits
/// its pages better. Fails with advice when the layout can't be had.
///
/// With `records` there are as many drawings whose pages are alike, and those on the sheets are
/// counted through all of them. With `objects` no others are printed. Pages behind the last one are
/// the same pages again, as those of records are.
Outcome<std::vector<Sheet>> sheetsOf(const document::Version& version,
                                     const std::vector<std::size_t>& pages,
                                     const SheetLayout& layout, const Stock& stock = {},
                                     std::size_t records = 0,
                                     const std::vector<document::NodeId>& objects = {});

/// As it goes through a printer: turned when it lies across.
Sheet upright(Sheet sheet);

}  // namespace print
