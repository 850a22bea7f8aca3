// What the PostScript textures repeat.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "fills/Noise.h"
#include "geometry/Path.h"

namespace fills {

/// One tile. It is drawn in cells, and keeps document units; a figure may reach into the next tile.
class Motif {
 public:
  Motif(std::int32_t cell, int columns, std::int32_t variation)
      : columns(columns), cell_(cell), noise_(variation) {}

  /// Cells side by side.
  const int columns;
  /// Drawn with the pen, and filled with its ink.
  std::vector<geometry::Path> lines, specks;

  void line(std::initializer_list<RealPoint> points);
  /// A start, and three points for each curve.
  void curve(std::initializer_list<RealPoint> points);
  /// Closed, with corners or smoothly past them.
  void polygon(std::span<const RealPoint> corners);
  void pebble(std::span<const RealPoint> corners);
  void ring(RealPoint centre, double radius) { lines.push_back(circle(centre, radius)); }
  void speck(RealPoint centre, double radius) { specks.push_back(circle(centre, radius)); }

  /// The next of a row of numbers that is always the same for one variation.
  double random(double least, double most);

 private:
  Point at(RealPoint p) const { return rounded(p * cell_); }
  geometry::Path circle(RealPoint centre, double radius) const;

  double cell_;
  Noise noise_;
  int drawn_ = 0;
};

struct MotifKind {
  /// What users call it is the text "motif.NAME".
  std::string_view name;
  void (*draw)(Motif& motif);
  /// Of the tile, in cells.
  RealPoint cells;
  /// Of a cell to begin with, in tenths of a millimetre.
  std::int16_t size;
  bool isRandom = false;
};

std::span<const MotifKind> motifKinds();

}  // namespace fills
