/*
 * Converts, compares and mixes single colours, and hands out converters for whole pictures. A
 * colour is first reduced to a process colour, where a spot colour gives way to the look of its
 * ink, and then travels as real numbers in RGB, ink or Lab: through engine transforms where there
 * is a profile, through formulas otherwise. Conversion::make builds and checks the transforms
 * once; afterwards just the list of picture converters changes, under a mutex.
 */
#include "colour/Conversion.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <mutex>

#include "colour/Engine.h"
#include "colour/Formulas.h"
#include "colour/PixelConversions.h"

namespace colour {

namespace {

using formulas::RealCmyk;
using formulas::RealRgb;

/// D50 Lab: L from 0 to 100, a and b around 0.
struct RealLab {
  double l = 0;
  double a = 0;
  double b = 0;
};

int rounded(double value) {
  return static_cast<int>(std::lround(value));
}

// Expects a model that isLab accepts, since whatever is neither lab nor lab255 is read as xyz. A
// null white point means D50 to the engine.
RealLab toLab(const Colour& c) {
  if (c.model() == Model::lab) {
    return {std::clamp(c[0], 0, 100) + 0.0, std::clamp(c[1], -128, 127) + 0.0,
            std::clamp(c[2], -128, 127) + 0.0};
  }
  if (c.model() == Model::lab255) {
    return {std::clamp(c[0], 0, 255) / 2.55, std::clamp(c[1], 0, 255) - 128.0,
            std::clamp(c[2], 0, 255) - 128.0};
  }
  const cmsCIEXYZ xyz{c[0] / 255.0, c[1] / 255.0, c[2] / 255.0};
  cmsCIELab lab;
  cmsXYZ2Lab(nullptr, &lab, &xyz);
  return {lab.L, lab.a, lab.b};
}

Colour fromLab(const RealLab& lab, Model model) {
  const int a = std::clamp(rounded(lab.a), -128, 127);
  const int b = std::clamp(rounded(lab.b), -128, 127);
  const double l = std::clamp(lab.l, 0.0, 100.0);
  if (model == Model::lab) return {model, {rounded(l), a, b, 0}};
  // For example lab(40, -28, 0) becomes 102, 100, 128: L is stretched by 2.55, while a and b are
  // shifted to be neutral at 128.
  if (model == Model::lab255) return {model, {rounded(l * 2.55), a + 128, b + 128, 0}};
  const cmsCIELab from{l, lab.a, lab.b};
  cmsCIEXYZ xyz;
  cmsLab2XYZ(nullptr, &xyz, &from);
  const auto step = [](double part) { return std::clamp(rounded(part * 255), 0, 255); };
  return {model, {step(xyz.X), step(xyz.Y), step(xyz.Z), 0}};
}

bool isRgb(Model model) {
  return model == Model::cmy || model == Model::rgb || model == Model::rgb16 ||
         model == Model::hsb || model == Model::hls || model == Model::yiq;
}

bool isGrey(Model model) {
  return model == Model::grey || model == Model::blackWhite;
}

bool isInk(Model model) {
  return model == Model::cmyk || model == Model::cmyk255 || model == Model::finePrint ||
         model == Model::registration;
}

bool isLab(Model model) {
  return model == Model::lab || model == Model::lab255 || model == Model::xyz;
}

double mixed(double a, double b, double part) {
  return a + (b - a) * part;
}

RealCmyk mixed(const RealCmyk& a, const RealCmyk& b, double part) {
  return {mixed(a.cyan, b.cyan, part), mixed(a.magenta, b.magenta, part),
          mixed(a.yellow, b.yellow, part), mixed(a.black, b.black, part)};
}

RealRgb mixed(const RealRgb& a, const RealRgb& b, double part) {
  return {mixed(a.red, b.red, part), mixed(a.green, b.green, part), mixed(a.blue, b.blue, part)};
}

}  // namespace

// Brings models that differ just in scale or direction to a common one, so cmyk(0, 0, 0, 100) is
// the same as full black in cmyk255. Palette membership is ignored except for spot colours, where
// it helps to say which ink is meant. A spot colour is never the same as a process colour, however
// alike they look.
bool isSame(const Colour& a, const Colour& b) {
  const auto plainest = [](const Colour& colour) {
    // None of these needs more than arithmetic.
    const Conversion& plain = *Conversion::plain();
    const Model model = colour.model();
    if (colour.isCmyk()) return plain.convert(colour, Model::cmyk255).inPalette(noPalette);
    if (model == Model::lab) return plain.convert(colour, Model::lab255).inPalette(noPalette);
    if (model == Model::cmy) return plain.convert(colour, Model::rgb).inPalette(noPalette);
    return colour.isSpot() ? colour : colour.inPalette(noPalette);
  };
  return plainest(a) == plainest(b);
}

struct Conversion::Inside {
  WorkingSpace space;
  engine::Transform rgbToLab, labToRgb;
  // Null without a CMYK profile.
  engine::Transform inkToRgb, inkToLab, rgbToInk, labToInk;

