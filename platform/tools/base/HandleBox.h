// A frame with handles by which what lies in it is stretched, turned and skewed. It lies on a
// drawing plane, and stands a little apart, so that the corners of what it holds can be seized.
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
  turn,    ///< Above the box
  middle   ///< By which things are moved
};

constexpr bool isCorner(Handle handle) {
  return handle >= Handle::bottomLeft && handle <= Handle::left && int(handle) % 2 == 1;
}

class HandleBox : public Tarmis::CBaseTransientObject {
 public:
  /// What the handles do.
  enum class Mode { stretch, turn };
  /// What it holds; handles look different for each.
  enum class Holds { objects, members, symbols, locked };

  struct Abilities {
    bool moves = true;
    bool turns = true;
    bool skews = true;
  };

  explicit HandleBox(CZozivorView& view) : view_(view) {}

  bool isEmpty() const { return box_.isEmpty(); }
  /// Lying flat: plane() brings it onto the page.
  const Rect& box() const { return box_; }
  const Matrix& plane() const { return plane_; }
  /// The centre moves into the middle.
  void setBox(const Rect& box, const Matrix& plane);
  void setContents(Holds holds, Abilities abilities);
  Holds holds() const { return holds_; }
  Mode mode() const { return abilities_.turns ? mode_ : Mode::stretch; }
  void setMode(Mode mode);

  /// `reach` is how many pixels one may miss it by.
  virtual Handle handleAt(PixelPoint place, int reach = 5) const;
  /// The place of the box that a handle stands for, lying flat and on the page.
  RealPoint flatPlaceOf(Handle handle) const;
  RealPoint placeOf(Handle handle) const { return plane_.map(flatPlaceOf(handle)); }
  /// Where it is seen.
  RealPoint shownAt(Handle handle) const;
  /// The place of a handle, or the middle, that is nearest.
  RealPoint nearestHandle(RealPoint to) const;
  Cursor cursorFor(Handle handle) const;

  /// The point of the page around which things turn: the middle, until the user moves it.
  RealPoint centre() const { return centre_; }
  void moveCentre(RealPoint centre);

  void Draw(Tarmis::IDrawingSurface& surface) override;

 protected:
  CZozivorView& view() const { return view_; }
  /// What was asked for, whether or not its contents can be turned.
  bool isTurning() const { return mode_ == Mode::turn; }
  bool isNear(RealPoint place, PixelPoint pixel, int reach) const;
  /// The place nearest to another one where the hand can take hold of what the box holds.
  virtual RealPoint nearestHold(RealPoint to) const { return nearestHandle(to); }
  /// An arrow with two heads that runs along a direction, bent away from `outwards` if there is
  /// one.
  void drawArrow(Tarmis::IDrawingSurface& surface, RealPoint at, RealPoint along,
                 RealPoint outwards = {}) const;
  void drawCentre(Tarmis::IDrawingSurface& surface) const;

 private:
  bool has(Handle handle) const;
  void drawHandle(Tarmis::IDrawingSurface& surface, Handle handle) const;
  void drawLock(Tarmis::IDrawingSurface& surface, RealPoint at) const;

  CZozivorView& view_;
  Rect box_;
  Matrix plane_;
  RealPoint centre_;
  Mode mode_ = Mode::stretch;
  Holds holds_ = Holds::objects;
  Abilities abilities_;
};

}  // namespace tools
