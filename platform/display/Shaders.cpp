#include "display/Shaders.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace display {
namespace {

using colour::Rgb;
using fills::LensKind;

unsigned toByte(double v) {
  return static_cast<unsigned>(std::clamp(v, 0.0, 255.0) + 0.5);
}

/// The parts of a pixel, with room between them to be mixed all at once.
using Parts = std::uint64_t;
constexpr Parts everySecond = 0x00FF00FF00FF00FF;

Parts partsOf(Pixel p) {
  return (Parts(p) | (Parts(p) << 24)) & everySecond;
}
Pixel pixelOf(Parts parts) {
  return static_cast<Pixel>(parts) | static_cast<Pixel>(parts >> 24);
}
/// By so many parts of 256 of the second one.
Parts mixed(Parts p, Parts q, unsigned share) {
  return ((p * (256 - share) + q * share + 0x0080008000800080) >> 8) & everySecond;
}

class HalftoneShader : public Shader {
 public:
  HalftoneShader(Paint tints, const fills::Halftoning& screen)
      : tints_(std::move(tints)), screen_(screen) {}

  void fill(int x, int y, int count, Pixel* pixels) const override {
    if (tints_.shader) {
      tints_.shader->fill(x, y, count, pixels);
    } else {
      std::fill_n(pixels, count, tints_.colour);
    }
    screen_.row(x, y, count, pixels);
  }
  std::size_t bytes() const override {
    return sizeof *this + (tints_.shader ? tints_.shader->bytes() : 0);
  }

 private:
  Paint tints_;
  fills::Halftoning screen_;
};

}  // namespace

Paint screened(Paint tints, const std::optional<fills::Halftoning>& screen) {
  if (!screen) return tints;
  return {clearPixel, std::make_shared<HalftoneShader>(std::move(tints), *screen)};
}

Pixel smoothPixel(const raster::Picture& picture, RealPoint place) {
  const int lastColumn = picture.width - 1;
  const int lastRow = picture.height - 1;
  // Counted from the middle of the first pixel, in parts of 256.
  const int u = int(std::clamp(place.x - 0.5, 0.0, double(lastColumn)) * 256 + 0.5);
  const int v = int(std::clamp(place.y - 0.5, 0.0, double(lastRow)) * 256 + 0.5);
  const int left = u >> 8;
  const int right = std::min(left + 1, lastColumn);
  const Pixel* const above = picture.row(v >> 8);
  const Pixel* const below = picture.row(std::min((v >> 8) + 1, lastRow));
  return pixelOf(mixed(mixed(partsOf(above[left]), partsOf(above[right]), u & 255),
                       mixed(partsOf(below[left]), partsOf(below[right]), u & 255), v & 255));
}

ImageShader::ImageShader(const raster::Image& image, const Rect& box, const Matrix& boxToPixels,
                         const colour::Conversion& colours, Smoothing smoothing) {
  // From the image's pixels, y down, to those of the drawing.
  const Matrix toBox{double(box.width()) / image.width(),
                     0,
                     double(box.left),
                     0,
                     -double(box.height()) / image.height(),
                     double(box.top)};
  const Matrix toPixels = then(toBox, boxToPixels);
  const double imagePixels = 1 / std::max(toPixels.meanScale(), 1e-9);
  const int halvings = std::clamp(int(std::floor(std::log2(imagePixels) + 0.25)), 0, 20);
  picture_ = image.picture(halvings, colours);
  toPicture_ =
      then(toPixels.inverted(), Matrix::scaling(double(picture_->width) / image.width(),
                                                double(picture_->height) / image.height()));
  isSmooth_ = smoothing == Smoothing::always ||
              (smoothing == Smoothing::unlessEnlarged && imagePixels > 0.5);
}

void ImageShader::fill(int x, int y, int count, Pixel* pixels) const {
  const int lastColumn = picture_->width - 1;
  const int lastRow = picture_->height - 1;
  if (!isSmooth_) {
    for (int i = 0; i < count; ++i) {
      const RealPoint p = toPicture_.map(RealPoint{x + i + 0.5, y + 0.5});
      pixels[i] = picture_->row(int(
          std::clamp(p.y, 0.0, double(lastRow))))[int(std::clamp(p.x, 0.0, double(lastColumn)))];
    }
    return;
  }
  if (toPicture_.b == 0 && toPicture_.d == 0 && toPicture_.a <= 0.5 && toPicture_.a > 0)
    return fillEnlarged(x, y, count, pixels);
  for (int i = 0; i < count; ++i) {
    pixels[i] = smoothPixel(*picture_, toPicture_.map(RealPoint{x + i + 0.5, y + 0.5}));
  }
}

/// Several pixels lie between the same two columns of the picture, and all between the same rows.
void ImageShader::fillEnlarged(int x, int y, int count, Pixel* pixels) const {
  const double lastColumn = picture_->width - 1, lastRow = picture_->height - 1;
  const int v =
      int(std::clamp(toPicture_.e * (y + 0.5) + toPicture_.f - 0.5, 0.0, lastRow) * 256 + 0.5);
  const Pixel* const above = picture_->row(v >> 8);
  const Pixel* const below = picture_->row(std::min((v >> 8) + 1, int(lastRow)));
  const auto columnAt = [&](int column) {
    return mixed(partsOf(above[column]), partsOf(below[column]), v & 255);
  };
  int left = -1;
  Parts from = 0, to = 0;
  for (int i = 0; i < count; ++i) {
    const double place = toPicture_.a * (x + i + 0.5) + toPicture_.c - 0.5;
    const int u = int(std::clamp(place, 0.0, lastColumn) * 256 + 0.5);
    if (u >> 8 != left) {
      left = u >> 8;
      from = columnAt(left);
      to = columnAt(std::min(left + 1, int(lastColumn)));
    }
    pixels[i] = pixelOf(mixed(from, to, u & 255));
  }
}

