// The form of connectors and live shapes, and the grid of a mesh fill.

#include "base/Strings.h"
#include "document/operations/Meshes.h"
#include "framework/Commands.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/fields/Various.h"
#include "module/selection/SelectionRecords.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/Creation.h"
#include "tools/meshfill/MeshFillTool.h"

namespace {

using document::LiveShapeRecipe;
using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;

std::vector<Choice> named(std::initializer_list<TextId> names) {
  std::vector<Choice> choices;
  for (const TextId name : names) choices.push_back({loadString(name), ""});
  return choices;
}

const WSelectionInfo* selected() {
  const WVGDoc* const document = GetActiveVGDoc();
  return document && document->GetSelectionInfo().HasSelection() ? &document->GetSelectionInfo()
                                                                 : nullptr;
}

// Connectors.

std::vector<Choice> connectorForms() {
  return named({texts::connectorStraight, texts::connectorAngled});
}

Choice shownConnectorForm() {
  const WSelectionInfo* const info = selected();
  const bool isOne = info && info->IsSingleConnectorSelected();
  return isOne ? connectorForms()[info->GetPropConnectorLines().isAngled] : Choice();
}

void chooseConnectorForm(std::size_t place) {
  if (!selected()) return;
  tools::report(changeConnectorLines(
      *GetActiveVGDoc(), {.changed = WPropConnectorLines::form, .isAngled = place == 1}));
}

// Live shapes.

/// In the order of their kinds, with the picture that the toolbox has.
std::vector<Choice> liveShapes() {
  std::vector<Choice> shapes =
      named({texts::liveArrow, texts::liveBanner, texts::liveCallout, texts::liveDoubleArrow,
             texts::liveChevron, texts::liveRoundCallout});
  for (std::size_t i = 0; i < shapes.size(); ++i)
    shapes[i].icon = framework::Commands::all().find(cmd::firstLiveShapeTool + UINT(i))->icon;
  return shapes;
}

Choice shownLiveShape() {
  const auto kind =
      inCommon<LiveShapeRecipe>([](const LiveShapeRecipe& shape) { return shape.kind; });
  if (kind) return liveShapes()[std::size_t(*kind)];
  return shownMeasures<LiveShapeRecipe>() ? variousChoice() : Choice();
}

void chooseLiveShape(std::size_t place) {
  const WSelectionInfo* const info = selected();
  if (!info || !info->facts().areAll(document::PathType::liveShape)) {
    AfxGetMainWnd()->SendMessage(WM_COMMAND, cmd::firstLiveShapeTool + place);
    return;
  }
  WPropLiveShape record{.changed = WPropLiveShape::kind, .recipe = {}};
  record.recipe.kind = LiveShapeRecipe::Kind(place);
  tools::report(changeLiveShape(*GetActiveVGDoc(), record));
}

// Meshes.

std::optional<WPropMeshFill> shownMesh() {
  const WSelectionInfo* const info = selected();
  if (info && info->HasMesh()) return info->GetPropMeshFill();
  return isToolInUse(cmd::meshFillTool) ? std::optional(tools::newMeshFill()) : std::nullopt;
}

NumberField meshField(TextId label, int WPropMeshFill::*side) {
  return {{loadString(label), ""},
          48,
          [] {
            return NumberFormat{.range = {1, fills::Mesh::most}, .unit = Unit::integer};
          },
          [side]() -> std::optional<double> {
            const auto mesh = shownMesh();
            return mesh ? std::optional<double>((*mesh).*side) : std::nullopt;
          },
          [side](double value) {
            const auto mesh = shownMesh();
            if (!mesh) return;
            tools::newMeshFill() = *mesh;
            tools::newMeshFill().*side = toUnit(value);
            if (!selected()) return;
            const auto resize = [](fills::Mesh& own, int WPropMeshFill::*changed, int count) {
              WPropMeshFill size{.columns = own.columns, .rows = own.rows};
              size.*changed = count;
              own = own.withSize(size.columns, size.rows);
            };
            const WPropMeshFill& fresh = tools::newMeshFill();
            tools::report(
                LogMeshFill(*GetActiveVGDoc(),
                            Each<fills::Mesh>(resize, side, int(toUnit(value)))
                                .orNew(fills::Mesh(fresh.columns, fresh.rows), Bare::joinAlone)));
          }};
}

}  // namespace

void registerFormFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(
      cmd::connectorForm,
      {ChoiceField{{}, 120, &connectorForms, &shownConnectorForm, &chooseConnectorForm}});
  frame.registerFields(cmd::liveShapeForm,
                       {ChoiceField{{}, 140, &liveShapes, &shownLiveShape, &chooseLiveShape}});
  frame.registerFields(cmd::meshSize, {meshField(texts::fieldColumns, &WPropMeshFill::columns),
                                       meshField(texts::fieldRows, &WPropMeshFill::rows)});
}
