/*
 * Works out where the handles of the one selected text stand, draws them and finds the one under
 * the mouse. No list of them is kept: Draw and at() both ask all(), which builds it afresh from
 * the document's current version, the zoom and presence_, so what is drawn and what answers agree
 * in place. A change of the document or the selection posts one request to the view, and isAsked_
 * holds back further ones until Draw clears it. Handles that link frames and handles that shape
 * the text are built apart, since presence_ treats them differently.
 */
#include "tools/text/TextHandles.h"

#include <cmath>
#include <cstdlib>
#include <numbers>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/text/ShownFrames.h"
#include "application/text/TextMarks.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Directions.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

using document::Node;
using text::Frame;
using Kind = TextHandle::Kind;

// In pixels.
constexpr int squareSize = 6;
constexpr int linkSize = 10;
constexpr int reach = 5;
constexpr double fartherOut = 14;
/// Beside the frame of the pick tool.
constexpr double beyondFrame = 24;
/// In a lower text the handle that moves it would cover the letters.
constexpr double roomForMiddle = 48;

// The text must be in the document's current version, since the result of find is dereferenced as
// it is.
const Node& nodeOf(WNodeHandle text) {
  return *text.GetDocument()->version().find(text.GetStaticID());
}

/// Whether a change leaves the handles that link the frames of a text as they are.
bool isTyping(const ZAdadTransDoc::Changed& change, document::NodeId text) {
  const Node* const was = change.before.find(text);
  const Node* const is = change.after.find(text);
  if (!was || !is || !isText(*was) || !isText(*is)) return false;
  const text::Layout& before = *was->details->layout;
  const text::Layout& after = *is->details->layout;
  // With the same story on both sides the change was something other than writing, so only an
  // identical version counts. With a new story it is enough that the frames, the overflow and the
  // transformation have stayed, because the linking handles take their places and their looks from
  // these.
  if (before.story() == after.story()) return change.before.isSameAs(change.after);
  return frameOf(*is).kind != Frame::Kind::curve && before.frames() == after.frames() &&
         before.overflows() == after.overflows() && was->transformation == is->transformation;
}

/// From `at - way` to `at + way`, with a head at both ends.
void drawDoubleArrow(Tarmis::IDrawingSurface& surface, RealPoint at, RealPoint way) {
  // At a right angle to the way. For a way of (10, 0) this is (0, 4), and the right head runs from
  // (5.5, 4) over (10, 0) to (5.5, -4) before rounding.
  const RealPoint aside{-way.y * 0.4, way.x * 0.4};
  const Point line[] = {rounded(at - way), rounded(at + way)};
  surface.DrawPolyline(line);
  for (const double sign : {-1.0, 1.0}) {
    const RealPoint neck = at + way * (0.55 * sign);
    const Point head[] = {rounded(neck + aside), rounded(at + way * sign), rounded(neck - aside)};
    surface.DrawPolyline(head);
  }
}

}  // namespace

Cursor cursorAlong(RealPoint way) {
  constexpr Cursor cursors[] = {Cursor::horizontal, Cursor::diagonalUp, Cursor::vertical,
                                Cursor::diagonalDown};
  // The angle is counted in steps of 45 degrees, from -4 to 4. Adding 8 keeps it positive for the
  // remainder, and opposite ways fall on the same cursor: (0, 1) gives 2 + 8 = 10 and (0, -1)
  // gives -2 + 8 = 6, both vertical, while (1, 1) gives 9 and so diagonalUp.
  return cursors[(std::lround(std::atan2(way.y, way.x) * 4 / std::numbers::pi) + 8) % 4];
}

Cursor TextHandle::cursor() const {
  if (links()) return Cursor::hand;
  return kind == Kind::move ? Cursor::move : cursorAlong(matrixOfText(frame).mapVector(side));
}

TextHandles::TextHandles(CZozivorView& view) : view_(view) {
  CZozivorDoc& document = *view.GetDocument();
  // A macro may change the text a thousand times before somebody looks.
  const auto update = [this] {
    changed();
    if (!std::exchange(isAsked_, true)) view_.PostMessage(Tarmis::WM_UPDATE_FEEDBACK);
  };
  changed_ =
      document.changed.listen([this, update, &document](const ZAdadTransDoc::Changed& change) {
        // Under any presence but shown, a change is passed over when isTyping finds the linking
        // handles as they were.
        if (presence_ == Presence::shown || !isTyping(change, document.selection().first()))
          update();
      });
  selectionChanged_ = document.selectionChanged.listen(update);
  // Whoever changes them brings the view up to date.
  modeChanged_ = document.handlesChanged.listen([this] { changed(); });
  view_.GetTransientObjectMgr().AddObject(*this);
}

