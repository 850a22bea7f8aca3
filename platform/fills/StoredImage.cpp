/*
 * Stores raster images as numbered wire fields and reads them back. Pixels go out as they are, or
 * as differences if the caller asks for that and some sample rows look like a photograph. The
 * reader gathers the fields first, as they may come in any order, then checks the byte count
 * against the measures and builds the image. A failure is passed up through readInside, and the
 * caller's image is set at the very end, so it stays as it was on failure.
 */
#include <algorithm>
#include <cstring>
#include <vector>

#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "raster/Builder.h"
#include "raster/Duotone.h"

namespace fills {
namespace {

using raster::Kind;

// These numbers stand in stored images, from kind as 1 to differences as 13. A new one belongs at
// the end: further up it would shift those after it, and stored pixels would be taken for another
// field.
enum Field : std::uint32_t {
  kind = 1,
  width,
  height,
  planes,
  horizontal,
  vertical,
  palette,
  ink,
  profile,
  alpha,
  pixels,
  duotone,
  differences
};

// readImage casts a stored number to a Kind and fails if it is not in this list, so a new kind
// must be added here before it can be read.
constexpr Kind kinds[] = {Kind::rgb, Kind::cmyk,  Kind::grey,   Kind::blackWhite, Kind::palette,
                          Kind::lab, Kind::rgb16, Kind::grey16, Kind::deviceN,    Kind::mask};

// Inks and overprints carry no index: readDuotone fills its slots in the order of arrival. The
// slots past inkCount are written too, so that the others keep their places.
void writeDuotone(wire::Writer& out, const raster::Duotone& d) {
  out.integer(1, d.inkCount);
  out.integer(2, d.usesOverprints);
  for (const auto& ink : d.inks) {
    out.message(3, [&] {
      write(out, 1, ink.colour);
      out.message(2, [&] {
        for (const auto& handle : ink.curve) out.bare(handle.darkness), out.bare(handle.ink);
      });
    });
  }
  for (const auto& overprint : d.overprints) writeRow(out, 4, overprint);
}

std::shared_ptr<const raster::Duotone> readDuotone(wire::Reader& in) {
  auto d = std::make_shared<raster::Duotone>();
  std::size_t ink = 0;
  std::size_t overprint = 0;
  // Numbers out of range are moved to the nearer end, not refused: 300 becomes 255, -5 becomes 0.
  const auto byte = [](std::int64_t value) { return int(std::clamp<std::int64_t>(value, 0, 255)); };
  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case 1:
        d->inkCount = static_cast<int>(field.integerBetween(1, 4));
        break;
      case 2:
        d->usesOverprints = field.integer() != 0;
        break;
      case 3: {
        if (ink == d->inks.size()) return field.fail();
        auto& target = d->inks[ink++];
        readInside(field, [&](wire::Reader& part) {
          if (part.field() == 1) read(part, target.colour);
          if (part.field() != 2) return;
          std::vector<int> numbers;
          readRow(part, [&](std::int64_t value) { numbers.push_back(byte(value)); });
          target.curve.clear();
          // Pairs of darkness and ink: 0, 0, 255, 200 gives two handles. An odd number at the end
          // has no partner and is dropped.
          for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) {
            target.curve.push_back({numbers[i], numbers[i + 1]});
          }
          // Handles of equal darkness count as sorted: 0, 128, 128, 255 passes, while 0, 200, 100
          // fails.
          const auto isBefore = [](const auto& a, const auto& b) {
            return a.darkness < b.darkness;
          };
          // Curves from files may begin and end anywhere.
          if (target.curve.size() < 2 || !std::ranges::is_sorted(target.curve, isBefore))
            part.fail();
        });
        break;
      }
      case 4: {
        if (overprint == d->overprints.size()) return field.fail();
        auto& target = d->overprints[overprint++];
        std::size_t i = 0;
        // Inks that together give more than full ink were once written as their sum.
        readRow(field, [&](std::int64_t value) {
          if (i < target.size()) target[i++] = byte(value);
        });
        break;
      }
    }
  });
  return d;
}

/// An alpha has one of its own where colours are hidden. There it ends, so that images cannot be
/// nested without end.
constexpr int mostAlphas = 2;

