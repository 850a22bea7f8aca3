/*
 * Lets macros read and change a texture fill, the texture chosen in it and that texture's single
 * values. Setters change a copy and hand it to set() at the end, so a value that is refused leaves
 * the fill as it was. A value means something only together with the parameter at the same place
 * in the texture's style, which says whether it is a number or a colour. The property objects keep
 * just that place and read the fill again when they are asked.
 */
#include "module/automation/coVGTextureFill.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "module/app/WVGApp.h"
#include "module/automation/Bound.h"
#include "module/automation/ShapeSearch.h"
#include "names/texts/macros.h"

using colour::Colour;
using colour::Model;
using fills::Texture;
using fills::TextureParameter;
using fills::TextureValue;
using Kind = TextureParameter::Kind;

namespace {

/// What comes with the program has fixed names in files.
std::string captionOf(std::string_view name) {
  const std::string caption = loadString(name);
  // A name without a text of its own is shown as it stands.
  return caption.empty() ? std::string(name) : caption;
}
/// By which older macros know what the user finds under other names.
constexpr std::pair<std::string_view, std::string_view> olderNames[] = {
    {"NubixDefaultID_10016", "Mineral.Cloudy 2 Colors"},
    {"NubixDefaultID_10025", "Mineral.Swirled 2 Colors"},
    {"NubixDefaultID_10035", "Sky 2 Colors"},
    {"NubixDefaultID_10046", "Water 2 Colors"},
    {"NubixDefaultID_10062", "BubbleMania Hard 2C"},
    {"NubixDefaultID_10084", "Leather 2C"},
    {"NubixDefaultID_10180", "Texture"},
    {"NubixDefaultID_10202", "1st color"},
    {"NubixDefaultID_10203", "2nd color"},
};
bool isCalled(std::string_view name, std::string_view wanted) {
  const auto isOlder = [&](const auto& each) {
    return each.first == name && equalsIgnoringCase(each.second, wanted);
  };
  // The fixed name has to match exactly, the caption and the older names in any case: "sky 2
  // colors" finds NubixDefaultID_10035 whatever its caption is.
  return wanted == name || equalsIgnoringCase(captionOf(name), wanted) ||
         std::ranges::any_of(olderNames, isOlder);
}

Model modelOf(Kind kind) {
  // Kind::number would come out as cmyk, so callers deal with numbers before they ask for a model.
  return kind == Kind::rgb ? Model::rgb : kind == Kind::hsb ? Model::hsb : Model::cmyk;
}
/// Red, green and blue are kept in percent.
int scaled(int part, int from, int to) {
  // Adding half of the divisor rounds to the nearest: 50 percent gives (12750 + 50) / 100 = 128,
  // and 128 gives (12800 + 127) / 255 = 50 again.
  return (part * to + from / 2) / from;
}
Colour colourOf(const TextureValue& value, Kind kind) {
  std::array<std::int32_t, 4> parts{value[0], value[1], value[2], value[3]};
  if (kind == Kind::rgb)
    for (std::int32_t& part : parts) part = scaled(part, 100, 255);
  return Colour(modelOf(kind), parts);
}
TextureValue valueOf(const Colour& colour, Kind kind) {
  const Colour in = g_pVGApp->GetAppColorInfo().conversion()->convert(colour, modelOf(kind));
  // Starts with zeros, so the fourth part of an rgb or hsb value stays 0 and equal colours compare
  // as equal in the setters.
  TextureValue value{};
  const std::size_t parts = kind == Kind::cmyk ? 4 : 3;
  for (std::size_t i = 0; i < parts; ++i)
    value[i] = std::int16_t(kind == Kind::rgb ? scaled(in[i], 255, 100) : in[i]);
  return value;
}

/// A number, or a colour: as an object, or as a number with red in its lowest byte.
TextureValue read(const VARIANT& value, const TextureParameter& parameter) {
  if (parameter.kind == Kind::number) {
    const auto number = value.to(VT_I4).as<std::int32_t>();
    needWithin(captionOf(parameter.name), number, parameter.least, parameter.most);
    // The number goes into the first part and the others become 0, which is where value() reads it
    // from.
    return {std::int16_t(number)};
  }
  if (value.type() == VT_DISPATCH) {
    const auto colour = com::Crossing<ComPtr<coVGColor>>::from(*makeCom<coVGColor>(), value);
    return valueOf(needColour(colour), parameter.kind);
  }
  // Made unsigned before the shifts. 0x0080FF gives red 255, green 128 and blue 0; the highest
  // byte is ignored.
  const auto number = std::uint32_t(value.to(VT_I4).as<std::int32_t>());
  return valueOf(Colour::rgb(number & 0xFF, number >> 8 & 0xFF, number >> 16 & 0xFF),
                 parameter.kind);
}

const TextureParameter& parameterOf(const Texture& texture, std::size_t place) {
  const auto parameters = fills::parametersOf(texture.style);
  // A property object can outlast its texture: after a change to a style with fewer parameters its
  // place may lie behind the end.
  if (place >= parameters.size()) failAsGone();
  return parameters[place];
}

}  // namespace

