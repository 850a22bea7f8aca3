/*
 * Writes raster images into a PDF file as image objects and gives back the names they got there.
 * Pictures::name looks in its map first and calls object() only for a picture that has no name
 * yet. There, samplesOfInks or spaceOfInks first settles whether the picture keeps inks of its
 * own; that answer rules the kind of pixels stored, their conversion and the colour space written.
 * The soft mask goes out as a stream before the picture's own. A failed conversion is thrown as
 * std::runtime_error.
 */
#include "filters/foreign/pdf/Pictures.h"

#include <algorithm>
#include <cmath>

#include "filters/foreign/PictureRules.h"
#include "filters/foreign/pdf/Colours.h"
#include "raster/Bits.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "raster/Duotone.h"
#include "raster/Files.h"
#include "raster/Mask.h"
#include "raster/Profiles.h"
#include "raster/Rows.h"

namespace foreign::pdf {

namespace {

using colour::Model;
using raster::Image;
using raster::Kind;

/// Rows as PDF has them: packed, red first.
std::string samples(const Image& image) {
  const auto width = static_cast<std::size_t>(image.width());
  // Rounded up, as each row of a PDF picture starts on a whole byte: 10 pixels of one bit take (10
  // + 7) / 8 = 2 bytes. What a row holds beyond that is not copied.
  const std::size_t rowBytes = (width * static_cast<std::size_t>(image.bitsPerPixel()) + 7) / 8;
  std::string bytes;
  bytes.reserve(rowBytes * static_cast<std::size_t>(image.height()));
  for (int y = 0; y < image.height(); ++y) {
    bytes.append(reinterpret_cast<const char*>(image.row(y)), rowBytes);
    char* row = bytes.data() + bytes.size() - rowBytes;
    if (image.kind() == Kind::rgb) {
      for (std::size_t x = 0; x < width; ++x) std::swap(row[3 * x], row[3 * x + 2]);
    }
  }
  return bytes;
}

/// With the same profile. Many computers print turned pictures of 16 bits with parts missing.
raster::ImagePtr inEightBits(const Image& fine) {
  const Kind kind = fine.kind() == Kind::rgb16 ? Kind::rgb : Kind::grey;
  // The profile is taken off before the plain conversion and put back on the result, so it labels
  // the new numbers but has no part in making them.
  const auto made = raster::converted(*raster::labelled(fine.with(fine.properties()), nullptr),
                                      kind, *colour::Conversion::plain());
  if (!made) throw std::runtime_error(made.reason());
  return raster::labelled(*made, fine.properties().profile);
}

/// `colours` has the bytes of one after the other.
std::string indexedSpace(const std::string& space, int count, std::string_view colours) {
  constexpr char digits[] = "0123456789ABCDEF";
  // PDF wants the highest index here, not the count: two colours give 1. The space follows without
  // a blank, so it has to begin with a slash or a bracket.
  std::string text = "[/Indexed" + space + ' ' + std::to_string(count - 1) + '<';
  for (const char byte : colours) {
    text += digits[std::uint8_t(byte) >> 4];
    text += digits[byte & 15];
  }
  return text + ">]";
}

std::string bytesOf(const raster::Palette& palette) {
  std::string bytes;
  for (const raster::Rgb c : palette.colours())
    for (const std::uint8_t part : {c.red, c.green, c.blue}) bytes += char(part);
  return bytes;
}

/// Both inks of a scan, as a picture of two dots; null for all others.
raster::ImagePtr inksOfDots(const Image& image) {
  if (!hasInkedDots(image)) return nullptr;
  auto both = raster::Builder::make(Kind::deviceN, {2, 1}, 2);
  if (!both) return nullptr;
  // Two dots of two planes are four bytes: byte 0 is the first ink of the first dot, byte 3 the
  // second ink of the second dot.
  both->row(0)[0] = both->row(0)[3] = 255;
  both->properties.inks = image.properties().inks;
  return both->finish();
}

/// A bit for each: a scan of a large sheet has hundreds of millions.
std::string bitsOfDots(const Image& image) {
  const auto rowBytes = std::size_t(image.width() + 7) / 8;
  std::string bytes(rowBytes * std::size_t(image.height()), '\0');
  for (int y = 0; y < image.height(); ++y) {
    const std::uint8_t* const row = image.row(y);
    auto* const bits = reinterpret_cast<std::uint8_t*>(&bytes[std::size_t(y) * rowBytes]);
    // The second ink's amount decides the bit, so 0 stands for the first ink and 1 for the second,
    // in the order of inksOfDots and printOf.
    for (int x = 0; x < image.width(); ++x) raster::setBit(bits, x, row[2 * std::size_t(x) + 1]);
  }
  return bytes;
}

/// What each of its numbers prints, for pictures that have inks of their own; empty for others.
std::vector<Colours::Mix> printOf(const Image& image, bool hasDots) {
  std::vector<Colours::Mix> mixes;
  if (hasDots)
    for (const colour::Colour& ink : image.properties().inks) mixes.push_back({{ink, 1}});
  if (const raster::Duotone* const duotone = image.properties().duotone.get()) {
    // The index is the grey of a pixel, and the curves run the other way: grey 255 takes tones[0],
    // grey 0 takes tones[255].
    mixes.resize(256);
    for (int i = 0; i < duotone->inkCount; ++i) {
      const auto& [colour, curve] = duotone->inks[std::size_t(i)];
      const std::array<std::uint8_t, 256> tones = raster::toneTable(curve);
      // The pixels are greys, and the curves begin with white.
      for (std::size_t grey = 0; grey < 256; ++grey)
        mixes[grey].emplace_back(colour, tones[255 - grey] / 255.0);
    }
  }
  return mixes;
}

std::string bytesOf(const std::vector<std::vector<double>>& tones) {
  std::string bytes;
  for (const std::vector<double>& tone : tones)
    for (const double amount : tone) bytes += char(std::lround(std::clamp(amount, 0., 1.) * 255));
  return bytes;
}

}  // namespace

std::optional<std::string> spaceOfInks(const Image& image, bool hasDots, const Colours& colours) {
  // Duotones of process inks are told with these: mixed as on the screen, black would need all
  // four.
  const raster::Duotone* const duotone = image.properties().duotone.get();
  const bool isOfInks =
      duotone &&
      std::all_of(duotone->inks.begin(), duotone->inks.begin() + duotone->inkCount,
                  [](const auto& ink) { return ink.colour.isCmyk() || ink.colour.isSpot(); });
  const auto print = colours.withInks(printOf(image, hasDots), isOfInks);
  if (!print) return {};
  return indexedSpace(print->space, int(print->tones.size()), bytesOf(print->tones));
}

std::optional<InkSamples> samplesOfInks(const Image& image, const Colours& colours) {
  if (image.kind() != Kind::deviceN) return {};
  std::vector<Colours::Mix> inks;
  for (const colour::Colour& ink : image.properties().inks) inks.push_back({{ink, 1}});
  const auto common = colours.withInks(inks);
  if (!common) return {};
  InkSamples made{common->space, common->tones.front().size(), {}};
  const auto width = std::size_t(image.width());
  made.bytes.reserve(width * std::size_t(image.height()) * made.parts);
  for (int y = 0; y < image.height(); ++y) {
    const std::uint8_t* amounts = image.row(y);
    for (std::size_t x = 0; x < width; ++x, amounts += image.planes()) {
      for (std::size_t part = 0; part < made.parts; ++part) {
        // Inks may share a part of the space, so their shares are added: amounts 200 and 100 with
        // tones 1 and 0.8 give 280, stored as 255. A byte is read for each ink, so the picture
        // needs at least as many planes as inks.
        double sum = 0;
        for (std::size_t ink = 0; ink < inks.size(); ++ink)
          sum += amounts[ink] * common->tones[ink][part];
        made.bytes += char(std::min(std::lround(sum), 255L));
      }
    }
  }
  return made;
}

const std::string& Pictures::name(const Picture& picture) {
  // An empty name means not yet stored. If object() throws, the entry stays empty and the next
  // call tries again. References given out stay valid as the map grows, since std::map does not
  // move its entries.
  std::string& name = names_[{picture.image, picture.isSmooth}];
  if (name.empty()) name = file_.name("/XObject", object(*picture.image, picture.isSmooth));
  return name;
}

Reference Pictures::object(const Image& image, bool isSmooth) {
  if (image.bitsPerPlane() == 16) return object(*inEightBits(image), isSmooth);
  Kind kind = image.kind();
  if (options_.model == Model::rgb && kind != Kind::palette) kind = Kind::rgb;
  if (options_.model == Model::cmyk) kind = Kind::cmyk;
  if (options_.model == Model::grey && kind != Kind::blackWhite) kind = Kind::grey;
  if (kind == Kind::deviceN) kind = Kind::cmyk;
  if (kind == Kind::mask) kind = Kind::grey;

  const raster::ImagePtr inks = inksOfDots(image);
  const Colours colours(options_, &file_);
  // Scans of two inks skip this, as they are stored with one bit for each pixel and not with a
  // byte for each part.
  const auto amounts = inks ? std::nullopt : samplesOfInks(image, colours);
  const auto ownInks = amounts ? amounts->space : spaceOfInks(image, bool(inks), colours);
  if (ownInks && !inks) kind = amounts ? Kind::deviceN : Kind::palette;
  raster::ImagePtr converted;
  const Image* stored = &image;
  // Without profiles in the file nothing would tell what the numbers mean, so even a picture that
  // keeps its kind is converted with the colours of the options. CMYK and own inks do not ask for
  // this.
  const bool isUntold =
      kind != Kind::cmyk && kind == image.kind() && !options_.hasProfiles && !ownInks;
  if (isUntold || (kind != image.kind() && !(kind == Kind::grey && image.kind() == Kind::mask))) {
    // For a scan only the two dots of its inks are converted, and `stored` is then a picture of 2
    // by 1.
    auto made = raster::converted(inks ? *inks : image, kind, *options_.colours);
    if (!made) throw std::runtime_error(made.reason());
    converted = *made;
    stored = converted.get();
  }
  if (stored->alpha() && stored->bitsPerPlane() == 8) {
    // `stored` may point to what `converted` holds, so the new picture is complete before the old
    // one is let go.
    const auto made = raster::withColoursBehindEdges(*stored);
    if (!made) throw std::runtime_error(made.reason());
    converted = *made;
    stored = converted.get();
  }

  // Taken from the image and not from `stored`, which may be just the two dots. The soft mask uses
  // it as well, so it must be as large as the picture.
  const std::string extent = "/Type/XObject/Subtype/Image/Width " + std::to_string(image.width()) +
                             "/Height " + std::to_string(image.height()) +
                             (isSmooth ? "/Interpolate true" : "");
  std::string entries =
      extent + "/BitsPerComponent " + std::to_string(inks ? 1 : stored->bitsPerPlane());
  const bool isOfLight = kind == Kind::rgb || kind == Kind::palette;
  std::string space = kind == Kind::cmyk ? "/DeviceCMYK" : isOfLight ? "/DeviceRGB" : "/DeviceGray";
  colour::ProfilePtr profile = stored->properties().profile;
  if (!profile && isOfLight) profile = options_.colours->space().rgb;
  if (profile && options_.hasProfiles && !ownInks)
    space = file_.profiledSpace(space, kind == Kind::cmyk ? 4 : isOfLight ? 3 : 1, *profile);
  if (ownInks)
    space = *ownInks;
  else if (kind == Kind::palette)
    space = indexedSpace(space, stored->palette()->size(), bytesOf(*stored->palette()));
  else if (inks)
    space = indexedSpace(space, 2, samples(*stored));
  // The range is written out because PDF otherwise takes -100 to 100 and would read the stored
  // bytes on another scale.
  if (kind == Kind::lab) space = "[/Lab<</WhitePoint[0.9642 1 0.8249]/Range[-128 127 -128 127]>>]";
  entries += "/ColorSpace" + space;

  if (image.alpha()) {
    entries +=
        "/SMask" +
        file_.stream(samples(*image.alpha()), extent + "/ColorSpace/DeviceGray/BitsPerComponent 8")
            .text();
  }

  // Has to come before the JPEG step: `stored` is here only the two dots, which would be written
  // in place of the whole scan.
  if (inks) return file_.stream(bitsOfDots(image), std::move(entries));
  const bool isOfInks = kind == Kind::cmyk;
  // Palettes stay out, since JPEG changes numbers a little and a changed index is another colour.
  if (options_.jpegQuality > 0 && (isOfInks || kind == Kind::rgb || kind == Kind::grey)) {
    raster::Properties bare;
    // Made without properties, as the entries already tell the colour space. If it fails, the
    // plain samples are written with the same entries.
    const auto jpeg = raster::toBytes(*stored->with(bare), raster::FileFormat::jpeg,
                                      *options_.colours, {.quality = options_.jpegQuality});
    // Such files tell how much of the paper each ink leaves.
    if (jpeg && isOfInks) entries += "/Decode[1 0 1 0 1 0 1 0]";
    if (jpeg) return file_.stream(*jpeg, std::move(entries), "/DCTDecode");
  }
  return file_.stream(amounts ? amounts->bytes : samples(*stored), std::move(entries));
}

}  // namespace foreign::pdf