// ---- Pixels as differences: each sample from the mean of those beside and above it, which are 0
// outside of the image.

void toDifferences(char* to, const std::uint8_t* row, const std::uint8_t* above, std::size_t size,
                   std::size_t planes) {
  for (std::size_t i = 0; i < planes; ++i) to[i] = char(row[i] - above[i] / 2);
  // The sample beside is the same plane one pixel to the left. With 90 beside, 101 above and 100
  // here, the mean is 191 / 2 = 95 and 5 is written. The cast wraps: 0 next to 255 and 255 gives
  // -255, stored as 1.
  for (std::size_t i = planes; i < size; ++i)
    to[i] = char(row[i] - (row[i - planes] + above[i]) / 2);
}

// Undoes toDifferences exactly, as long as both round the mean alike: 5 + 95 is 100 again, and 1 +
// 255 wraps to 0. Each sample needs the finished one to its left, and above must be a finished
// row, not differences.
void fromDifferences(std::uint8_t* row, const char* from, const std::uint8_t* above,
                     std::size_t size, std::size_t planes) {
  for (std::size_t i = 0; i < planes; ++i) row[i] = std::uint8_t(from[i] + above[i] / 2);
  for (std::size_t i = planes; i < size; ++i)
    row[i] = std::uint8_t(from[i] + (row[i - planes] + above[i]) / 2);
}

/// Every so many rows, one after the other.
std::string differencesIn(const raster::Image& image, int every = 1) {
  const std::size_t size = image.rowBytes();
  const std::vector<std::uint8_t> nothing(size);
  // The count of rows is rounded up: 100 rows with every third taken makes (100 + 2) / 3 = 34, for
  // rows 0 to 99.
  std::string all(size * std::size_t((image.height() + every - 1) / every), '\0');
  char* to = all.data();
  // The row above is the true neighbour y - 1, also where rows are skipped, so the sample holds
  // the same differences as the whole.
  for (int y = 0; y < image.height(); y += every, to += size)
    toDifferences(to, image.row(y), y > 0 ? image.row(y - 1) : nothing.data(), size,
                  std::size_t(image.planes()));
  return all;
}

/// Drawings and texts are packed better as they are: most of their pixels are like their
/// neighbours.
bool isPhotograph(const raster::Image& image) {
  // Differences work on bytes that are levels. Entry numbers of a palette say nothing by their
  // distance, and planes of other depths do not fill one byte a sample.
  if (raster::bitsPerPlane(image.kind()) != 8 || image.kind() == Kind::palette) return false;
  constexpr int someRows = 32;
  // Takes about 32 rows spread over the height: 1000 rows in steps of 31 make 33. Below 64 rows
  // the step is 1 and the whole image is measured.
  const std::string some = differencesIn(image, std::max(image.height() / someRows, 1));
  return std::size_t(std::ranges::count(some, '\0')) < some.size() / 2;
}

