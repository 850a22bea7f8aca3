// A few words beside the pointer, or beside something that is shown above the drawing.
#pragma once

#include <string>
#include <string_view>

#include "application/transient/DrawingSurface.h"

class WZoomManager;

namespace Tarmis {

/// White on the accent, with as many pixels to the desktop's as the view has.
CBitmap tipPicture(std::string_view text, double scale);

/// Tips stand in a column at the lower right of their place, and on its other side where the view
/// ends. They stay in sight even if the place does not.
class CSnapTip {
 public:
  /// Without a text nothing is shown.
  void SetText(std::string text);
  const std::string& text() const { return text_; }
  /// Behind another tip of the same place, which must outlive the drawing; first without one.
  void SetPosition(const CSnapTip* neighbour) { neighbour_ = neighbour; }

  /// In pixels of the view.
  PixelRect GetBounds(const WZoomManager& zoom, Point anchor) const;
  void Draw(IDrawingSurface& surface, const WZoomManager& zoom, Point anchor) const;

 private:
  const CBitmap& picture(double scale) const;
  /// How much of the column this tip and those before it take.
  int depth(double scale) const;

  std::string text_;
  const CSnapTip* neighbour_ = nullptr;
  /// Made when it is first needed, for one scale.
  mutable CBitmap picture_;
  mutable double scale_ = 0;
};

}  // namespace Tarmis
