/*
 * Computes places and colours in a grid of bent fields, and rebuilds the grid with other lines.
 * Cell splits a place in the grid into a field and the part of the way through it. Patch then
 * blends the four sides of that field into a place of the object's box, while colours are mixed
 * from its four corners alone. Changes of the lines go through withLines(), which samples the old
 * mesh at the new nodes and derives their ways from its speeds there.
 */
#include "fills/Mesh.h"

#include <algorithm>
#include <cmath>

#include "fills/Fountain.h"

namespace fills {
namespace {

/// A line of the grid between two nodes.
struct Side {
  // Both ways are offsets from their own end: the control points of the curve are start + startWay
  // and end + endWay.
  RealPoint start;
  RealPoint startWay;
  RealPoint endWay;
  RealPoint end;

  RealPoint at(double t) const {
    const double s = 1 - t;
    return start * (s * s * s) + (start + startWay) * (3 * s * s * t) +
           (end + endWay) * (3 * s * t * t) + end * (t * t * t);
  }
  // The derivative of at(). At t = 0 it is three times startWay, and at t = 1 minus three times
  // endWay, which is why withLines() takes thirds.
  RealPoint speedAt(double t) const {
    const double s = 1 - t;
    return startWay * (3 * s * s) + (end + endWay - start - startWay) * (6 * s * t) -
           endWay * (3 * t * t);
  }
};

/// A field of the grid, filled between its four sides.
struct Patch {
  Patch(const Mesh& mesh, int column, int row)
      : Patch(mesh.at(column, row), mesh.at(column + 1, row), mesh.at(column, row + 1),
              mesh.at(column + 1, row + 1)) {}

  // Each pair of opposite sides is blended, and the blend of the corners, which is then in it
  // twice, is taken off once. At u = v = 0 that leaves just the corner itself.
  RealPoint at(double u, double v) const {
    return bottom.at(u) * (1 - v) + top.at(u) * v + left.at(v) * (1 - u) + right.at(v) * u -
           corners(u, v);
  }
  RealPoint speedAcross(double u, double v) const {
    return bottom.speedAt(u) * (1 - v) + top.speedAt(u) * v + right.at(v) - left.at(v) -
           ((bottom.end - bottom.start) * (1 - v) + (top.end - top.start) * v);
  }
  RealPoint speedUp(double u, double v) const {
    return top.at(u) - bottom.at(u) + left.speedAt(v) * (1 - u) + right.speedAt(v) * u -
           ((top.start - bottom.start) * (1 - u) + (top.end - bottom.end) * u);
  }

 private:
  Patch(const MeshNode& a, const MeshNode& b, const MeshNode& c, const MeshNode& d)
      : bottom{a.place, a.ways[MeshNode::right], b.ways[MeshNode::left], b.place},
        top{c.place, c.ways[MeshNode::right], d.ways[MeshNode::left], d.place},
        left{a.place, a.ways[MeshNode::up], c.ways[MeshNode::down], c.place},
        right{b.place, b.ways[MeshNode::up], d.ways[MeshNode::down], d.place} {}

  RealPoint corners(double u, double v) const {
    return (bottom.start * (1 - u) + bottom.end * u) * (1 - v) +
           (top.start * (1 - u) + top.end * u) * v;
  }

  Side bottom, top, left, right;
};

/// The field in which a place of the grid lies, and how far in it. On a line it is the one beyond,
/// or before.
struct Cell {
  int number;
  double part;

