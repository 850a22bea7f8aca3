/*
 * Chooses and builds the conversion between two pixel formats. pixelConversion() tries an embedded
 * profile first, then formulas that need no profile, then Little CMS, then plain ink formulas;
 * where no straight way exists, it chains two conversions through a middle format with InTurn.
 * Between the 8-bit colour formats the engine only fills a grid, which then does the work;
 * elsewhere it converts each row itself. A way that can't be had is a null pointer, which sends
 * the choice on to the next one.
 */
#include "colour/PixelConversions.h"

#include <algorithm>
#include <cstring>
#include <new>

#include "colour/Engine.h"
#include "colour/Grid.h"

namespace colour {

Model modelOf(PixelFormat format) {
  // In the order of PixelFormat, whose values are the indices; the same holds for the table in
  // engineFormat().
  constexpr Model models[] = {Model::grey, Model::grey, Model::rgb,
                              Model::rgb,  Model::cmyk, Model::lab};
  return models[static_cast<std::size_t>(format)];
}

namespace {

using Way = std::shared_ptr<const PixelConversion>;
using Byte = std::uint8_t;
using Word = std::uint16_t;

class Copy : public PixelConversion {
 public:
  explicit Copy(PixelFormat format) : bytes_(bytesPerPixel(format)) {}
  void row(const void* from, void* to, std::size_t pixels) const override {
    // A row may be converted in place, but memcpy must not be given overlapping memory.
    if (from != to) std::memcpy(to, from, pixels * bytes_);
  }

 private:
  std::size_t bytes_;
};

/// A formula that turns one pixel into another.
template <class From, int fromSamples, class To, int toSamples, void (*formula)(const From*, To*)>
class Formula : public PixelConversion {
 public:
  void row(const void* from, void* to, std::size_t pixels) const override {
    auto* source = static_cast<const From*>(from);
    auto* target = static_cast<To*>(to);
    for (; pixels > 0; --pixels, source += fromSamples, target += toSamples) {
      // The formula is a template argument, so the compiler can build it into the loop. Rows of
      // 16-bit samples must be aligned for them.
      formula(source, target);
    }
  }
};

class Engine : public PixelConversion {
 public:
  explicit Engine(engine::Transform transform) : transform_(std::move(transform)) {}
  void row(const void* from, void* to, std::size_t pixels) const override {
    // The engine counts in 32 bits.
    cmsDoTransform(transform_.get(), from, to, static_cast<cmsUInt32Number>(pixels));
  }

 private:
  engine::Transform transform_;
};

/// One way after the other, in pieces that stay in the processor's cache.
class InTurn : public PixelConversion {
 public:
  InTurn(Way first, PixelFormat from, Way second, PixelFormat to)
      : first_(std::move(first)),
        second_(std::move(second)),
        from_(bytesPerPixel(from)),
        to_(bytesPerPixel(to)) {}

  void row(const void* from, void* to, std::size_t pixels) const override {
    constexpr std::size_t piece = 512;
    // Six bytes are the largest pixel, that of rgb16, so a piece of any middle format fits, and
    // the alignment suits 16-bit samples. The buffer lies on the stack, so threads that share this
    // object don't share it.
    alignas(8) Byte between[piece * 6];
    auto* source = static_cast<const Byte*>(from);
    auto* target = static_cast<Byte*>(to);
    while (pixels > 0) {
      // A row of 1200 pixels goes in pieces of 512, 512 and 176.
      const std::size_t count = std::min(pixels, piece);
      first_->row(source, between, count);
      second_->row(between, target, count);
      source += count * from_;
      target += count * to_;
      pixels -= count;
    }
  }

