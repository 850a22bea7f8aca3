// Mathematics and conversions.
#include <chrono>
#include <cmath>

#include "com/Automation.h"
#include "com/Decimal.h"
#include "macros/Machine.h"
#include "macros/Operators.h"
#include "macros/library/Functions.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

// The table in type() makes each method callable by name from macros. The object holds nothing but
// a reference to the context, and the state of the random numbers lives there, so a second Numbers
// object on the same context would go on with the same sequence.
class Numbers : public Functions<Numbers> {
 public:
  explicit Numbers(Context& context) : Functions(type()), context_(context) {}
  static const com::Class& type();

  VARIANT abs(const VARIANT& number) {
    if (number.type() == VT_NULL || number.toDouble() >= 0) return plain(number);
    return operate(Operator::negate, number, Declared::rightVariant);
  }
  // The comparison in the last branch gives 0 or 1, so -2.5 gives -1, 0 gives 0 and 7 gives 1.
  VARIANT sign(double number) { return std::int16_t(number < 0 ? -1 : number > 0); }
  VARIANT floor(const VARIANT& number) { return whole(number, std::floor); }
  VARIANT fix(const VARIANT& number) { return whole(number, std::trunc); }
  /// Halves go to the even neighbour, as far as a number is one in binary.
  VARIANT round(const VARIANT& number, std::int32_t digits) {
    // Ten to the power of 22 is the last power of ten that a double holds exactly.
    if (digits < 0 || digits > 22) com::fail(E_INVALIDARG);
    // A Currency has four decimal places, so there is nothing to round from four digits on.
    if (number.type() == VT_CY && digits >= 4) return number;
    if (number.type() == VT_DECIMAL) return number.toDecimal().rounded(digits);
    const double factor = std::pow(10.0, digits), value = number.toDouble();
    // In the default rounding mode nearbyint takes halves to the even neighbour: 0.125 with 2
    // digits becomes 12.5, then 12, then 0.12.
    const double rounded = std::nearbyint(value * factor);
    // The product can leave the range of a double, as 1e300 with 22 digits does. The number then
    // comes back as it was, as a double.
    if (!std::isfinite(rounded)) return value;
    // Text and Empty give a Double; other types get their own type back.
    const VARTYPE type =
        number.type() == VT_BSTR || number.type() == VT_EMPTY ? VT_R8 : number.type();
    return VARIANT(rounded / factor).to(type);
  }
  double root(double number) {
    // The square root of a negative number would be NaN, which would then spread through later
    // calculations.
    if (number < 0) com::fail(E_INVALIDARG);
    return std::sqrt(number);
  }
  // The result soon leaves the range of a double: exp(710) is infinite and raises an overflow.
  double exponential(double number) { return finite(std::exp(number)); }
  double logarithm(double number) {
    if (number <= 0) com::fail(E_INVALIDARG);
    return std::log(number);
  }
  double sine(double angle) { return std::sin(angle); }
  double cosine(double angle) { return std::cos(angle); }
  double tangent(double angle) { return std::tan(angle); }
  double arcTangent(double number) { return std::atan(number); }

