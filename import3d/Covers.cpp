/*
 * Finds the stretches of an edge that no solid in front hides, in two passes. The constructor lays
 * the triangles of the mesh flat on the page and puts their boxes in a tree, with which coversOf
 * quickly gathers the solids that may hide a place. Then seen asks the exact shapes of those few
 * through isBehind, and stretches turns the answers into parts. The classifiers are made on first
 * use and kept, and the model is held by reference, so it has to outlive this object.
 */
#include "import3d/Covers.h"

#include <BRepAdaptor_Curve.hxx>
#include <algorithm>
#include <gp_Ax3.hxx>

#include "import3d/Eye.h"

namespace import3d {

namespace {

constexpr int steps = 16;
// The middle of a sixteenth, so the ends of a line are never asked about: from 0 to 16 the places
// are 0.5 to 15.5.
double middleOf(int step, double from, double to) {
  return from + (to - from) * (step + 0.5) / steps;
}

}  // namespace

std::vector<std::pair<double, double>> stretches(double from, double to,
                                                 const std::function<bool(double)>& isSeen) {
  std::vector<std::pair<double, double>> found;
  double start = from;
  bool wasSeen = isSeen(middleOf(0, from, to));
  const auto endAt = [&](double end) {
    if (wasSeen) found.emplace_back(start, end);
    start = end;
    wasSeen = !wasSeen;
  };
  for (int i = 1; i < steps; ++i) {
    if (isSeen(middleOf(i, from, to)) == wasSeen) continue;
    double before = middleOf(i - 1, from, to), after = middleOf(i, from, to);
    // Halves the gap between two differing samples, keeping the old state at before and the new
    // one at after. Sixteen rounds bring a sixteenth below a millionth of the line.
    while (after - before > 1e-6 * (to - from)) {
      const double middle = (before + after) / 2;
      (isSeen(middle) == wasSeen ? before : after) = middle;
    }
    endAt(after);
  }
  endAt(to);
  return found;
}

Covers::Covers(const Model& model, const View& view)
    : model_(model), eye_(eyeOf(view)), tolerance_(mesh(model)) {
  std::vector<geometry::Box> boxes;
  for (std::size_t i = 0; i < model.size(); ++i) {
    forEachTriangle(model[i], [&](const Triangle& triangle) {
      // Pieces and boxes grow together, so the number that the tree gives for a box is also that
      // of its piece.
      pieces_.push_back({i, {onPage(triangle[0]), onPage(triangle[1]), onPage(triangle[2])}});
      geometry::Box& box = boxes.emplace_back();
      for (const gp_XYZ& corner : pieces_.back().corners) box.include({corner.X(), corner.Y()});
    });
  }
  tree_ = geometry::BoxTree(std::move(boxes));
}

gp_XYZ Covers::onPage(const gp_XYZ& place) const {
  const gp_Ax3 page(gp::Origin(), eye_);
  return {place.Dot(page.XDirection().XYZ()), place.Dot(page.YDirection().XYZ()),
          place.Dot(eye_.XYZ())};
}

std::set<std::size_t> Covers::coversOf(const gp_XYZ& place) const {
  std::set<std::size_t> covers;
  const gp_XYZ here = onPage(place);
  tree_.visit(geometry::Box(here.X(), here.Y(), here.X(), here.Y()), [&](std::size_t i) {
    const Triangle& corners = pieces_[i].corners;
    const gp_XYZ a = corners[1] - corners[0], b = corners[2] - corners[0], way = here - corners[0];
    const auto area = [](const gp_XYZ& one, const gp_XYZ& other) {
      return one.X() * other.Y() - one.Y() * other.X();
    };
    const double whole = area(a, b);
    if (whole == 0) return;
    // The shares of two sides that lead from the first corner to the place. With corners (0,0),
    // (4,0), (0,4) and the place (1,1) both are 4 / 16 = 0.25; a negative share would mean
    // outside.
    const double alongA = area(way, b) / whole, alongB = area(a, way) / whole;
    if (std::min({alongA, alongB, 1 - alongA - alongB}) < 0) return;
    if (alongA * a.Z() + alongB * b.Z() > way.Z() + 2 * tolerance_) covers.insert(pieces_[i].solid);
  });
  return covers;
}

bool Covers::isBehind(const gp_XYZ& place, std::size_t solid) {
  auto& classifier = classifiers_[solid];
  if (!classifier) classifier = std::make_unique<BRepClass3d_SolidClassifier>(model_[solid].shape);
  constexpr double hair = 0.005, closeness = hair / 100;
  // Moved a hair towards the eye, a place on the back of a solid gets inside it, while one on its
  // front stays outside.
  classifier->Perform(place + eye_.XYZ() * hair, closeness);
  return classifier->State() == TopAbs_IN;
}

Parts Covers::seen(std::size_t solid, const Part& part, bool isOutline) {
  const BRepAdaptor_Curve curve(part.edge);
  const auto placeAt = [&](double where) { return curve.Value(where).XYZ(); };
  std::set<std::size_t> covers;
  for (int i = 0; i < steps; ++i) covers.merge(coversOf(placeAt(middleOf(i, part.from, part.to))));
  std::erase_if(covers, [&](std::size_t other) {
    return model_[other].shape.ShapeType() != TopAbs_SOLID || (isOutline && other == solid);
  });
  if (covers.empty()) return {part};
  Parts left;
  for (const auto& [from, to] : stretches(part.from, part.to, [&](double where) {
         return std::ranges::none_of(
             covers, [&](std::size_t other) { return isBehind(placeAt(where), other); });
       }))
    left.push_back({part.edge, from, to});
  return left;
}

}  // namespace import3d
