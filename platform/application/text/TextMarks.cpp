#include "application/text/TextMarks.h"

#include <algorithm>
#include <cstdlib>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/text/LinkMarkers.h"
#include "application/text/TextPreferences.h"
#include "application/text/UnseenMarks.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/Reach.h"
#include "document/TextEdges.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "geometry/Bounds.h"
#include "text/Layout.h"

using document::Node;

namespace {

constexpr display::Pixel frameColour = display::pixel(0x80, 0x88, 0x90, 170);
constexpr display::Pixel overflowColour = display::pixel(0xD0, 0x30, 0x30);
// In pixels.
constexpr double besideText = 9;
constexpr int overflowSize = 10;
constexpr double smallestMarked = 7;
constexpr double smallestFramed = 8;

Event<>& shownAnew() {
  static Event<> event;
  return event;
}

bool isFramed(const Node* node) {
  return node && node->pathType == document::PathType::paragraphText && isText(*node);
}

bool isTooFull(const Node& frame) {
  const text::Layout& layout = *frame.details->layout;
  return frame.details->frame + 1 == int(layout.frames().size()) && layout.overflows();
}

/// Those of selected texts always are.
bool isOutlined(const CZozivorView& view, const Node& frame, bool isSelected) {
  const Rect& box = view.GetDocument()->version().box(frame);
  const bool isSmall =
      double(box.width() + box.height()) < view.zoom().pixelsInDrawing(smallestFramed);
  return isSelected || (!isSmall && textPreferences().GetShowTextFramesOption());
}

/// Unless the tool in use shows the plus among its handles.
bool hasPlus(const CZozivorView& view, const Node& frame) {
  const document::Selection& selected = view.GetDocument()->selection();
  const bool hasHandles = selected.size() == 1 && selected.contains(frame.id);
  return isTooFull(frame) && !hasHandles;
}

bool arePagesOther(const document::Version& before, const document::Version& after) {
  if (before.data().activePage != after.data().activePage) return true;
  const document::FacingPage was = besideActivePage(before), is = besideActivePage(after);
  return !was.page != !is.page ||
         (is.page && (was.page->id != is.page->id || was.distance != is.distance));
}

Point placeOfPlus(const CZozivorView& view, const Node& frame) {
  return rounded(placeAtText(frame, view.zoom(), outletOf(frame)));
}

}  // namespace

void drawOverflow(Tarmis::IDrawingSurface& surface, Point at) {
  surface.PushPenStyle({.colour = overflowColour});
  surface.PushBrushStyle({overflowColour});
  surface.DrawRectangleOnPoint(at, {overflowSize, overflowSize});
  surface.PopBrushStyle();
  surface.PushPenStyle({.colour = display::white});
  surface.DrawRectangleOnPoint(at, {overflowSize - 4, 0});
  surface.DrawRectangleOnPoint(at, {0, overflowSize - 4});
  surface.PopPenStyle();
  surface.PopPenStyle();
}

Rect boxOfText(const Node& text) {
  if (text.details->bends) return geometry::bounds(*text.path);
  const text::Frame& frame = frameOf(text);
  if (frame.kind == text::Frame::Kind::box || frame.kind == text::Frame::Kind::shape) {
    return {std::min(0, frame.slant), 0, frame.width + std::max(0, frame.slant), -frame.height};
  }
  const Rect ink = text.details->layout->inkBox(text.details->frame);
  return ink.isEmpty() && frame.path ? frame.path->pointBox() : ink;
}

RealPoint outletOf(const Node& text) {
  return text.details->layout->story()->isVertical() ? RealPoint{-1, 0} : RealPoint{0, -1};
}

RealPoint placeAtText(const Node& text, const WZoomManager& zoom, RealPoint side,
                      RealPoint pixelsFarther) {
  const Rect box = boxOfText(text);
  const Matrix& toPage = text.transformation;
  const auto pixels = [&](RealPoint axis, double count) {
    const RealPoint way = toPage.mapVector(axis);
    return length(way) > 0 ? way * (zoom.pixelsInDrawing(count) / length(way)) : RealPoint{};
  };
  const RealPoint edge{side.x * double(box.width()) / 2, side.y * double(box.height()) / 2};
  return toPage.map(box.centre() + edge) + pixels({1, 0}, side.x * besideText + pixelsFarther.x) +
         pixels({0, 1}, side.y * besideText + pixelsFarther.y);
}

WNodeHandle overflowAt(const CZozivorView& view, PixelPoint place) {
  constexpr int reach = overflowSize / 2 + 1;
  CZozivorDoc& document = *view.GetDocument();
  const document::Version& version = document.version();
  const Node* const page = version.find(version.data().activePage);
  if (!page) return {};
  const Point at = view.zoom().toDrawing(place);
  const double around = view.zoom().pixelsInDrawing(besideText + 2 * reach);
  for (const Node* const frame : version.drawn(*page, Rect::between(at, at).grown(around))) {
    if (!isFramed(frame) || !hasPlus(view, *frame) ||
        !isFree(version, *frame, document::toClick | document::toChange))
      continue;
    const PixelPoint plus = view.zoom().toPixels(placeOfPlus(view, *frame));
    if (std::abs(plus.x - place.x) > reach || std::abs(plus.y - place.y) > reach) continue;
    const bool isSelected =
        std::ranges::any_of(document.selection().ids(), [&](document::NodeId id) {
          const Node* const other = version.find(id);
          return isFramed(other) && other->details->layout == frame->details->layout;
        });
    if (isOutlined(view, *frame, isSelected)) return document.handle(*frame);
  }
  return {};
}

