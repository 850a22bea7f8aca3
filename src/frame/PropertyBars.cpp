// Which property bar is shown.

#include <algorithm>
#include <string>

#include "base/Strings.h"
#include "base/Text.h"
#include "framework/Commands.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "tools/base/StateMachine.h"

using framework::PropertyBar;
using Kind = WSelectionInfo::Kind;

namespace {

struct BarOfKind {
  Kind kind;
  /// In the workspace.
  const char* bar;
  /// In the program's texts.
  const char* name;
  const char* icon;
};

constexpr BarOfKind bars[] = {
    {Kind::nothing, "Nothing selected", "bar.nothing", "page-setup"},
    {Kind::several, "Several objects", "bar.several", "group"},
    {Kind::group, "Group", "bar.group", "group"},
    {Kind::curve, "Curve", "bar.curve", "draw-bezier-curves"},
    {Kind::rectangle, "Rectangle", "bar.rectangle", "rectangle"},
    {Kind::ellipse, "Ellipse", "bar.ellipse", "ellipse"},
    {Kind::polygon, "Polygon", "bar.polygon", "polygon"},
    {Kind::text, "Text", "bar.text", "draw-text"},
    {Kind::bitmap, "Bitmap", "bar.bitmap", "insert-image"},
    {Kind::guideline, "Several objects", "bar.guideline", "guides"},
    {Kind::dimension, "Dimension", "bar.dimension", "dimension-slanted"},
    {Kind::callout, "Callout", "bar.callout", "callout"},
    {Kind::connector, "Connector", "bar.connector", "connector"},
    {Kind::blend, "Blend", "bar.blend", "blend"},
    {Kind::contour, "Contour", "bar.contour", "contour"},
    {Kind::extrusion, "Extrusion", "bar.extrusion", "cube"},
    {Kind::other, "Several objects", "bar.object", "group"},
};

/// Tools with a bar of their own, while they have nothing selected or whatever is.
struct BarOfTool {
  UINT command;
  const char* bar;
  const char* name;
  bool evenWithSelection;
};

constexpr BarOfTool toolBars[] = {
    {39901, "Nodes", "bar.nodes", true},
    {38992, "Drawing a curve", "bar.drawing-curve", false},
    {39295, "Drawing a curve", "bar.drawing-curve", false},
    {32922, "Text", "bar.text", false},
};

const BarOfTool* barOfTool(bool hasSelection) {
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* tool = machine ? machine->GetBaseState() : nullptr;
  if (!tool) return nullptr;
  for (const BarOfTool& row : toolBars) {
    if (row.command == tool->GetCommandID() && row.evenWithSelection == hasSelection) return &row;
  }
  return nullptr;
}

}  // namespace

PropertyBar choosePropertyBar() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return {"No drawing", {}};
  const WSelectionInfo::Facts& facts = document->GetSelectionInfo().facts();
  if (const BarOfTool* row = barOfTool(facts.count > 0)) {
    const framework::Command* command = framework::Commands::all().find(row->command);
    return {row->bar, {loadString(row->name), command ? command->icon : ""}};
  }
  const auto row = std::ranges::find(bars, facts.kind, &BarOfKind::kind);
  return {row->bar, {filled(loadString(row->name), {std::to_string(facts.count)}), row->icon}};
}
