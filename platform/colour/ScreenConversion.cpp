/*
 * Works out how painted pixels must change for the screen. WayToScreen chains library conversions
 * from the drawing's profile, through that of a press or printer if one is to be shown, to the
 * screen's. screenConversion() does not hand out this slow way: it lets screenGridOf() sample it
 * and returns the grid.
 */
#include "colour/ScreenConversion.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "colour/Engine.h"
#include "colour/Grid.h"

namespace colour {

namespace {

/// The whole way, with samples of 16 bits.
class WayToScreen {
 public:
  // Missing drawing and screen profiles count as sRGB. Conversions that the setup does not need
  // stay null, and convert() goes by that: no toPrint_ means no proof, no wanted_ means no
  // warnings.
  WayToScreen(const WorkingSpace& space, const ScreenSetup& setup)
      : strength_(setup.warningStrength) {
    const auto drawing = engine::open((space.rgb ? space.rgb : Profile::sRgb())->bytes());
    const auto screen = engine::open((setup.screen ? setup.screen : Profile::sRgb())->bytes());
    if (!setup.proof) {
      toScreen_ = engine::transform(drawing, TYPE_BGR_16, screen, TYPE_BGR_16, space, flags);
      return;
    }
    const auto proof = engine::open(setup.proof->bytes());
    const auto lab = engine::openLab();
    // Follows the proof profile's own model with 16 bits a sample, so a printer may be RGB or grey
    // as well as CMYK.
    const cmsUInt32Number print = cmsFormatterForColorspaceOfProfile(proof.get(), 2, FALSE);
    toPrint_ = engine::transform(drawing, TYPE_BGR_16, proof, print, space, flags);
    // What comes off the press is shown as it is, its grey black included.
    const WorkingSpace exact{{}, {}, Intent::relative, false};
    toScreen_ = engine::transform(proof, print, screen, TYPE_BGR_16, exact, flags);
    if (setup.warning.isNone()) return;
    wanted_ = engine::transform(drawing, TYPE_BGR_16, lab, TYPE_Lab_DBL, exact, flags);
    printed_ = engine::transform(proof, print, lab, TYPE_Lab_DBL, exact, flags);
    const Rgb colour = Conversion::plain()->rgb(setup.warning);
    // Times 257 widens 8 bits to 16 exactly: 255 becomes 65535. The order is blue, green, red, as
    // in the pixels.
    warning_ = {colour.blue * 257, colour.green * 257, colour.red * 257};
  }

  // The library gives null for a conversion it cannot build; only those that the setup calls for
  // are checked.
  bool isWhole(const ScreenSetup& setup) const {
    return toScreen_ && (!setup.proof || toPrint_) &&
           (!setup.proof || setup.warning.isNone() || (wanted_ && printed_));
  }

  void convert(const std::uint16_t* from, std::uint16_t* to, std::size_t pixels) const {
    const auto count = static_cast<cmsUInt32Number>(pixels);
    if (!toPrint_) {
      cmsDoTransform(toScreen_.get(), from, to, count);
      return;
    }
    // Room for four samples a pixel, as CMYK needs; models with fewer leave the rest unused.
    std::vector<std::uint16_t> print(pixels * 4);
    cmsDoTransform(toPrint_.get(), from, print.data(), count);
    cmsDoTransform(toScreen_.get(), print.data(), to, count);
    if (!wanted_) return;
    std::vector<cmsCIELab> wanted(pixels);
    std::vector<cmsCIELab> printed(pixels);
    cmsDoTransform(wanted_.get(), from, wanted.data(), count);
    cmsDoTransform(printed_.get(), print.data(), printed.data(), count);
    for (std::size_t i = 0; i < pixels; ++i) {
      if (!isLost(wanted[i], printed[i])) continue;
      for (std::size_t c = 0; c < 3; ++c) {
        std::uint16_t& part = to[i * 3 + c];
        // Moves the sample towards the warning colour. From 10000 to 60000 at strength 51 it
        // becomes 10000 + 50000 * 51 / 255 = 20000; strength 255 replaces it, 0 leaves it.
        part = static_cast<std::uint16_t>(part + (warning_[c] - part) * strength_ / 255);
      }
    }
  }

 private:
  // Without the library's cache of the last pixel, a conversion keeps no state between calls.
  // Without optimisation the steps are calculated in full.
  static constexpr cmsUInt32Number flags = cmsFLAGS_NOOPTIMIZE | cmsFLAGS_NOCACHE;

  /// No press reaches the black of a screen, and nobody wants to be warned of that.
  static bool isLost(const cmsCIELab& wanted, const cmsCIELab& printed) {
    constexpr double barelySeen = 8;
    // Lightness is left out. Differences of 6 in a and 6 in b give about 8.5 and are marked; 5 and
    // 6 give about 7.8 and are not.
    return std::hypot(wanted.a - printed.a, wanted.b - printed.b) > barelySeen;
  }

  engine::Transform toPrint_;
  engine::Transform toScreen_;
  engine::Transform wanted_;
  engine::Transform printed_;
  std::array<int, 3> warning_{};
  int strength_;
};

}  // namespace

std::shared_ptr<const PixelConversion> screenConversion(const WorkingSpace& space,
                                                        const ScreenSetup& setup) {
  // Compares contents, so the same profile loaded twice, or a copy of sRGB, counts as equal.
  const auto sameBytes = [](const ProfilePtr& a, const ProfilePtr& b) {
    return (a ? a : Profile::sRgb())->bytes() == (b ? b : Profile::sRgb())->bytes();
  };
  if (!setup.proof && sameBytes(space.rgb, setup.screen)) return nullptr;
  const WayToScreen way(space, setup);
  if (!way.isWhole(setup)) return nullptr;
  // The lambda refers to the local way, so the sampling has to be finished when screenGridOf()
  // returns.
  return screenGridOf([&way](const std::uint16_t* from, std::uint16_t* to, std::size_t count) {
    way.convert(from, to, count);
  });
}

}  // namespace colour
