#include "filters/foreign/Tracing.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <numeric>
#include <optional>
#include <thread>
#include <vector>

#include "base/Files.h"
#include "base/Threads.h"
#include "filters/foreign/apart/Child.h"
#include "raster/Bits.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "raster/Palettes.h"

namespace foreign {

namespace {

using raster::Image;
using raster::Rgb;

constexpr std::uint64_t mostBytes = std::uint64_t(1) << 30;
/// For the tracer: no corner is left.
constexpr double roundest = 1.334;

/// An open file that other processes may be given.
class OpenFile {
 public:
  OpenFile(const std::filesystem::path& path, int mode) : file_(::open(path.c_str(), mode)) {}
  ~OpenFile() {
    if (file_ >= 0) ::close(file_);
  }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  bool isOpen() const { return file_ >= 0; }
  int get() const { return file_; }

 private:
  int file_;
};

std::string hex(Rgb colour) {
  constexpr char digits[] = "0123456789abcdef";
  std::string text = "#";
  for (const int part : {colour.red, colour.green, colour.blue}) {
    text += digits[part / 16];
    text += digits[part % 16];
  }
  return text;
}

int lightness(Rgb colour) {
  return 3 * colour.red + 6 * colour.green + colour.blue;
}

/// Bright yellow is as light as paper, and none.
bool isPaper(Rgb colour) {
  return lightness(colour) >= 10 * 230 && colour.blue >= 180;
}

/// From one pixel to the next that way, in red, green and blue.
struct Change {
  int red, green, blue;

  int operator*(const Change& other) const {
    return red * other.red + green * other.green + blue * other.blue;
  }
};

Change change(const std::uint8_t* from, const std::uint8_t* to) {
  return {to[2] - from[2], to[1] - from[1], to[0] - from[0]};
}

/// Whether a pixel is a mixture of its neighbours, as in soft edges. Shades change less from pixel
/// to pixel, and stripes don't change inside.
bool isMixed(const Image& rgb, PixelPoint at, PixelPoint step) {
  if (!rgb.area().contains({at.x - step.x, at.y - step.y}) ||
      !rgb.area().contains({at.x + step.x, at.y + step.y}))
    return false;
  constexpr int least = 24 * 24;
  const std::uint8_t* const pixel = rgb.row(at.y) + 3 * at.x;
  const Change in = change(rgb.row(at.y - step.y) + 3 * (at.x - step.x), pixel);
  if (in * in < least) return false;
  const Change out = change(pixel, rgb.row(at.y + step.y) + 3 * (at.x + step.x));
  return out * out >= least && in * out > 0.9 * std::sqrt(double(in * in) * (out * out));
}

/// How many pixels of a soft edge lie that way; none where it doesn't end.
std::optional<int> edgeBeside(const Image& rgb, PixelPoint at, PixelPoint step) {
  constexpr int widest = 8;
  for (int i = 0; i < widest; ++i) {
    at = {at.x + step.x, at.y + step.y};
    if (!isMixed(rgb, at, step)) return i;
  }
  return std::nullopt;
}

/// The way across a soft edge, and how many steps it is to either side.
struct Edge {
  PixelPoint step;
  int ahead, behind;
};

/// Where the edge is narrowest: not along a thin line.
std::optional<Edge> edgeAt(const Image& rgb, PixelPoint at) {
  std::optional<Edge> edge;
  for (const PixelPoint step : {PixelPoint{1, 0}, {0, 1}, {1, 1}, {1, -1}}) {
    if (!isMixed(rgb, at, step)) continue;
    const auto ahead = edgeBeside(rgb, at, step);
    const auto behind = edgeBeside(rgb, at, {-step.x, -step.y});
    if (ahead && behind && (!edge || *ahead + *behind + 2 < edge->ahead + edge->behind))
      edge = {step, *ahead + 1, *behind + 1};
  }
  return edge;
}

double distance(Rgb a, Rgb b) {
  return std::hypot(a.red - b.red, a.green - b.green, a.blue - b.blue);
}

/// The colour of a pixel. In a soft edge, where that is no mixture of both sides, it is one of
/// theirs.
std::uint8_t unmixed(const Image& reduced, const Image& rgb, PixelPoint at) {
  const std::uint8_t own = reduced.row(at.y)[at.x];
  const auto edge = edgeAt(rgb, at);
  if (!edge) return own;
  const auto colourAt = [&](int steps) {
    const PixelPoint there{at.x + steps * edge->step.x, at.y + steps * edge->step.y};
    return rgb.area().contains(there) ? reduced.row(there.y)[there.x] : own;
  };
  const std::uint8_t a = colourAt(edge->ahead), b = colourAt(-edge->behind);
  const auto& colours = reduced.palette()->colours();
  const double throughOwn = distance(colours[a], colours[own]) + distance(colours[own], colours[b]);
  if (throughOwn < 1.01 * distance(colours[a], colours[b])) return own;
  // Thin lines would break where they lie between two rows of pixels.
  const bool isLineA = colourAt(edge->ahead + 1) == b, isLineB = colourAt(-edge->behind - 1) == a;
  if (isLineA != isLineB) return isLineA ? a : b;
  const std::uint8_t* const pixel = rgb.row(at.y) + 3 * at.x;
  const Rgb seen{pixel[2], pixel[1], pixel[0]};
  return distance(seen, colours[a]) < distance(seen, colours[b]) ? a : b;
}

/// Soft edges are mixed from the colours beside them, and nearest to some third one: black letters
/// got a green rim.
Outcome<raster::ImagePtr> withoutRims(const Image& reduced, const Image& rgb) {
  auto target = raster::Builder::make(raster::Kind::palette, rgb.size());
  if (!target) return target.result();
  target->properties = reduced.properties();
  parallelFor(std::size_t(rgb.height()), [&](std::size_t row) {
    const int y = int(row);
    for (int x = 0; x < rgb.width(); ++x) target->row(y)[x] = unmixed(reduced, rgb, {x, y});
  });
  return target->finish();
}

/// The colours as they are away from edges, which made them paler.
std::vector<Rgb> purified(const Image& reduced, const Image& rgb) {
  std::vector<Rgb> colours = reduced.palette()->colours();
  std::vector<std::array<std::int64_t, 4>> sums(256);
  for (int y = 1; y < rgb.height() - 1; ++y) {
    const std::uint8_t* const row = reduced.row(y);
    for (int x = 1; x < rgb.width() - 1; ++x) {
      const std::uint8_t own = row[x];
      if (row[x - 1] != own || row[x + 1] != own || reduced.row(y - 1)[x] != own ||
          reduced.row(y + 1)[x] != own || (rgb.alpha() && rgb.alpha()->row(y)[x] < 128))
        continue;
      for (int i = 0; i < 3; ++i) sums[own][i] += rgb.row(y)[3 * x + i];
      ++sums[own][3];
    }
  }
  for (std::size_t i = 0; i < colours.size(); ++i) {
    const auto& [blue, green, red, count] = sums[i];
    if (count > 0)
      colours[i] = {std::uint8_t(red / count), std::uint8_t(green / count),
                    std::uint8_t(blue / count)};
  }
  return colours;
}

/// The dots of one colour.
struct Dots {
  explicit Dots(PixelSize size)
      : size(size),
        rowBytes(std::size_t(size.width + 7) / 8),
        bits(rowBytes * std::size_t(size.height), '\0') {}

