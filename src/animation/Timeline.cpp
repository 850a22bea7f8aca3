#include "module/animation/Timeline.h"

#include "application/text/OnscreenText.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/operations/Behaviours.h"
#include "module/animation/AnimationCommands.h"
#include "module/animation/Player.h"
#include "module/animation/TimelineSelection.h"
#include "module/app/WVGApp.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/objectmanager/DrawingTree.h"
#include "module/states/TargetPicking.h"
#include "names/commands.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace animation {

namespace {

constexpr GUID framesMenu = "eafd2b71-10e5-46b0-9e61-13c425a05f19"_guid;
constexpr int scrollInterval = 50;
constexpr int nearMark = 4;
constexpr int border = 4;

/// Who turns to the timeline has written his text.
WVGDoc* documentToWorkIn() {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (document && OnscreenText::of(*document)) restartBaseState();
  return document;
}

}  // namespace

const MessageMap& Timeline::GetMessageMap() const {
  static const auto map =
      MessageMapOf<Timeline>(CWnd::GetMessageMap())
          .message(WM_PAINT, &Timeline::OnPaint)
          .message(WM_LBUTTONDOWN, &Timeline::OnPress)
          .message(WM_MOUSEMOVE, &Timeline::OnMouseMove)
          .message(WM_LBUTTONUP, &Timeline::OnRelease)
          .message(WM_CAPTURECHANGED, &Timeline::OnRelease)
          .message(WM_LBUTTONDBLCLK, &Timeline::OnDoubleClick)
          .message(WM_MOUSEWHEEL, &Timeline::OnWheel)
          .message(WM_MOUSEHWHEEL,
                   [](Timeline& timeline, WPARAM turn) {
                     timeline.scrollTo(timeline.firstFrame_ + timeline.rowsTurned(turn));
                   })
          .message(WM_TIMER, &Timeline::OnTimer)
          .message(WM_CONTEXTMENU, &Timeline::OnContextMenu);
  return map;
}

TimelineGrid Timeline::frames() const {
  TimelineGrid grid;
  grid.firstFrame = firstFrame_;
  grid.columnWidth = TimelineGrid::narrowest + TimelineGrid::narrowest * (100 - zoom_) / 100;
  const PixelRect client = GetClientRect();
  grid.size = {client.width(), client.height()};
  return grid;
}

TimelineGrid Timeline::grid() const {
  TimelineGrid grid = frames();
  if (!tree_) return grid;
  const PixelPoint shift = ScreenToClient(tree_->ClientToScreen({0, 0}));
  const int bottom = tree_->GetClientRect().height();
  for (int y = 0; y < bottom;) {
    const RowId row = tree_->HitTest({tree_->GetClientRect().width() / 2, y});
    if (row == topRow) {
      // The tree has a border.
      if (!grid.rows.empty() || y > border) break;
      ++y;
      continue;
    }
    const PixelRect place = tree_->GetRowRect(row);
    if (place.bottom <= y) break;
    // What is only said of an object has no time of its own.
    const bool isNode = DrawingTree::nodeOf(row) == row;
    grid.rows.push_back(
        {isNode ? row : document::noNode, place.top + shift.y, place.bottom + shift.y});
    y = place.bottom;
  }
  return grid;
}

void Timeline::scrollTo(int frame) {
  firstFrame_ = std::clamp(frame, 1, document::mostFrames);
  Invalidate();
  scrolled();
}

void Timeline::ensureVisible(int frame) {
  const TimelineGrid now = frames();
  if (frame < now.firstFrame) scrollTo(frame);
  if (frame > now.lastFrame()) scrollTo(frame - now.columns() + 1);
}

void Timeline::setZoom(int zoom) {
  zoom_ = std::clamp(zoom, 0, 100);
  Invalidate();
  scrolled();
}

void Timeline::showOnionSkin(bool on) {
  hasOnionSkin_ = on;
  useReach();
}

