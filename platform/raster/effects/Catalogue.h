// All effects with their parameters: dialogs, menus, macros and their recorder are made from it.
#pragma once

#include <any>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "raster/effects/Run.h"

namespace raster::effects {

struct Parameter {
  enum class Type {
    number,
    flag,    ///< 0 or 1
    choice,  ///< one of several, counted from the least value
    colour,  ///< red, green and blue
    list,    ///< several numbers
    entry,   ///< a choice that changes nothing: which entry of all lists the user sees
    curve,   ///< where the points of curves stand; how high they are says the next one
    height,
  };

  std::string_view name;  ///< in macros and, after "effect.", of its texts
  Type type = Type::number;
  int least = 0;
  int most = 0;
  /// How many make one of what the user sees: 100 for hundredths.
  int fraction = 1;
  /// Grows with the picture.
  bool isLength = false;
  /// Where a slider ends, if values beyond it are seldom wanted.
  int usualMost = 0;
  /// The place of the values in the effect's settings.
  std::span<int> (*in)(std::any& settings) = nullptr;
};

/// Where an effect stands in menus.
enum class Group { light, colours, blur, sharpen, noise, distort, scan };

struct Effect {
  int number;             ///< in chains and old macros; 0 for those without one
  std::string_view name;  ///< in macros and, after "effect.", of its texts
  Group group;
  std::any defaults;
  std::vector<Parameter> parameters;
  Outcome<ImagePtr> (*apply)(const Image& image, const std::any& settings, const Run& run);
};

const std::vector<Effect>& catalogue();
/// Null for an unknown one.
const Effect* findEffect(std::string_view name);

/// One of the values in a text such as "BCIBrightness=20,BCIContrast=5".
struct GivenValue {
  std::string_view name;
  /// Null for one that the effect does not have.
  const Parameter* parameter = nullptr;
  /// Empty for what is no number.
  std::vector<int> numbers = {};
};
std::vector<GivenValue> valuesIn(std::string_view text, const Effect& effect);

/// An effect with values for all its parameters, each in its range.
class Settings {
 public:
  explicit Settings(const Effect& effect) : effect_(&effect), values_(effect.defaults) {}
  /// From a macro, as in "GammaEffect Gamma_Level=120": what isn't named keeps its default. Nothing
  /// for an unknown effect or parameter, and for what is no number.
  static std::optional<Settings> fromText(std::string_view text);
  std::string text() const;

  const Effect& effect() const { return *effect_; }
  std::span<const int> get(const Parameter& parameter) const;
  void set(const Parameter& parameter, std::size_t i, int value);
  /// Null for those of another effect.
  template <class Values>
  const Values* as() const {
    return std::any_cast<Values>(&values_);
  }

  /// For a smaller or larger copy of the picture.
  Settings scaled(double factor) const;
  /// How many pixels beyond the picture's edges are touched, where there are any.
  int reach() const;

  Outcome<ImagePtr> apply(const Image& image, const Run& run) const;

 private:
  const Effect* effect_;
  std::any values_;
};

/// Whether an effect can change pictures of this one's colour mode.
bool suits(const Effect& effect, const Image& image, const colour::Conversion& conversion);

/// Whether an effect makes sense for a single colour, such as that of a drawn object.
bool isForColours(const Effect& effect);

/// Whether each pixel becomes another colour by itself.
bool isByPixel(const Effect& effect);

/// Whether what it makes of a pixel depends on those around it, so that a smaller copy of a picture
/// says little about it, and any part of the picture everything.
bool isLocal(const Effect& effect);

/// Whether it parts dark from light, or specks from what stays. Thin lines are paler in a smaller
/// copy of a picture, and no wider than specks: they would seem to vanish.
bool needsAllPixels(const Effect& effect);

/// That many follow the hand.
constexpr std::int64_t pixelsOnScreen = 1'500'000;

/// The picture with no more pixels than a screen shows, for effects that follow the user's hand.
/// Their settings have to be scaled. Several pictures share the screen.
Outcome<ImagePtr> onScreen(const Image& image, const Run& run, int pictures = 1,
                           std::int64_t mostPixels = pixelsOnScreen);

}  // namespace raster::effects
