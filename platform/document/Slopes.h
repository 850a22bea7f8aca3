// Faces that lead up, as those of a roof, and what lies or leans there.
#pragma once

#include <optional>

#include "document/Version.h"
#include "geometry/Path.h"

namespace document {

struct Slope {
  geometry::Path area;
  /// From how far across and how high a place is to where it is seen.
  Matrix lies;

  double levelAt(RealPoint place) const { return lies.inverted().map(place).y; }
  /// How high a level foot lies there with its lowest edge, as that of a chimney: the rest of it
  /// reaches into the roof. None where that edge lies elsewhere.
  std::optional<double> levelOfFoot(const geometry::Path& foot) const;
  /// Whether a sheet of free lines surely lies there: it covers some of it, and its edges run
  /// along.
  bool holds(const Node& sheet) const;
};

/// Whether all edges of a sheet run along one of two ways: others tell no slope.
bool runsTwoWays(const Node& sheet);

/// That of a sheet of free lines itself which leans on an edge of a level face and leads up over
/// that, as a roof on the walls of a plain block. What lies wholly on the face doesn't.
std::optional<Slope> slopeLeaningOn(const geometry::Path& face, double level, const Node& sheet,
                                    const Matrix& ground, RealPoint out);

}  // namespace document