  std::uint8_t* row(int y) {
    return reinterpret_cast<std::uint8_t*>(bits.data()) + rowBytes * std::size_t(y);
  }
  bool isSet(int x, int y) {
    return x >= 0 && x < size.width && y >= 0 && y < size.height && raster::bit(row(y), x);
  }

  PixelSize size;
  std::size_t rowBytes;
  std::string bits;
};

/// The thin bar whose first row begins at a pixel, if one stands there alone. Soft edges may leave
/// its ends uneven.
std::optional<PixelRect> barAt(Dots& dots, int left, int top) {
  constexpr int thickest = 4;
  PixelRect bar{left, top, left, top};
  while (dots.isSet(bar.right, top)) ++bar.right;
  const int middle = (bar.left + bar.right) / 2;
  for (; dots.isSet(middle, bar.bottom); ++bar.bottom) {
    while (dots.isSet(bar.left - 1, bar.bottom)) --bar.left;
    while (dots.isSet(bar.right, bar.bottom)) ++bar.right;
    if (std::min(bar.width(), bar.height()) > thickest) return std::nullopt;
  }
  const bool isLying = bar.width() > bar.height();
  const auto [thin, length] = std::minmax({bar.width(), bar.height()});
  if (thin > thickest || length < 3 * thin) return std::nullopt;
  const auto isWrong = [&](int x, int y) {
    if (!bar.contains({x, y})) return dots.isSet(x, y);
    const bool isEnd =
        isLying ? x == bar.left || x == bar.right - 1 : y == bar.top || y == bar.bottom - 1;
    return !isEnd && !dots.isSet(x, y);
  };
  for (int y = bar.top - 1; y <= bar.bottom; ++y)
    for (int x = bar.left - 1; x <= bar.right; ++x)
      if (isWrong(x, y)) return std::nullopt;
  return bar;
}

/// Takes thin bars that stand alone out of the dots, as paths. The tracer makes lenses of them:
/// dashes looked like beads, bar codes could not be read, and fine lines lost half their length.
std::string barsTakenFrom(Dots& dots, int smallestSpot) {
  std::string paths;
  for (int y = 0; y < dots.size.height; ++y) {
    for (int x = 0; x < dots.size.width; ++x) {
      if (!dots.isSet(x, y) || dots.isSet(x - 1, y) || dots.isSet(x, y - 1)) continue;
      const auto bar = barAt(dots, x, y);
      if (!bar || bar->width() * bar->height() <= smallestSpot) continue;
      for (int row = bar->top; row < bar->bottom; ++row)
        for (int i = bar->left; i < bar->right; ++i) raster::setBit(dots.row(row), i, false);
      // In hundredths of pixels, upwards.
      const auto hundredths = [](int pixels) { return std::to_string(100 * pixels); };
      paths += "<path d=\"M" + hundredths(bar->left) + ' ' +
               hundredths(dots.size.height - bar->top) + 'h' + hundredths(bar->width()) + 'v' +
               hundredths(-bar->height()) + 'h' + hundredths(-bar->width()) + "z\"/>\n";
    }
  }
  return paths;
}

/// The shapes of one colour as a group of an SVG drawing. `isInside(x, y)` says what they cover.
template <class IsInside>
Outcome<std::string> shapes(PixelSize size, Rgb colour, const Tracing& tracing, IsInside isInside) {
  const auto failure = [] { return Result::failure("The picture could not be traced."); };
  Dots dots(size);
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) {
      if (isInside(x, y)) raster::setBit(dots.row(y), x, true);
    }
  }
  const std::string bars = barsTakenFrom(dots, tracing.smallestSpot);
  const auto picture = TemporaryFile::create(".pbm");
  const auto drawing = TemporaryFile::create(".svg");
  if (!picture || !drawing) return picture ? drawing.result() : picture.result();
  const Result written =
      replaceFile(picture->path(), "P4\n" + std::to_string(size.width) + ' ' +
                                       std::to_string(size.height) + '\n' + dots.bits);
  if (!written) return written;