// Without a library the first texture of that name in the catalogue's order is taken. If none
// fits, the texture stays untouched and the result is false.
bool selectTexture(Texture& texture, const std::string& name, const std::string& library) {
  for (const Texture& each : fills::textureCatalogue()) {
    if (isCalled(each.name, name) && (library.empty() || isCalled(each.library, library)))
      return fills::selectTexture(texture, each.library, each.name);
  }
  return false;
}

void coVGTextureFill::setResolution(int dots) {
  // The upper limit also keeps the cast to 16 bits from cutting anything off.
  needWithin("Resolution", dots, 1, 10000);
  Texture changed = texture();
  changed.resolution = std::uint16_t(dots);
  set(std::move(changed));
}
void coVGTextureFill::setGreatestTileWidth(int dots) {
  needWithin("MaximumTileWidth", dots, 33, UINT16_MAX);
  Texture changed = texture();
  changed.greatestTileWidth = std::uint16_t(dots);
  set(std::move(changed));
}
std::string coVGTextureFill::libraryName() const {
  return captionOf(texture().library);
}
std::string coVGTextureFill::textureName() const {
  return captionOf(texture().name);
}
void coVGTextureFill::select(const std::string& name, const std::string& library) {
  Texture changed = texture();
  // Choosing a texture may write over the tiling, so it is set aside and put back: the new texture
  // is laid out as the old one was.
  const fills::Tiling tiling = changed.tiling;
  if (!selectTexture(changed, name, library)) com::fail(E_FAIL, texts::automationNoTexture, {name});
  changed.tiling = tiling;
  set(std::move(changed));
}
void coVGTextureFill::setProperties(const com::Rest& list) {
  const std::vector<VARIANT> values = flattened(list);
  Texture changed = texture();
  // Fewer values than parameters are allowed, and the rest keep what they have. The limit also
  // keeps the loop within the style's parameters.
  needWithin("Values", int(values.size()), 0, int(fills::parametersOf(changed.style).size()));
  for (std::size_t i = 0; i < values.size(); ++i)
    changed.values[i] = read(values[i], parameterOf(changed, i));
  // Reached after all values were read, so one wrong value means that none is applied. Equal
  // values cause no change to the drawing.
  if (changed.values != texture().values) set(std::move(changed));
}
ComPtr<coVGTextureFillProperties> coVGTextureFill::properties() const {
  return makeCom<coVGTextureFillProperties>(source());
}

const com::Class& coVGTextureFill::type() {
  using F = coVGTextureFill;
  using com::method;
  using com::property;
  static const com::Class type(
      "TextureFill",
      joined({tileRows(),
              {
                  property("Resolution", &F::resolution, &F::setResolution),
                  property("MaximumTileWidth", &F::greatestTileWidth, &F::setGreatestTileWidth),
                  property("LibraryName", &F::libraryName),
                  property("TextureName", &F::textureName),
                  property("StyleName", &F::styleName),
                  method("Select", &F::select, "TextureName, LibraryName=\"\""),
                  method("SetProperties", &F::setProperties, "Values"),
                  property("Properties", &F::properties),
              }}));
  return type;
}

