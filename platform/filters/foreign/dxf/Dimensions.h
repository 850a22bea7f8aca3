// The dimensions of DXF files.
#pragma once

#include <memory>

#include "filters/foreign/Port.h"
#include "filters/foreign/dxf/Curves.h"
#include "filters/foreign/dxf/Entities.h"

namespace foreign::dxf {

/// What a DIMENSION measures; null for radii, coordinates and what is measured askew.
std::shared_ptr<const Dimension> measureOf(const Entity& dimension, const File& file,
                                           const Matrix& toPage);

/// What a program shows that has not drawn it: its line, and its words as the MTEXT that `words`
/// belongs to.
struct PlainDimension {
  std::vector<Vertex> line;
  /// From beside what is measured to beyond the line.
  std::vector<std::pair<RealPoint, RealPoint>> extensions;
  /// The tip of each, and a place in the way in which it lies.
  std::vector<std::pair<RealPoint, RealPoint>> arrows;
  double arrow = 0;
  /// Above 0 there are ticks in place of arrows, which reach so far to both sides.
  double tick = 0;
  std::string words;
  Entity text;
};
PlainDimension plainOf(const Entity& dimension, const File& file);

/// Of a LEADER, which has a style as dimensions do.
double arrowOf(const Entity& leader, const File& file);

}  // namespace foreign::dxf
