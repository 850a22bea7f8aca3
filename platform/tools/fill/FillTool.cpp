/*
 * Lets a gradient be drawn and changed by an arrow across the selected object. press() decides
 * which end is pulled, drag() works out the new span and lays it on the object as a preview, and
 * release() keeps it while cancel() drops it. The arrow is not moved by the drag itself: refresh()
 * reads it back from the object's fill whenever the document or the selection changes. The end
 * pressed last stays chosen in pulled_, from which come the highlighted end, the colour a double
 * click edits and the stop told to callers outside.
 */
#include "tools/fill/FillTool.h"

#include <array>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "display/Play.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "fills/FountainArrow.h"
#include "fills/Placement.h"
#include "geometry/Bounds.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "panels/ColourDialog.h"
#include "tools/base/Creation.h"
#include "tools/base/FilledShape.h"
#include "tools/base/Pointing.h"
#include "tools/base/ShownColour.h"
#include "tools/base/ShownDrag.h"
#include "tools/base/StateMachine.h"
#include "tools/base/ToolboxTool.h"

namespace {

using tools::Pointer;

constexpr tools::ToolId id{.number = 71,
                           .distinct = 0xC9,
                           .command = cmd::fillTool,
                           .cursor = Cursor::gradient,
                           .group = cmd::fillTools,
                           .bar = "Fill",
                           .barName = texts::barFillTool,
                           .hasBarForSelectionOnly = true,
                           .staysWhenAllIsSelected = true};
/// How near to an end of the arrow one has to press, in pixels.
constexpr double nearness = 6;

/// The way that the colours take.
class Arrow : public Tarmis::CBaseTransientObject {
 public:
  void show(const fills::FountainSpan& span, const std::array<colour::Colour, 2>& colours,
            std::optional<std::size_t> chosenEnd) {
    chosenEnd_ = chosenEnd;
    colours_ = colours;
    span_ = span;
    changed();
  }
  const fills::FountainSpan& span() const { return span_; }

  void Draw(Tarmis::IDrawingSurface& surface) override {
    const std::array ends = {rounded(span_.start), rounded(span_.end)};
    surface.DrawPolyline(ends);
    if (chosenEnd_) {
      // Drawn before the ends, since the mark would otherwise cover the chosen one. At 19 across
      // it leaves a white rim of 4 around the circle of 11.
      surface.PushBrushStyle({display::white});
      surface.DrawEllipseOnPoint(ends[*chosenEnd_], {19, 19});
      surface.PopBrushStyle();
    }
    for (const std::size_t end : {0, 1}) {
      surface.PushBrushStyle({tools::pixelOf(colours_[end])});
      end == 0 ? surface.DrawRectangleOnPoint(ends[end], {10, 10})
               : surface.DrawEllipseOnPoint(ends[end], {11, 11});
      surface.PopBrushStyle();
    }
  }

 private:
  fills::FountainSpan span_;
  std::array<colour::Colour, 2> colours_;
  std::optional<std::size_t> chosenEnd_;
};

/// Drag across the selected object from where one colour begins to where the other does; pull at an
/// end to change it, or click it and then a colour. The object shows at once what a release
/// would give.
class FillTool : public tools::ToolboxTool {
 public:
  FillTool() : ToolboxTool(id) {}

  std::optional<std::size_t> chosenStop() const { return chosenStop_; }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    CZozivorDoc& document = *view.GetDocument();
    changed_ = document.changed.listen([this, &view](const auto&) { refresh(view); });
    selectionChanged_ = document.selectionChanged.listen([this, &view] {
      // A chosen end belongs to the arrow of the former selection, so it is given up before the
      // arrow is built anew.
      pulled_ = Pulled::both;
      refresh(view);
    });
    pulled_ = Pulled::both;
    refresh(view);
  }
  void end(CZozivorView& view) override {
    // The listeners hold this tool and the view, so they must go when the tool is left; otherwise
    // a later change would bring the arrow back.
    changed_ = selectionChanged_ = {};
    view.GetTransientObjectMgr().RemoveObject(arrow_);
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    return isDragging() ? std::optional(CSnappingManager::How()) : std::nullopt;
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    StatusSetCategoryText(loadString(texts::promptGradient), StatusPane::prompt);
    showCursor(view, endAt(view, at) != Pulled::both ? std::optional(Cursor::move) : std::nullopt);
  }

  void press(CZozivorView& view, const Pointer& at) override {
    // The ends are tried before the selection changes, so that an end lying over another object
    // can still be grasped.
    pulled_ = endAt(view, at);
    if (pulled_ == Pulled::both) tools::selectFilledAt(view, at.place, true);
    refresh(view);
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    fills::FountainSpan span = arrow_.span();
    // The end that is not pulled is read from the arrow at each step; a new arrow is fixed where
    // the press was. Steps are counted from this fixed end, whichever it is.
    const RealPoint fixed = pulled_ == Pulled::start ? span.end
                            : pulled_ == Pulled::end ? span.start
                                                     : RealPoint(from.place);
    const RealPoint free = tools::atSteps(rounded(fixed), to);
    span = pulled_ == Pulled::start ? fills::FountainSpan{free, fixed}
                                    : fills::FountainSpan{fixed, free};
    CZozivorDoc& document = *view.GetDocument();
    shown_.begin(document);
    lay(document, span);
    tell(view, to, tools::lineText(view, span.start, span.end));
  }

