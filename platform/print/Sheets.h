// Lays pages on the paper that they are printed on: as they are, made to fit, or as tiles of several
// sheets that are glued together; with marks for the knife.
#pragma once

#include <filesystem>

#include "base/Geometry.h"
#include "base/Result.h"

namespace print {

struct SheetLayout {
  enum class Fit { asIs, fitted, tiled };

  /// Upright; 0 for sheets as large as their pages.
  std::int32_t paperWidth = 0;
  std::int32_t paperHeight = 0;
  Fit fit = Fit::asIs;
  /// How far tiles overlap.
  std::int32_t overlap = 10 * unitsPerMillimetre;
  /// What lies beside the page is printed up to this distance.
  std::int32_t bleed = 0;
  bool hasCropMarks = false;

  bool isPlain() const { return paperWidth == 0 && bleed == 0 && !hasCropMarks; }
};

/// Turns a PDF file of pages into one of sheets. Each page lies in the middle of its sheet, which
/// lies across where that fits the page better.
Result laySheets(const std::filesystem::path& pages, const SheetLayout& layout,
                 const std::filesystem::path& sheets);

}  // namespace print
