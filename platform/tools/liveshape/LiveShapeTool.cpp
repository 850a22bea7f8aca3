/*
 * Offers one drawing tool for each of six kinds of live shape, all made from one template, and
 * keeps the form that new shapes of each kind begin with. That form is kept as control positions
 * in a single settings string: wantedControls() parses it, newLiveShape() makes a recipe from it,
 * and rememberLiveShape() reads it all, replaces one kind and writes it back. Drawing asks for its
 * recipe through recipeFor(), so a form remembered once shows in the next shape of that kind.
 */
#include "tools/liveshape/LiveShapeTool.h"

#include <array>
#include <sstream>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/Dressing.h"
#include "document/preferences/WPrefsApp.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/Creation.h"
#include "tools/base/ShapeTool.h"

using document::LiveShapeRecipe;

namespace {

using Kind = LiveShapeRecipe::Kind;

// The six tools differ only in command and state id; cursor, group and bar are common to them.
constexpr tools::ToolId idOf(UINT command, const GUID& state) {
  return {.number = int(command),
          .command = command,
          .cursor = Cursor::polygon,
          .group = cmd::liveShapeTools,
          .bar = "Live shape",
          .barName = texts::barLiveShape,
          .staysWhenAllIsSelected = true,
          .ownState = state};
}

constexpr tools::ToolId arrow = idOf(cmd::arrowTool, "e7d256dd-a00a-4250-bf7f-1ec29ad8d71b"_guid);
constexpr tools::ToolId banner = idOf(cmd::bannerTool, "b56bfa1c-a964-4bd6-a3da-18e1d6584181"_guid);
constexpr tools::ToolId callout =
    idOf(cmd::calloutBoxTool, "1214df42-e50a-41a1-84bd-0f5448005a56"_guid);
constexpr tools::ToolId doubleArrow =
    idOf(cmd::doubleArrowTool, "2960fe35-7a4c-49d9-a74d-2bc00302a6bd"_guid);
constexpr tools::ToolId chevron =
    idOf(cmd::chevronTool, "c59cf01c-bdfa-4c62-8321-2c48fa3ed0fc"_guid);
constexpr tools::ToolId roundCallout =
    idOf(cmd::roundCalloutTool, "364933f8-0ac3-446f-be4b-80116789c3c9"_guid);

// A reference parameter needs an object with static storage, which the constants above are. Each
// pair of id and kind makes a class of its own.
template <const tools::ToolId& id, Kind kind>
class LiveShapeTool : public tools::ShapeTool {
 public:
  LiveShapeTool() : ShapeTool(id) {}

 protected:
  document::PathType pathType() const override { return document::PathType::liveShape; }
  document::Recipe recipeFor(std::int32_t width, std::int32_t height) const override {
    return document::Recipe(tools::newLiveShape(kind, width, height));
  }
  Result draw(CZozivorView& view, const tools::Frame& frame) override {
    document::Node shape =
        tools::shapeOf(pathType(), recipeFor(frame.width, frame.height), frame.placement);
    document::dress(shape, view.GetDocument()->version());
    return tools::createAll(
        view,
        [&](document::Draft& draft, const document::Spot& spot) {
          return draft.add(std::move(shape), spot);
        },
        document::Operation::createLiveShape);
  }
};

using Controls = decltype(LiveShapeRecipe::controls);
using ControlsOfAll = std::array<Controls, std::size_t(lastValue(Kind())) + 1>;

/// Those that the user has chosen, and the usual ones of all other kinds.
ControlsOfAll wantedControls() {
  ControlsOfAll all;
  for (std::size_t kind = 0; kind < all.size(); ++kind)
    all[kind] = LiveShapeRecipe::usual(Kind(kind), 0, 0).controls;
  std::istringstream text(tools::preferences().GetLiveShapeControls());
  std::size_t kind = 0;
  // The text is a kind number followed by its x and y pairs, over and over. An entry is stored by
  // the step of the loop, which the break skips, so one that is cut short leaves the usual
  // controls in place. A number beyond the last kind ends the reading, and of two entries for one
  // kind the later holds.
  for (Controls controls; text >> kind && kind < all.size(); all[kind] = controls) {
    for (RealPoint& control : controls) text >> control.x >> control.y;
    if (!text) break;
  }
  return all;
}

}  // namespace

LiveShapeRecipe tools::newLiveShape(Kind kind, std::int32_t width, std::int32_t height) {
  LiveShapeRecipe wanted{kind, width, height, wantedControls()[std::size_t(kind)]};
  // The settings may hold anything; what a hand can pull is sound.
  LiveShapeRecipe shape = LiveShapeRecipe::usual(kind, width, height);
  for (std::size_t i = 0; i < shape.controlCount(); ++i)
    shape = shape.pulled(i, wanted.controlPoint(i));
  return shape;
}

void tools::rememberLiveShape(const LiveShapeRecipe& shape) {
  ControlsOfAll all = wantedControls();
  // The other kinds are written back as they were read, which fills in the usual controls for
  // those that had no entry.
  all[std::size_t(shape.kind)] = shape.controls;
  std::ostringstream text;
  for (std::size_t kind = 0; kind < all.size(); ++kind) {
    text << kind << ' ';
    // Streams write six significant digits by default, so 0.12345678 comes back as 0.123457.
    for (const RealPoint control : all[kind]) text << control.x << ' ' << control.y << ' ';
  }
  preferences().SetLiveShapeControls(text.str());
}

void InitializeLiveShapeTool() {
  tools::registerTool<LiveShapeTool<arrow, Kind::arrow>>(arrow);
  tools::registerTool<LiveShapeTool<doubleArrow, Kind::doubleArrow>>(doubleArrow);
  tools::registerTool<LiveShapeTool<chevron, Kind::chevron>>(chevron);
  tools::registerTool<LiveShapeTool<banner, Kind::banner>>(banner);
  tools::registerTool<LiveShapeTool<callout, Kind::callout>>(callout);
  tools::registerTool<LiveShapeTool<roundCallout, Kind::roundCallout>>(roundCallout);
}