void Timeline::useReach() {
  Invalidate();
  WVGDoc* const document = GetActiveVGDoc();
  if (!document) return;
  document->SetShownFrames({document->GetActiveFrame(), hasOnionSkin_ ? reach_.before : 0,
                            hasOnionSkin_ ? reach_.behind : 0});
}

document::NodeId Timeline::nodeAt(PixelPoint place) const {
  const TimelineGrid now = grid();
  const TimelineGrid::Row* const row = now.rowAt(place.y);
  return row && !now.isOnRuler(place.y) && !now.isOnStrip(place.y) ? row->node : document::noNode;
}

void Timeline::OnPaint() {
  CPaintDC dc(*this);
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) return dc.FillSolidRect(GetClientRect(), surface::Palette::current().window);
  const document::Version& version = document->version();
  document::ShownFrames reach = reach_;
  reach.active = version.data().shownFrames.active;
  painter_.paint(dc, grid(), version, document->selection(), reach, hasOnionSkin_);
}

Timeline::Held Timeline::reachAt(const TimelineGrid& grid, PixelPoint place) const {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!hasOnionSkin_ || !document || place.y < TimelineGrid::rulerHeight - 2 * nearMark ||
      place.y >= TimelineGrid::rulerHeight)
    return Held::nothing;
  const int active = document->GetActiveFrame();
  const int left = grid.leftOf(std::max(active - reach_.before, 1));
  const int right = grid.leftOf(active + reach_.behind + 1);
  if (std::abs(place.x - left) <= nearMark) return Held::reachBefore;
  if (std::abs(place.x - right) <= nearMark) return Held::reachBehind;
  // Whoever takes the active frame between the marks goes to another one.
  const bool isActive = reach_.before > 0 && reach_.behind > 0 && grid.frameAt(place.x) == active;
  return left < place.x && place.x < right && !isActive ? Held::reachBoth : Held::nothing;
}

void Timeline::OnPress(WPARAM keys, LPARAM place) {
  WVGDoc* const document = documentToWorkIn();
  if (!document) return;
  stop(*document);
  const TimelineGrid now = grid();
  pointer_ = place.point();
  const int frame = now.frameAt(pointer_.x);
  heldFrame_ = frame;
  SetCapture();
  held_ = reachAt(now, pointer_);
  if (held_ != Held::nothing) return;
  held_ = Held::frame;
  const bool isControl = keys.number() & MK_CONTROL;
  const document::NodeId node = nodeAt(pointer_);
  if (node != document::noNode) {
    const document::Version& version = document->version();
    const auto meant = meantIn(version, *version.find(node), frame);
    if (GiveTarget(document->handle(meant.size() == 1 ? meant.front() : node))) return OnRelease();
  }
  // Who holds what is selected drags all of it.
  const bool isChosen = node != document::noNode && document->selection().size() > 1 &&
                        document->selection().contains(node) && !isControl &&
                        !isKeyFrame(document->version(), *document->version().find(node));
  if (isChosen) {
    document->SetActiveFrame(frame);
  } else {
    selectAt(*document, node, frame, isControl);
  }
  if (node == document::noNode || document->selection().isEmpty()) return;
  drag_ = std::make_unique<TimelineDrag>(*document, frame, isControl);
  if (drag_->isEmpty()) {
    drag_.reset();
  } else {
    held_ = Held::objects;
  }
}

void Timeline::dragTo(int frame) {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document || held_ == Held::nothing) return;
  const int active = document->GetActiveFrame();
  const int moved = frame - heldFrame_;
  switch (held_) {
    case Held::frame:
      document->SetActiveFrame(frame);
      break;
    case Held::objects:
      drag_->moveTo(frame);
      break;
    case Held::reachBefore:
      reach_.before = std::max(active - frame, 0);
      return useReach();
    case Held::reachBehind:
      reach_.behind = std::max(frame - active, 0);
      return useReach();
    default: {
      // Both marks keep their distance, around the active frame.
      const int room = std::max(active - 1 - reach_.before, 0);
      const int by = std::clamp(moved, -std::min(reach_.behind, room), reach_.before);
      reach_.before -= by;
      reach_.behind += by;
      heldFrame_ += by;
      return useReach();
    }
  }
  Invalidate();
}

