#include "filters/foreign/pdf/Pictures.h"

#include <algorithm>

#include "raster/Convert.h"
#include "raster/Files.h"
#include "raster/Rows.h"

namespace foreign::pdf {

namespace {

using colour::Model;
using raster::Image;
using raster::Kind;

/// Rows as PDF has them: packed, red first, the higher byte first.
std::string samples(const Image& image) {
  const auto width = static_cast<std::size_t>(image.width());
  const std::size_t rowBytes = (width * static_cast<std::size_t>(image.bitsPerPixel()) + 7) / 8;
  std::string bytes;
  bytes.reserve(rowBytes * static_cast<std::size_t>(image.height()));
  for (int y = 0; y < image.height(); ++y) {
    bytes.append(reinterpret_cast<const char*>(image.row(y)), rowBytes);
    char* row = bytes.data() + bytes.size() - rowBytes;
    if (image.kind() == Kind::rgb) {
      for (std::size_t x = 0; x < width; ++x) std::swap(row[3 * x], row[3 * x + 2]);
    } else if (image.bitsPerPlane() == 16) {
      if (image.kind() == Kind::rgb16) {
        for (std::size_t x = 0; x < width; ++x) {
          std::swap_ranges(row + 6 * x, row + 6 * x + 2, row + 6 * x + 4);
        }
      }
      for (std::size_t i = 0; i < rowBytes; i += 2) std::swap(row[i], row[i + 1]);
    }
  }
  return bytes;
}

std::string indexedSpace(const raster::Palette& palette) {
  std::string text = "[/Indexed/DeviceRGB " + std::to_string(palette.size() - 1) + '<';
  for (const raster::Rgb c : palette.colours()) {
    constexpr char digits[] = "0123456789ABCDEF";
    for (const std::uint8_t part : {c.red, c.green, c.blue}) {
      text += digits[part >> 4];
      text += digits[part & 15];
    }
  }
  return text + ">]";
}

}  // namespace

const std::string& Pictures::name(const Picture& picture) {
  std::string& name = names_[{picture.image, picture.isSmooth}];
  if (name.empty()) name = file_.name("/XObject", object(*picture.image, picture.isSmooth));
  return name;
}

Reference Pictures::object(const Image& image, bool isSmooth) {
  Kind kind = image.kind();
  if (options_.model == Model::rgb && kind != Kind::palette && kind != Kind::rgb16) {
    kind = Kind::rgb;
  }
  if (options_.model == Model::cmyk) kind = Kind::cmyk;
  if (options_.model == Model::grey && kind != Kind::blackWhite && kind != Kind::grey16) {
    kind = Kind::grey;
  }
  // Inks of their own in pictures are rare, and few programs know them.
  if (kind == Kind::deviceN) kind = Kind::cmyk;
  if (kind == Kind::mask) kind = Kind::grey;

  raster::ImagePtr converted;
  const Image* stored = &image;
  if (kind != image.kind() && !(kind == Kind::grey && image.kind() == Kind::mask)) {
    auto made = raster::converted(image, kind, *options_.colours);
    if (!made) throw std::runtime_error(made.reason());
    converted = *made;
    stored = converted.get();
  }

  const std::string extent = "/Type/XObject/Subtype/Image/Width " + std::to_string(image.width()) +
                             "/Height " + std::to_string(image.height());
  std::string entries = extent + "/BitsPerComponent " + std::to_string(stored->bitsPerPlane()) +
                        (isSmooth ? "/Interpolate true" : "");
  std::string space = kind == Kind::cmyk                         ? "/DeviceCMYK"
                      : kind == Kind::rgb || kind == Kind::rgb16 ? "/DeviceRGB"
                                                                 : "/DeviceGray";
  if (kind == Kind::palette) space = indexedSpace(*stored->palette());
  if (kind == Kind::lab) space = "[/Lab<</WhitePoint[0.9642 1 0.8249]/Range[-128 127 -128 127]>>]";
  if (const colour::ProfilePtr& profile = stored->properties().profile;
      profile && options_.hasProfiles && space.front() == '/') {
    const Reference stream =
        file_.stream(std::string_view(reinterpret_cast<const char*>(profile->bytes().data()),
                                      profile->bytes().size()),
                     "/N " + std::to_string(stored->planes()) + "/Alternate" + space);
    space = "[/ICCBased" + stream.text() + ']';
  }
  entries += "/ColorSpace" + space;

  if (image.alpha()) {
    entries +=
        "/SMask" +
        file_.stream(samples(*image.alpha()), extent + "/ColorSpace/DeviceGray/BitsPerComponent 8")
            .text();
  }

  if (options_.jpegQuality > 0 && (kind == Kind::rgb || kind == Kind::grey)) {
    raster::Properties bare;
    const auto jpeg = raster::toBytes(*stored->with(bare), raster::FileFormat::jpeg,
                                      *options_.colours, {.quality = options_.jpegQuality});
    if (jpeg) return file_.stream(*jpeg, std::move(entries), "/DCTDecode");
  }
  return file_.stream(samples(*stored), std::move(entries));
}

}  // namespace foreign::pdf
