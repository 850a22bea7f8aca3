/*
 * Chooses the line of help for the tool in use and the selection. toolPrompt() goes from the most
 * particular case to the most general: text being edited, a passing state, the pick tool, then the
 * drawing tools. For the pick tool the selection is sorted into a number by
 * GetSelectionHintKind(), and that number completes the name of a text. Texts that are not found
 * come back empty, which is how the code learns that a topic is lacking and falls back to a
 * broader one.
 */
#include "module/selection/Hints.h"

#include <algorithm>
#include <utility>

#include "application/StatusTexts.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/KeyFrames.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/texts/prompts.h"
#include "names/texts/tools.h"

using document::PathType;

namespace {

// The values are part of the names of texts, as in "prompt.kind11" for a blend, so they can't be
// renumbered without those.
enum HintKind {
  none = 0,
  several = 1,
  group = 2,
  blend = 11,
  extrusion = 12,
  contour = 13,
  dimension = 14,
  fittedText = 15,
};

// Several types may share a topic, as curve and liveShape share 3. Types without a row get none.
constexpr std::pair<PathType, int> kindsOfObjects[] = {
    {PathType::curve, 3},         {PathType::liveShape, 3},  {PathType::rectangle, 4},
    {PathType::ellipse, 5},       {PathType::polygon, 6},    {PathType::artisticText, 7},
    {PathType::paragraphText, 8}, {PathType::bitmap, 9},     {PathType::connector, 34},
    {PathType::embedded, 10},     {PathType::dimension, 14}, {PathType::object3D, 29},
    {PathType::mesh, 31},         {PathType::sound, 32},     {PathType::chart, 33},
};

std::string textOf(std::string_view topic, int number) {
  return loadString(std::string(topic) + std::to_string(number));
}

int toolOf(WVGView& view) {
  ZAdadStateMachine* machine = view.GetStateMachine();
  const IDrawState* tool = machine ? machine->GetBaseState() : nullptr;
  // 0 stands for no tool, as before the view has a state machine.
  return tool ? int(tool->GetCommandID()) : 0;
}

std::string pickPrompt(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  if (info.AreAllLocked()) return loadString(texts::promptLocked);
  if (info.facts().count == 0) return loadString(texts::pickHint);
  if (info.single() && info.HasGuideline()) return loadString(texts::promptGuide);
  // Asked before the general topic, as a key frame blend would otherwise get the prompt of its
  // kind.
  if (info.facts().has(PathType::blend) && selection::any(document, &document::isKeyFrameBlend))
    return loadString(texts::promptKeyFrames);
  const std::string ofKind = textOf("prompt.kind", GetSelectionHintKind(&document));
  return ofKind.empty() ? loadString(texts::selectionHint) : ofKind;
}

}  // namespace

int GetSelectionHintKind(const WVGDoc* document) {
  if (!document) return none;
  const WSelectionInfo& info = document->GetSelectionInfo();
  const std::size_t count = info.GetNumSelected();
  if (count == 0) return none;
  // The effects come before the count, since they can consist of several objects: a text with its
  // path counts 2 and must give fittedText, not several.
  if (info.IsBlendSelected()) return blend;
  if (info.IsExtrudeSelected()) return extrusion;
  if (info.IsContourGroupValid()) return contour;
  if (info.IsDimensionPairSelected() || info.HasDimensionConnectedObject()) return dimension;
  if (info.HasFittedText() && count <= 2) return fittedText;
  if (info.IsFirstSelectedGroup()) return group;
  if (count > 1) return several;
  if (info.IsRolloverSelected()) return none;
  const auto row = std::ranges::find(kindsOfObjects, info.GetPrimaryPathType(),
                                     &std::pair<PathType, int>::first);
  return row == std::end(kindsOfObjects) ? none : row->second;
}

std::string newObjectHint(WVGView& view) {
  // Whether a text "draws." with the tool's number exists decides if the tool draws; toolPrompt()
  // tests the same.
  const std::string object = textOf("draws.", toolOf(view));
  return object.empty() ? "" : status::layerHint(view.GetDocument()->version(), object);
}

std::string toolPrompt(WVGView& view) {
  const WVGDoc& document = *view.GetDocument();
  if (document.GetSelectionInfo().IsEditingText()) return loadString(texts::promptWriting);
  const ZAdadStateMachine* machine = view.GetStateMachine();
  const IDrawState* state = machine ? machine->GetStateAt(0) : nullptr;
  if (!state) return {};
  // A state on top of the tool has prompts by its own number, not by the tool's.
  if (!state->IsBaseState()) return textOf("prompt.state", state->GetStateNumber());
  if (state->GetStateID() == pickState) return pickPrompt(document);

  const int tool = toolOf(view);
  // With nothing selected the hint tells it already.
  if (!textOf("draws.", tool).empty()) {
    // For tools that draw, a warning about the layer takes the place of the prompt.
    std::string warning = status::layerWarning(document.version());
    if (!warning.empty()) return document.selection().isEmpty() ? "" : warning;
  }
  if (std::string prompt = textOf("prompt.", tool); !prompt.empty()) {
    std::string constrains = loadString(texts::promptControl),
                centres = loadString(texts::promptShift);
    // The text expects the key that constrains first and the one that centres second. With the
    // traditional keys these are Ctrl and Shift, otherwise the other way round.
    if (!g_pVGApp->GetAppPrefs().GetTraditionalTesmavoreKeys()) std::swap(constrains, centres);
    return filled(prompt, {constrains, centres});
  }
  // The last resort is the tip of the tool's command, or nothing if it has none.
  const framework::Command* command = framework::Commands::all().find(tool);
  return command ? command->tip : "";
}
