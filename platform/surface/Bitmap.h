// A picture in memory, to draw on and to copy from.
#pragma once

#include <cstdint>
#include <span>

#include "surface/Surface.h"

/// A handle: copies show the same picture, and the last one frees it.
class CBitmap {
 public:
  /// None.
  CBitmap() = default;
  /// A black picture, measured in pixels of the desktop. CDC::CreateCompatibleBitmap gives one with
  /// the scale of a window. None where the size is out of reason.
  explicit CBitmap(PixelSize size, double scale = 1);
  /// A picture from pixels 0xAARRGGBB, premultiplied by alpha, row after row from the top.
  CBitmap(PixelSize size, std::span<const std::uint32_t> pixels);

  explicit operator bool() const { return !picture_.size().isEmpty(); }
  PixelSize size() const;

  surface::Surface& picture() { return picture_; }
  const surface::Surface& picture() const { return picture_; }

 private:
  surface::Surface picture_;
};

using HBITMAP = CBitmap;
