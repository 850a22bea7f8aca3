// A fill whose colours run between the nodes of a grid, each with a colour of its own. The lines of
// the grid may be bent.
#pragma once

#include <array>
#include <vector>

#include "base/Geometry.h"
#include "colour/Colour.h"

namespace fills {

struct MeshNode {
  enum Way : std::size_t { right, up, left, down };

  /// In parts of the object's box, from 0 at its left and its bottom to 1.
  RealPoint place;
  /// To the control points of the four lines that meet here.
  std::array<RealPoint, 4> ways{};
  colour::Colour colour;

  friend bool operator==(const MeshNode&, const MeshNode&) = default;
};

struct Mesh {
  /// Of columns and of rows.
  static constexpr int most = 50;

  int columns = 1;
  int rows = 1;
  /// Row by row, the lowest first; one more in each direction than there are fields.
  std::vector<MeshNode> nodes;

  /// A straight grid of one colour.
  explicit Mesh(int columns = 1, int rows = 1,
                const colour::Colour& colour = colour::Colour::white());

  friend bool operator==(const Mesh&, const Mesh&) = default;

  std::size_t index(int column, int row) const { return std::size_t(row) * (columns + 1) + column; }
  const MeshNode& at(int column, int row) const { return nodes[index(column, row)]; }
  /// Has all its nodes, and these lie in reach.
  bool isValid() const;

  /// A place in the mesh: whole numbers lie on the lines of the grid.
  RealPoint placeOf(RealPoint inGrid) const;
  colour::Colour colourOf(RealPoint inGrid) const;
  /// The reverse of placeOf(); the nearest one for places beside the mesh.
  RealPoint gridPlaceOf(RealPoint place) const;

  /// The same look with lines at other places of the grid, which run upwards and begin and end at
  /// its borders.
  Mesh withLines(const std::vector<double>& columns, const std::vector<double>& rows) const;
  Mesh withSize(int columns, int rows) const;
  /// With lines through a place, where there are none.
  Mesh withNode(RealPoint inGrid) const;
  /// Without the lines through a node. Those at the borders stay.
  Mesh withoutNode(int column, int row) const;
};

}  // namespace fills
