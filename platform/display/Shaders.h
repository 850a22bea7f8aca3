// The shaders of fountains, tiles, images, transparencies and lenses.
#pragma once

#include "display/Scene.h"
#include "display/Shader.h"
#include "fills/Halftone.h"
#include "fills/Lens.h"
#include "fills/Shading.h"
#include "raster/Image.h"

namespace display {

/// Between the nearest four pixels of a picture; beyond its border that of the border.
Pixel smoothPixel(const raster::Picture& picture, RealPoint place);

/// Anything with a row() of its own, as the fills' shadings have.
template <class Shading>
class ShadingShader : public Shader {
 public:
  explicit ShadingShader(Shading shading) : shading_(std::move(shading)) {}
  void fill(int x, int y, int count, Pixel* pixels) const override {
    shading_.row(x, y, count, pixels);
  }
  std::size_t bytes() const override {
    if constexpr (requires { shading_.bytes(); }) return shading_.bytes();
    return sizeof *this;
  }

 private:
  Shading shading_;
};

/// The paint in the dots of a halftone screen; as it is where there is none.
Paint screened(Paint tints, const std::optional<fills::Halftoning>& screen);

/// An image that fills a box.
class ImageShader : public Shader {
 public:
  /// Whether its pixels run into each other, or are seen as they are.
  enum class Smoothing : std::uint8_t { never, unlessEnlarged, always };

  ImageShader(const raster::Image& image, const Rect& box, const Matrix& boxToPixels,
              const colour::Conversion& colours, Smoothing smoothing);
  void fill(int x, int y, int count, Pixel* pixels) const override;
  std::size_t bytes() const override { return sizeof *this; }

 private:
  void fillEnlarged(int x, int y, int count, Pixel* pixels) const;

  std::shared_ptr<const raster::Picture> picture_;
  Matrix toPicture_;
  bool isSmooth_;
};

/// Black, white and the greys between them in two other colours.
class TwoColourShader : public Shader {
 public:
  TwoColourShader(std::shared_ptr<const Shader> greys, Pixel black, Pixel white)
      : greys_(std::move(greys)), black_(black), white_(white) {}
  void fill(int x, int y, int count, Pixel* pixels) const override;
  std::size_t bytes() const override { return sizeof *this + greys_->bytes(); }

 private:
  std::shared_ptr<const Shader> greys_;
  Pixel black_;
  Pixel white_;
};

/// Turns greys into alpha: white covers. Where black does not let all through, `start` and `end`
/// tell how much shows through white and through black, from 0 to 1.
class LevelShader : public Shader {
 public:
  LevelShader(std::shared_ptr<const Shader> greys, double start, double end);
  void fill(int x, int y, int count, Pixel* pixels) const override;
  std::size_t bytes() const override { return sizeof *this + greys_->bytes(); }

 private:
  std::shared_ptr<const Shader> greys_;
  unsigned black_;
  unsigned white_;
};

/// Changes the colours below a lens. Null for lenses that show other things than colours.
std::shared_ptr<const Shader> lensShader(const fills::Lens& lens,
                                         const colour::Conversion& colours);

}  // namespace display
