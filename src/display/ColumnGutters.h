// The gaps between the columns of the text that is being edited, on the ruler along its lines. Each
// is dragged as a whole or by an edge; columns that are to be equal stay so.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "module/controls/RulerPainting.h"
#include "text/Attributes.h"
#include "windows/CWnd.h"

/// Where the columns of a frame lie on a ruler.
struct ShownColumns {
  /// As wide as they are laid out.
  text::Columns columns;
  /// In pixels of the parent, where the first one begins.
  double start = 0;
  /// Below 0 in a mirrored frame.
  double pixelsPerUnit = 1;
  bool isUpright = false;

  friend bool operator==(const ShownColumns&, const ShownColumns&) = default;
};

class ColumnGutters {
 public:
  using Apply = std::function<void(const text::Columns& columns)>;

  /// `leave` gives the keyboard back to the text when nothing has changed.
  ColumnGutters(CWnd& parent, Apply apply, std::function<void()> leave);
  ~ColumnGutters();

  /// `ruler` is its place in the parent. Without columns nothing is shown.
  void follow(ShownColumns shown, const PixelRect& ruler);
  /// Where they lie along the ruler, in pixels of the parent.
  const std::vector<CoveredPart>& places() const { return places_; }

 private:
  class Gutter;

  void place();

  CWnd& parent_;
  Apply apply_;
  std::function<void()> leave_;
  ShownColumns shown_;
  PixelRect ruler_;
  std::vector<std::unique_ptr<Gutter>> gutters_;
  std::vector<CoveredPart> places_;
  bool isDragged_ = false;
};
