// A running program whose drawing has an object of every kind.
#pragma once

#include <gtest/gtest.h>

#include "document/DocumentData.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Guidelines.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/text/TextLog.h"
#include "geometry/Shapes.h"
#include "harness/Unlogged.h"
#include "module/frame/CMainFrame.h"
#include "platform/document/Drawing.h"
#include "raster/Builder.h"
#include "src/states/Hand.h"
#include "tools/base/Creation.h"
#include "tools/dimension/Dimension.h"

class Showcase : public testing::Test {
 protected:
  using Nodes = document::Nodes;
  using PathType = document::PathType;
  static constexpr std::int32_t mm = unitsPerMillimetre;

  WVGDoc& doc() { return program.document(); }
  const WSelectionInfo& info() { return doc().GetSelectionInfo(); }

  template <class Make>
  WNodeHandle make(Make&& add) {
    document::NodeId id = document::noNode;
    EXPECT_TRUE(Unlogged::edit(doc(), [&](document::Draft& draft) {
      id = add(draft, document::Spot::frontOf(draft.version().data().activeLayer));
      return Result();
    }));
    return doc().handle(id);
  }
  /// With a black hairline and no fill.
  WNodeHandle add(document::Node node) {
    if (node.pathType != PathType::bitmap) node.outline = std::make_shared<fills::Outline>();
    return make([&](document::Draft& draft, const auto& spot) { return draft.add(node, spot); });
  }
  template <class Recipe>
  WNodeHandle shape(PathType type, const Recipe& recipe) {
    return add(tools::shapeOf(type, document::Recipe(recipe), Matrix()));
  }
  /// 40 × 20 mm, from the zero point of the rulers.
  WNodeHandle rectangle() {
    return shape(PathType::rectangle, document::RectangleRecipe{40 * mm, 20 * mm});
  }
  WNodeHandle ellipse() {
    return shape(PathType::ellipse, document::EllipseRecipe{10 * mm, 10 * mm});
  }
  WNodeHandle curve() { return add(drawing::curve({})); }
  WNodeHandle freeText() { return createArtisticText(doc(), {-60 * mm, 50 * mm}, "Shaft"); }
  WNodeHandle framedText() {
    const WNodeHandle text = createFramedText(doc(), {0, 30 * mm, 60 * mm, 0});
    setWords(text, "Oil it");
    return text;
  }
  /// 300 × 150 pixels on a square inch.
  WNodeHandle bitmap() {
    auto details = std::make_shared<document::Details>();
    details->image = raster::Builder::make(raster::Kind::rgb, {300, 150})->finish();
    details->imageBox = {0, unitsPerInch, unitsPerInch, 0};
    document::Node node;
    node.pathType = PathType::bitmap;
    node.path = std::make_shared<geometry::Path>(geometry::rectangle(details->imageBox));
    node.details = details;
    return add(node);
  }
  WNodeHandle guideline() {
    return make([](document::Draft& draft, const auto&) { return addGuideline(draft, {}); });
  }
  WNodeHandle dimensionOf(WNodeHandle object) {
    document::DimensionRecipe recipe;
    recipe.end = {40 * mm, 0};
    recipe.text = {20 * mm, -10 * mm};
    return make([&](document::Draft& draft, const auto& spot) {
      return tools::addDimension(draft, recipe, "",
                                 {{document::LinkRole::start, object.GetStaticID()}}, spot);
    });
  }
  WNodeHandle group(const Nodes& members) { return *LogGroup({doc(), members}); }
  WNodeHandle containerWith(WNodeHandle object) {
    const WNodeHandle container = rectangle();
    EXPECT_TRUE(LogInsetraPlaceInside({doc(), {object}}, container, false));
    return container;
  }
  WNodeHandle locked(WNodeHandle object) {
    EXPECT_TRUE(LogObjectLock({doc(), {object}}));
    return object;
  }
  WNodeHandle filled(WNodeHandle object, const fills::Fill& fill) {
    EXPECT_TRUE(Unlogged::edit(doc(), [&](document::Draft& draft) {
      setFill(draft, object.GetStaticID(), std::make_shared<fills::Fill>(fill));
      return Result();
    }));
    return object;
  }

  /// The last one leads.
  void select(const Nodes& nodes) {
    doc().TreeMgr()->ClearSel();
    for (const WNodeHandle& node : nodes) doc().TreeMgr()->SelectNode(node, ELocking::any);
  }
  bool isEnabled(UINT command) {
    CCmdUI state(command);
    state.DoUpdate(program.frame());
    return state.isEnabled();
  }

  RunningProgram program;
  Hand hand{program};
};