  // Place 2 of 4 fields is field 2 at part 0, or with `isBefore` field 1 at part 1. Places beyond
  // the grid go to its border. `number` has to be declared before `part`, which is reckoned from
  // it.
  Cell(double place, int count, bool isBefore = false)
      : number(std::clamp(int(isBefore ? std::ceil(place) - 1 : std::floor(place)), 0, count - 1)),
        part(std::clamp(place - number, 0.0, 1.0)) {}
};

std::vector<double> evenly(int from, int to) {
  std::vector<double> places;
  for (int i = 0; i <= to; ++i) places.push_back(double(from) * i / to);
  return places;
}

std::vector<double> linesWith(int count, double place) {
  std::vector<double> lines = evenly(count, count);
  constexpr double nearness = 0.02;
  const auto isNear = [place](double line) { return std::abs(line - place) < nearness; };
  // A line within 0.02 of another is not added, nor one that would exceed `most` fields.
  if (count < Mesh::most && std::ranges::none_of(lines, isNear))
    lines.insert(std::ranges::upper_bound(lines, place), place);
  return lines;
}

std::vector<double> linesWithout(int count, int line) {
  std::vector<double> lines = evenly(count, count);
  if (line > 0 && line < count) lines.erase(lines.begin() + line);
  return lines;
}

}  // namespace

Mesh::Mesh(int columns, int rows, const colour::Colour& colour)
    : columns(std::clamp(columns, 1, most)), rows(std::clamp(rows, 1, most)) {
  // The parameters hide the members of the same name, and only the members are clamped. Ways of a
  // third of a field make the lines straight and evenly paced.
  const double across = 1.0 / this->columns, up = 1.0 / this->rows;
  for (int row = 0; row <= this->rows; ++row) {
    for (int column = 0; column <= this->columns; ++column) {
      nodes.push_back({{column * across, row * up},
                       {{{across / 3, 0}, {0, up / 3}, {-across / 3, 0}, {0, -up / 3}}},
                       colour});
    }
  }
}

bool Mesh::isValid() const {
  constexpr double reach = 1000;
  // A place that is not a number fails here too, as comparisons with it are false.
  const auto isNear = [](RealPoint p) { return std::abs(p.x) <= reach && std::abs(p.y) <= reach; };
  return columns >= 1 && columns <= most && rows >= 1 && rows <= most &&
         nodes.size() == std::size_t(columns + 1) * std::size_t(rows + 1) &&
         std::ranges::all_of(nodes, [&](const MeshNode& node) {
           return isNear(node.place) && std::ranges::all_of(node.ways, isNear);
         });
}

RealPoint Mesh::placeOf(RealPoint inGrid) const {
  const Cell column(inGrid.x, columns), row(inGrid.y, rows);
  return Patch(*this, column.number, row.number).at(column.part, row.part);
}

colour::Colour Mesh::colourOf(RealPoint inGrid) const {
  const Cell column(inGrid.x, columns), row(inGrid.y, rows);
  const auto mixed = [&](int line) {
    return between(at(column.number, line).colour, at(column.number + 1, line).colour,
                   FountainBlend::straight, column.part);
  };
  return between(mixed(row.number), mixed(row.number + 1), FountainBlend::straight, row.part);
}

RealPoint Mesh::gridPlaceOf(RealPoint place) const {
  RealPoint best;
  double least = HUGE_VAL;
  // Coarsely over the whole, then ever finer around the best one.
  double step = 0.25;
  RealPoint from, to{double(columns), double(rows)};
  // The step halves from 0.25 to about 0.0001. Each later round looks only one old step around the
  // best place, so the first has to find the right part of the mesh.
  for (int round = 0; round < 12; ++round) {
    for (double y = from.y; y <= to.y + step / 2; y += step) {
      for (double x = from.x; x <= to.x + step / 2; x += step) {
        const RealPoint tried{std::clamp(x, 0.0, double(columns)),
                              std::clamp(y, 0.0, double(rows))};
        const double miss = length(placeOf(tried) - place);
        if (miss < least) {
          least = miss;
          best = tried;
        }
      }
    }
    from = {best.x - step, best.y - step};
    to = {best.x + step, best.y + step};
    step /= 2;
  }
  return best;
}

Mesh Mesh::withLines(const std::vector<double>& columnLines,
                     const std::vector<double>& rowLines) const {
  // The constructor clamps its sizes, so each list has to hold from 2 to `most` + 1 lines.
  Mesh mesh(int(columnLines.size()) - 1, int(rowLines.size()) - 1);
  // Of a line to the next one, or the one before.
  const auto third = [](const std::vector<double>& lines, std::size_t line, int way) {
    const std::size_t next = line + std::size_t(way);
    return next < lines.size() ? (lines[next] - lines[line]) / 3 : 0;
  };
  for (std::size_t row = 0; row < rowLines.size(); ++row) {
    for (std::size_t column = 0; column < columnLines.size(); ++column) {
      const double x = columnLines[column], y = rowLines[row];
      MeshNode& node = mesh.nodes[mesh.index(int(column), int(row))];
      node.place = placeOf({x, y});
      node.colour = colourOf({x, y});
      // Where lines have a corner each side of it keeps its own way.
      const auto speed = [&](bool isBeforeX, bool isBeforeY, bool isUp) {
        const Cell u(x, columns, isBeforeX), v(y, rows, isBeforeY);
        const Patch patch(*this, u.number, v.number);
        return isUp ? patch.speedUp(u.part, v.part) : patch.speedAcross(u.part, v.part);
      };
      // Speeds are per old field, so a new field that spans 2 old ones needs 2 / 3 of the speed as
      // its way. For left and down third() is negative, which turns them back.
      node.ways[MeshNode::right] = speed(false, false, false) * third(columnLines, column, 1);
      node.ways[MeshNode::up] = speed(false, false, true) * third(rowLines, row, 1);
      node.ways[MeshNode::left] = speed(true, false, false) * third(columnLines, column, -1);
      node.ways[MeshNode::down] = speed(false, true, true) * third(rowLines, row, -1);
    }
  }
  return mesh;
}

Mesh Mesh::withSize(int newColumns, int newRows) const {
  return withLines(evenly(columns, std::clamp(newColumns, 1, most)),
                   evenly(rows, std::clamp(newRows, 1, most)));
}

Mesh Mesh::withNode(RealPoint inGrid) const {
  return withLines(linesWith(columns, inGrid.x), linesWith(rows, inGrid.y));
}

Mesh Mesh::withoutNode(int column, int row) const {
  return withLines(linesWithout(columns, column), linesWithout(rows, row));
}

}  // namespace fills