  void doubleClick(CZozivorView& view, const Pointer&) override {
    CZozivorDoc& document = *view.GetDocument();
    const document::Node* object = filled(document);
    // With an end chosen by the press, the arrow was on show, and refresh() shows it for gradients
    // alone. The unchecked access to the fountain below rests on this.
    if (pulled_ == Pulled::both || !object) return;
    // The handle is taken before the dialog opens, and the node is looked up again by its ID
    // afterwards instead of keeping the pointer.
    const WNodeHandle handle = document.handle(*object);
    fills::Fill fill = *object->fill;
    fills::Fountain& fountain = *fill.as<fills::Fountain>();
    colour::Colour& colour = fountain.stops[stopAt(fountain, pulled_)].colour;
    ColourDialog dialog(colour);
    if (dialog.DoModal() != IDOK) return;
    colour = dialog.colour;
    const Matrix& toPage = document.version().find(handle.GetStaticID())->transformation;
    tools::report(LogLook({document, {handle}}, fills::alike(fills::fillOnPage(fill, toPage))));
  }

  void cancel(CZozivorView&) override { shown_.end(false); }
  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    // Lays the span once more for the final place, so that this is what gets kept.
    drag(view, from, to);
    tellNothing(view);
    shown_.end(true);
  }

 private:
  // The order matters: refresh() turns start and end into the indices 0 and 1, by which
  // Arrow::Draw picks the end to highlight.
  enum class Pulled { start, end, both };

  /// Around a centre the last colour lies inside, where the arrow begins.
  static std::size_t stopAt(const fills::Fountain& fountain, Pulled end) {
    // With three stops, a linear gradient gives 0 for the start and 2 for the end; the other types
    // give 2 and 0. The list must not be empty, or the subtraction wraps round.
    const bool isFirst = (end == Pulled::start) == (fountain.type == fills::FountainType::linear);
    return isFirst ? 0 : fountain.stops.size() - 1;
  }

  Pulled endAt(CZozivorView& view, const Pointer& at) const {
    // A removed arrow still has its last span, which must not be grasped. If both ends are within
    // reach, the start wins.
    if (!view.GetTransientObjectMgr().HasObject(arrow_)) return Pulled::both;
    const double within = view.zoom().pixelsInDrawing(nearness);
    const auto isNear = [&](RealPoint end) { return length(end - RealPoint(at.place)) <= within; };
    return isNear(arrow_.span().start) ? Pulled::start
           : isNear(arrow_.span().end) ? Pulled::end
                                       : Pulled::both;
  }

  // Looks at the first selected object alone. Null if there is none, if it has neither path nor
  // text, or if it may not be changed.
  static const document::Node* filled(const CZozivorDoc& document) {
    const document::Node* const object = tools::firstSelected(document);
    const bool isFilled = object && (object->path || document::isText(*object));
    return isFilled && isFree(document.version(), *object, document::toChange) ? object : nullptr;
  }

  static fills::Frame frameOf(const CZozivorDoc& document, const document::Node& object) {
    return {fillBoxOf(object), tools::fillToPage(document.version(), object)};
  }

  void refresh(CZozivorView& view) {
    const CZozivorDoc& document = *view.GetDocument();
    const document::Node* object = filled(document);
    const auto* fountain =
        object && object->fill ? object->fill->template as<fills::Fountain>() : nullptr;
    Tarmis::CTransientObjectMgr& shown = view.GetTransientObjectMgr();
    const bool isChosen = fountain && pulled_ != Pulled::both;
    // Set before the early return, so that no stop stays chosen once the gradient is gone.
    chosenStop_ = isChosen ? std::optional(stopAt(*fountain, pulled_)) : std::nullopt;
    if (!fountain) return shown.RemoveObject(arrow_);
    arrow_.show(fills::arrowOf(*fountain, frameOf(document, *object)),
                {fountain->stops[stopAt(*fountain, Pulled::start)].colour,
                 fountain->stops[stopAt(*fountain, Pulled::end)].colour},
                isChosen ? std::optional(std::size_t(pulled_)) : std::nullopt);
    shown.AddObject(arrow_);
    shown.UpdateObjects();
  }

  /// A plain fill begins with its own colour.
  static void lay(CZozivorDoc& document, const fills::FountainSpan& span) {
    const document::Node* object = filled(document);
    if (!object) return;
    fills::Fill fill = object->fill ? *object->fill : fills::Fill();
    if (!fill.as<fills::Fountain>()) {
      fills::Fountain fountain;
      if (const auto* plain = fill.as<fills::Uniform>()) {
        fountain.stops.front().colour = plain->colour;
      }
      // `plain` points into the content replaced here, so its colour has to be copied first. A
      // fill that is already a gradient skips this and keeps its stops and type.
      fill.content = std::move(fountain);
    }
    // A span that cannot be set leaves the object as it was, with nothing logged.
    if (!fills::setArrow(*fill.as<fills::Fountain>(), span, frameOf(document, *object))) return;
    tools::report(LogLook({document, {document.handle(*object)}}, fills::alike(fill)));
  }

  Arrow arrow_;
  /// An end stays chosen after the press.
  Pulled pulled_ = Pulled::both;
  // An index into the stops of the gradient, not an end of the arrow: for types other than linear
  // the two run in opposite order.
  std::optional<std::size_t> chosenStop_;
  tools::ShownDrag shown_;
  Subscription changed_;
  Subscription selectionChanged_;
};

}  // namespace

void InitializeFillTool() {
  tools::registerTool<FillTool>(id);
}

std::optional<std::size_t> chosenStopOfGradient() {
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  // Empty as well if no state machine is active or its base state is another tool.
  const auto* tool = machine ? dynamic_cast<FillTool*>(machine->GetBaseState()) : nullptr;
  return tool ? tool->chosenStop() : std::nullopt;
}
