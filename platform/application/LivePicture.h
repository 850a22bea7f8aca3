// The picture of a drawing in a window. Threads draw it in the background, and the window is
// painted again wherever they have finished a part.
#pragma once

#include <memory>
#include <span>

#include "display/Renderer.h"
#include "windows/PaintDC.h"

class LivePicture {
 public:
  /// Comes to the window when there is more to see; it calls paintFinished() then.
  static constexpr UINT ready = WM_USER + 0x70;

  LivePicture();
  ~LivePicture();

  /// Once the window is made.
  void setWindow(CWnd& window);
  display::Renderer* operator->() const { return renderer_.get(); }

  void paintFinished();
  /// Parts in pixels of the screen, in the colours that the screen is to show. `stride` pixels lie
  /// between the beginnings of two rows.
  using See =
      std::function<void(const PixelRect& part, const display::Pixel* first, std::size_t stride)>;
  void read(std::span<const PixelRect> parts, const See& see) const;
  /// Brings the invalid part to the window, as far as it is drawn.
  void paint(const CPaintDC& dc) const;

  /// Part of a window in pixels of the screen.
  static PixelRect onScreen(const PixelRect& part, double scale);

 private:
  struct Finished;

  CWnd* window_ = nullptr;
  /// Shared with the drawing threads, which may finish a part while the window ends.
  std::shared_ptr<Finished> finished_;
  std::unique_ptr<display::Renderer> renderer_;
};
