#include "filters/PictureFilter.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "com/Automation.h"
#include "filters/PagePicture.h"
#include "raster/Builder.h"

namespace filters {
namespace {

constexpr std::uint64_t largestFile = std::uint64_t(2) << 30;

class PictureOptions : public com::Object<PictureOptions> {
 public:
  static const com::Class& type() {
    using Options = PictureOptions;
    static const com::Class type =
        com::Members<Options>("PictureOptions")
            .property("Quality", &Options::quality, &Options::setQuality)
            .property("Interlaced", &Options::isInterlaced, &Options::setInterlaced)
            .property("Compressed", &Options::isCompressed, &Options::setCompressed)
            .property("Width", &Options::width, &Options::setWidth)
            .property("Height", &Options::height, &Options::setHeight)
            .property("Resolution", &Options::resolution, &Options::setResolution)
            .property("AntiAliased", &Options::isAntialiased, &Options::setAntialiased)
            .property("Transparent", &Options::isTransparent, &Options::setTransparent);
    return type;
  }

  int quality() const { return options.quality; }
  void setQuality(int quality) { options.quality = std::clamp(quality, 1, 100); }
  bool isInterlaced() const { return options.interlaced; }
  void setInterlaced(bool on) { options.interlaced = on; }
  bool isCompressed() const { return options.compressed; }
  void setCompressed(bool on) { options.compressed = on; }

  // Of drawings, which have no pixels of their own.
  int width() const { return picture.size.width; }
  void setWidth(int width) { picture.size.width = std::clamp(width, 0, raster::longestSide); }
  int height() const { return picture.size.height; }
  void setHeight(int height) { picture.size.height = std::clamp(height, 0, raster::longestSide); }
  int resolution() const { return int(std::lround(picture.resolution.perInch())); }
  void setResolution(int dots) {
    picture.resolution = Resolution::perInch(std::clamp(dots, 1, 10'000));
  }
  bool isAntialiased() const { return picture.antialiased; }
  void setAntialiased(bool on) { picture.antialiased = on; }
  bool isTransparent() const { return picture.transparent; }
  void setTransparent(bool on) { picture.transparent = on; }

  raster::WriteOptions options;
  PagePicture picture;
};

}  // namespace

PictureFilter::PictureFilter(int id, raster::FileFormat format, std::vector<std::string> endings)
    : Filter({.id = id, .endings = std::move(endings), .nature = Format::Nature::picture}),
      format_(format) {}

bool PictureFilter::recognises(const InputFile& file) const {
  const auto start = file.read(0, std::min<std::uint64_t>(file.size(), 64));
  return start && raster::formatOf(*start) == format_;
}

Outcome<Header> PictureFilter::readHeader(const InputFile& file) const {
  if (file.size() > largestFile) return Result::failure(loadString("format.too-large"));
  const auto bytes = file.read(0, file.size());
  if (!bytes) return bytes.result();
  const auto told = raster::readHeader(*bytes);
  if (!told) return told.result();
  Header header;
  header.size = told->size;
  header.horizontal = told->horizontal;
  header.vertical = told->vertical;
  header.bitsPerPixel = told->planes * raster::bitsPerPlane(told->kind);
  header.images = told->pages;
  return header;
}

Outcome<Content> PictureFilter::read(const InputFile& file, const ReadRequest& request,
                                     Progress&) const {
  if (file.size() > largestFile) return Result::failure(loadString("format.too-large"));
  const auto bytes = file.read(0, file.size());
  if (!bytes) return bytes.result();
  auto image = raster::read(*bytes, request.image);
  if (!image) return image.result();
  return Content(*std::move(image));
}

Result PictureFilter::write(const std::filesystem::path& path, const WriteRequest& request,
                            Progress&) const {
  const auto* chosen = dynamic_cast<const PictureOptions*>(request.options.get());
  raster::ImagePtr image;
  if (const auto* drawing = std::get_if<Drawing>(&request.content)) {
    PagePicture wanted = chosen ? chosen->picture : PagePicture();
    if (!request.pages.empty()) wanted.page = request.pages.front();
    wanted.objects = request.objects;
    wanted.colours = request.colours;
    auto painted = paint(drawing->content.version, wanted);
    if (!painted) return painted.result();
    image = *std::move(painted);
  } else {
    image = std::get<raster::ImagePtr>(request.content);
  }
  if (!image) return Result::failure(loadString("format.no-picture"));
  const raster::WriteOptions options = chosen ? chosen->options : raster::WriteOptions();
  const auto bytes = raster::toBytes(*image, format_, *request.colours, options);
  if (!bytes) return bytes.result();
  return replaceFile(path, *bytes);
}

ComPtr<IDispatch> PictureFilter::options() const {
  return makeCom<PictureOptions>();
}

}  // namespace filters
