// Somebody who draws blocks in projection and knows where each of them stands.
#pragma once

#include "document/EffectGroups.h"
#include "document/operations/Properties.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Fill.h"
#include "geometry/Hits.h"
#include "module/technical/PlaneTransforms.h"
#include "src/technical/MeasuringHand.h"

class BuildingHand : public MeasuringHand {
 protected:
  /// Millimetres on the face on which he builds, and out of that: on the ground to the right, to
  /// the back and up.
  using Place = std::array<double, 3>;

  BuildingHand() { drawing().GetDocPrefs()->SetSnapToGrid(false); }

  RealPoint onPage(Place place) {
    const Matrix plane = planeOf(face).GetMatrix();
    return (plane.mapVector(RealPoint{place[0], place[1]}) + wayOut() * place[2]) * double(mm);
  }
  /// To the viewer.
  RealPoint wayOut() {
    const RealPoint toViewer = profile().wayToViewer();
    if (face == EDrawingPlane::xy) return toViewer;
    const Matrix front = planeOf(EDrawingPlane::xy).GetMatrix();
    const RealPoint seen = front.inverted().mapVector(toViewer);
    return front.mapVector(face == EDrawingPlane::xz ? RealPoint{0, seen.y < 0 ? 1.0 : -1.0}
                                                     : RealPoint{seen.x < 0 ? 1.0 : -1.0, 0});
  }

  /// Drawn by one of its sides on a plane, between two corners of that. It is as deep as the way.
  document::NodeId addBody(EDrawingPlane lies, Place from, Place to, Place way,
                           effects::Extrusion::Type type, bool isRound = false) {
    using document::PathType;
    const Matrix plane = planeOf(lies).GetMatrix();
    const auto flat = [&](Place place) { return rounded(plane.inverted().map(onPage(place))); };
    const Rect side = Rect::between(flat(from), flat(to));
    const auto width = std::int32_t(side.width()), height = std::int32_t(side.height());
    const document::Recipe recipe =
        isRound ? document::Recipe(document::EllipseRecipe{width, height})
                : document::Recipe(document::RectangleRecipe{width, height});
    const Point corner = rounded(plane.map(RealPoint{double(side.left), double(side.bottom)}));
    EXPECT_TRUE(tools::create(
        program->view(), tools::shapeOf(isRound ? PathType::ellipse : PathType::rectangle, recipe,
                                        then(plane, Matrix::translation(corner.x, corner.y)))));
    EXPECT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::white()))));
    const document::NodeId block = drawing().selection().first();
    const effects::Extrusion body{.type = type, .point = rounded(onPage(way))};
    if (way != Place()) EXPECT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
    return block;
  }

  /// Drawn by its foot and pulled up. A plate, or a hole, if it isn't any higher than that.
  document::NodeId addBlock(Place low, Place high, bool isRound = false) {
    return addBody(face, low, {high[0], high[1], low[2]}, {0, 0, high[2] - low[2]},
                   effects::Extrusion::Type::parallelFront, isRound);
  }

  /// Whether something that was drawn later covers a place on the top of a block.
  bool isHidden(document::NodeId block, Place place) {
    const document::Version& version = drawing().version();
    const RealPoint there = onPage(place);
    bool isLater = false;
    return std::ranges::any_of(hand.objects(), [&](const document::Node* piece) {
      const bool isOwn = document::shapeOfBody(version, piece->id) == block;
      isLater |= isOwn;
      return isLater && !isOwn && piece->path && piece->fill &&
             !document::isPartOfDimension(version, *piece) &&
             geometry::isInFill(*piece->path, piece->transformation.inverted().map(there));
    });
  }

  EDrawingPlane face = EDrawingPlane::xz;
};

/// Who sees which edges of blocks others hide. All are seen from the right, from the front and from
/// above.
class SeeingHand : public BuildingHand {
 protected:
  struct Block {
    Place low, high;

    /// The bits of its number tell along which axes it lies at the higher end.
    Place corner(int number) const {
      Place place = low;
      for (int i = 0; i < 3; ++i)
        if (number >> i & 1) place[i] = high[i];
      return place;
    }
    double length(int way) const { return high[way] - low[way]; }
    bool isInFrontOf(const Block& other) const {
      return low[0] >= other.high[0] || high[1] <= other.low[1] || low[2] >= other.high[2];
    }
  };

  static double distance(Place a, Place b) {
    return std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
  }
  static Place along(int way, double by) {
    Place step{};
    step[way] = by;
    return step;
  }

  /// What lies right at the edge of a block in front counts as seen if it `isNear` enough.
  bool isSeen(Place place, bool isNear = false) {
    const RealPoint x = onPage({1, 0, 0}), y = onPage({0, 1, 0}), z = onPage({0, 0, 1});
    const Place toViewer{cross(y, z) / cross(x, y), cross(z, x) / cross(x, y), 1};
    return std::ranges::none_of(blocks_, [&](const Block& block) {
      double near = 0.2, far = HUGE_VAL;
      for (int i = 0; i < 3; ++i) {
        const auto [least, most] = std::minmax(
            {(block.low[i] - place[i]) / toViewer[i], (block.high[i] - place[i]) / toViewer[i]});
        near = std::max(near, least);
        far = std::min(far, most);
      }
      return near < far + (isNear ? -0.1 : 0.1);
    });
  }
  void lookAt(std::vector<Block> blocks) {
    blocks_ = std::move(blocks);
    edges_.clear();
    seen.clear();
    for (const Block& block : blocks_)
      for (int i = 0; i < 8; ++i)
        for (int way = 0; way < 3; ++way)
          if (!(i >> way & 1)) lookAlong(block.corner(i), way, block.length(way));
  }
  /// Where an edge of another block is seen in line with a place, either of them can be measured,
  /// as amid the side of a board if the gap before the next one is as wide as that is thick.
  bool isAlone(Place place) {
    for (std::size_t i = 0; i < edges_.size(); ++i) {
      const auto near = seen[i][0].nearest(onPage(place));
      Place there;
      for (int k = 0; k < 3; ++k)
        there[k] = std::lerp(edges_[i].first[k], edges_[i].second[k], near.t);
      if (length(near.point - onPage(place)) < 0.05 * mm && distance(there, place) > 0.1)
        return false;
    }
    return true;
  }

  bool isClear(RealPoint place) const override {
    return MeasuringHand::isClear(place) && isAwayFromCorners(place);
  }

  /// The selection, by a typed distance.
  void moveAlong(int way, double by) {
    using enum technical::MoveAxis;
    const auto axis =
        technical::along(drawing(), program->view().activePlane(), std::array{x, z, y}[way]);
    const Point step = rounded(axis.unit * (by * mm));
    EXPECT_TRUE(technical::moveExactly(drawing(), step, 0, axis.plane));
  }

 private:
  /// The pieces of an edge that are seen.
  void lookAlong(Place from, int way, double size) {
    const auto at = [&](double place) {
      Place there = from;
      there[way] += std::min(place, size);
      return there;
    };
    constexpr double step = 0.25;
    for (double begin = 0, end = 0; end < size + step; end += step) {
      if (end < size && isSeen(at(end + step / 2), true)) continue;
      if (end > begin) {
        edges_.emplace_back(at(begin), at(end));
        seen.push_back({geometry::Segment::line(onPage(at(begin)), onPage(at(end)))});
      }
      begin = end + step;
    }
  }

  std::vector<Block> blocks_;
  /// As they are seen they stand in `seen`, in the same order.
  std::vector<std::pair<Place, Place>> edges_;
};