// The view must outlive this object, which takes itself out of the view's manager here.
TextHandles::~TextHandles() {
  view_.GetTransientObjectMgr().RemoveObject(*this);
}

// Setting the presence it already has does nothing. No message is posted to the view from here.
void TextHandles::setPresence(Presence presence) {
  if (std::exchange(presence_, presence) != presence) changed();
}

void TextHandles::addLinking(WNodeHandle text, std::vector<TextHandle>& handles) const {
  if (text.GetPathType() != document::PathType::paragraphText) return;
  for (const WNodeHandle& frame : shownFrames(text)) {
    const Node& node = nodeOf(frame);
    // The inlet stands opposite the outlet: for an outlet side of (0, -1) it has (0, 1).
    const RealPoint out = outletOf(node);
    handles.push_back({Kind::outlet, frame, out, placeAtText(node, view_.zoom(), out)});
    handles.push_back(
        {Kind::inlet, frame, out * -1.0, placeAtText(node, view_.zoom(), out * -1.0)});
  }
}

void TextHandles::addShaping(WNodeHandle text, std::vector<TextHandle>& handles) const {
  const Node& node = nodeOf(text);
  const Frame::Kind kind = frameOf(node).kind;
  const Rect box = boxOfText(node);
  // Texts on other objects go where those do.
  if ((kind != Frame::Kind::box && kind != Frame::Kind::free) || box.isEmpty()) return;
  const Node* const whole = text.GetDocument()->version().find(node.parent);
  if (whole && whole->pathType == document::PathType::dimension) return;
  const auto add = [&](Kind what, RealPoint side, RealPoint at, RealPoint farther = {}) {
    handles.push_back({what, text, side, placeAtText(node, view_.zoom(), at, farther)});
  };
  const RealPoint out = outletOf(node);
  for (const RealPoint side :
       {RealPoint{-1, -1}, {1, -1}, {1, 1}, {-1, 1}, {-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
    // The two sides along the outlet's direction are left to the inlet and the outlet. With an
    // outlet side of (0, -1) the products for (0, 1) and (0, -1) are 0, so six of the eight
    // squares are added; a free text gets all eight.
    const bool links = kind == Frame::Kind::box && std::abs(cross(side, out)) == 0;
    if (!links) add(Kind::stretch, side, side);
  }
  // Mapped as a vector, so where the text stands does not count, only its height on the page.
  // Below 48 pixels the handle goes from the middle to the left edge of the box, 14 pixels farther
  // out.
  const double height = length(node.transformation.mapVector({0, double(box.height())}));
  if (height >= view_.zoom().pixelsInDrawing(roomForMiddle)) {
    add(Kind::move, {}, {});
  } else {
    add(Kind::move, {}, {-1, 0}, {-fartherOut, 0});
  }
  const text::Story& story = *node.details->layout->story();
  if (story.isEmpty()) return;
  const bool isVertical = story.isVertical();
  // For horizontal text that runs left to right this is 1: the line handle goes below the lower
  // left corner and the letter handle to the right of the lower right one. Text that runs right to
  // left mirrors both. In vertical text the kinds change places as well, since its lines stand
  // side by side.
  const double end = isVertical || story.paragraph(0).format->isRightToLeft ? -1 : 1;
  const double aside = presence_ == Presence::spacing ? beyondFrame : fartherOut;
  add(isVertical ? Kind::letterSpacing : Kind::lineSpacing, {0, -1}, {-end, -1}, {0, -aside});
  add(isVertical ? Kind::lineSpacing : Kind::letterSpacing, {end, 0}, {end, -1}, {end * aside, 0});
}

std::vector<TextHandle> TextHandles::all() const {
  const CZozivorDoc& document = *view_.GetDocument();
  const Node* const only = onlySelected(document);
  std::vector<TextHandle> handles;
  if (!only || !isText(*only) || !isFree(document.version(), *only, document::toChange))
    return handles;
  const WNodeHandle text = document.handle(*only);
  // A bent text has left its frame, and has the handles of other objects.
  if (!isOnShownPage(text) || only->details->bends) return handles;
  // Spacing gives handles only to paragraph text in stretch mode, while letters asks for neither.
  // addShaping makes its whole set and the other kinds are then taken out, so the places are
  // worked out in one spot.
  if (presence_ == Presence::spacing || presence_ == Presence::letters) {
    const bool isFramed = text.GetPathType() == document::PathType::paragraphText;
    const bool isStretching = document.GetDistortMode() == EDistortMode::stretch;
    if (presence_ == Presence::spacing && !(isFramed && isStretching)) return handles;
    addShaping(text, handles);
    std::erase_if(handles, [](const TextHandle& handle) {
      return handle.kind != Kind::lineSpacing && handle.kind != Kind::letterSpacing;
    });
    return handles;
  }
  // The linking ones come first, so at() prefers them where two handles are equally far from the
  // mouse.
  addLinking(text, handles);
  if (presence_ != Presence::off) addShaping(text, handles);
  return handles;
}

std::optional<TextHandle> TextHandles::at(PixelPoint place) const {
  std::optional<TextHandle> nearest;
  // One more than the reach, as only a smaller distance is taken: 5 pixels away still answers, 6
  // does not. The larger of the two offsets counts, so a handle at (100, 100) answers in the
  // square from 95 to 105.
  int smallest = reach + 1;
  for (const TextHandle& handle : all()) {
    const PixelPoint pixel = view_.zoom().toPixels(rounded(handle.place));
    const int distance = std::max(std::abs(pixel.x - place.x), std::abs(pixel.y - place.y));
    if (distance >= smallest) continue;
    smallest = distance;
    nearest = handle;
  }
  return nearest;
}

void TextHandles::draw(Tarmis::IDrawingSurface& surface, const TextHandle& handle) const {
  const Point at = rounded(handle.place);
  const Matrix toPage = matrixOfText(handle.frame);
  const auto arrow = [&](RealPoint side) {
    // The unit vector takes out the scale of the text, so the arrow reaches 6 pixels to each side
    // at any zoom.
    drawDoubleArrow(surface, handle.place,
                    unit(toPage.mapVector(side)) * view_.zoom().pixelsInDrawing(reach + 1));
  };
  switch (handle.kind) {
    case Kind::stretch:
      return surface.DrawRectangleOnPoint(at, {squareSize, squareSize});
    case Kind::move:
      arrow({1, 0});
      return arrow({0, 1});
    case Kind::lineSpacing:
    case Kind::letterSpacing:
      return arrow(handle.side);
    case Kind::inlet:
    case Kind::outlet:
      break;
  }
  const text::Layout& layout = *nodeOf(handle.frame).details->layout;
  const int index = nodeOf(handle.frame).details->frame;
  const bool isOutlet = handle.kind == Kind::outlet;
  // Frames count from 0: in a chain of three, the inlet of frame 0 and the outlet of frame 2 are
  // unlinked. Only such a last outlet can show the overflow.
  const bool isLinked = isOutlet ? index + 1 < int(layout.frames().size()) : index > 0;
  if (isOutlet && !isLinked && layout.overflows()) return drawOverflow(surface, at);
  surface.DrawRectangleOnPoint(at, {linkSize, linkSize});
  if (!isLinked) return;
  surface.PushBrushStyle({Tarmis::accent});
  surface.DrawRectangleOnPoint(at, {linkSize - 6, linkSize - 6});
  surface.PopBrushStyle();
}

void TextHandles::Draw(Tarmis::IDrawingSurface& surface) {
  isAsked_ = false;
  const Rect visible = surface.GetVisibleBounds();
  surface.PushBrushStyle({display::white});
  for (const TextHandle& handle : all()) {
    // Resting handles that shape the text are left out here, but all() still has them, so at()
    // finds them.
    const bool isSeen =
        (presence_ != Presence::resting && presence_ != Presence::off) || handle.links();
    if (isSeen && visible.contains(rounded(handle.place))) draw(surface, handle);
  }
  surface.PopBrushStyle();
}

}  // namespace tools