  /// Those last asked for: some take long to make, and most pictures want the same.
  struct Made {
    PixelFormat from;
    PixelFormat to;
    ProfilePtr embedded;
    std::shared_ptr<const PixelConversion> conversion;
  };
  mutable std::mutex mutex;
  mutable std::deque<Made> made;

  // The lock is held while a converter is made, so threads asking for the same one do not both do
  // the work, though others wait meanwhile. A caller's shared pointer keeps its converter alive
  // after it has dropped out of the list.
  std::shared_ptr<const PixelConversion> pixels(PixelFormat from, PixelFormat to,
                                                const ProfilePtr& embedded) const {
    constexpr std::size_t most = 32;
    const std::lock_guard lock(mutex);
    for (const Made& known : made) {
      if (known.from == from && known.to == to && known.embedded == embedded) {
        return known.conversion;
      }
    }
    made.push_front({from, to, embedded, pixelConversion(space, from, to, embedded)});
    if (made.size() > most) made.pop_back();
    return made.front().conversion;
  }

  RealRgb rgb(const RealLab& lab) const { return through<RealRgb>(labToRgb, lab); }
  RealLab lab(const RealRgb& rgb) const { return through<RealLab>(rgbToLab, rgb); }

  RealRgb rgb(const RealCmyk& ink) const {
    return inkToRgb ? through<RealRgb>(inkToRgb, percent(ink)) : formulas::toRgb(ink);
  }
  RealLab lab(const RealCmyk& ink) const {
    return inkToLab ? through<RealLab>(inkToLab, percent(ink)) : lab(formulas::toRgb(ink));
  }
  RealCmyk ink(const RealRgb& rgb) const {
    return rgbToInk ? parts(through<RealCmyk>(rgbToInk, rgb)) : formulas::toCmyk(rgb);
  }
  RealCmyk ink(const RealLab& lab) const {
    return labToInk ? parts(through<RealCmyk>(labToInk, lab)) : formulas::toCmyk(rgb(lab));
  }

  RealRgb rgbOf(const Colour& process) const {
    if (isLab(process.model())) return rgb(toLab(process));
    if (isInk(process.model())) return rgb(formulas::toInk(process));
    return formulas::toRgb(process);
  }

  RealLab labOf(const Colour& process) const {
    if (isLab(process.model())) return toLab(process);
    if (isInk(process.model())) return lab(formulas::toInk(process));
    return lab(formulas::toRgb(process));
  }

  /// A spot colour as the process colour that stands in for it; every other colour as it is.
  Colour process(const Colour& colour) const {
    if (colour.model() == Model::paletteIndex) return {};
    if (!colour.isSpot()) return colour;
    const Ink* ink = colour.ink();
    if (!ink) return {};
    // Paper shows through a tint.
    const double part = std::clamp(colour.tint(), 0, 100) / 100.0;
    if (part == 1) return ink->look;
    if (isInk(ink->look.model())) {
      // Half strength of cmyk(0, 40, 80, 0) is 20 and 40 percent, which cmyk255 holds as 51 and
      // 102.
      return formulas::fromInk(mixed(RealCmyk{}, formulas::toInk(ink->look), part), Model::cmyk255);
    }
    return formulas::fromRgb(mixed(RealRgb{1, 1, 1}, rgbOf(ink->look), part), Model::rgb16);
  }

 private:
  // The engine gets untyped pointers, so From and To must be laid out as the formats of the
  // transform say: doubles in channel order, as in RealLab. A reordered field or a wrong transform
  // still compiles and gives wrong colours.
  template <class To, class From>
  static To through(const engine::Transform& way, const From& from) {
    To to;
    cmsDoTransform(way.get(), &from, &to, 1);
    return to;
  }

