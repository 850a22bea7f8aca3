// The picture that a window shows, in pixels of the screen.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "base/Geometry.h"

namespace surface {

class Target;

/// Whether a picture has a layer for feedback above it. There, what is drawn by exclusive-or leaves
/// the picture below alone: the picture may be painted anew at any time, in any order, and drawing
/// the feedback a second time still removes it.
enum class Feedback { inThePicture, above };

/// A picture of pixels 0xAARRGGBB, premultiplied by alpha, from top to bottom without gaps. Copies
/// are handles to the same picture, so one that a context still draws on never goes away. For the
/// thread of the windows.
class Surface {
 public:
  /// No picture.
  Surface() = default;
  /// `size` counts pixels of the screen, and `scale` how many of them make one pixel of the desktop
  /// (1, 1.25, 1.5, 2), in which windows are measured. It begins black.
  explicit Surface(PixelSize size, double scale = 1, Feedback feedback = Feedback::inThePicture);

  PixelSize size() const;
  double scale() const;
  /// Keeps what has a place in the new size.
  void resize(PixelSize size, double scale);

  /// What is to be seen: the picture together with the feedback. Valid until the next resize().
  std::span<const std::uint32_t> pixels() const;

  /// Puts a part of the picture in place below the feedback. `pixels` has as many as `area`, row
  /// after row; what lies outside the picture is left out.
  void put(const PixelRect& area, std::span<const std::uint32_t> pixels);
  /// The same from a larger picture: `first` is the pixel for the corner of `area`, and the next row
  /// begins `stride` pixels after it.
  void put(const PixelRect& area, const std::uint32_t* first, std::size_t stride);
  /// The picture without the feedback.
  std::vector<std::uint32_t> picture(const PixelRect& area) const;
  /// Takes the feedback away, as when a window is painted anew and will draw its feedback again.
  void clearFeedback(const PixelRect& area);
  /// Moves what an area shows, feedback too, within that area. What comes free keeps its pixels.
  void scroll(const PixelRect& area, int dx, int dy);

  /// `listener` hears when the first pixel changes after takeChanges(): time to show the picture
  /// soon.
  void onChange(std::function<void()> listener);
  /// The areas that changed since the last call: a few hundred at most, close around what was
  /// drawn.
  std::vector<PixelRect> takeChanges();

  /// For the drawing inside this room; null without a picture.
  const std::shared_ptr<Target>& target() const { return target_; }

 private:
  std::shared_ptr<Target> target_;
};

}  // namespace surface
