// The right part of the timeline panel: the frames, beside the tree of the drawing whose rows it
// follows.
#pragma once

#include <memory>
#include <optional>

#include "com/Guid.h"
#include "module/animation/TimelineDrag.h"
#include "module/animation/TimelinePainter.h"
#include "windows/CWnd.h"
#include "windows/controls/CRowsCtrl.h"

namespace animation {

/// What the right button opens over an object.
constexpr GUID objectsMenu = "1f5bfedf-0a47-4582-ba5b-c394402dd04e"_guid;

class Timeline : public CWnd {
 public:
  /// Before the panel is shown. The tree lives as long as the timeline.
  void follow(const CRowsCtrl& tree) { tree_ = &tree; }

  int firstFrame() const { return firstFrame_; }
  void scrollTo(int frame);
  /// By as little as shows it.
  void ensureVisible(int frame);
  int columnsInSight() const { return frames().columns(); }
  /// From 0, the widest, to 100.
  void setZoom(int zoom);
  int zoom() const { return zoom_; }

  bool hasOnionSkin() const { return hasOnionSkin_; }
  void showOnionSkin(bool on);

  /// The object whose row lies at a place, and the frame there.
  document::NodeId nodeAt(PixelPoint place) const;
  /// Told when the user scrolls beyond the edge, turns the wheel (by rows) or has let go.
  std::function<void()> scrolled = [] {};
  std::function<void(int rows)> wheeled = [](int) {};

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  static constexpr int scrollTimer = 1;
  /// What the pointer drags.
  enum class Held { nothing, frame, objects, reachBefore, reachBehind, reachBoth };

  /// Without the rows, which are found one by one.
  TimelineGrid frames() const;
  TimelineGrid grid() const;
  void OnPaint();
  void OnPress(WPARAM keys, LPARAM place);
  void OnMouseMove(WPARAM keys, LPARAM place);
  void OnRelease();
  void OnDoubleClick(WPARAM keys, LPARAM place);
  void OnContextMenu(WPARAM window, LPARAM screenPlace);
  /// Touchpads turn by less than a row at a time.
  int rowsTurned(WPARAM turn);
  void OnWheel(WPARAM turn);
  void OnTimer();
  void dragTo(int frame);
  /// Nothing when the place is not on the marks of the onion skin.
  Held reachAt(const TimelineGrid& grid, PixelPoint place) const;
  void useReach();

  const CRowsCtrl* tree_ = nullptr;
  TimelinePainter painter_;
  int firstFrame_ = 1;
  int zoom_ = 0;
  bool hasOnionSkin_ = false;
  /// Kept while the onion skin is off.
  document::ShownFrames reach_{1, 1, 1};
  Held held_ = Held::nothing;
  int heldFrame_ = 1;
  PixelPoint pointer_;
  /// Of a wheel, and less than a row.
  int turned_ = 0;
  std::unique_ptr<TimelineDrag> drag_;
};

}  // namespace animation
