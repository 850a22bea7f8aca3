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
    {Kind::guideline, "Guide", "bar.guideline", "guides"},
    {Kind::dimension, "Dimension", "bar.dimension", "dimension-slanted"},
    {Kind::callout, "Callout", "bar.callout", "callout"},
    {Kind::connector, "Connector", "bar.connector", "connector"},
    {Kind::blend, "Blend", "bar.blend", "blend"},
    {Kind::contour, "Contour", "bar.contour", "contour"},
    {Kind::extrusion, "Extrusion", "bar.extrusion", "cube"},
    {Kind::other, "Several objects", "bar.object", "group"},
};

/// Tools with a bar of their own.
struct BarOfTool {
  UINT command;
  const char* bar;
  const char* name;
  /// Whether it is shown while nothing is selected, and while something is.
  bool without = true;
  bool with = true;
};

constexpr BarOfTool toolBars[] = {
    {39901, "Nodes", "bar.nodes", false, true},
    {40101, "Eraser", "bar.eraser"},
    {39194, "Zoom and pan", "bar.zoom"},
    {39195, "Zoom and pan", "bar.pan"},
    {38992, "Drawing a curve", "bar.drawing-curve"},
    {39295, "Drawing a curve", "bar.drawing-curve"},
    {37781, "Rectangle", "bar.rectangle"},
    {37377, "Ellipse", "bar.ellipse"},
    {37478, "Polygon", "bar.polygon"},
    {37579, "Spiral", "bar.spiral"},
    {37680, "Grid of cells", "bar.cells"},
    {38690, "Dimension", "bar.dimension"},
    {38691, "Dimension", "bar.dimension"},
    {38692, "Dimension", "bar.dimension"},
    {38694, "Dimension", "bar.dimension"},
    {38693, "Callout", "bar.callout"},
    {39598, "Fill", "bar.fill-tool", false, true},
    {32922, "Text", "bar.text"},
    {38084, "Blend", "bar.blend"},
    {38185, "Contour", "bar.contour"},
    {38791, "Extrusion", "bar.extrusion"},
    {37882, "Distortion", "bar.distortion"},
    {39497, "Envelope", "bar.envelope"},
    {38286, "Drop shadow", "bar.shadow"},
    {39397, "Transparency", "bar.transparency"},
};

const BarOfTool* barOfTool(bool hasSelection) {
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* tool = machine ? machine->GetBaseState() : nullptr;
  if (!tool) return nullptr;
  for (const BarOfTool& row : toolBars) {
    if (row.command == tool->GetCommandID() && (hasSelection ? row.with : row.without)) return &row;
  }
  return nullptr;
}

/// Texts and lines between objects are formatted together rather than shaped together.
std::optional<const char*> barOfSeveral(const WSelectionInfo::Facts& facts) {
  constexpr Kind formatted[] = {Kind::text, Kind::dimension, Kind::callout, Kind::connector};
  if (facts.kind != Kind::several || std::ranges::count(formatted, facts.kindOfAll) == 0) return {};
  return std::ranges::find(bars, facts.kindOfAll, &BarOfKind::kind)->bar;
}

}  // namespace

PropertyBar choosePropertyBar() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return {"No drawing", {loadString("bar.new-drawings"), "document-new"}};
  const WSelectionInfo::Facts& facts = document->GetSelectionInfo().facts();
  if (const BarOfTool* row = barOfTool(facts.count > 0)) {
    const framework::Command* command = framework::Commands::all().find(row->command);
    return {row->bar, {loadString(row->name), command ? command->icon : ""}};
  }
  if (facts.count == 0 && document->GetSelectionInfo().IsEditingContainerContents()) {
    return {"Contents of a container", {loadString("prompt.contents"), "group"}};
  }
  if (facts.has(selection::Trait::unknown) && facts.count == 1) {
    return {"Unknown object", {loadString(31949), "group"}};
  }
  if (facts.kind == Kind::text && document->GetSelectionInfo().HasFittedText()) {
    return {"Text on a path", {loadString("bar.text"), "text-put-on-path"}};
  }
  const auto row = std::ranges::find(bars, facts.kind, &BarOfKind::kind);
  return {barOfSeveral(facts).value_or(row->bar),
          {filled(loadString(row->name), {std::to_string(facts.count)}), row->icon}};
}

namespace {

std::vector<void (*)(WCmnUI_FrameWrkMgr&)> fieldsOfFeatures;

}  // namespace

void addFields(void (*registerThem)(WCmnUI_FrameWrkMgr& frame)) {
  fieldsOfFeatures.push_back(registerThem);
}

const std::vector<void (*)(WCmnUI_FrameWrkMgr&)>& featureFields() {
  return fieldsOfFeatures;
}