 private:
  Way first_;
  Way second_;
  std::size_t from_;
  std::size_t to_;
};

unsigned over255(unsigned product) {
  // Divides by 255 and rounds, without a division, for products up to 255 * 255: 128 * 255 gives
  // 128 again.
  return (product + 128 + ((product + 128) >> 8)) >> 8;
}
Byte byteOf(Word word) {
  // Divides by 257 and rounds. Taking off the high byte keeps white in range: 65535 gives 255,
  // where adding 128 alone would reach 256 and wrap to 0.
  return static_cast<Byte>((word + 128u - (word >> 8)) >> 8);
}
Word wordOf(Byte byte) {
  // Repeats the byte in both halves, so 255 becomes 65535 exactly and byteOf() gives the same byte
  // back.
  return static_cast<Word>(byte * 257u);
}

// Weights of red, green and blue in 1/65536, as in Formulas.cpp.
unsigned luminance(unsigned blue, unsigned green, unsigned red) {
  // The weights add up to 65536, so white stays white. Even with samples of 65535 the sum,
  // rounding included, just fits in 32 bits; larger weights would overflow. The parameters stand
  // in the order of the samples in memory.
  return (red * 19595u + green * 38470u + blue * 7471u + 32768u) >> 16;
}

void greyToRgb(const Byte* from, Byte* to) {
  to[0] = to[1] = to[2] = *from;
}
void greyToRgb16(const Word* from, Word* to) {
  to[0] = to[1] = to[2] = *from;
}
void greyToGrey16(const Byte* from, Word* to) {
  *to = wordOf(*from);
}
void grey16ToGrey(const Word* from, Byte* to) {
  *to = byteOf(*from);
}
void rgbToGrey(const Byte* from, Byte* to) {
  *to = static_cast<Byte>(luminance(from[0], from[1], from[2]));
}
void rgb16ToGrey16(const Word* from, Word* to) {
  *to = static_cast<Word>(luminance(from[0], from[1], from[2]));
}
void rgbToRgb16(const Byte* from, Word* to) {
  for (int i = 0; i < 3; ++i) to[i] = wordOf(from[i]);
}
void rgb16ToRgb(const Word* from, Byte* to) {
  for (int i = 0; i < 3; ++i) to[i] = byteOf(from[i]);
}
void greyToCmyk(const Byte* from, Byte* to) {
  to[0] = to[1] = to[2] = 0;
  // Grey becomes black ink alone, whatever CMYK profile the drawing has, because byFormula() is
  // asked before the engine.
  to[3] = static_cast<Byte>(255 - *from);
}
void cmykToRgb(const Byte* from, Byte* to) {
  const unsigned light = 255u - from[3];
  // Cyan takes away red, which is the last sample in memory, and yellow takes away blue, the
  // first.
  to[2] = static_cast<Byte>(over255((255u - from[0]) * light));
  to[1] = static_cast<Byte>(over255((255u - from[1]) * light));
  to[0] = static_cast<Byte>(over255((255u - from[2]) * light));
}
void rgbToCmyk(const Byte* from, Byte* to) {
  const unsigned light = std::max({from[0], from[1], from[2]});
  const auto ink = [light](unsigned part) {
    // Half of `light` is added to round. Red 200, green 100 and blue 0 give cyan 0, magenta 128,
    // yellow 255 and, below, black 55. Pure black has no light to divide by and gets black ink
    // only.
    return static_cast<Byte>(light ? ((light - part) * 255u + light / 2) / light : 0);
  };
  to[0] = ink(from[2]);
  to[1] = ink(from[1]);
  const Byte yellow = ink(from[0]);
  to[2] = yellow;
  to[3] = static_cast<Byte>(255u - light);
}

constexpr int pair(PixelFormat from, PixelFormat to) {
  // Formats are numbered below 16, so no two pairs share a number, and a pair can be a case label:
  // rgb8 to cmyk8 is 2 * 16 + 4 = 36.
  return static_cast<int>(from) * 16 + static_cast<int>(to);
}

/// Null where a formula would not do.
Way byFormula(PixelFormat from, PixelFormat to) {
  using enum PixelFormat;
  if (from == to) return std::make_shared<Copy>(from);
  switch (pair(from, to)) {
    case pair(grey8, rgb8):
      return std::make_shared<Formula<Byte, 1, Byte, 3, greyToRgb>>();
    case pair(grey16, rgb16):
      return std::make_shared<Formula<Word, 1, Word, 3, greyToRgb16>>();
    case pair(grey8, grey16):
      return std::make_shared<Formula<Byte, 1, Word, 1, greyToGrey16>>();
    case pair(grey16, grey8):
      return std::make_shared<Formula<Word, 1, Byte, 1, grey16ToGrey>>();
    case pair(rgb8, grey8):
      return std::make_shared<Formula<Byte, 3, Byte, 1, rgbToGrey>>();
    case pair(rgb16, grey16):
      return std::make_shared<Formula<Word, 3, Word, 1, rgb16ToGrey16>>();
    case pair(rgb8, rgb16):
      return std::make_shared<Formula<Byte, 3, Word, 3, rgbToRgb16>>();
    case pair(rgb16, rgb8):
      return std::make_shared<Formula<Word, 3, Byte, 3, rgb16ToRgb>>();
    case pair(grey8, cmyk8):
      return std::make_shared<Formula<Byte, 1, Byte, 4, greyToCmyk>>();
    default:
      return nullptr;
  }
}

// The last straight way, asked after the engine, so that these formulas serve only where the
// profiles gave no conversion between inks and RGB.
Way plainInk(PixelFormat from, PixelFormat to) {
  if (pair(from, to) == pair(PixelFormat::cmyk8, PixelFormat::rgb8)) {
    return std::make_shared<Formula<Byte, 4, Byte, 3, cmykToRgb>>();
  }
  if (pair(from, to) == pair(PixelFormat::rgb8, PixelFormat::cmyk8)) {
    return std::make_shared<Formula<Byte, 3, Byte, 4, rgbToCmyk>>();
  }
  return nullptr;
}

/// Colours of 8 bits: there a table with points between is exact enough.
bool hasGrid(PixelFormat format) {
  return format == PixelFormat::rgb8 || format == PixelFormat::cmyk8 || format == PixelFormat::lab8;
}

cmsUInt32Number engineFormat(PixelFormat format, unsigned sampleBytes = 0) {
  constexpr cmsUInt32Number formats[] = {TYPE_GRAY_8, TYPE_GRAY_16, TYPE_BGR_8,
                                         TYPE_BGR_16, TYPE_CMYK_8,  TYPE_Lab_8};
  const cmsUInt32Number found = formats[static_cast<std::size_t>(format)];
  // Replaces just the sample size in Little CMS's description of the format; channels and their
  // order stay, so the grid sees them as they lie in the 8-bit pixels.
  return sampleBytes == 0 ? found : (found & ~BYTES_SH(7u)) | BYTES_SH(sampleBytes);
}

/// Null where the drawing has no profile for such pixels.
engine::OpenProfile profileOf(const WorkingSpace& space, PixelFormat format) {
  switch (modelOf(format)) {
    case Model::rgb:
      return engine::open((space.rgb ? space.rgb : Profile::sRgb())->bytes());
    case Model::lab:
      return engine::openLab();
    case Model::cmyk:
      // Without a CMYK profile the engine is passed over, and pixelConversion() goes on to
      // plainInk().
      return space.cmyk ? engine::open(space.cmyk->bytes()) : nullptr;
    default:
      return nullptr;
  }
}

Way byEngine(const WorkingSpace& space, const engine::OpenProfile& source, PixelFormat from,
             PixelFormat to) {
  const auto target = profileOf(space, to);
  if (!source || !target) return nullptr;
  if (hasGrid(from) && hasGrid(to)) {
    // NOOPTIMIZE keeps Little CMS from approximating with a table of its own, so the grid's points
    // are computed in full. The grid calls this transform from several threads at once, and
    // NOCACHE does without the engine's memory of the last pixel.
    const auto fine = engine::transform(source, engineFormat(from, 2), target, engineFormat(to, 2),
                                        space, cmsFLAGS_NOOPTIMIZE | cmsFLAGS_NOCACHE);
    if (!fine) return nullptr;
    return gridOf(
        [&fine](const Word* source, Word* target, std::size_t count) {
          cmsDoTransform(fine.get(), source, target, static_cast<cmsUInt32Number>(count));
        },
        from, to);
  }
  // A Little CMS transform doesn't need its profiles once it is made, so they may close when this
  // returns.
  auto transform = engine::transform(source, engineFormat(from), target, engineFormat(to), space);
  return transform ? std::make_shared<Engine>(std::move(transform)) : nullptr;
}

/// Where there is no straight way, every format has one to and from 8-bit RGB.
PixelFormat between(PixelFormat from, PixelFormat to) {
  using enum PixelFormat;
  // 16-bit grey has a formula only to and from grey8 and rgb16, so it steps down to 8 bits first:
  // grey16 to cmyk8 goes through grey8.
  return from == grey16 || to == grey16 ? grey8 : rgb8;
}

}  // namespace

std::shared_ptr<const PixelConversion> pixelConversion(const WorkingSpace& space, PixelFormat from,
                                                       PixelFormat to, const ProfilePtr& embedded) {
  using enum PixelFormat;
  const Model model = modelOf(from);
  const ProfilePtr& own = model == Model::cmyk ? space.cmyk : space.rgb;
  // An embedded profile counts only if it fits the pixels' model and differs from the drawing's
  // own. Comparing the bytes catches a second copy of the same profile, which would otherwise cost
  // a needless conversion.
  const bool isForeign = embedded && embedded->model() == model && embedded != own &&
                         !(own && own->bytes() == embedded->bytes());
  if (isForeign) {
    const auto source = engine::open(embedded->bytes());
    if (auto way = byEngine(space, source, from, to)) return way;
    // Grey targets have no profile, so the straight way fails for them. The embedded profile then
    // leads to the drawing's RGB, and the second half starts from there without it.
    if (auto way = byEngine(space, source, from, rgb8)) {
      return std::make_shared<InTurn>(std::move(way), from,
                                      pixelConversion(space, rgb8, to, nullptr), to);
    }
  }
  // Must come after the embedded profile: with equal formats this is a mere copy, which would
  // leave foreign colours unconverted.
  if (auto way = byFormula(from, to)) return way;
  if (auto way = byEngine(space, profileOf(space, from), from, to)) return way;
  if (auto way = plainInk(from, to)) return way;

  const PixelFormat middle = between(from, to);
  // Only a lack of memory can have closed the straight way from here.
  if (middle == from || middle == to) throw std::bad_alloc();
  // Each half may split again: cmyk8 to grey16 goes to grey8 first, and that half itself goes
  // through rgb8.
  return std::make_shared<InTurn>(pixelConversion(space, from, middle, nullptr), from,
                                  pixelConversion(space, middle, to, nullptr), to);
}

}  // namespace colour