TextMarks::TextMarks(CZozivorView& view) : view_(view), before_(std::in_place) {
  CZozivorDoc& document = *view.GetDocument();
  // A macro may change the drawing thousands of times before somebody looks.
  changed_ = document.changed.listen([this](const ZAdadTransDoc::Changed& change) {
    if (before_) return;
    before_ = change.before;
    view_.PostMessage(Tarmis::WM_UPDATE_FEEDBACK);
  });
  selectionChanged_ = document.selectionChanged.listen([this] {
    if (!frames_.empty()) update();
  });
  shownAnew_ = shownAnew().listen([this] { update(); });
  view.GetTransientObjectMgr().AddObject(*this);
  update();
}

TextMarks::~TextMarks() {
  view_.GetTransientObjectMgr().RemoveObject(*this);
}

void TextMarks::showAnew() {
  shownAnew().tell();
}

void TextMarks::update() {
  changed();
  view_.GetTransientObjectMgr().UpdateObjects();
}

bool TextMarks::IsDirty() const {
  return follow() || CBaseTransientObject::IsDirty();
}

bool TextMarks::follow() const {
  const CZozivorDoc* const document = view_.GetDocument();
  if (!before_ || !document) return false;
  const document::Version before = *std::exchange(before_, std::nullopt);
  const document::Version& after = document->version();
  bool isOther = textPreferences().GetDisplayNonPrintingChars() ||
                 (!frames_.empty() && arePagesOther(before, after));
  for (const auto [was, is] : diff(before, after)) {
    if (!isFramed(was) && !isFramed(is)) {
      // A layer or a group may have been hidden with the frames in it.
      isOther = isOther || (!frames_.empty() && was && is && was->flags != is->flags);
      continue;
    }
    if (isFramed(is))
      frames_.insert(is->id);
    else
      frames_.erase(was->id);
    isOther = isOther || !isFramed(was) || !isFramed(is) || hasMoved(was, *is) ||
              was->path != is->path || was->flags != is->flags || isTooFull(*was) != isTooFull(*is);
  }
  return isOther;
}

void TextMarks::Draw(Tarmis::IDrawingSurface& surface) {
  const CZozivorDoc* const document = view_.GetDocument();
  if (!document) return;
  follow();
  const document::Version& version = document->version();

  std::vector<WNodeHandle> selected;
  std::set<const text::Layout*> stories;
  for (const document::NodeId id : frames_) {
    const Node* const frame = version.find(id);
    if (!isFramed(frame) || !document->selection().contains(id)) continue;
    if (stories.insert(frame->details->layout.get()).second)
      selected.push_back(document->handle(id));
  }

  drawPage(surface, version, stories);
  if (const document::FacingPage other = besideActivePage(version); other.page) {
    surface.PushOffset({other.distance, 0});
    drawPage(surface, version.atPage(*other.page), stories);
    surface.PopOffset();
  }

  if (!textPreferences().GetShowFrameLinking()) return;
  for (const WNodeHandle& text : selected) {
    for (const LinkMarker& marker : BuildFrameLinkMarkers(text))
      DrawFrameLinkMarker(surface, view_.zoom(), marker);
  }
}

void TextMarks::drawPage(Tarmis::IDrawingSurface& surface, const document::Version& version,
                         const std::set<const text::Layout*>& selected) const {
  const Rect visible = surface.GetVisibleBounds();
  for (const document::NodeId id : frames_) {
    const Node* const frame = version.find(id);
    if (!isFramed(frame) || !version.box(*frame).touches(visible)) continue;
    const bool isSelected = selected.contains(frame->details->layout.get());
    if (!isOutlined(view_, *frame, isSelected)) continue;
    if (!isFree(version, *frame, document::toSee)) continue;
    surface.PushPenStyle({.colour = isSelected ? Tarmis::accent : frameColour, .dotted = true});
    surface.DrawCurve(document::outlineWithColumns(*frame));
    surface.PopPenStyle();
    if (hasPlus(view_, *frame)) drawOverflow(surface, placeOfPlus(view_, *frame));
  }
  if (textPreferences().GetDisplayNonPrintingChars()) drawUnseen(surface, version);
}

void TextMarks::drawUnseen(Tarmis::IDrawingSurface& surface,
                           const document::Version& version) const {
  const Node* const page = version.find(version.data().activePage);
  if (!page) return;
  const double smallest = view_.zoom().pixelsInDrawing(smallestMarked);
  for (const Node* object : version.drawn(*page, surface.GetVisibleBounds())) {
    // Bent letters have left the places between them.
    if (!isText(*object) || object->details->bends) continue;
    surface.DrawCurve(unseenMarksOf(*object, textPreferences(), smallest));
  }
}