void Timeline::OnMouseMove(WPARAM, LPARAM place) {
  pointer_ = place.point();
  const TimelineGrid now = frames();
  if (held_ == Held::nothing) {
    const Held under = reachAt(now, pointer_);
    return SetCursor(under == Held::nothing ? Cursor::arrow : Cursor::horizontal);
  }
  const bool isInside = pointer_.x >= 0 && pointer_.x < now.size.width;
  if (isInside) {
    KillTimer(scrollTimer);
    dragTo(now.frameAt(pointer_.x));
  } else if (g_pVGApp->GetAppPrefs().GetAutoPan()) {
    SetTimer(scrollTimer, scrollInterval);
  }
}

/// Beyond the edge the frames come towards the pointer.
void Timeline::OnTimer() {
  const int direction = pointer_.x < 0 ? -1 : 1;
  const TimelineGrid now = frames();
  const int edge = direction < 0 ? now.firstFrame - 1 : now.lastFrame() + 1;
  if (edge < 1 || edge > document::mostFrames) return;
  scrollTo(firstFrame_ + direction);
  dragTo(edge);
}

void Timeline::OnRelease() {
  if (held_ == Held::nothing) return;
  held_ = Held::nothing;
  KillTimer(scrollTimer);
  if (drag_) drag_->finish();
  drag_.reset();
  ReleaseCapture();
  if (WVGView* const view = GetActiveVGView()) view->SetFocus();
  Invalidate();
}

void Timeline::OnDoubleClick(WPARAM keys, LPARAM place) {
  OnPress(keys, place);
  OnRelease();
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  if (frames().isOnStrip(place.point().y)) {
    if (doesSomething(document->version(), document->GetActiveFrame()))
      return animation::frameActionsWanted().tell(*document);
    g_pVGApp->mainFrame()->PostMessage(WM_COMMAND, cmd::labelFrame);
    return;
  }
  if (nodeAt(place.point()) == document::noNode) return;
  const WSelectionInfo& selection = document->GetSelectionInfo();
  const UINT command = selection.CanDeleteKeyFrame()   ? cmd::deleteKeyFrame
                       : selection.CanInsertKeyFrame() ? cmd::insertKeyFrame
                                                       : 0;
  if (command != 0) g_pVGApp->mainFrame()->SendMessage(WM_COMMAND, command);
}

void Timeline::OnContextMenu(WPARAM, LPARAM screenPlace) {
  WVGDoc* const document = documentToWorkIn();
  if (!document) return;
  const PixelPoint place = ScreenToClient(screenPlace.point());
  const TimelineGrid now = grid();
  const bool isOnFrames = now.isOnRuler(place.y) || now.isOnStrip(place.y);
  const document::NodeId node = nodeAt(place);
  const document::Node* const object = document->version().find(node);
  const bool isChosen =
      object && std::ranges::any_of(wholeSequence(document->version(), *object),
                                    [&](auto id) { return document->selection().contains(id); });
  if (!isChosen || now.frameAt(place.x) != document->GetActiveFrame())
    selectAt(*document, node, now.frameAt(place.x), false);
  g_pVGApp->mainFrame()->showContextMenu(isOnFrames ? framesMenu : objectsMenu,
                                         screenPlace.point());
}

int Timeline::rowsTurned(WPARAM turn) {
  constexpr int notch = 120, rowsOfNotch = 3;
  turned_ += turn.high() * rowsOfNotch;
  const int rows = turned_ / notch;
  turned_ %= notch;
  return rows;
}

void Timeline::OnWheel(WPARAM turn) {
  const int rows = rowsTurned(turn);
  turn.low() & MK_SHIFT ? scrollTo(firstFrame_ - rows) : wheeled(-rows);
}

}  // namespace animation
