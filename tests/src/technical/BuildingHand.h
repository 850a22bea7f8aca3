// Somebody who draws blocks in projection and knows where each of them stands.
#pragma once

#include "document/EffectGroups.h"
#include "document/operations/Properties.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Fill.h"
#include "geometry/Hits.h"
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

  /// A hand that means a place doesn't click so near to another corner that it could miss that way.
  bool isAwayFromCorners(RealPoint place) const {
    return std::ranges::none_of(seen, [&](const SeenLine& edge) {
      return std::ranges::any_of(std::array{edge[0].start, edge[0].end}, [&](RealPoint end) {
        return length(end - place) > 0.02 * mm && length(end - place) < 12 * hand.pixel();
      });
    });
  }

  EDrawingPlane face = EDrawingPlane::xz;
};
