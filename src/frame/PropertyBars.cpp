// Which property bar is shown.

#include <algorithm>
#include <string>

#include "base/Strings.h"
#include "document/Bends.h"
#include "document/NumberedProperties.h"
#include "document/TextFrames.h"
#include "document/operations/Rollovers.h"
#include "framework/Commands.h"
#include "framework/OfferedCommands.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/selection/ObjectDescription.h"
#include "module/selection/ObjectKinds.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "names/texts/frame.h"
#include "names/texts/prompts.h"
#include "names/texts/status.h"
#include "names/texts/symbols.h"
#include "names/texts/tools.h"
#include "names/texts/web.h"
#include "tools/base/StateMachine.h"

using framework::PropertyBar;
using Kind = WSelectionInfo::Kind;

namespace {

// Has no row in the table, where Kind::dimension already stands for the other dimensions;
// isAngle() decides between the two.
constexpr const char* angularBar = "Angular dimension";

// The name is the caption for a single object of this kind. Several kinds may share a bar, as
// `several` and `other` do.
struct BarOfKind {
  Kind kind;
  /// In the workspace.
  const char* bar;
  TextId name;
};

// Lookups here use the row they find without comparing it with the end, so every kind that a
// selection can report needs a row.
constexpr BarOfKind bars[] = {
    {Kind::nothing, "Nothing selected", texts::barNothing},
    {Kind::several, "Several objects", texts::barObject},
    {Kind::group, "Group", texts::barGroup},
    {Kind::curve, "Curve", texts::barCurve},
    {Kind::rectangle, "Rectangle", texts::barRectangle},
    {Kind::ellipse, "Ellipse", texts::barEllipse},
    {Kind::polygon, "Polygon", texts::barPolygon},
    {Kind::text, "Text", texts::barText},
    {Kind::bitmap, "Bitmap", texts::barBitmap},
    {Kind::guideline, "Guide", texts::barGuideline},
    {Kind::dimension, "Dimension", texts::barDimension},
    {Kind::callout, "Callout", texts::barCallout},
    {Kind::connector, "Connector", texts::barConnector},
    {Kind::blend, "Blend", texts::barBlend},
    {Kind::contour, "Contour", texts::barContour},
    {Kind::extrusion, "Extrusion", texts::barExtrusion},
    {Kind::shadow, "Drop shadow", texts::barShadow},
    {Kind::brushStroke, "Brush", texts::barBrush},
    {Kind::symbol, "Symbol", texts::symbolsBar},
    {Kind::other, "Several objects", texts::barObject},
};

/// Null for tools without a bar of their own.
const tools::ToolId* toolWithBar(const WSelectionInfo::Facts& facts) {
  // The base state tells which tool is in use, so the lookup goes by its command id. There may be
  // no machine and no state.
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  const IDrawState* const state = machine ? machine->GetBaseState() : nullptr;
  const tools::ToolId* const tool = state ? tools::findTool(state->GetCommandID()) : nullptr;
  // Some tools have a bar only while something is selected; with a count of 0 they are passed over
  // like tools without a bar.
  if (!tool || !tool->bar || (tool->hasBarForSelectionOnly && facts.count == 0)) return nullptr;
  // The node tool has the letters of a text in hand: they want what the text does.
  return tool->command == cmd::nodeTool && facts.kind == Kind::text ? nullptr : tool;
}

/// That of a tool that a component has brought.
std::optional<PropertyBar> barOfComponentTool() {
  // Looks in the registered commands rather than among the built-in tools, and answers only if a
  // bar is offered under the name that the command gives.
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  const IDrawState* const state = machine ? machine->GetBaseState() : nullptr;
  const framework::Command* const command =
      state ? framework::Commands::all().find(state->GetCommandID()) : nullptr;
  const std::string name = command ? framework::barNameOf(*command) : "";
  if (!framework::findOfferedBar(name)) return {};
  return PropertyBar{name, {command->caption, command->icon}};
}

/// Texts and lines between objects are formatted together rather than shaped together.
std::optional<const char*> barOfSeveral(const WSelectionInfo::Facts& facts) {
  constexpr Kind formatted[] = {Kind::text, Kind::dimension, Kind::callout, Kind::connector};
  if (facts.kind != Kind::several || std::ranges::count(formatted, facts.kindOfAll) == 0) return {};
  // Three selected texts have kind `several` and kindOfAll `text`, so they get the "Text" bar.
  // Three rectangles get nothing here and fall back to the bar for several objects.
  return std::ranges::find(bars, facts.kindOfAll, &BarOfKind::kind)->bar;
}

/// Angles are told in degrees, whatever the drawing is measured in.
bool isAngle(const WSelectionInfo::Facts& facts) {
  // Only dimensions are asked for their measures; for other kinds the answer is no without a look
  // at the recipe.
  const auto shown =
      facts.kind == Kind::dimension ? shownMeasures<document::DimensionRecipe>() : std::nullopt;
  return shown && shown->kind == document::DimensionRecipe::Kind::angular;
}

/// While the areas of links are marked, the user works on links.
std::optional<PropertyBar> barOfLinks(const WSelectionInfo& info) {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  // Needs both the preference to show the areas and a selection that can carry internet
  // properties. Otherwise the search for a bar goes on.
  if (!preferences.GetShowUrlImageMap() || !info.IsValidForInternetProperties()) return {};
  constexpr int bookmark = 2;
  // Links can't lead into a movie.
  return preferences.GetLastBehaviorUsed() == bookmark && !g_pVGApp->IsInAnimationMode()
             ? PropertyBar{"Bookmark", {loadString(texts::barBookmark), "anchor"}}
             : PropertyBar{"Web object", {loadString(texts::barWebLink), "link"}};
}

/// What makes an object look as it does tells more than its kind.
std::optional<PropertyBar> barOfEffect(const WSelectionInfo& info) {
  const document::Node* object = info.single();
  // Needs a single object. Texts are left out, so a text with an effect keeps the bar for text.
  if (!object || !object->details || document::isText(*object)) return {};
  if (object->details->lens)
    return PropertyBar{"Lens", {loadString(texts::barLens), "lensdistortion"}};
  if (!object->details->bends) return {};
  // Of several effects the last in the list decides: an envelope followed by a distortion gives
  // the "Distortion" bar. The list must not be empty where `bends` is set.
  switch (object->details->bends->all.back().effect->kind()) {
    case document::EffectKind::envelope:
      return PropertyBar{"Envelope", {loadString(texts::barEnvelope), "envelope"}};
    case document::EffectKind::distortion:
      return PropertyBar{"Distortion", {loadString(texts::barDistortion), "distort"}};
    default:
      return {};
  }
}

// The cases are tried from the most particular to the most general and the first that fits wins,
// so their order is part of the behaviour. What the user is in the middle of, such as editing a
// symbol or working on links, comes before what the object is. The table of kinds is the last
// resort and always gives an answer.
PropertyBar barOfSelection(const WVGDoc& document) {
  const WSelectionInfo::Facts& facts = document.GetSelectionInfo().facts();
  if (facts.count == 0 && document.GetSelectionInfo().IsEditingSymbol()) {
    return {"Symbol being edited", {loadString(texts::symbolsBar), "group"}};
  }
  const document::Node* const only = document.GetSelectionInfo().single();
  // Either a rollover is open with nothing selected, or the single selected object is one that
  // shows a mouse state.
  if ((facts.count == 0 && document::openRollover(document.version())) ||
      (only && document::shownStateOf(*only) != document::MouseState::none)) {
    return {"Rollover", {loadString(texts::barRollover), "rollover"}};
  }
  if (const auto bar = barOfLinks(document.GetSelectionInfo())) return *bar;
  if (facts.count == 0 && document.GetSelectionInfo().IsEditingContainerContents()) {
    return {"Contents of a container", {loadString(texts::promptContents), "group"}};
  }
  // Only for a single object; several with an unknown one among them go on to the ordinary bars.
  if (facts.has(selection::Trait::unknown) && facts.count == 1) {
    return {"Unknown object", {loadString(texts::unknownObject), "group"}};
  }
  // Covers both a text that is fitted to a path and the selection of the text together with its
  // path.
  if ((facts.kind == Kind::text && document.GetSelectionInfo().HasFittedText()) ||
      document.GetSelectionInfo().IsFittedTextPairSelected()) {
    return {"Text on a path", {loadString(texts::barText), "text-put-on-path"}};
  }
  if (document.GetSelectionInfo().IsFormObjectSelected())
    return {"Web form field", {loadString(texts::barFormField), "text-field"}};
  if (const auto bar = barOfEffect(document.GetSelectionInfo())) return *bar;
  // The count is tested too, so that an empty selection can't pass as consisting of live shapes.
  if (facts.count > 0 && facts.areAll(document::PathType::liveShape))
    return {"Live shape", {loadString(texts::barLiveShape), "live-arrow"}};
  const auto row = std::ranges::find(bars, facts.kind, &BarOfKind::kind);
  // The property holds the name of the shape that a component made; it serves as the caption in
  // place of the general name of the kind.
  const auto* const component =
      only ? document::findProperty<std::string>(*only, document::componentShapeProperty) : nullptr;
  // Bar and caption are chosen apart. Three selected texts get the "Text" bar, but their caption
  // tells the count; one angular dimension gets the angular bar with the caption of any dimension.
  return {isAngle(facts) ? angularBar : barOfSeveral(facts).value_or(row->bar),
          {facts.kind == Kind::several ? GetSelectionCountText(document)
           : component                 ? *component
                                       : loadString(row->name),
           kindIcon(facts.kind)}};
}

/// With these tools' bars one also places and sizes what is selected, of whatever kind it is.
constexpr std::string_view shapeBars[] = {"Rectangle",  "Ellipse", "Polygon",
                                          "Live shape", "Spiral",  "Grid of cells"};

}  // namespace

