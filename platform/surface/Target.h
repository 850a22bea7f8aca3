// The pixels behind a Surface, and the operations on them that everything is drawn with.
#pragma once

#include <functional>

#include "surface/Changes.h"
#include "surface/Mix.h"
#include "surface/Surface.h"

namespace surface {

class Stencil;

/// Two layers are kept: what is to be seen, and the feedback in it. The picture alone is one
/// exclusive-or the other, so that showing a window never has to put anything together.
class Target {
 public:
  Target(PixelSize size, double scale, Feedback feedback);

  PixelSize size() const { return size_; }
  PixelRect bounds() const { return {0, 0, size_.width, size_.height}; }
  double scale() const { return scale_; }
  void resize(PixelSize size, double scale);

  std::span<const std::uint32_t> seen() const { return seen_; }
  std::uint32_t* row(int y) { return seen_.data() + std::size_t(y) * size_.width; }
  const std::uint32_t* row(int y) const { return seen_.data() + std::size_t(y) * size_.width; }
  /// One row of the feedback; null where it lies in the picture.
  std::uint32_t* feedbackRow(int y) {
    return feedback_.empty() ? nullptr : feedback_.data() + std::size_t(y) * size_.width;
  }

  // All areas and pixels must lie within the bounds.
  void fill(const PixelRect& area, Mix mix);
  void fill(const Stencil& stencil, const PixelRect& area, Mix mix);
  /// Takes the feedback out of what is seen, or puts it back.
  void toggleFeedback(const PixelRect& area);
  void clearFeedback(const PixelRect& area);
  void scroll(const PixelRect& area, int dx, int dy);

  void changed(const PixelRect& area);
  std::vector<PixelRect> takeChanges() { return changes_.take(); }
  void onChange(std::function<void()> listener) { listener_ = std::move(listener); }

 private:
  PixelSize size_;
  double scale_;
  std::vector<std::uint32_t> seen_;
  std::vector<std::uint32_t> feedback_;
  Changes changes_;
  std::function<void()> listener_;
};

}  // namespace surface
