/*
 * Turns presses, moves and releases of the mouse on an edited text into selecting, dragging or a
 * plain click. A press picks one action and captures the mouse; move makes the drag only once the
 * pointer has left the spot, and the release drops it or, without a drag, treats the press as a
 * click. action_ and drag_ carry the state between these calls, and stop() puts both back to rest.
 */
#include "tools/text/TextMouse.h"

#include <cstdlib>

#include "application/CZozivorView.h"
#include "application/text/OnscreenText.h"
#include "application/text/ShownFrames.h"
#include "application/text/TextPreferences.h"
#include "document/TUSR.h"
#include "tools/base/Creation.h"
#include "tools/text/TextTargets.h"
#include "windows/Keys.h"

namespace tools {

namespace {

/// A hand that only clicks still trembles.
bool isNear(PixelPoint a, PixelPoint b) {
  // Up to 3 pixels each way still count as the same place.
  constexpr int tremble = 4;
  return std::abs(a.x - b.x) < tremble && std::abs(a.y - b.y) < tremble;
}

}  // namespace

std::optional<TextMouse::Edge> TextMouse::edgeAt(Point place) const {
  constexpr double reach = 2;
  // The mouse catches an edge within 2 pixels at any zoom. Where edges of several frames lie
  // there, the first in the order of shownFrames wins.
  const Rect around = Rect::between(place, place).grown(view_.zoom().pixelsInDrawing(reach));
  for (const WNodeHandle& each : shownFrames(editor_.stream().FirstFrame())) {
    if (const auto edge = document::textEdgeAt(each, around)) return Edge{each, *edge};
  }
  return std::nullopt;
}

bool TextMouse::holdsWords(Point place) const {
  return textPreferences().GetAllowDragAndDropText() && editor_.isInSelection(place);
}

/// One, two or three in one place, soon after each other.
int TextMouse::clicksAt(PixelPoint at, bool isDouble) {
  constexpr auto soon = std::chrono::milliseconds(500);
  const auto now = std::chrono::steady_clock::now();
  const bool goesOn = now - lastClick_ < soon && isNear(at, clickedAt_);
  // The flag alone makes a double click; a third must follow a second within 500 milliseconds and
  // nearby. A quick fourth press without the flag finds clicks_ at 3 and starts again at 1. Each
  // call stores its press, so it must run once per press.
  clicks_ = isDouble ? 2 : clicks_ == 2 && goesOn ? 3 : 1;
  lastClick_ = now;
  clickedAt_ = at;
  return clicks_;
}

void TextMouse::begin(Action action, const Pointer& at) {
  action_ = action;
  pressed_ = last_ = at;
  view_.SetCapture();
}

void TextMouse::beginSelecting(Point at, int clicks, bool extends) {
  editor_.press(at, extends, clicks);
  begin(Action::select, {.pixel = view_.zoom().toPixels(at), .place = at, .plane = {}});
}

bool TextMouse::press(const Pointer& at, bool isDouble) {
  stop();
  isRight_ = false;
  const int clicks = clicksAt(at.pixel, isDouble);
  const bool isInText = bool(editor_.frameAt(at.place));
  const auto handle = handles_.at(at.pixel);
  // Handles go before edges and edges before letters, but a repeated click inside the text passes
  // over the handle.
  if (handle && !(isInText && clicks > 1)) {
    handle_ = *handle;
    begin(Action::handle, at);
  } else if (const auto edge = edgeAt(at.place)) {
    edge_ = *edge;
    begin(Action::edge, at);
  } else if (!isInText) {
    return false;
  } else if (clicks == 1 && !at.shift && holdsWords(at.place)) {
    begin(Action::words, at);
  } else {
    beginSelecting(at.place, clicks, at.shift);
  }
  return true;
}

bool TextMouse::pressRight(const Pointer& at) {
  if (isPressed()) return true;
  if (!editor_.frameAt(at.place) && !handles_.at(at.pixel)) return false;
  isRight_ = true;
  // Comes before holdsWords below, which then judges by the new selection.
  if (!editor_.isInSelection(at.place)) editor_.press(at.place, false, 1);
  begin(holdsWords(at.place) ? Action::words : Action::menu, at);
  return true;
}

// Needs a press under way: whatever is not menu, words or edge is taken as a handle.
std::unique_ptr<TextDrag> TextMouse::makeDrag() {
  if (action_ == Action::menu) return nullptr;
  editor_.settle();
  if (action_ == Action::words) return dragOfWords(view_, editor_);
  return action_ == Action::edge ? dragOfEdge(view_, edge_.frame, edge_.edge, pressed_.place)
                                 : dragOfHandle(view_, handle_, pressed_.place);
}

void TextMouse::move(const Pointer& to) {
  last_ = to;
  if (action_ == Action::select) {
    // Trembling selects nothing, but once there is a selection, even small moves change it.
    if (!isNear(pressed_.pixel, to.pixel) || editor_.stream().HasSelection())
      editor_.drag(to.place);
    return;
  }
  if (!drag_ && !isNear(pressed_.pixel, to.pixel)) drag_ = makeDrag();
  // Held here, since a drag that leaves the view loses the mouse while it runs.
  if (const auto drag = drag_; drag && !drag->move(to)) stop();
}

// Reads the keys anew and repeats the last move, so a drag answers to them while the mouse stands
// still.
void TextMouse::follow() {
  last_.shift = isKeyDown(VK_SHIFT);
  last_.control = isKeyDown(VK_CONTROL);
  last_.alt = isKeyDown(VK_MENU);
  if (drag_) move(last_);
}

bool TextMouse::drop(const Pointer& at) {
  // Copied first, because stop() lets go of drag_.
  const auto drag = drag_;
  stop();
  if (!drag) return false;
  editor_.keep();
  report(drag->drop(at));
  editor_.refreshInPlace();
  return true;
}

std::optional<TextHandle> TextMouse::release(const Pointer& at) {
  // Read before drop(), whose stop() sets it to none.
  const Action action = action_;
  if (isRight_ || drop(at) || action == Action::none || action == Action::select) return {};
  if (action == Action::handle && handle_.links()) return handle_;
  editor_.press(at.place, at.shift, 1);
  return {};
}

// True for a right click that dragged nothing.
bool TextMouse::releaseRight(const Pointer& at) {
  return isRight_ && isPressed() && !drop(at);
}

void TextMouse::stop() {
  drag_.reset();
  // The action is cleared before the mouse is let go, so a stop() that runs during the release
  // finds nothing to do.
  if (std::exchange(action_, Action::none) != Action::none && CWnd::GetCapture() == &view_) {
    CWnd::ReleaseCapture();
  }
}

std::optional<Cursor> TextMouse::cursorAt(const Pointer& at) const {
  using Zone = document::TextEdge::Zone;
  if (const auto handle = handles_.at(at.pixel)) return handle->cursor();
  if (const auto edge = edgeAt(at.place)) {
    const bool isAcross = edge->edge.zone == Zone::top || edge->edge.zone == Zone::bottom;
    // Mapped through the frame's matrix: the top edge of a text turned by 90 degrees shows the
    // horizontal cursor.
    return cursorAlong(
        matrixOfText(edge->frame).mapVector(isAcross ? RealPoint{0, 1} : RealPoint{1, 0}));
  }
  if (!editor_.frameAt(at.place)) return std::nullopt;
  return holdsWords(at.place) ? Cursor::arrow : cursorInText(editor_.frame());
}

}  // namespace tools
