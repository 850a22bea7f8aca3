// The frame around what is selected, with the handles by which it is stretched, turned and skewed.
#pragma once

#include <array>

#include "application/transient/TransientObject.h"
#include "base/Event.h"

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
  centre,  ///< Around which the selection turns
  turn     ///< Above the box
};

constexpr bool isCorner(Handle handle) {
  return handle >= Handle::bottomLeft && handle <= Handle::left && int(handle) % 2 == 1;
}

/// Follows the selection of the view's document for as long as it lives.
class SelectionBox : public Tarmis::CBaseTransientObject {
 public:
  /// What the handles do. A click on a selected object changes it.
  enum class Mode { stretch, turn };

  explicit SelectionBox(CZozivorView& view);
  ~SelectionBox() override;

  bool isEmpty() const { return box_.isEmpty(); }
  const Rect& box() const { return box_; }
  Mode mode() const { return mode_; }
  void setMode(Mode mode);

  Handle handleAt(PixelPoint place) const;
  /// Where a handle lies in the drawing.
  RealPoint placeOf(Handle handle) const;

  /// The point around which the selection turns: its middle, until the user moves it.
  RealPoint centre() const { return centre_; }
  void moveCentre(RealPoint centre);

  /// Shows the selected objects as they would be after a transformation.
  void preview(const Matrix& change);
  void endPreview() { preview({}); }

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  void refresh();
  PixelPoint pixelOf(Handle handle) const;
  void drawHandles(Tarmis::IDrawingSurface& surface) const;
  void drawObjects(Tarmis::IDrawingSurface& surface) const;

  CZozivorView& view_;
  Rect box_;
  RealPoint centre_;
  Mode mode_ = Mode::stretch;
  Matrix change_;
  Subscription selectionChanged_;
  Subscription documentChanged_;
};

}  // namespace tools