  /// The same numbers follow the same seed, as macros may rely on.
  VARIANT random(std::optional<float> seed) {
    std::uint32_t& state = context_.random;
    // A negative seed replaces the state by one made from its own bits, whatever came before. For
    // -1 the bits are 0xBF800000; adding 0xBF and keeping 24 bits gives 0x8000BF.
    if (seed && *seed < 0) {
      const auto bits = std::bit_cast<std::uint32_t>(*seed);
      state = (bits + (bits >> 24)) & 0xFFFFFF;
    }
    // Without a seed, or with one other than 0, the state takes a step; 0 skips it and so repeats
    // the last number. The product may wrap at 32 bits, which does no harm as only the lower 24
    // are kept.
    if (!seed || *seed != 0) state = (state * 0x43FD43FDu + 0xC39EC3u) & 0xFFFFFF;
    // The state has at most 24 bits, which a float holds exactly, so the result can be 0 but stays
    // below 1.
    return float(state) / float(1 << 24);
  }
  void randomize(std::optional<double> seed) {
    const auto now = std::chrono::system_clock::now().time_since_epoch().count();
    const auto bits = seed ? std::bit_cast<std::uint64_t>(*seed) >> 32 : std::uint64_t(now) / 1000;
    const auto mixed = std::uint32_t(bits ^ (bits >> 16)) & 0xFFFF;
    // Only the upper 16 of the 24 bits are replaced. With seed 1 the state becomes 0x3FF0 followed
    // by the old lowest byte, so the same seed alone does not repeat a sequence. A negative seed
    // for random() just before does, as it sets all bits.
    context_.random = (context_.random & 0xFF) | mixed << 8;
  }
  std::int32_t colour(std::int32_t red, std::int32_t green, std::int32_t blue) {
    if (red < 0 || green < 0 || blue < 0) com::fail(E_INVALIDARG);
    // Red takes the lowest byte and parts above 255 count as 255: red 300, green 128 and blue 0
    // give 0x0080FF.
    return std::min(red, 255) | std::min(green, 255) << 8 | std::min(blue, 255) << 16;
  }

  /// One of the sixteen colours that screens once had.
  std::int32_t oldColour(std::int32_t number) {
    constexpr std::int32_t colours[] = {0x000000, 0x800000, 0x008000, 0x808000, 0x000080, 0x800080,
                                        0x008080, 0xC0C0C0, 0x808080, 0xFF0000, 0x00FF00, 0xFFFF00,
                                        0x0000FF, 0xFF00FF, 0x00FFFF, 0xFFFFFF};
    if (number < 0 || std::size_t(number) >= std::size(colours)) com::fail(E_INVALIDARG);
    return colours[number];
  }
  /// "  1: 10", the range in which a number lies.
  VARIANT partition(const VARIANT& number, std::int64_t start, std::int64_t stop,
                    std::int64_t interval) {
    if (number.type() == VT_NULL) return number;
    if (start < 0 || stop <= start || interval < 1) com::fail(E_INVALIDARG);
    const std::int64_t value = number.toInteger();
    // Both sides are padded to the longest number that can occur, including those just outside the
    // range, so all results for one start and stop have the same length and sort as text.
    const std::size_t width =
        std::max(std::to_string(start - 1).size(), std::to_string(stop + 1).size());
    const auto text = [&](std::optional<std::int64_t> end) {
      const std::string digits = end ? std::to_string(*end) : "";
      return std::string(width - digits.size(), ' ') + digits;
    };
    // The open side is left blank but keeps its width: below a start of 0 with a stop of 99 the
    // text is "   : -1".
    if (value < start) return text({}) + ":" + text(start - 1);
    if (value > stop) return text(stop + 1) + ":" + text({});
    // The division drops the remainder, which leads to the start of the step. From 1 to 100 in
    // steps of 10, 25 gives 1 + 24 / 10 * 10 = 21, so " 21: 30". The last range is cut at stop.
    const std::int64_t lower = start + (value - start) / interval * interval;
    return text(lower) + ":" + text(std::min(lower + interval - 1, stop));
  }

  template <class Type>
  com::Exactly<Type> to(const VARIANT& value) {
    // The conversion comes first, so that as() reads the type which the value then really has.
    return {converted(value, com::plainType<Type>).template as<Type>()};
  }
  BSTR toText(const VARIANT& value) { return converted(value, VT_BSTR).toBstr(); }
  VARIANT toDecimal(const VARIANT& value) { return converted(value, VT_DECIMAL); }
  VARIANT toVariant(const VARIANT& value) { return value; }
  VARIANT toError(std::int32_t number) { return com::ErrorValue{com::basicError(number)}; }

