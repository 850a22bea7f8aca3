// How contact sheets look, and where everything on them lies.
#pragma once

#include <cstdint>

#include "base/Geometry.h"
#include "colour/Colour.h"
#include "module/albums/StoredFont.h"

namespace albums {

struct SheetOptions {
  /// Or one file on each page.
  bool hasThumbnails = true;
  /// A page with one file lies across where that suits the file.
  bool turnsPages = true;
  bool goesDeeper = false;
  bool hasBorder = false;
  int columns = 2;
  bool hasFrames = true;
  bool hasNames = true;
  bool hasFolders = false;
  bool hasHeader = true;
  /// Or only on the first page.
  bool isHeaderOnAll = true;
  bool hasPageNumbers = true;
  std::string headerText = {};
  StoredFont font{.height = -10,
                  .weight = 400,
                  .pitchAndFamily = 0x22,
                  .outputPrecision = 3,
                  .clipPrecision = 2,
                  .quality = 1,
                  .face = "Arial"};
  /// 0x00BBGGRR
  std::uint32_t fontColour = 0;

  static constexpr int fewestColumns = 2;
  static constexpr int mostColumns = 30;

  /// As the user has left them.
  static SheetOptions load();
  void save() const;

  std::int32_t fontSize() const;
  /// With the room around its letters.
  std::int32_t lineHeight() const;
};

/// The squares for thumbnails on a page, with lines of text below them.
struct SheetGrid {
  int columns = 1;
  int rows = 1;
  std::int32_t cell = 0;
  std::int32_t gapAcross = 0;
  std::int32_t gapDown = 0;

  /// Of the room below the header.
  static SheetGrid of(const SheetOptions& options, const Rect& room);
  int count() const { return columns * rows; }
  Rect cellAt(int place, const Rect& room) const;
};

constexpr std::int32_t captionGap = 2540;

/// The largest place in the target for something of this shape, in its middle.
Rect fitted(const Rect& extent, const Rect& target);

}  // namespace albums