// ---- What can be set in it

std::string coVGTextureFillProperty::name() const {
  return captionOf(parameterOf(as<Texture>(), place_).name);
}
kvtTexturePropertyType coVGTextureFillProperty::kind() const {
  // Cast without a table, so both enumerations must number their kinds alike.
  return kvtTexturePropertyType(parameterOf(as<Texture>(), place_).kind);
}
VARIANT coVGTextureFillProperty::value() const {
  const Texture now = as<Texture>();
  const Kind kind = parameterOf(now, place_).kind;
  if (kind == Kind::number) return std::int32_t(now.values[place_][0]);
  // A colour is handed out as an object that reads and writes this fill through two functions.
  // They hold kind and place as copies, since the colour can outlive this property. If the fill is
  // no texture any more, reading gives an empty Colour and writing fails.
  return VARIANT(colour(
      [kind, place = place_](const fills::Fill& fill) {
        const Texture* const texture = fill.as<Texture>();
        return texture ? colourOf(texture->values[place], kind) : Colour();
      },
      [kind, place = place_](fills::Fill& fill, const Colour& colour) {
        if (!fill.as<Texture>()) failAsOther();
        fill.as<Texture>()->values[place] = valueOf(colour, kind);
      }));
}
void coVGTextureFillProperty::setValue(const VARIANT& value) {
  Texture changed = as<Texture>();
  const TextureValue wanted = read(value, parameterOf(changed, place_));
  // exchange stores the new value and returns the old one, so set() is called just for a real
  // change.
  if (std::exchange(changed.values[place_], wanted) != wanted) set(std::move(changed));
}

const com::Class& coVGTextureFillProperty::type() {
  using P = coVGTextureFillProperty;
  using com::property;
  static const com::Class type("TextureFillProperty",
                               {
                                   property("Name", &P::name),
                                   property("Type", &P::kind),
                                   property("Value", &P::value, &P::setValue, "", com::isDefault),
                               });
  return type;
}

int coVGTextureFillProperties::count() const {
  // Follows the style, so it can change when another texture is selected.
  return int(fills::parametersOf(as<Texture>().style).size());
}
ComPtr<coVGTextureFillProperty> coVGTextureFillProperties::item(const VARIANT& index) const {
  // Text is taken as a name even if it holds digits: "1" is looked up among the names, the number
  // 1 is the first parameter.
  if (index.type() == VT_BSTR) {
    const std::string name = index.toText();
    const auto parameters = fills::parametersOf(as<Texture>().style);
    const auto found = std::ranges::find_if(
        parameters, [&](const TextureParameter& each) { return isCalled(each.name, name); });
    if (found == parameters.end()) com::fail(E_FAIL, texts::automationNoValue, {name});
    return makeCom<coVGTextureFillProperty>(source(), std::size_t(found - parameters.begin()));
  }
  const auto place = index.to(VT_I4).as<std::int32_t>();
  needWithin("Index", place, 1, count());
  return makeCom<coVGTextureFillProperty>(source(), std::size_t(place - 1));
}
ComPtr<com::Items> coVGTextureFillProperties::each() const {
  std::vector<VARIANT> all;
  for (int i = 0; i < count(); ++i)
    all.push_back(VARIANT(makeCom<coVGTextureFillProperty>(source(), std::size_t(i))));
  return makeCom<com::Items>(std::move(all));
}

const com::Class& coVGTextureFillProperties::type() {
  using P = coVGTextureFillProperties;
  using com::property;
  static const com::Class type("TextureFillProperties",
                               {
                                   property("Count", &P::count),
                                   property("Item", &P::item, "Index", com::isDefault),
                                   property("_NewEnum", &P::each),
                               });
  return type;
}