  const OpenFile input(picture->path(), O_RDONLY | O_CLOEXEC);
  const OpenFile output(drawing->path(), O_WRONLY | O_TRUNC | O_CLOEXEC);
  if (!input.isOpen() || !output.isOpen()) return failure();
  apart::Child tracer({"potrace", "--svg", "--resolution=72", "--unit=100", "--output=-",
                       "--turdsize=" + std::to_string(std::max(tracing.smallestSpot, 0)),
                       "--alphamax=" + std::to_string(roundest * tracing.smoothness / 100),
                       "--color=" + hex(colour), "-"},
                      input.get(), output.get());
  if (!tracer.hasStarted()) return Result::failure("The program \"potrace\" is not installed.");
  std::optional<bool> end;
  while (!(end = tracer.end())) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  if (!*end) return failure();

  const auto whole = readFile(drawing->path(), mostBytes);
  if (!whole) return whole;
  const std::size_t begin = whole->find("<g ");
  const std::size_t last = whole->rfind("</g>");
  if (begin == std::string::npos || last == std::string::npos) return failure();
  return whole->substr(begin, last - begin) + bars + "</g>\n";
}

}  // namespace

Outcome<std::string> traced(const Image& image, const Tracing& tracing) {
  const colour::Conversion& plain = *colour::Conversion::plain();
  raster::Reduction reduction;
  const int count = std::clamp(tracing.colours, 2, 32);
  reduction.palette =
      image.kind() == raster::Kind::blackWhite
          ? std::make_shared<const raster::Palette>(std::vector<Rgb>{{0, 0, 0}, {255, 255, 255}})
          : raster::optimisedPalette(image, count, plain);
  auto reduced = raster::converted(image, raster::Kind::palette, plain, reduction);
  if (!reduced) return reduced.result();
  std::vector<Rgb> colours = (*reduced)->palette()->colours();
  if (image.kind() != raster::Kind::blackWhite) {
    const auto rgb = raster::converted(image, raster::Kind::rgb, plain);
    if (!rgb) return rgb.result();
    if (colours.size() > 2) reduced = withoutRims(**reduced, **rgb);
    if (!reduced) return reduced.result();
    colours = purified(**reduced, **rgb);
  }

  // The lightest lies below all others, and each reaches under those above it, so that no paper
  // shows between them.
  std::vector<std::size_t> order(colours.size());
  std::iota(order.begin(), order.end(), std::size_t(0));
  std::ranges::sort(order, std::greater(), [&](std::size_t i) { return lightness(colours[i]); });
  std::vector<std::size_t> layers(256);
  for (std::size_t i = 0; i < order.size(); ++i) layers[order[i]] = i;

  const bool hasPaper = tracing.isOnPaper && isPaper(colours[order[0]]);
  const std::size_t lowest = hasPaper ? 1 : 0;
  std::vector<Outcome<std::string>> groups(order.size(), std::string());
  parallelFor(order.size(), [&](std::size_t layer) {
    if (layer < lowest) return;
    groups[layer] = shapes(image.size(), colours[order[layer]], tracing, [&](int x, int y) {
      const Image* const alpha = image.alpha();
      return layers[(*reduced)->row(y)[x]] >= layer && (!alpha || alpha->row(y)[x] >= 128);
    });
  });

  const auto inches = [](int pixels, const Resolution& resolution) {
    return std::to_string(pixels / std::max(resolution.perInch(), 1.0)) + "in";
  };
  const std::string width = std::to_string(image.width());
  const std::string height = std::to_string(image.height());
  std::string drawing = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" +
                        inches(image.width(), image.properties().horizontal) + "\" height=\"" +
                        inches(image.height(), image.properties().vertical) + "\" viewBox=\"0 0 " +
                        width + ' ' + height + "\" preserveAspectRatio=\"none\">\n";
  for (const auto& group : groups) {
    if (!group) return group;
    drawing += *group;
  }
  return drawing + "</svg>\n";
}

}  // namespace foreign
