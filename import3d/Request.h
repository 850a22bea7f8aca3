// Draws models of CAD programs as illustrators do: hidden lines removed, silhouettes heavier than
// inner edges.
#pragma once

#include <filesystem>
#include <vector>

#include "base/Files.h"
#include "import3d/View.h"

namespace import3d {

/// What the numbers of a model count.
enum class Unit { asStored, inches, millimetres };

struct Request {
  std::vector<std::filesystem::path> files;
  Unit unit = Unit::asStored;
  View view = View::flat(Side::front);
  /// What one millimetre on the page stands for.
  double scale = 1;
  /// No solid takes lines from another one, so that they can be pulled apart.
  bool keepsSolidsWhole = false;
};

/// Writes an SVG file. Nothing is written when it fails; broken and enormous models end with a
/// message, whatever they do to the reader.
Result convert(const Request& request, const Sink& sink);

}  // namespace import3d
