/*
 * Each display of the status bar has a function that works out its content when called, from
 * written status texts, progress, the active tool, the view and the selection. The displays share
 * two sources: news, which pushes the selection aside, and a cached description of the selection,
 * so that line, details, fill and outline tell of the same state. What a user has begun and what a
 * macro requests is kept here between calls. The caches and these variables have no lock, so all
 * calls must come from one thread.
 */
#include "module/selection/StatusBar.h"

#include <algorithm>
#include <tuple>

#include "application/Measures.h"
#include "application/Status.h"
#include "application/StatusTexts.h"
#include "application/snapping/CSnappingManager.h"
#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/selection/Hints.h"
#include "module/selection/ObjectDescription.h"
#include "names/commands.h"
#include "names/texts/prompts.h"
#include "names/texts/status.h"
#include "panels/Swatch.h"
#include "surface/Palette.h"
#include "tools/base/StateMachine.h"

using framework::Choice;

namespace status {

namespace {

Choice plain(std::string text) {
  return {std::move(text), ""};
}

// Both are empty while there is nothing to tell. `begun` is replaced by setGoingOn, `requested` by
// the Request that was made last.
Choice begun;
std::string requested;

/// The words about the selection, found anew when something that they tell has changed.
const ObjectDescription& description() {
  using Source = std::tuple<std::uint64_t, int, Unit>;
  // What the words were made from: serial of the selection, precision and text unit. Whatever else
  // comes to influence the words must be added here or reset it, or old words stay on show.
  static Source described;
  static ObjectDescription words;
  // A moving caret isn't part of the comparison, so it clears the key and the next call describes
  // anew. Being static, the subscription is made once, at the first call.
  static const Subscription caretMoved = onscreenTextChanged().listen([] { described = {}; });

  const WVGDoc* document = GetActiveVGDoc();
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  const Source now{document ? document->GetSelectionInfo().GetSelectionSerial() : 0,
                   preferences.GetDrawingPrecision(), preferences.GetDefaultTextUnit()};
  // The reference returned stays valid, but a later call may put other words behind it.
  if (now != described) words = document ? describeSelection(*document) : ObjectDescription();
  described = now;
  return words;
}

// What the state at index 0 of the active tool measures; empty without a machine or a state.
std::string readout() {
  const IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* state = machine ? machine->GetStateAt(0) : nullptr;
  return state ? state->GetReadout() : "";
}

/// What has pushed the description of the selection aside.
std::string news() {
  // A running meter ends the search even when its text is empty. Callers therefore also ask
  // StatusIsProgressShown, to tell "progress without words" from "no news".
  if (const auto& meter = StatusGetProgress()) return meter->text;
  // The order is the rank: a written information comes before the readout of the tool, and that
  // before a message.
  for (const std::string& text :
       {StatusGetCategoryText(StatusPane::information), readout(), StatusGetMessageText()}) {
    if (!text.empty()) return text;
  }
  return {};
}

// Null also when the pointer is outside the active view, so that no stale place or snap is told.
WVGView* viewUnderPointer() {
  WVGView* view = GetActiveVGView();
  return view && view->IsMouseOver() ? view : nullptr;
}

/// At their real size a swatch would show a corner of one tile, or the gap between two lines.
CBitmap miniatureOf(const fills::Fill& real) {
  // The size of one pixel at 96 to the inch, in units of the drawing. The changes below are made
  // to a copy, as the fill itself belongs to the selection or the eyedropper.
  constexpr double pixel = unitsPerInch / 96.0;
  constexpr PixelSize size{16, 16};
  fills::Fill fill = real;
  if (fills::Tiling* tiling = fill.tiling()) {
    // One tile gets the size of the swatch, 16 pixels or a sixth of an inch, so that exactly one
    // whole tile shows. Its placement is cleared because a shift would cut it.
    tiling->width = tiling->height = toUnit(size.width * pixel);
    tiling->followsObject = false;
    fill.placement = {};
  } else if (auto* hatch = fill.as<fills::Hatch>(); hatch && !hatch->lines.empty()) {
    // The first set of lines decides the scale for the whole hatch: its lines come to lie 4 pixels
    // apart, which gives four gaps in a swatch of 16, and are one pixel wide. The lower limit of 1
    // keeps a spacing or width of zero from being divided by.
    const fills::HatchLines& first = hatch->lines.front();
    hatch->scale = 4 * pixel / std::max(first.spacing, 1);
    hatch->lineWidthScale = pixel / std::max(first.pen.width, 1);
    hatch->scalesLineWidths = false;
  }
  return swatches::inTrueSize(fill, size);
}

/// Painted anew only for another fill or outline, or in other colours of the window or the screen.
template <class Style, class Paint>
Choice withSwatch(std::string text, const std::shared_ptr<const Style>& style, Paint&& paint) {
  // Each pair of Style and Paint has its own set of these, so fill and outline don't displace each
  // other's picture. What is held and what is selected share one set. Keeping the pointer also
  // keeps the style alive, so its address can't come to stand for another one.
  static std::shared_ptr<const Style> painted;
  static swatches::Look look{};
  static CBitmap picture;
  if (!style) return plain(std::move(text));
  // Compares pointers first and contents only if they differ, so an equal style in another object
  // keeps the picture.
  if (!painted || (style != painted && !(*style == *painted)) ||
      look != swatches::Look::current()) {
    picture = paint(*style);
    look = swatches::Look::current();
  }
  // Also set when nothing was painted, so that the next call gets by with the pointer.
  painted = style;
  return {std::move(text), "", picture};
}

}  // namespace

// Falls through from news to the selection, then to the hint for a new object, and last to the
// prompt for an open container. Progress without text leaves the display empty instead of showing
// the selection.
Choice information() {
  if (std::string text = news(); !text.empty() || StatusIsProgressShown()) return plain(text);
  if (!description().line.empty()) return plain(description().line);
  WVGView* view = GetActiveVGView();
  if (!view) return {};
  const std::string hint = newObjectHint(*view);
  const WSelectionInfo& info = view->GetDocument()->GetSelectionInfo();
  // The prompts below are only for someone who works inside a container and has no hint; otherwise
  // the hint is given, even an empty one.
  if (!hint.empty() || !info.IsEditingContainerContents()) return plain(hint);
  return plain(loadString(info.IsEditingSymbol()     ? texts::promptSymbol
                          : info.IsEditingRollover() ? texts::promptRollover
                                                     : texts::promptContents));
}

Choice selected() {
  return plain(description().line);
}

// A share from 0 to 1, so 25 percent becomes 0.25; no value without a meter.
std::optional<double> progress() {
  const auto& meter = StatusGetProgress();
  return meter ? std::optional(meter->percent / 100.0) : std::nullopt;
}

// Belongs to what information() shows. While news stands there, only written details appear, as
// those of the selection would not match it.
Choice details() {
  if (StatusIsProgressShown()) return {};
  const std::string& written = StatusGetCategoryText(StatusPane::details);
  if (!written.empty() || !news().empty()) return plain(written);
  WVGView* const view = GetActiveVGView();
  // The active layer is named only where nothing is described, no hint is shown and no container
  // is open.
  const bool tellsLayer = view && description().line.empty() && newObjectHint(*view).empty() &&
                          view->GetDocument()->version().data().openContainers.empty();
  if (!tellsLayer) return plain(description().details);
  const document::Version& version = view->GetDocument()->version();
  return plain(filled(loadString(texts::statusActiveLayer),
                      {GetLayerDisplayName(version, *version.find(version.data().activeLayer))}));
}

// A request comes first, even before progress. Then follow the word on cancelling while a meter
// runs, a written prompt, and what the tool says.
Choice prompt() {
  if (const auto& meter = StatusGetProgress(); meter && requested.empty()) {
    return plain(meter->isCancellable ? loadString(texts::promptCancel) : "");
  }
  const std::string& written =
      requested.empty() ? StatusGetCategoryText(StatusPane::prompt) : requested;
  WVGView* view = GetActiveVGView();
  return plain(written.empty() && view ? toolPrompt(*view) : written);
}

Choice goingOn() {
  return begun;
}
// Tells the listeners of StatusNews, so that the displays can ask again.
void setGoingOn(std::string text, std::string icon) {
  begun = {std::move(text), std::move(icon)};
  StatusNews().tell();
}

// Keeps the text that stood before and puts it back at the end, so requests can be nested: when B
// ends inside A, the text of A returns. They must end in reverse order, or an earlier one would
// put its former text over that of a request still alive.
Request::Request(std::string text) : before_(std::exchange(requested, std::move(text))) {}
Request::~Request() {
  requested = std::move(before_);
}

// A written text wins over the hint of the snapping.
Choice cursorTarget() {
  const std::string& written = StatusGetCategoryText(StatusPane::cursorTarget);
  WVGView* view = viewUnderPointer();
  return plain(written.empty() && view ? view->GetSnappingMgr().GetSnapHint() : written);
}

// While the pointer is snapped, the place of the snap is told and not that of the pointer, which
// may lie beside it.
Choice position() {
  const std::string& written = StatusGetCategoryText(StatusPane::position);
  WVGView* view = viewUnderPointer();
  if (!written.empty() || !view) return plain(written);
  const document::Snapped* snapped = view->GetSnappingMgr().current();
  const PixelPoint pixel = view->ScreenToClient(CWnd::GetCursorPos());
  const RealPoint place = snapped ? snapped->place : RealPoint(view->ZoomMgr()->toDrawing(pixel));
  return plain(Measures(view->GetDocument()->version()).pointer(place));
}

Choice plane() {
  const WVGView* view = GetActiveVGView();
  // The flat plane is not worth a display, so it stays empty. Caption and icon come from the
  // command that chooses the plane.
  if (!view || view->activePlane() == EDrawingPlane::flat) return {};
  const UINT id = view->activePlane() == EDrawingPlane::xz   ? cmd::planeXZ
                  : view->activePlane() == EDrawingPlane::xy ? cmd::planeXY
                                                             : cmd::planeZY;
  const framework::Command* command = framework::Commands::all().find(id);
  return command ? Choice{command->caption, command->icon} : Choice();
}

Choice snapModes() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return {};
  const WPrefsDoc& preferences = document->version().preferences();
  // The main switch: while it is off, the three settings count as off whatever they say. Objects
  // are set for the program, grid and guidelines for each drawing.
  const bool isOn = g_pVGApp->GetAppPrefs().GetGravityOn();
  const bool toGrid = isOn && preferences.GetSnapToGrid();
  const bool toObjects = isOn && g_pVGApp->GetAppPrefs().GetSnapToObject();
  const bool toGuides = isOn && preferences.GetSnapToGuide();
  // The indexes are grid, objects and guidelines, in this order, 0 for off and 1 for on. Grid and
  // guidelines without objects give names[1][0][1], which is snapsToGridGuides.
  constexpr TextId names[2][2][2] = {
      {{texts::statusNoSnapping, texts::statusGuides},
       {texts::snapsToObjects, texts::snapsToObjectsGuides}},
      {{texts::snapsToGrid, texts::snapsToGridGuides},
       {texts::snapsToGridObjects, texts::snapsToGridObjectsGuides}}};
  return {loadString(names[toGrid][toObjects][toGuides]), "snap"};
}

// What the eyedropper holds comes before the fill of the selection.
Choice fill() {
  const fills::FillPtr& held = StatusGetHeldFill();
  return held ? withSwatch(describeFill(*held), held, &miniatureOf)
              : withSwatch(description().fillText, description().fill, &miniatureOf);
}

// Describing a held outline takes the preferences of a document, so without one the held outline
// is passed over. Both ways use the same `paint`, and with it the same cached picture.
Choice outline() {
  const auto paint = [](const fills::Outline& shown) { return swatches::ofOutline(shown); };
  const fills::OutlinePtr& held = StatusGetHeldOutline();
  const WVGDoc* const document = GetActiveVGDoc();
  return held && document
             ? withSwatch(describeOutline(*held, document->version().preferences()), held, paint)
             : withSwatch(description().outlineText, description().outline, paint);
}

}  // namespace status
