#include "tools/dimension/DimensionTool.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "tools/base/Creation.h"
#include "tools/base/RubberBand.h"
#include "tools/base/Ties.h"
#include "tools/base/ToolboxTool.h"
#include "tools/dimension/Dimension.h"
#include "tools/dimension/DimensionLines.h"
#include "windows/Keys.h"

namespace {

using document::DimensionRecipe;
using document::LinkRole;
using tools::End;
using tools::Pointer;
using Kind = DimensionRecipe::Kind;

constexpr tools::ToolId vertical{.number = 54, .distinct = 0xAF, .command = 38690};
constexpr tools::ToolId horizontal{.number = 55, .distinct = 0xB1, .command = 38691};
constexpr tools::ToolId slanted{.number = 56, .distinct = 0xB0, .command = 38692};
constexpr tools::ToolId callout{.number = 57, .distinct = 0xEC, .command = 38693};
constexpr tools::ToolId angular{.number = 58, .distinct = 0xAD, .command = 38694};

/// Click or drag from one place to the next; the last one says where the text stands.
template <const tools::ToolId& id, Kind kind>
class DimensionTool : public tools::ToolboxTool {
 public:
  DimensionTool() : ToolboxTool(id) {}

 protected:
  static constexpr std::size_t placesNeeded = kind == Kind::angular ? 4 : 3;

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    // What the text would snap to only gets in its way.
    if (places_.size() + 1 == placesNeeded) return std::nullopt;
    return CSnappingManager::How();
  }

  void end(CZozivorView& view) override { giveUp(view); }

  void press(CZozivorView& view, const Pointer& at) override { pressed_ = endAt(view, at); }
  void click(CZozivorView& view, const Pointer&) override { add(view, pressed_); }
  void drag(CZozivorView& view, const Pointer&, const Pointer& to) override {
    show(view, {pressed_, {to.place}}, to);
  }
  void release(CZozivorView& view, const Pointer&, const Pointer& to) override {
    const End end = endAt(view, to);
    add(view, pressed_);
    if (!places_.empty()) add(view, end);
  }
  void hover(CZozivorView& view, const Pointer& at) override {
    if (!places_.empty()) show(view, {{at.place}}, at);
  }
  void cancel(CZozivorView&) override {}

  bool key(CZozivorView& view, int key) override {
    if (key != VK_ESCAPE || places_.empty()) return false;
    giveUp(view);
    return true;
  }

 private:
  /// Of an angle the first place is its corner. Places that are still to come lie on the last one.
  static DimensionRecipe recipeOf(const CZozivorView& view, std::vector<End> places) {
    places.resize(placesNeeded, End{places.back().place});
    DimensionRecipe recipe;
    recipe.kind = kind;
    recipe.plane = view.drawingPlane();
    recipe.units = int(view.GetDocument()->version().preferences().GetWorldPageUnits());
    recipe.showsUnits = false;
    recipe.text = places.back().place;
    if constexpr (kind == Kind::angular) {
      recipe.vertex = places[0].place;
      recipe.start = places[1].place;
      recipe.end = places[2].place;
    } else if constexpr (kind == Kind::leader) {
      recipe.start = recipe.end = places[0].place;
      recipe.vertex = places[1].place;
      recipe.prefix = std::to_string(countCallouts(view) + 1);
    } else {
      recipe.start = places[0].place;
      recipe.end = recipe.vertex = places[1].place;
    }
    return recipe;
  }

  static int countCallouts(const CZozivorView& view) {
    const document::Version& version = view.GetDocument()->version();
    int count = 0;
    const auto look = [&](const document::Node& node, const auto& self) -> void {
      const auto* recipe = node.details && node.details->recipe
                               ? node.details->recipe->template as<DimensionRecipe>()
                               : nullptr;
      if (recipe && recipe->kind == Kind::leader) ++count;
      if (!recipe)
        version.forEachChild(node, [&](const document::Node& child) { self(child, self); });
    };
    if (const document::Node* page = version.find(version.data().activePage)) look(*page, look);
    return count;
  }

  std::vector<document::Link> ties() const {
    constexpr std::array roles = {LinkRole::start, LinkRole::end, LinkRole::vertex};
    std::vector<document::Link> ties;
    const std::size_t tied = kind == Kind::leader ? 1 : placesNeeded - 1;
    for (std::size_t i = 0; i < tied; ++i) {
      const std::size_t role = kind == Kind::angular ? (i + 2) % 3 : i;
      if (places_[i].isTied()) ties.push_back(places_[i].as(roles[role]));
    }
    return ties;
  }

  void show(CZozivorView& view, const std::vector<End>& next, const Pointer&) {
    std::vector<End> places = places_;
    places.insert(places.end(), next.begin(), next.end());
    const tools::DimensionLines lines = tools::linesOf(recipeOf(view, std::move(places)), 0);
    geometry::Path path = lines.line;
    path.append(lines.extensions);
    band_.show(std::move(path));
    view.GetTransientObjectMgr().AddObject(band_);
  }

  void add(CZozivorView& view, const End& place) {
    places_.push_back(place);
    if (places_.size() < placesNeeded) return;
    const DimensionRecipe recipe = recipeOf(view, places_);
    const std::vector<document::Link> tied = ties();
    giveUp(view);
    tools::report(tools::createAll(view, [&](document::Draft& draft, const document::Spot& spot) {
      return tools::addDimension(draft, recipe, tied, spot);
    }));
  }

  void giveUp(CZozivorView& view) {
    places_.clear();
    view.GetTransientObjectMgr().RemoveObject(band_);
  }

  End pressed_;
  std::vector<End> places_;
  tools::RubberBand band_;
};

}  // namespace

void InitializeDimensionTool() {
  document::setRebuild(document::PathType::dimension, &tools::rebuildDimension);
  tools::registerTool<DimensionTool<vertical, Kind::vertical>>(vertical);
  tools::registerTool<DimensionTool<horizontal, Kind::horizontal>>(horizontal);
  tools::registerTool<DimensionTool<slanted, Kind::slanted>>(slanted);
  tools::registerTool<DimensionTool<callout, Kind::leader>>(callout);
  tools::registerTool<DimensionTool<angular, Kind::angular>>(angular);
}
