// A curve from dark to light over the histogram of a picture. The user drags its handles, adds some
// by clicks and drags them out again. Without a curve it shows the histogram alone.
#pragma once

#include <functional>
#include <vector>

#include "raster/Duotone.h"
#include "raster/Histogram.h"
#include "windows/CWnd.h"

namespace panels {

class CurveEditor : public CWnd {
 public:
  using Handles = std::vector<raster::Duotone::Handle>;
  /// What comes out for each level.
  using Levels = std::array<std::uint8_t, 256>;

  void setHistogram(const raster::Counts& counts);
  /// Null for none; it outlives the editor or is replaced. `levels` draws the line.
  void setCurve(Handles* curve, std::function<Levels(const Handles&)> levels,
                std::size_t mostHandles = 255);
  /// A line where the user has set a limit; below 0 for none.
  void setLimit(int level);

  std::function<void()> onChange;

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  PixelRect plot() const;
  PixelPoint placeOf(const raster::Duotone::Handle& handle) const;
  raster::Duotone::Handle handleAt(PixelPoint point) const;
  /// The handle that lies there, or all of them for none.
  std::size_t find(PixelPoint point) const;
  void move(const raster::Duotone::Handle& to);
  void removeChosen();
  void tell();
  void OnPaint();
  LRESULT OnPress(WPARAM keys, LPARAM point);
  LRESULT OnMouseMove(WPARAM keys, LPARAM point);
  LRESULT OnRelease();
  LRESULT OnKeyDown(WPARAM key);

  raster::Counts counts_{};
  Handles* curve_ = nullptr;
  std::function<Levels(const Handles&)> levels_;
  std::size_t mostHandles_ = 255;
  std::size_t chosen_ = 0;
  int limit_ = -1;
  bool isDragging_ = false;
};

}  // namespace panels
