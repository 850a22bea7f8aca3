/*
 * Makes an image of a picture in a PDF file, with its mask as alpha. readPicture splits by the
 * last filter: photographs and fax data are read as files, other samples are unpacked by
 * ofSamples, and pictures that consist of a shape are painted in the colour given. Colours stay in
 * greys, RGB or inks where they can, and others are converted or get a palette. Then alphaOf reads
 * the mask by calling readPicture again, withAlpha brings both to one size, and withoutMatte takes
 * out the colour mixed in before. A failure on the way is handed back at once.
 */
#include "filters/foreign/pdf/PictureReader.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "filters/foreign/pdf/Bits.h"
#include "filters/foreign/pdf/Inflate.h"
#include "names/texts/drawing.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "raster/Files.h"
#include "raster/Profiles.h"
#include "raster/Transform.h"

namespace foreign::pdf {

namespace {

using Object = QPDFObjectHandle;
using raster::Builder;
using raster::ImagePtr;
using raster::Kind;

/// Pictures within a page's content have short keys.
Object entry(Object dictionary, const char* name, const char* shortName) {
  return dictionary.hasKey(name) ? dictionary.getKey(name) : dictionary.getKey(shortName);
}

int wholeNumber(Object object, int usual) {
  return object.isInteger() ? object.getIntValueAsInt() : usual;
}

struct Filter {
  std::string name;
  Object parameters = Object::newNull();
};

// The last filter is the one that decides how the picture itself is packed, and its parameters
// stand at the same place of their own array. In a list of two filters, that is entry 1; a missing
// entry counts as null. Without a name the answer is empty, which readPicture treats as plain
// samples.
Filter lastFilter(Object dictionary) {
  Object filter = entry(dictionary, "/Filter", "/F");
  Object parameters = entry(dictionary, "/DecodeParms", "/DP");
  if (filter.isArray() && filter.getArrayNItems() > 0) {
    const int last = filter.getArrayNItems() - 1;
    filter = filter.getArrayItem(last);
    parameters = parameters.isArray() && last < parameters.getArrayNItems()
                     ? parameters.getArrayItem(last)
                     : Object::newNull();
  }
  return {filter.isName() ? filter.getName() : "", parameters};
}

/// Fax pictures as the file that they are taken from: TIFF has the same compression.
std::string faxFile(std::string_view bytes, Object parameters, PixelSize size) {
  const bool has = parameters.isDictionary();
  const int kind = has ? wholeNumber(parameters.getKey("/K"), 0) : 0;
  Object black = has ? parameters.getKey("/BlackIs1") : Object::newNull();
  const bool isInverted = black.isBool() && black.getBoolValue();
  std::string file = "II*";
  file += '\0';
  appendNumber<std::uint32_t>(file, 8);
  // Tags have to ascend. One strip holds all rows, and it starts at 8 + 2 + 10 * 12 + 4 = 134,
  // behind the header, the count, ten entries and the end of the list; another tag moves it by 12.
  // A kind below 0 is compression 4, others are 3, where 292 tells whether rows may refer to the
  // one before.
  const std::pair<std::uint16_t, std::uint32_t> tags[] = {{256, std::uint32_t(size.width)},
                                                          {257, std::uint32_t(size.height)},
                                                          {258, 1},
                                                          {259, kind < 0 ? 4u : 3u},
                                                          {262, isInverted ? 1u : 0u},
                                                          {273, 8 + 2 + 10 * 12 + 4},
                                                          {277, 1},
                                                          {278, std::uint32_t(size.height)},
                                                          {279, std::uint32_t(bytes.size())},
                                                          {292, kind > 0 ? 1u : 0u}};
  appendNumber<std::uint16_t>(file, std::size(tags));
  for (const auto& [tag, value] : tags) {
    appendNumber<std::uint16_t>(file, tag);
    // Type 4 is a 32-bit number, which fits into the entry itself.
    appendNumber<std::uint16_t>(file, 4);
    appendNumber<std::uint32_t>(file, 1);
    appendNumber<std::uint32_t>(file, value);
  }
  appendNumber<std::uint32_t>(file, 0);
  return file.append(bytes);
}

/// How the camera was held is told by the place on the page, and not once more by the photograph.
void forgetCamera(std::string& jpeg) {
  // The two zeros belong to the mark, hence the length. Overwriting one byte hides the notes and
  // leaves the lengths and offsets in the file as they are.
  constexpr std::string_view notes("Exif\0\0", 6);
  for (std::size_t at = 0; (at = jpeg.find(notes, at)) != std::string::npos; ++at) jpeg[at] = ' ';
}

/// Whether tables or inks of their own stand for process inks; greys are black ink.
bool standsForInks(const ColourSpace& space) {
  using enum ColourSpace::Kind;
  if (space.kind != indexed && space.kind != inks) return false;
  return space.base->kind == cmyk || space.base->kind == grey || standsForInks(*space.base);
}

/// In process inks, or as greys where black is the only one. `colourOf` gets the samples of a
/// pixel.
Outcome<ImagePtr> inInks(
    std::string_view bytes, PixelSize size, int bits, std::size_t parts,
    const std::function<colour::Colour(const std::vector<double>&)>& colourOf) {
  using Inks = std::array<std::uint8_t, 4>;
  const auto inksOf = [&](const std::vector<double>& pixel) {
    const colour::Colour colour =
        colour::Conversion::plain()->convert(colourOf(pixel), colour::Model::cmyk255);
    Inks inks;
    for (std::size_t i = 0; i < 4; ++i) inks[i] = std::uint8_t(colour[i]);
    return inks;
  };
  // One part of up to 8 bits has few values, so each is converted once: 4 bits give 16 entries.
  // Otherwise the table stays empty and pixels are converted one by one.
  std::vector<Inks> table;
  for (unsigned i = 0; parts == 1 && bits <= 8 && i < 1U << bits; ++i)
    table.push_back(inksOf({double(i)}));
  // Whether black is the only ink can be told from a table alone. An empty one is ruled out first,
  // as all_of would answer true for it.
  const bool isBlack = !table.empty() && std::ranges::all_of(table, [](const Inks& inks) {
    return inks[0] == 0 && inks[1] == 0 && inks[2] == 0;
  });
  auto builder = Builder::make(isBlack ? Kind::grey : Kind::cmyk, size);
  if (!builder) return builder.result();
  const std::size_t rowBytes = (std::size_t(size.width) * parts * std::size_t(bits) + 7) / 8;
  std::vector<double> samples(parts);
  for (int y = 0; y < size.height; ++y) {
    Bits row(bytes.substr(std::size_t(y) * rowBytes, rowBytes));
    std::uint8_t* pixel = builder->row(y);
    for (int x = 0; x < size.width; ++x) {
      for (double& sample : samples) sample = row.next(bits);
      // The samples are still the raw numbers here, so the single one is a place in the table.
      const Inks inks = table.empty() ? inksOf(samples) : table[std::size_t(samples[0])];
      if (isBlack) {
        *pixel++ = std::uint8_t(255 - inks[3]);
      } else {
        pixel = std::ranges::copy(inks, pixel).out;
      }
    }
  }
  return builder->finish();
}

Outcome<ImagePtr> ofSamples(std::string_view bytes, PixelSize size, int bits,
                            const ColourSpace& space, const std::vector<double>& decode) {
  // Spaces with one part that aren't grey become a palette, which keeps one byte for a pixel;
  // those with several parts that no kind holds are converted to RGB.
  const Kind kind = space.kind == ColourSpace::Kind::grey   ? Kind::grey
                    : space.kind == ColourSpace::Kind::rgb  ? Kind::rgb
                    : space.kind == ColourSpace::Kind::cmyk ? Kind::cmyk
                    : space.parts == 1                      ? Kind::palette
                                                            : Kind::rgb;
  const std::size_t parts = space.parts;
  const std::size_t rowBytes = (std::size_t(size.width) * parts * std::size_t(bits) + 7) / 8;
  // Later rows are cut out with substr, which throws when it starts behind the end, so short data
  // stop here.
  if (bytes.size() < rowBytes * std::size_t(size.height)) {
    return Result::failure(texts::importDamaged);
  }
  const double largest = (1 << bits) - 1;
  // Gives a raw sample its meaning in the space. By default it runs from 0 to 1, but a table takes
  // the number itself: with 4 bits, 5 / 15 * 15 = 5. With a /Decode of 1 and 0 the direction is
  // turned, and 255 of 255 gives 0.
  const auto value = [&](std::size_t part, double sample) {
    const bool isTable = space.kind == ColourSpace::Kind::indexed;
    double low = 0;
    double high = isTable ? largest : 1;
    if (space.kind == ColourSpace::Kind::lab) {
      // labRange holds the pairs of the parts 1 and 2 alone, hence the shift by 2.
      low = part == 0 ? 0 : space.labRange[2 * part - 2];
      high = part == 0 ? 100 : space.labRange[2 * part - 1];
    }
    if (decode.size() >= 2 * parts) {
      low = decode[2 * part];
      high = decode[2 * part + 1];
    }
    return low + sample / largest * (high - low);
  };
  if (standsForInks(space)) {
    return inInks(bytes, size, bits, parts, [&](std::vector<double> samples) {
      for (std::size_t part = 0; part < parts; ++part) samples[part] = value(part, samples[part]);
      return space.colour(samples);
    });
  }
  auto builder = Builder::make(kind, size);
  if (!builder) return builder.result();
  const auto rgbOf = [&](const std::vector<double>& values) {
    return colour::Conversion::plain()->rgb(space.colour(values));
  };

  if (kind == Kind::palette) {
    // Depths of more than 8 bits have more steps than a palette has places.
    const unsigned steps = bits > 8 ? 256 : 1u << bits;
    std::vector<raster::Rgb> colours;
    for (unsigned i = 0; i < steps; ++i) {
      // Up to 8 bits i is the sample itself. With 16 bits it stands for i * 65535 / 255 = i * 257,
      // and the pixels below keep their upper 8 bits.
      colours.push_back(rgbOf({value(0, i * largest / (steps - 1))}));
    }
    builder->properties.palette = std::make_shared<raster::Palette>(std::move(colours));
  }
  std::vector<std::uint8_t> levels[4];
  const bool isPlain = kind == Kind::grey ||
                       (kind == Kind::rgb && space.kind == ColourSpace::Kind::rgb) ||
                       kind == Kind::cmyk;
  // What /Decode does is worked out once for 256 steps of a part; the loop over the pixels then
  // looks it up.
  for (std::size_t part = 0; isPlain && part < parts; ++part) {
    for (int sample = 0; sample < 256; ++sample) {
      const double level = value(part, sample / 255.0 * largest);
      levels[part].push_back(
          static_cast<std::uint8_t>(std::lround(std::clamp(level, 0., 1.) * 255)));
    }
  }
  // The profile belongs to samples that are kept. Palettes and converted pixels already went
  // through the plain conversion.
  if (isPlain) builder->properties.profile = space.profile;
  const double toByte = 255 / largest;
  std::vector<double> colour(parts);
  for (int y = 0; y < size.height; ++y) {
    Bits samples(bytes.substr(std::size_t(y) * rowBytes, rowBytes));
    std::uint8_t* pixel = builder->row(y);
    for (int x = 0; x < size.width; ++x) {
      if (kind == Kind::palette) {
        const unsigned sample = samples.next(bits);
        *pixel++ = static_cast<std::uint8_t>(bits > 8 ? sample >> (bits - 8) : sample);
      } else if (isPlain) {
        for (std::size_t part = 0; part < parts; ++part) {
          // Brings the depth to a byte: with 4 bits the factor is 255 / 15 = 17, and 5 becomes 85.
          const auto sample = static_cast<std::size_t>(std::lround(samples.next(bits) * toByte));
          // RGB rows have blue first, so part 0 goes to place 2.
          pixel[kind == Kind::rgb ? 2 - part : part] = levels[part][sample];
        }
        pixel += parts;
      } else {
        for (std::size_t part = 0; part < parts; ++part)
          colour[part] = value(part, samples.next(bits));
        const colour::Rgb c = rgbOf(colour);
        *pixel++ = c.blue;
        *pixel++ = c.green;
        *pixel++ = c.red;
      }
    }
  }
  return builder->finish();
}

/// Pixels are not painted when each of their samples lies between two of the numbers.
Outcome<ImagePtr> withoutKey(const raster::Image& image, std::string_view bytes, int bits,
                             const std::vector<double>& key) {
  auto alpha = Builder::make(Kind::mask, image.size());
  if (!alpha) return alpha.result();
  const std::size_t rowBytes = (std::size_t(image.width()) * key.size() / 2 * bits + 7) / 8;
  for (int y = 0; y < image.height(); ++y) {
    Bits samples(bytes.substr(std::size_t(y) * rowBytes, rowBytes));
    for (int x = 0; x < image.width(); ++x) {
      // The key is compared with raw samples, before /Decode. One sample outside its pair makes
      // the pixel opaque: with a pair of 0 and 10, 5 stays clear and 11 gets 255. The loop may not
      // end early, or the next pixel would begin at the wrong bits.
      for (std::size_t i = 0; i < key.size(); i += 2) {
        const double sample = samples.next(bits);
        if (sample < key[i] || sample > key[i + 1]) alpha->row(y)[x] = 255;
      }
    }
  }
  raster::Properties properties = image.properties();
  properties.alpha = alpha->finish();
  return image.with(properties);
}

/// A shape in one colour, which presses print with its inks alone.
Outcome<ImagePtr> painted(ImagePtr shape, const colour::Colour& colour) {
  const auto& plain = *colour::Conversion::plain();
  const colour::Colour inks = plain.convert(colour, colour::Model::cmyk255);
  const bool isSpot = colour.isSpot() && colour.ink();
  const bool isInk = isSpot || colour.isCmyk() || colour.model() == colour::Model::grey;
  // A spot colour whose process inks are black alone still stays in its own ink.
  const bool isBlack = isInk && !isSpot && inks[0] == 0 && inks[1] == 0 && inks[2] == 0;
  const Kind kind = isSpot    ? Kind::deviceN
                    : isBlack ? Kind::grey
                    : isInk   ? Kind::cmyk
                              : Kind::palette;
  auto image = Builder::make(kind, shape->size());
  if (!image) return image.result();
  if (isSpot) image->properties.inks = {colour.withTint(100)};
  if (isInk) {
    image->fill({0, 0, shape->width(), shape->height()}, colour, plain);
  } else {
    image->properties.palette =
        std::make_shared<raster::Palette>(std::vector<raster::Rgb>{plain.rgb(colour)});
  }
  image->properties.alpha = std::move(shape);
  return image->finish();
}

/// The shape that bits tell: where they are 0, or 1 when they are inverted.
Outcome<ImagePtr> shapeOf(std::string_view bytes, PixelSize size, bool isInverted) {
  const std::size_t rowBytes = (std::size_t(size.width) + 7) / 8;
  if (bytes.size() < rowBytes * std::size_t(size.height)) {
    return Result::failure(texts::importDamaged);
  }
  auto shape = Builder::make(Kind::mask, size);
  if (!shape) return shape.result();
  for (int y = 0; y < size.height; ++y) {
    Bits samples(bytes.substr(std::size_t(y) * rowBytes, rowBytes));
    for (int x = 0; x < size.width; ++x) {
      shape->row(y)[x] = (samples.next(1) == 1) == isInverted ? 255 : 0;
    }
  }
  return shape->finish();
}

/// The picture with all samples turned over.
Outcome<ImagePtr> turned(const raster::Image& image) {
  auto result = Builder::make(image.kind(), image.size());
  if (!result) return result.result();
  result->properties = image.properties();
  for (int y = 0; y < image.height(); ++y) {
    std::transform(image.row(y), image.row(y) + image.rowBytes(), result->row(y),
                   [](std::uint8_t sample) { return std::uint8_t(~sample); });
  }
  return result->finish();
}

/// The samples of a picture that was a file, in the order of PDF.
std::string samplesOf(const raster::Image& image) {
  // Rows may be longer in memory than their pixels need, and what lies behind them must not get
  // between the samples.
  const auto length =
      (std::size_t(image.width()) * static_cast<std::size_t>(image.bitsPerPixel()) + 7) / 8;
  std::string bytes;
  for (int y = 0; y < image.height(); ++y)
    bytes.append(reinterpret_cast<const char*>(image.row(y)), length);
  if (image.kind() == Kind::rgb)
    for (std::size_t i = 0; i + 2 < bytes.size(); i += 3) std::swap(bytes[i], bytes[i + 2]);
  return bytes;
}

/// Samples that are no greys, lights or process inks, as files have them.
bool tellsOtherColours(const ColourSpacePtr& space, const raster::Image& image) {
  using enum ColourSpace::Kind;
  // The number of parts has to match the planes, as the samples are handed to ofSamples with this
  // space.
  return space && space->parts == std::size_t(image.planes()) &&
         (space->kind == inks || space->kind == indexed || space->kind == lab);
}

/// Its own picture that tells how opaque the pixels are; null for none. One that can't be read is a
/// failure: without it a layer of a scan would cover all others.
Outcome<ImagePtr> alphaOf(Object dictionary, Object resources, int depth) {
  Object soft = dictionary.getKey("/SMask");
  Object hard = dictionary.getKey("/Mask");
  Object mask = soft.isStream() ? soft : hard;
  // A /Mask that is a list of numbers is a colour key and no stream, so it ends here as none.
  // Masks get no mask of their own, so that one that refers to itself isn't read for ever.
  if (!mask.isStream() || depth > 0) return ImagePtr();
  const auto read = readPicture(mask, resources, colour::Colour::black(), depth + 1);
  if (!read) return read;
  // A hard mask paints where its bits are 0, which became the alpha of a stencil.
  const ImagePtr alpha = (*read)->alpha() && !soft.isStream() ? (*read)->properties().alpha : *read;
  return alpha->isMask() ? alpha
                         : raster::converted(*alpha, Kind::grey, *colour::Conversion::plain());
}

/// Both get as many pixels as the finer one has: scans have their letters as a fine mask of a
/// coarse picture. Large sheets need no more than can be read.
Outcome<ImagePtr> withAlpha(ImagePtr image, ImagePtr alpha) {
  constexpr double enough = 20e6;
  // A mask of 10000 by 8000 has 80 million pixels, so the factor is sqrt(0.25) = 0.5 and 5000 by
  // 4000 are left. The picture itself isn't made smaller. Dividing twice keeps the product out of
  // int.
  const double finer = std::min(1.0, std::sqrt(enough / alpha->width() / alpha->height()));
  const PixelSize size{std::max(image->width(), int(alpha->width() * finer)),
                       std::max(image->height(), int(alpha->height() * finer))};
  // The picture gets copies of its own pixels, since samples that are places in a palette can't be
  // mixed.
  for (const auto& [each, scaling] :
       {std::pair(&image, raster::Scaling::nearest), std::pair(&alpha, raster::Scaling::smooth)}) {
    if ((*each)->size() == size) continue;
    const auto resized = raster::resized(**each, size, scaling);
    if (!resized) return resized;
    *each = *resized;
  }
  raster::Properties properties = image->properties();
  properties.alpha = std::move(alpha);
  return image->with(std::move(properties));
}

/// The colours alone, where half-clear pixels were mixed with one behind them before.
Outcome<ImagePtr> withoutMatte(ImagePtr image, std::vector<double> matte) {
  const Kind kind = image->kind();
  const bool isOfBytes = kind == Kind::rgb || kind == Kind::cmyk || kind == Kind::grey;
  // A list that doesn't fit the planes, such as an empty one, leaves the picture as it is.
  if (!isOfBytes || matte.size() != std::size_t(image->planes())) return image;
  if (kind == Kind::rgb) std::swap(matte[0], matte[2]);
  auto target = Builder::make(kind, image->size());
  if (!target) return target.result();
  target->properties = image->properties();
  for (int y = 0; y < image->height(); ++y) {
    const std::uint8_t* mixed = image->row(y);
    std::uint8_t* pure = target->row(y);
    for (int x = 0; x < image->width(); ++x) {
      // Both have the same size after withAlpha. At least 1 keeps the division below from 0.
      const double seen = std::max<int>(image->alpha()->row(y)[x], 1) / 255.0;
      for (const double part : matte) {
        const double behind = part * 255;
        // Undoes mixed = behind + (pure - behind) * seen. With white behind, an alpha of 51 and
        // 204 in the picture, seen is 0.2 and 255 - 51 / 0.2 = 0.
        const double level = behind + (*mixed++ - behind) / seen;
        *pure++ = std::uint8_t(std::lround(std::clamp(level, 0.0, 255.0)));
      }
    }
  }
  return target->finish();
}

}  // namespace

Outcome<ImagePtr> readPicture(Object stream, Object resources, const colour::Colour& stencil,
                              int depth) {
  Object dictionary = stream.getDict();
  const PixelSize size{wholeNumber(entry(dictionary, "/Width", "/W"), 0),
                       wholeNumber(entry(dictionary, "/Height", "/H"), 0)};
  if (size.isEmpty() || size.width > raster::longestSide || size.height > raster::longestSide) {
    return Result::failure(texts::importDamaged);
  }
  Object stencilFlag = entry(dictionary, "/ImageMask", "/IM");
  const bool isStencil = stencilFlag.isBool() && stencilFlag.getBoolValue();
  const int bits = isStencil ? 1 : wholeNumber(entry(dictionary, "/BitsPerComponent", "/BPC"), 8);
  const std::vector<double> decode = numbersOf(entry(dictionary, "/Decode", "/D"));
  const bool isInverted = decode.size() >= 2 && decode[0] > decode[1];
  const Filter filter = lastFilter(dictionary);
  const ColourSpacePtr space =
      ColourSpace::read(entry(dictionary, "/ColorSpace", "/CS"), resources);

  // Stays a failure for colour spaces and depths that aren't handled and for the two filters named
  // below.
  Outcome<ImagePtr> image = Result::failure(texts::importDamaged);
  if (filter.name == "/DCTDecode" || filter.name == "/DCT" || filter.name == "/CCITTFaxDecode" ||
      filter.name == "/CCF") {
    std::string file = contentOf(stream);
    const bool isFax = filter.name.starts_with("/CC");
    if (isFax) {
      file = faxFile(file, filter.parameters, size);
    } else {
      forgetCamera(file);
    }
    image = raster::read(file);
    if (!image) return image;
    // Files of inks are turned over when they are read by themselves, but not here. What a shape
    // paints is black.
    constexpr std::string_view markOfInks("\xFF\xEE\0\16Adobe", 9);
    // The mark is the start of an APP14 segment with its length of 14 and has a zero inside, hence
    // the given size.
    const bool isTurned =
        isStencil || ((*image)->kind() == Kind::cmyk && file.find(markOfInks) != std::string::npos);
    const bool isOther = !isStencil && tellsOtherColours(space, **image);
    // Two turnings cancel: a marked file of inks whose /Decode runs from 1 to 0 stays as it was
    // read. For other colours /Decode isn't counted here, because ofSamples applies it.
    if (isTurned != (isInverted && !isOther)) image = turned(**image);
    if (image && isOther)
      image = ofSamples(samplesOf(**image), (*image)->size(), isFax ? 1 : 8, *space, decode);
    if (image && space && space->profile) image = raster::labelled(*image, space->profile);
    // A stencil is done here; its own mask entries aren't looked at.
    if (isStencil && image) {
      image = raster::converted(**image, Kind::grey, *colour::Conversion::plain());
      if (image) return painted(*image, stencil);
    }
    if (!image) return image;
  } else if (filter.name != "/JPXDecode" && filter.name != "/JBIG2Decode") {
    const std::string bytes = contentOf(stream);
    if (isStencil) {
      const auto shape = shapeOf(bytes, size, isInverted);
      return shape ? painted(*shape, stencil) : shape;
    }
    if (!space || space->parts == 0 || space->parts > 32 ||
        space->kind == ColourSpace::Kind::pattern ||
        (bits != 1 && bits != 2 && bits != 4 && bits != 8 && bits != 16)) {
      return image;
    }
    image = ofSamples(bytes, size, bits, *space, decode);
    const std::vector<double> key = numbersOf(dictionary.getKey("/Mask"));
    // A colour key needs the raw bytes, so it is applied here, and such a picture takes no other
    // mask.
    if (image && key.size() == 2 * space->parts) return withoutKey(**image, bytes, bits, key);
  }
  if (!image) return image;
  const auto alpha = alphaOf(dictionary, resources, depth);
  if (!alpha) return alpha;
  if (!*alpha) return image;
  const auto cutOut = withAlpha(*image, *alpha);
  Object soft = dictionary.getKey("/SMask");
  // A /Matte stands in the dictionary of the soft mask, so hard ones end here.
  if (!cutOut || !soft.isStream()) return cutOut;
  return withoutMatte(*cutOut, numbersOf(soft.getDict().getKey("/Matte")));
}

}  // namespace foreign::pdf