  // The engine counts ink in percent.
  static RealCmyk percent(const RealCmyk& ink) {
    return {ink.cyan * 100, ink.magenta * 100, ink.yellow * 100, ink.black * 100};
  }
  static RealCmyk parts(const RealCmyk& ink) {
    return {ink.cyan / 100, ink.magenta / 100, ink.yellow / 100, ink.black / 100};
  }
};

Conversion::Conversion(std::unique_ptr<Inside> inside) : inside_(std::move(inside)) {}
// Stands here because Inside must be a complete type where the unique_ptr deletes it.
Conversion::~Conversion() = default;

Outcome<std::shared_ptr<const Conversion>> Conversion::make(const WorkingSpace& space) {
  // A missing profile is fit: sRGB or the formulas take its place.
  const auto unfit = [](const ProfilePtr& profile, Model model) {
    return profile && (profile->model() != model || !profile->isOutput());
  };
  if (unfit(space.rgb, Model::rgb) || unfit(space.cmyk, Model::cmyk)) {
    return Result::failure("The colour profile cannot serve for the colours of drawings.");
  }

  auto inside = std::make_unique<Inside>();
  inside->space = space;
  const auto lab = engine::openLab();
  const auto rgb = engine::open((space.rgb ? space.rgb : Profile::sRgb())->bytes());
  const auto way = [&](const engine::OpenProfile& from, cmsUInt32Number fromFormat,
                       const engine::OpenProfile& to, cmsUInt32Number toFormat) {
    return engine::transform(from, fromFormat, to, toFormat, space, cmsFLAGS_NOOPTIMIZE);
  };
  inside->rgbToLab = way(rgb, TYPE_RGB_DBL, lab, TYPE_Lab_DBL);
  inside->labToRgb = way(lab, TYPE_Lab_DBL, rgb, TYPE_RGB_DBL);
  bool whole = inside->rgbToLab && inside->labToRgb;
  if (space.cmyk) {
    const auto ink = engine::open(space.cmyk->bytes());
    inside->inkToRgb = way(ink, TYPE_CMYK_DBL, rgb, TYPE_RGB_DBL);
    inside->inkToLab = way(ink, TYPE_CMYK_DBL, lab, TYPE_Lab_DBL);
    inside->rgbToInk = way(rgb, TYPE_RGB_DBL, ink, TYPE_CMYK_DBL);
    inside->labToInk = way(lab, TYPE_Lab_DBL, ink, TYPE_CMYK_DBL);
    // To the functions of Inside a null ink transform means that there is no CMYK profile. One
    // that failed must therefore end here, or formulas would quietly replace the chosen profile.
    whole = whole && inside->inkToRgb && inside->inkToLab && inside->rgbToInk && inside->labToInk;
  }
  if (!whole) return Result::failure("The colour profile is damaged.");
  return std::shared_ptr<const Conversion>(new Conversion(std::move(inside)));
}

const std::shared_ptr<const Conversion>& Conversion::plain() {
  static const auto conversion = *make({});
  return conversion;
}

// A colour already in the wanted model comes back untouched, palette included. Otherwise the
// target model decides the way, and the special cases for black ink and grey must come before the
// general ways through a profile.
Colour Conversion::convert(const Colour& colour, Model model) const {
  if (colour.model() == model) return colour;
  const Colour from = inside_->process(colour);
  if (from.isNone() || from.model() == model) return from;

  if (model == Model::registration) return Colour::registration();
  if (isInk(model)) {
    // Ink to ink needs formulas alone; a trip through a profile could mix black anew from several
    // inks.
    if (isInk(from.model())) return formulas::fromInk(formulas::toInk(from), model);
    // Greys stay black ink alone, so that lines and text print sharp.
    if (isGrey(from.model()))
      return formulas::fromInk({0, 0, 0, 1 - formulas::toRgb(from).red}, model);
    // Goes straight from Lab to the ink profile, as a detour through RGB could cut off colours
    // that RGB cannot show.
    if (isLab(from.model())) return formulas::fromInk(inside_->ink(toLab(from)), model);
    return formulas::fromInk(inside_->ink(formulas::toRgb(from)), model);
  }
  if (isLab(model)) return fromLab(inside_->labOf(from), model);
  if (isGrey(model) && isInk(from.model()) && from[0] == 0 && from[1] == 0 && from[2] == 0) {
    // The way back for black ink alone: 40 percent black gives light 0.6 in all three channels,
    // whatever the profile says.
    const double light = 1 - formulas::toInk(from).black;
    return formulas::fromRgb({light, light, light}, model);
  }
  if (isGrey(model) || isRgb(model)) return formulas::fromRgb(inside_->rgbOf(from), model);
  // Spot models and places in a palette cannot be worked out from a look.
  return {};
}

Rgb Conversion::rgb(const Colour& colour) const {
  // No colour has zero components and so comes out as black, which is why printed asks isNone
  // first. The clamp below matters for colours already in rgb, which convert does not check: 300
  // becomes 255, where the bare cast would give 44.
  const Colour seen = convert(colour, Model::rgb);
  const auto byte = [&](std::size_t i) {
    return static_cast<std::uint8_t>(std::clamp(seen[i], 0, 255));
  };
  return {byte(0), byte(1), byte(2)};
}

double Conversion::distance(const Colour& a, const Colour& b) const {
  const Colour from = inside_->process(a);
  const Colour to = inside_->process(b);
  // Two missing colours are alike. A single missing one is put at 1000, well beyond the 374 or so
  // that the ranges of lab allow.
  if (from.isNone() || to.isNone()) return from == to ? 0 : 1000;
  const RealLab first = inside_->labOf(from);
  const RealLab second = inside_->labOf(to);
  return std::hypot(first.l - second.l, first.a - second.a, first.b - second.b);
}

Colour Conversion::mix(const Colour& a, const Colour& b, double percent) const {
  const double part = std::clamp(percent / 100, 0.0, 1.0);
  // Between a spot colour and the paper lie its tints.
  const auto beside = [&](const Colour& spot, const Colour& other) {
    const bool hasInk = other.isSpot() && other.tint() > 0;
    const bool isPaper = !other.isNone() && !hasInk && rgb(other) == Rgb{255, 255, 255};
    return spot.isSpot() && isPaper ? spot.withTint(0) : other;
  };
  Colour from = beside(b, a);
  Colour to = beside(a, b);
  // Tints of one ink stay that ink: 80 and 20 percent mixed at 25 give 65. If the first colour is
  // white, beside has turned it into tint 0 of the second, so mixing at 40 towards full strength
  // gives tint 40.
  if (from.isSpot() && from.withTint(0) == to.withTint(0)) {
    return from.withTint(rounded(mixed(from.tint(), to.tint(), part)));
  }
  from = inside_->process(a);
  to = inside_->process(b);
  // With one end missing the other is returned whole, whatever the percentage.
  if (from.isNone()) return to;
  if (to.isNone()) return from;
  // Beside inks a grey is black ink alone.
  if (isGrey(from.model()) && isInk(to.model())) from = convert(from, Model::cmyk);
  if (isGrey(to.model()) && isInk(from.model())) to = convert(to, Model::cmyk);
  if (isInk(from.model()) && isInk(to.model())) {
    // Registration means all inks at 100 and cannot hold a mixture, so the result becomes cmyk.
    const Model model = from.model() == Model::registration ? Model::cmyk : from.model();
    return formulas::fromInk(mixed(formulas::toInk(from), formulas::toInk(to), part), model);
  }
  const Colour mix =
      formulas::fromRgb(mixed(inside_->rgbOf(from), inside_->rgbOf(to), part), Model::rgb16);
  // What lies between a grey and a colour is a colour.
  if (isGrey(from.model())) return convert(mix, isGrey(to.model()) ? Model::grey : Model::rgb);
  // Between white or black and a colour lie colours of its kind: light looks duller in inks.
  const auto isNeutral = [this](const Colour& colour) {
    const Rgb look = rgb(colour);
    return look.red == look.green && look.green == look.blue;
  };
  // The first colour normally sets the model of the result. From a cmyk white to rgb(255, 0, 0),
  // however, the first is neutral and the second is not, so the steps between them are rgb.
  const bool isOfSecond = from.model() != to.model() && isNeutral(from) && !isNeutral(to);
  const Model kind = (isOfSecond ? to : from).model();
  return convert(mix, kind == Model::registration ? Model::cmyk : kind);
}

std::shared_ptr<const PixelConversion> Conversion::pixels(PixelFormat from, PixelFormat to,
                                                          const ProfilePtr& embedded) const {
  return inside_->pixels(from, to, embedded);
}

const WorkingSpace& Conversion::space() const {
  return inside_->space;
}

}  // namespace colour
