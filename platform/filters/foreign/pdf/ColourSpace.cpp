/*
 * Reads the colour spaces of PDF files and turns their values into the program's own colours.
 * read() follows names through the resources and picks a family from the first item of an array;
 * families that rest on another space read that one the same way and keep it as base. colour()
 * later takes the same path, from table or inks down to a base that can give a colour itself. The
 * results are shared: the device spaces by everyone, those with an RGB profile within a thread. A
 * null pointer stands for a space that can't be read.
 */
#include "filters/foreign/pdf/ColourSpace.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <qpdf/QPDF.hh>
#include <span>
#include <string_view>

#include "base/Geometry.h"
#include "colour/Conversion.h"
#include "filters/foreign/pdf/Inflate.h"

namespace foreign::pdf {

namespace {

using colour::Colour;
using Object = QPDFObjectHandle;
using Kind = ColourSpace::Kind;

ColourSpacePtr device(Kind kind) {
  ColourSpace space;
  space.kind = kind;
  // A pattern gets 3 parts here as well, like RGB.
  space.parts = kind == Kind::cmyk ? 4 : kind == Kind::grey ? 1 : 3;
  return std::make_shared<ColourSpace>(space);
}

}  // namespace

// Null means that the name is none of the built-in ones; read() then looks it up in the resources.
ColourSpacePtr ColourSpace::named(const std::string& name) {
  static const ColourSpacePtr grey = device(Kind::grey);
  static const ColourSpacePtr rgb = device(Kind::rgb);
  static const ColourSpacePtr cmyk = device(Kind::cmyk);
  static const ColourSpacePtr pattern = device(Kind::pattern);
  // Pictures within a page's content have shorter names.
  if (name == "/DeviceGray" || name == "/CalGray" || name == "/G") return grey;
  if (name == "/DeviceRGB" || name == "/CalRGB" || name == "/RGB") return rgb;
  if (name == "/DeviceCMYK" || name == "/CMYK") return cmyk;
  if (name == "/Pattern") return pattern;
  return nullptr;
}

namespace {

/// These have no plates of their own.
constexpr std::string_view inksOfEveryPress[] = {"Cyan", "Magenta", "Yellow", "Black", "All"};

// Values out of range end at the nearest limit: 1.2 by 255 is 306 and gives 255.
int rounded(double value, double factor, int least, int most) {
  return std::clamp(toUnit(value * factor), least, most);
}

/// Blue, green and red as they look under a profile.
void see(std::span<std::uint8_t> samples, const colour::ProfilePtr& profile) {
  using enum colour::PixelFormat;
  // Each row is converted in place, three bytes to a pixel, so the number of samples has to be a
  // multiple of 3.
  colour::Conversion::plain()
      ->pixels(rgb8, rgb8, profile)
      ->row(samples.data(), samples.data(), samples.size() / 3);
}

/// Null for the usual one, which has many names.
colour::ProfilePtr profileIn(Object stream) {
  // Null also comes back for a profile that can't be read or isn't for RGB; the values are then
  // taken as they stand.
  const std::string bytes = contentOf(stream);
  const auto profile = colour::Profile::read({bytes.begin(), bytes.end()});
  if (!profile || (*profile)->model() != colour::Model::rgb) return nullptr;
  // Five pixels are sent through the profile. If none of the 15 values moves by more than 4, the
  // profile counts as the usual one; a single value that moves by 5 is enough to keep it.
  constexpr std::array<std::uint8_t, 15> samples{0,  0,  255, 0,  200, 0,   180, 0,
                                                 40, 60, 60,  60, 128, 160, 192};
  auto seen = samples;
  see(seen, *profile);
  const auto isNear = [](int a, int b) { return std::abs(a - b) <= 4; };
  return std::ranges::equal(samples, seen, isNear) ? nullptr : *profile;
}

/// Pages choose the same few spaces over and over.
ColourSpacePtr rgbBy(Object stream) {
  // Object numbers repeat from one document to the next, so the key holds the document's id too.
  // Being per thread, the map needs no lock.
  thread_local std::map<std::pair<unsigned long long, QPDFObjGen>, ColourSpacePtr> known;
  ColourSpacePtr& space = known[{stream.getOwningQPDF()->getUniqueId(), stream.getObjGen()}];
  if (!space) {
    // A copy, since the space behind the name is shared and must stay without a profile.
    ColourSpace read = *ColourSpace::named("/RGB");
    read.profile = profileIn(stream);
    space = std::make_shared<ColourSpace>(std::move(read));
  }
  return space;
}

}  // namespace

ColourSpacePtr ColourSpace::read(Object object, Object resources, int depth) {
  // Ends the descent where a space leads back to itself, such as a name in the resources that
  // stands for its own name.
  if (depth > 8) return nullptr;
  if (object.isName()) {
    if (const ColourSpacePtr known = named(object.getName())) return known;
    Object spaces = resources.isDictionary() ? resources.getKey("/ColorSpace") : Object::newNull();
    if (!spaces.isDictionary() || !spaces.hasKey(object.getName())) return nullptr;
    return read(spaces.getKey(object.getName()), resources, depth + 1);
  }
  if (!object.isArray() || object.getArrayNItems() == 0 || !object.getArrayItem(0).isName()) {
    return nullptr;
  }
  const std::string family = object.getArrayItem(0).getName();
  const int count = object.getArrayNItems();
  // A family alone in its array means the same as its bare name. The Cal families are taken for
  // device ones, and their dictionaries are not read.
  if (count == 1 || family.starts_with("/Cal")) return named(family);
  Object second = object.getArrayItem(1);
  ColourSpace space;
  if (family == "/ICCBased") {
    if (!second.isStream()) return nullptr;
    Object parts = second.getDict().getKey("/N");
    // A missing count is taken as 3. Profiles for 1 or 4 parts are not read at all; the device
    // space stands in for them.
    const int number = parts.isInteger() ? parts.getIntValueAsInt() : 3;
    return number == 1 ? named("/G") : number == 4 ? named("/CMYK") : rgbBy(second);
  }
  if (family == "/Lab") {
    space.kind = Kind::lab;
    space.parts = 3;
    const std::vector<double> range =
        second.isDictionary() ? numbersOf(second.getKey("/Range")) : std::vector<double>();
    // Anything but two full pairs leaves the range at its default.
    if (range.size() == 4) space.labRange = range;
    return std::make_shared<ColourSpace>(space);
  }
  if (family == "/Pattern") {
    space.kind = Kind::pattern;
    // This base may be null, whereas the families below fail without one.
    space.base = read(second, resources, depth + 1);
    return std::make_shared<ColourSpace>(space);
  }
  if ((family == "/Indexed" || family == "/I") && count >= 4) {
    space.kind = Kind::indexed;
    space.base = read(second, resources, depth + 1);
    // Item 2, the highest index, isn't read: colour() goes by the length of the table instead.
    Object table = object.getArrayItem(3);
    if (table.isString()) space.table = table.getStringValue();
    if (table.isStream()) space.table = contentOf(table);
    // A base that is itself indexed is refused, so a table entry always leads to a space of
    // another kind.
    if (!space.base || space.base->kind == Kind::indexed || space.table.empty()) return nullptr;
    return std::make_shared<ColourSpace>(space);
  }
  if ((family == "/Separation" || family == "/DeviceN") && count >= 4) {
    space.kind = Kind::inks;
    space.parts =
        second.isArray() ? static_cast<std::size_t>(std::max(second.getArrayNItems(), 1)) : 1;
    // An array with one ink is treated like that ink alone. With several, ink is not set, and
    // their colour comes from toBase.
    Object ink = second.isArray() && second.getArrayNItems() == 1 ? second.getArrayItem(0) : second;
    if (ink.isName()) space.ink = textOf(ink);
    space.base = read(object.getArrayItem(2), resources, depth + 1);
    space.toBase = Function::read(object.getArrayItem(3));
    if (!space.base || !space.toBase) return nullptr;
    return std::make_shared<ColourSpace>(space);
  }
  return nullptr;
}

std::vector<double> ColourSpace::first() const {
  // The colour before any is chosen: inks at full strength, CMYK black as 0 0 0 1, and zeros for
  // the rest.
  std::vector<double> values(parts, kind == Kind::inks ? 1.0 : 0.0);
  if (kind == Kind::cmyk) values[3] = 1;
  return values;
}

Colour ColourSpace::colour(const std::vector<double>& given) const {
  std::vector<double> v = given;
  // Missing values become 0 and surplus ones are cut off. There is at least one, so v[0] can be
  // read in each case below.
  v.resize(std::max<std::size_t>(parts, 1));
  const auto part = [&](std::size_t i) { return rounded(v[i], 255, 0, 255); };
  switch (kind) {
    case Kind::grey:
      return Colour::grey(part(0));
    case Kind::rgb: {
      // Blue comes first because see() expects that order; the result is turned round again below.
      std::array seen{std::uint8_t(part(2)), std::uint8_t(part(1)), std::uint8_t(part(0))};
      if (profile) see(seen, profile);
      return Colour::rgb(seen[2], seen[1], seen[0]);
    }
    case Kind::cmyk: {
      // Percent where that is exact enough, as it is for nearly all colours that people choose.
      const bool isPercent = std::ranges::all_of(
          v, [](double x) { return std::abs(x * 100 - std::round(x * 100)) < 0.011; });
      // One value that isn't a whole percent puts all four on the scale to 255: 0.25 alone would
      // be 25 percent, but next to 0.255 it becomes 64, and 0.255 becomes 65.
      if (!isPercent) return {colour::Model::cmyk255, {part(0), part(1), part(2), part(3)}};
      return Colour::cmyk(rounded(v[0], 100, 0, 100), rounded(v[1], 100, 0, 100),
                          rounded(v[2], 100, 0, 100), rounded(v[3], 100, 0, 100));
    }
    case Kind::lab:
      return {
          colour::Model::lab,
          {rounded(v[0], 1, 0, 100), rounded(v[1], 1, -128, 127), rounded(v[2], 1, -128, 127), 0}};
    case Kind::indexed: {
      // The index loses its fraction and is held to 0 to 255. With an RGB base, index 3 starts at
      // byte 9.
      const auto place = static_cast<std::size_t>(std::clamp(v[0], 0.0, 255.0)) * base->parts;
      std::vector<double> entry(base->parts);
      // Parts that lie behind the end of the table stay 0.
      for (std::size_t i = 0; i < entry.size() && place + i < table.size(); ++i) {
        entry[i] = static_cast<unsigned char>(table[place + i]) / 255.0;
        if (base->kind == Kind::lab) {
          // Bytes of a Lab table span the whole range of their part. Byte 51 is 0.2, which gives a
          // lightness of 20, or -60 in a range from -100 to 100.
          entry[i] = i == 0 ? entry[i] * 100
                            : base->labRange[2 * i - 2] + entry[i] * (base->labRange[2 * i - 1] -
                                                                      base->labRange[2 * i - 2]);
        }
      }
      return base->colour(entry);
    }
    case Kind::inks:
      // Only full strength is registration colour; a weaker tint of All goes through toBase at the
      // end.
      if (ink == "All" && v[0] >= 1) return Colour::registration();
      if (ink == "None") return {};
      // The ink carries its look at full strength, and the tint is told apart from it in percent,
      // so 0.4 gives 40. The inks of every press skip this and are mixed in the base space.
      if (parts == 1 && std::ranges::count(inksOfEveryPress, ink) == 0)
        return Colour::ofInk(ink, base->colour(toBase->at({1})), rounded(v[0], 100, 0, 100));
      return base->colour(toBase->at(v));
    // A pattern has no colour of its own to give.
    default:
      return {};
  }
}

}  // namespace foreign::pdf
