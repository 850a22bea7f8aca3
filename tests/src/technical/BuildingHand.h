// Somebody who draws blocks in projection and knows where each of them stands.
#pragma once

#include "document/EffectGroups.h"
#include "document/operations/Properties.h"
#include "fills/Fill.h"
#include "geometry/Hits.h"
#include "src/technical/MeasuringHand.h"

class BuildingHand : public MeasuringHand {
 protected:
  /// Millimetres to the right, to the back and up.
  using Place = std::array<double, 3>;

  BuildingHand() { drawing().GetDocPrefs()->SetSnapToGrid(false); }

  RealPoint onPage(Place place) {
    const Matrix ground = planeOf(EDrawingPlane::xz).GetMatrix();
    const Matrix front = planeOf(EDrawingPlane::xy).GetMatrix();
    return ground.mapVector(RealPoint{place[0], place[1]} * double(mm)) +
           front.mapVector(RealPoint{0, place[2]} * double(mm));
  }

  /// Drawn by its foot and pulled up. A plate, or a hole, if it isn't any higher than that.
  document::NodeId addBlock(Place low, Place high, bool isRound = false) {
    const Point corner = rounded(onPage(low));
    const auto width = std::int32_t((high[0] - low[0]) * mm),
               depth = std::int32_t((high[1] - low[1]) * mm);
    const document::Recipe foot = isRound
                                      ? document::Recipe(document::EllipseRecipe{width, depth})
                                      : document::Recipe(document::RectangleRecipe{width, depth});
    const Matrix place =
        then(planeOf(EDrawingPlane::xz).GetMatrix(), Matrix::translation(corner.x, corner.y));
    const document::PathType type =
        isRound ? document::PathType::ellipse : document::PathType::rectangle;
    EXPECT_TRUE(tools::create(program->view(), tools::shapeOf(type, foot, place)));
    EXPECT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::white()))));
    const document::NodeId block = drawing().selection().first();
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                  .point = rounded(onPage({0, 0, high[2] - low[2]}))};
    if (high[2] > low[2]) EXPECT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
    return block;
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
             geometry::isInFill(*piece->path, piece->transformation.inverted().map(there));
    });
  }
};
