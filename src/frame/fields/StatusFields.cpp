// The status bar: what is selected, where the pointer is, what it snaps to.

#include "application/Status.h"
#include "application/snapping/CSnappingManager.h"
#include "application/snapping/SnapMark.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/PropertyFields.h"
#include "module/selection/ObjectDescription.h"
#include "panels/Swatch.h"
#include "tools/base/StateMachine.h"

namespace {

using framework::Choice;
using framework::Display;

/// The words about the selection, found anew when it or the drawing has changed.
const ObjectDescription& description() {
  static std::uint64_t described = 0;
  static ObjectDescription words;
  const WVGDoc* document = GetActiveVGDoc();
  const std::uint64_t now = document ? document->GetSelectionInfo().facts().number : 0;
  if (now != described) words = document ? describeSelection(*document) : ObjectDescription();
  described = now;
  return words;
}

/// What the tool in use is for.
std::string toolHint() {
  if (const std::string& text = StatusGetCategoryText(StatusPane::prompt); !text.empty()) {
    return text;
  }
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* tool = machine ? machine->GetBaseState() : nullptr;
  const framework::Command* command =
      tool ? framework::Commands::all().find(tool->GetCommandID()) : nullptr;
  return command ? command->tip : "";
}

std::optional<double> progress() {
  const auto& meter = StatusGetProgress();
  return meter ? std::optional(meter->percent / 100.0) : std::nullopt;
}

Choice objectInformation() {
  if (const auto& meter = StatusGetProgress()) return {meter->text, ""};
  for (const std::string& text :
       {StatusGetCategoryText(StatusPane::information), StatusGetMessageText()}) {
    if (!text.empty()) return {text, ""};
  }
  const IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* state = machine ? machine->GetStateAt(0) : nullptr;
  if (const std::string measured = state ? state->GetReadout() : ""; !measured.empty()) {
    return {measured, ""};
  }
  const std::string& line = description().line;
  return {line.empty() ? toolHint() : line, ""};
}

Choice pointerPosition() {
  WVGView* view = GetActiveVGView();
  if (!view || !view->IsMouseOver()) return {};
  const WPrefsDoc& preferences = view->GetDocument()->version().preferences();
  const document::Snapped* snapped = view->GetSnappingMgr().last();
  const PixelPoint pixel = view->ScreenToClient(CWnd::GetCursorPos());
  const RealPoint place = snapped ? snapped->place : RealPoint(view->ZoomMgr()->ZMCgiDPtoLP(pixel));
  const double scale = preferences.GetWorldScale();
  const units::Format padded{.decimals = 2, .withName = false, .padded = true};
  return {filled(loadString("status.place"),
                 {units::format((place.x - preferences.GetDrawingOriginX()) * scale,
                                preferences.GetXRulerUnits(), padded),
                  units::format((place.y - preferences.GetDrawingOriginY()) * scale,
                                preferences.GetYRulerUnits(),
                                {.decimals = 2, .withName = true, .padded = true})}),
          ""};
}

Choice snapModes() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return {};
  const WPrefsDoc& preferences = document->version().preferences();
  const bool toGrid = preferences.GetSnapToGrid();
  const bool toObjects = g_pVGApp->GetAppPrefs().GetSnapToObject();
  const bool toGuides = preferences.GetSnapToGuide();
  const char* const names[2][2][2] = {{{"status.no-snapping", "status.guides"}, {"28974", "29027"}},
                                      {{"28945", "29026"}, {"28975", "29024"}}};
  return {loadString(names[toGrid][toObjects][toGuides]), "snap"};
}

template <class Style, auto property, class Make>
Choice swatchOf(Make&& make) {
  static std::shared_ptr<const Style> shown;
  static Choice choice;
  const WVGDoc* document = GetActiveVGDoc();
  if (!document || document->selection().isEmpty()) return {};
  const auto* common = (document->GetSelectionInfo().facts().*property).common();
  if (!common) return {loadString("status.differs"), ""};
  if (*common != shown) choice = make(document->version().preferences(), **common);
  shown = *common;
  return choice;
}

Choice fillOfSelection() {
  return swatchOf<fills::Fill, &WSelectionInfo::Facts::fill>(
      [](const WPrefsDoc&, const fills::Fill& fill) {
        return Choice{describeFill(fill), "", swatches::ofFill(fill)};
      });
}

Choice outlineOfSelection() {
  return swatchOf<fills::Outline, &WSelectionInfo::Facts::outline>(
      [](const WPrefsDoc& preferences, const fills::Outline& outline) {
        return Choice{describeOutline(outline, preferences), "", swatches::ofOutline(outline)};
      });
}

}  // namespace

void registerStatusFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(36259, {Display{.shown = &objectInformation, .progress = &progress}});
  static Subscription news;
  news = StatusNews().listen([] {
    if (auto* shown = dynamic_cast<WCmnUI_FrameWrkMgr*>(AfxGetMainWnd())) shown->paintStatusBar();
  });
  frame.registerFields(36258, {Display{[] { return Choice{description().details, ""}; }}});
  frame.registerFields(36261, {Display{[] { return Choice{toolHint(), ""}; }}});
  frame.registerFields(36248, {Display{&pointerPosition}});
  frame.registerFields(36260, {Display{&snapModes}});
  frame.registerFields(36256, {Display{&fillOfSelection}});
  frame.registerFields(36257, {Display{&outlineOfSelection}});
}
