/*
 * Keeps a colour mask twice: as ini text in a property of the bitmap, and worked into the alpha of
 * its picture. setColourMask takes the old mask off, lays the new one over what remains and writes
 * both. The other functions read the text to learn whether there is a mask.
 */
#include "document/ColourMasks.h"

#include "document/NumberedProperties.h"

namespace document {

std::optional<raster::ColourMask> colourMaskOf(const Node& bitmap) {
  const auto* const text = findProperty<std::string>(bitmap, colourMaskProperty);
  // Text that cannot be parsed counts as no mask.
  const auto file = text ? IniText::parse(*text) : std::nullopt;
  return file ? std::optional(raster::readColourMask(*file)) : std::nullopt;
}

bool hasSameColourMask(const Node& a, const Node& b) {
  return propertyOf<std::string>(a, colourMaskProperty) ==
         propertyOf<std::string>(b, colourMaskProperty);
}

Result setColourMask(Details& bitmap, const std::optional<raster::ColourMask>& mask,
                     const colour::Conversion& colours) {
  raster::Properties properties = bitmap.image->properties();
  if (bitmap.properties.contains(colourMaskProperty) && properties.alpha) {
    // Takes the former mask off. The alpha inside it may be null, and then the picture goes on
    // without any.
    properties.alpha = properties.alpha->properties().alpha;
  } else if (properties.alpha) {
    // Parts of effects come without the mask of their picture: what it hid there stays hidden.
    properties.alpha = properties.alpha->with({});
  }
  if (mask) {
    // Made from the picture without its former mask, so colours which that one hid are looked at
    // again. A failure returns before this function has changed the bitmap.
    const auto made = maskOfColours(*bitmap.image->with(properties), *mask, colours);
    if (!made) return made.result();
    raster::Properties ofAlpha = (*made)->properties();
    ofAlpha.alpha = properties.alpha;
    properties.alpha = (*made)->with(std::move(ofAlpha));
  }
  bitmap.image = bitmap.image->with(std::move(properties));
  setTextProperty(bitmap, colourMaskProperty, mask ? toIni(*mask, colours).toText() : "");
  return {};
}

raster::ImagePtr unmaskedPicture(const Node& bitmap) {
  const raster::ImagePtr& image = bitmap.details->image;
  if (!colourMaskOf(bitmap) || !image->alpha()) return image;
  raster::Properties properties = image->properties();
  properties.alpha = image->alpha()->properties().alpha;
  return image->with(std::move(properties));
}

// The property goes first because setColourMask asks it whether the picture's alpha holds an older
// one inside.
Result renewColourMask(Details& bitmap, const raster::ColourMask& mask,
                       const colour::Conversion& colours) {
  setTextProperty(bitmap, colourMaskProperty, "");
  return setColourMask(bitmap, mask, colours);
}

Outcome<raster::ImagePtr> changedImage(
    const Node& bitmap,
    const std::function<Outcome<raster::ImagePtr>(const raster::Image&)>& change) {
  const raster::Image& image = *bitmap.details->image;
  return findProperty<std::string>(bitmap, colourMaskProperty)
             ? raster::changedWithHidden(image, change)
             : change(image);
}

}  // namespace document