void TwoColourShader::fill(int x, int y, int count, Pixel* pixels) const {
  greys_->fill(x, y, count, pixels);
  for (int i = 0; i < count; ++i) {
    const unsigned alpha = pixels[i] >> 24;
    const unsigned light = std::min(pixels[i] & 255, alpha);
    Pixel mixed = alpha << 24;
    for (const int shift : {0, 8, 16}) {
      const unsigned sum =
          (black_ >> shift & 255) * (alpha - light) + (white_ >> shift & 255) * light;
      mixed |= (sum + 127) / 255 << shift;
    }
    pixels[i] = mixed;
  }
}

LevelShader::LevelShader(std::shared_ptr<const Shader> greys, double start, double end)
    : greys_(std::move(greys)),
      black_(toByte(255 * (1 - end))),
      white_(toByte(255 * (1 - start))) {}

void LevelShader::fill(int x, int y, int count, Pixel* pixels) const {
  greys_->fill(x, y, count, pixels);
  for (int i = 0; i < count; ++i) {
    const Pixel p = pixels[i];
    const unsigned grey = ((p >> 16 & 255) * 77 + (p >> 8 & 255) * 151 + (p & 255) * 28) >> 8;
    const unsigned alpha = (black_ * (255 - grey) + white_ * grey + 127) / 255;
    pixels[i] = alpha << 24;
  }
}

namespace {

/// Colours are changed one by one: what lies below is opaque nearly always.
class ColourLens : public Shader {
 public:
  ColourLens(const fills::Lens& lens, const colour::Conversion& colours)
      : kind_(lens.kind), rate_(std::clamp(lens.rate / 100, -1.0, 1.0)) {
    first_ = colours.rgb(lens.first);
    const auto row = [&](const colour::Colour& from, const colour::Colour& to,
                         fills::FountainBlend way) {
      fills::Fountain fountain;
      fountain.blend = way;
      fountain.stops = {{from, 0}, {to, 100}};
      return fills::colourRow(fountain, colours, 256);
    };
    if (kind_ == LensKind::mapColours) greys_ = row(lens.first, lens.second, lens.way);
    if (kind_ == LensKind::tintedGrey) {
      greys_ = row(lens.first, colour::Colour::white(), fills::FountainBlend::straight);
    }
    if (kind_ == LensKind::heatMap) {
      // From white and yellow over red to violet and blue: hot colours stand for dark ones.
      fills::Fountain heat;
      heat.blend = fills::FountainBlend::stops;
      heat.stops = {
          {colour::Colour::rgb(255, 255, 255), 0}, {colour::Colour::rgb(255, 255, 0), 20},
          {colour::Colour::rgb(255, 0, 0), 40},    {colour::Colour::rgb(160, 0, 160), 60},
          {colour::Colour::rgb(0, 0, 255), 80},    {colour::Colour::rgb(0, 255, 255), 100}};
      greys_ = fills::colourRow(heat, colours, 256);
    }
  }

  void fill(int, int, int count, Pixel* pixels) const override {
    for (int i = 0; i < count; ++i) {
      const unsigned alpha = alphaOf(pixels[i]);
      if (alpha == 0) continue;
      const auto part = [&](int shift) { return (pixels[i] >> shift & 255) * 255 / alpha; };
      const Rgb changed =
          change({std::uint8_t(part(16)), std::uint8_t(part(8)), std::uint8_t(part(0))});
      pixels[i] = pixel(changed.red, changed.green, changed.blue, alpha);
    }
  }
  std::size_t bytes() const override { return sizeof *this + greys_.size() * sizeof(Pixel); }

 private:
  Rgb change(Rgb c) const {
    const auto each = [&](auto&& f) {
      return Rgb{std::uint8_t(toByte(f(c.red, first_.red))),
                 std::uint8_t(toByte(f(c.green, first_.green))),
                 std::uint8_t(toByte(f(c.blue, first_.blue)))};
    };
    switch (kind_) {
      case LensKind::brighten:
        return each(
            [&](double v, double) { return rate_ >= 0 ? v + (255 - v) * rate_ : v * (1 + rate_); });
      case LensKind::addColour:
        return each([&](double v, double light) { return v + light * rate_; });
      case LensKind::limitColour:
        return each([&](double v, double most) { return v * (1 - rate_ + rate_ * most / 255); });
      case LensKind::invert:
        return each([](double v, double) { return 255 - v; });
      case LensKind::transparency:
        // The rate tells how much shows through.
        return each([&](double v, double film) { return film + (v - film) * rate_; });
      case LensKind::tintedGrey:
      case LensKind::mapColours:
      case LensKind::heatMap: {
        const unsigned grey = (c.red * 77 + c.green * 151 + c.blue * 28) >> 8;
        const unsigned turned = grey + (kind_ == LensKind::heatMap ? unsigned(rate_ * 255) : 0);
        const Pixel p = greys_[turned & 255];
        return {std::uint8_t(p >> 16), std::uint8_t(p >> 8), std::uint8_t(p)};
      }
      default:
        return c;
    }
  }

  LensKind kind_;
  double rate_;
  Rgb first_;
  std::vector<Pixel> greys_;
};

}  // namespace

std::shared_ptr<const Shader> lensShader(const fills::Lens& lens,
                                         const colour::Conversion& colours) {
  switch (lens.kind) {
    case LensKind::magnify:
    case LensKind::fishEye:
    case LensKind::wireframe:
      return nullptr;
    default:
      return std::make_shared<ColourLens>(lens, colours);
  }
}

}  // namespace display
