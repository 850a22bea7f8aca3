// Where a view looks: how large it shows the drawing and which part of it. It converts between the
// drawing (document units, y up) and the view (pixels of the desktop, y down).
//
// On the screen the drawing always lies at whole pixels, so that a picture that was drawn once can
// be moved.
#pragma once

#include <optional>
#include <vector>

#include "base/Event.h"
#include "base/Geometry.h"

class WZoomManager {
 public:
  static constexpr double smallestPercent = 0.05;
  static constexpr double largestPercent = 1000000;

  /// Told after every change of what the view shows.
  Event<> changed;

  /// `scale` is how many pixels of the screen make one of the desktop. The middle stays in place.
  void resize(PixelSize size, double scale);
  PixelSize size() const { return size_; }
  double scale() const { return scale_; }
  /// The same in pixels of the screen.
  PixelSize screenSize() const {
    return {int(std::lround(size_.width * scale_)), int(std::lround(size_.height * scale_))};
  }

  /// What "the whole page" means.
  void setPage(const Rect& page) { page_ = page; }
  const Rect& page() const { return page_; }

  double GetCurrentZoomPercent() const;
  Rect GetCurrentZoomRect() const;

  /// Shows the whole page with some room around it.
  void ResetZoom();
  /// After the view has got another size: a view that showed the page as a whole still does.
  void RecalcZoomOnResize();
  /// Fills the view with an area.
  void ZoomToRect(const Rect& area);
  /// Shows the drawing larger or smaller while a place of the view keeps what it shows.
  void zoomTo(double percent, PixelPoint fixed);
  void zoomTo(double percent);
  /// The same by a factor, for the many small steps of a wheel: those about one place count as one
  /// step, and the place does not drift.
  void zoomGradually(double factor, PixelPoint fixed);
  /// Back to how it was before the last step.
  void ZoomOut();

  /// Moves the drawing in the view.
  void ScrollView(int dx, int dy);
  /// All places are counted from another origin from now on; what the view shows stays.
  void countFrom(Point origin);
  /// Brings a place of the drawing into the middle.
  void centreOn(RealPoint place);
  /// Moves no further than it takes to show an area with some room around it; of one that is too
  /// large the upper left corner. False when it was in sight.
  bool scrollIntoView(const Rect& area);
  /// The place of the drawing that lies in the middle.
  RealPoint middle() const;

  PixelPoint toPixels(Point point) const;
  RealPoint toExactPixels(RealPoint point) const;
  Point toDrawing(PixelPoint point) const;
  Rect toDrawing(const PixelRect& rect) const;
  /// A number of pixels as a length in the drawing.
  double pixelsInDrawing(double pixels) const { return pixels * scale_ / zoom_; }

  /// From the drawing to pixels of the screen.
  Matrix toScreen() const { return {zoom_, 0, origin_.x, 0, -zoom_, origin_.y}; }

 private:
  struct Step {
    double zoom;
    RealPoint middle;
  };

  struct Anchor {
    PixelPoint pixel;
    RealPoint place;
  };

  Anchor anchorAt(PixelPoint pixel) const;
  void zoomAbout(double percent, Anchor anchor);
  double zoomAt(double percent) const;
  void set(double zoom, RealPoint middle);
  void rememberStep();

  PixelSize size_;
  double scale_ = 1;
  Rect page_{0, 0, 0, 0};
  /// Pixels of the screen to one document unit.
  double zoom_ = 96.0 / unitsPerInch;
  /// Where the drawing's origin lies, in whole pixels of the screen.
  RealPoint origin_;
  bool showsWholePage_ = true;
  std::vector<Step> earlier_;
  /// Of gradual zooming, until the view changes in another way.
  std::optional<Anchor> anchor_;
};
