// A frame with handles by which what lies in it is stretched, turned and skewed.
#pragma once

#include "application/transient/TransientObject.h"
#include "windows/CWnd.h"

class CZozivorView;

namespace tools {

/// Handles run around the box from its lower left corner, counter-clockwise.
enum class Handle {
  none,
  bottomLeft,
  bottom,
  bottomRight,
  right,
  topRight,
  top,
  topLeft,
  left,
  centre,  ///< Around which things turn
  turn     ///< Above the box
};

constexpr bool isCorner(Handle handle) {
  return handle >= Handle::bottomLeft && handle <= Handle::left && int(handle) % 2 == 1;
}

class HandleBox : public Tarmis::CBaseTransientObject {
 public:
  /// What the handles do.
  enum class Mode { stretch, turn };

  explicit HandleBox(CZozivorView& view) : view_(view) {}

  bool isEmpty() const { return box_.isEmpty(); }
  const Rect& box() const { return box_; }
  /// The centre moves into the middle.
  void setBox(const Rect& box);
  Mode mode() const { return mode_; }
  void setMode(Mode mode);

  Handle handleAt(PixelPoint place) const;
  /// Where a handle lies in the drawing.
  RealPoint placeOf(Handle handle) const;
  /// The place of a handle, or the middle, that is nearest.
  RealPoint nearestHandle(RealPoint to) const;
  Cursor cursorFor(Handle handle) const;

  /// The point around which things turn: the middle, until the user moves it.
  RealPoint centre() const { return centre_; }
  void moveCentre(RealPoint centre);

  void Draw(Tarmis::IDrawingSurface& surface) override;

 protected:
  CZozivorView& view() const { return view_; }

 private:
  PixelPoint pixelOf(Handle handle) const;

  CZozivorView& view_;
  Rect box_;
  RealPoint centre_;
  Mode mode_ = Mode::stretch;
};

}  // namespace tools