// The last argument says how many alphas may still lie inside: the outermost image gets 2, its
// alpha 1, the alpha of that 0, and one more fails.
void readImage(wire::Reader& in, raster::ImagePtr& image, int alphas) {
  Kind imageKind = Kind::rgb;
  PixelSize size;
  int planeCount = 1;
  std::string_view bytes;
  bool areDifferences = false;
  raster::Properties properties;
  std::vector<colour::Rgb> colours;
  readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case kind:
        imageKind = Kind(field.integer<int>());
        if (std::ranges::find(kinds, imageKind) == std::end(kinds)) field.fail();
        break;
      case width:
        size.width = static_cast<int>(field.integerBetween(1, raster::longestSide));
        break;
      case height:
        size.height = static_cast<int>(field.integerBetween(1, raster::longestSide));
        break;
      case planes:
        planeCount = static_cast<int>(field.integerBetween(1, raster::mostPlanes));
        break;
      case horizontal:
        properties.horizontal = Resolution::perMetre(field.real());
        break;
      case vertical:
        properties.vertical = Resolution::perMetre(field.real());
        break;
      case palette: {
        const std::string_view rgb = field.bytes();
        if (rgb.size() % 3 != 0 || rgb.size() > 256 * 3) return field.fail();
        for (std::size_t i = 0; i < rgb.size(); i += 3) {
          colours.push_back(
              {std::uint8_t(rgb[i]), std::uint8_t(rgb[i + 1]), std::uint8_t(rgb[i + 2])});
        }
        break;
      }
      case ink:
        if (properties.inks.size() == raster::mostPlanes) return field.fail();
        read(field, properties.inks.emplace_back());
        break;
      case profile: {
        const std::string_view data = field.bytes();
        // A picture is still a picture without its profile.
        if (auto read = colour::Profile::read({data.begin(), data.end()}))
          properties.profile = *read;
        break;
      }
      case alpha:
        if (alphas == 0) return field.fail();
        readImage(field, properties.alpha, alphas - 1);
        break;
      case pixels:
      case differences:
        // Both forms share one view, and the flag follows the field read last. The bytes wait
        // undecoded because the kind and the measures may still be to come.
        areDifferences = field.field() == differences;
        bytes = field.bytes();
        break;
      case duotone:
        properties.duotone = readDuotone(field);
        break;
    }
  });
  if (!in.ok()) return;
  if (!colours.empty()) properties.palette = std::make_shared<raster::Palette>(std::move(colours));

  // The pixels must be there before room is made for them.
  if (size.isEmpty()) return in.fail();
  const std::size_t rowBytes = raster::rowBytes(imageKind, size.width, planeCount);
  // The count must be exact: with 32 bytes to a row and 4 rows, 128 pass while 127 and 129 fail.
  // Both ways of copying below rely on this and check nothing themselves.
  if (bytes.size() != rowBytes * std::size_t(size.height)) return in.fail();
  auto builder = raster::Builder::make(imageKind, size, planeCount);
  if (!builder || builder->rowBytes() != rowBytes) return in.fail();
  if (areDifferences) {
    const std::vector<std::uint8_t> nothing(rowBytes);
    // Goes from top to bottom, since each row is worked out from the finished one above. Row 0
    // takes zeros instead, as it did when written.
    for (int y = 0; y < size.height; ++y)
      fromDifferences(builder->row(y), bytes.data() + rowBytes * std::size_t(y),
                      y > 0 ? builder->row(y - 1) : nothing.data(), rowBytes,
                      std::size_t(builder->planes()));
  } else {
    std::memcpy(builder->row(0), bytes.data(), bytes.size());
  }
  builder->properties = std::move(properties);
  image = builder->finish();
}

}  // namespace

// The wish in ofPhotographs is handed on to the alpha, but each image is judged for itself: a
// photograph may go out as differences while its flat alpha goes out as plain pixels. Just one of
// the two pixel fields is written.
void write(wire::Writer& out, std::uint32_t field, const raster::Image& image,
           Pixels ofPhotographs) {
  const raster::Properties& properties = image.properties();
  out.message(field, [&] {
    out.integer(kind, int(image.kind()));
    out.integer(width, image.width());
    out.integer(height, image.height());
    out.integer(planes, image.planes());
    out.real(horizontal, properties.horizontal.perMetre());
    out.real(vertical, properties.vertical.perMetre());
    if (properties.palette) {
      std::string rgb;
      for (const colour::Rgb c : properties.palette->colours()) {
        for (const std::uint8_t part : {c.red, c.green, c.blue}) rgb += static_cast<char>(part);
      }
      out.text(palette, rgb);
    }
    for (const colour::Colour& c : properties.inks) write(out, ink, c);
    if (properties.profile) {
      const auto& bytes = properties.profile->bytes();
      out.text(profile, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    }
    if (properties.duotone) out.message(duotone, [&] { writeDuotone(out, *properties.duotone); });
    if (properties.alpha) write(out, alpha, *properties.alpha, ofPhotographs);
    // Rows lie one after the other.
    if (ofPhotographs == Pixels::differences && isPhotograph(image))
      return out.text(differences, differencesIn(image));
    out.text(pixels, {reinterpret_cast<const char*>(image.row(0)),
                      image.rowBytes() * std::size_t(image.height())});
  });
}

void read(wire::Reader& in, raster::ImagePtr& image) {
  readImage(in, image, mostAlphas);
}

}  // namespace fills