 private:
  static VARIANT converted(const VARIANT& value, VARTYPE type) {
    if (value.type() == VT_ERROR) {
      // An error value is turned into its number before the conversion: number 13 becomes the text
      // "Error 13", or 13 in a numeric type.
      const std::int32_t number = numberOf(value.as<com::ErrorValue>().code);
      return type == VT_BSTR ? VARIANT("Error " + std::to_string(number))
                             : VARIANT(number).to(type);
    }
    return plain(value).to(type);
  }
  static VARIANT plain(const VARIANT& value) {
    return value.type() == VT_DISPATCH ? com::defaultOf(value) : value;
  }
  static double finite(double number) {
    if (!std::isfinite(number)) com::fail(DISP_E_OVERFLOW);
    return number;
  }
  static VARIANT whole(const VARIANT& number, double (*rounding)(double)) {
    const VARIANT value = plain(number);
    // A 64-bit integer is whole already, and the way through double would lose digits beyond 2^53.
    if (value.type() == VT_NULL || value.type() == VT_I8) return value;
    if (value.type() == VT_DECIMAL) {
      const com::Decimal number = value.toDecimal(), cut = number.whole();
      // Trying -0.5 tells the two functions apart: floor gives -1, trunc gives a zero. So -2.5,
      // cut to -2, goes on to -3 for floor and stays -2 for trunc, without leaving Decimal.
      const bool isBelow = rounding(-0.5) < 0 && com::compare(number, cut) < 0;
      return isBelow ? cut - com::Decimal(std::int64_t(1)) : cut;
    }
    const bool isText = value.type() == VT_BSTR || value.type() == VT_EMPTY;
    return VARIANT(rounding(value.toDouble())).to(isText ? VT_R8 : value.type());
  }

  Context& context_;
};

const com::Class& Numbers::type() {
  using N = Numbers;
  using com::method;
  // Built at the first call and then shared by all objects. The first text is the name for macros,
  // the last one names the parameters, with a default where "=" follows.
  static const com::Class type(
      "Math", {
                  method("Abs", &N::abs, "Number"),
                  method("Sgn", &N::sign, "Number"),
                  method("Int", &N::floor, "Number"),
                  method("Fix", &N::fix, "Number"),
                  method("Round", orNull<&N::round>(), "Number, NumDigitsAfterDecimal=0"),
                  method("Sqr", &N::root, "Number"),
                  method("Exp", &N::exponential, "Number"),
                  method("Log", &N::logarithm, "Number"),
                  method("Sin", &N::sine, "Number"),
                  method("Cos", &N::cosine, "Number"),
                  method("Tan", &N::tangent, "Number"),
                  method("Atn", &N::arcTangent, "Number"),
                  method("Rnd", &N::random, "Number"),
                  method("Randomize", &N::randomize, "Number"),
                  method("RGB", &N::colour, "Red, Green, Blue"),
                  method("QBColor", &N::oldColour, "Color"),
                  method("Partition", &N::partition, "Number, Start, Stop, Interval"),
                  method("CBool", &N::to<bool>, "Expression"),
                  method("CByte", &N::to<std::uint8_t>, "Expression"),
                  method("CInt", &N::to<std::int16_t>, "Expression"),
                  method("CLng", &N::to<std::int32_t>, "Expression"),
                  method("CLngPtr", &N::to<std::int32_t>, "Expression"),
                  method("CLngLng", &N::to<std::int64_t>, "Expression"),
                  method("CDec", &N::toDecimal, "Expression"),
                  method("CSng", &N::to<float>, "Expression"),
                  method("CDbl", &N::to<double>, "Expression"),
                  method("CCur", &N::to<com::Currency>, "Expression"),
                  method("CDate", &N::to<com::Date>, "Expression"),
                  method("CVDate", &N::to<com::Date>, "Expression"),
                  method("CStr", &N::toText, "Expression"),
                  method("CVar", &N::toVariant, "Expression"),
                  method("CVErr", &N::toError, "Expression"),
              });
  return type;
}

}  // namespace

// The object keeps a reference to the context, which therefore has to outlive it.
ComPtr<IDispatch> makeNumbers(Context& context) {
  return makeCom<Numbers>(context);
}

}  // namespace macros::library