// The tool in use goes before the selection: first built-in tools with a bar, then tools of
// components, and only then what is selected.
PropertyBar choosePropertyBar() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return {"No drawing", {loadString(texts::barNewDrawings), "document-new"}};
  const WSelectionInfo::Facts& facts = document->GetSelectionInfo().facts();
  if (const tools::ToolId* const tool = toolWithBar(facts)) {
    // The bar stays that of the tool, but caption and icon describe the selection. With the
    // rectangle tool and one ellipse selected, the "Rectangle" bar is shown under the name of the
    // ellipse.
    if (facts.count > 0 && std::ranges::count(shapeBars, std::string_view(tool->bar)) > 0)
      return {tool->bar, barOfSelection(*document).kind};
    // A tool without a registered command still gets its bar, only without an icon.
    const framework::Command* const command = framework::Commands::all().find(tool->command);
    return {tool->bar, {loadString(tool->barName), command ? command->icon : ""}};
  }
  if (const auto bar = barOfComponentTool()) return *bar;
  return barOfSelection(*document);
}

namespace {

// Collected by addFields() and handed out by featureFields() in the order of registration. Nothing
// is filtered, so a function added twice stands here twice.
std::vector<void (*)(WCmnUI_FrameWrkMgr&)> fieldsOfFeatures;

}  // namespace

void addFields(void (*registerThem)(WCmnUI_FrameWrkMgr& frame)) {
  fieldsOfFeatures.push_back(registerThem);
}

const std::vector<void (*)(WCmnUI_FrameWrkMgr&)>& featureFields() {
  return fieldsOfFeatures;
}
