#include "filters/exchange/PictureDrawing.h"

#include "base/Strings.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/DrawingBuilder.h"
#include "names/texts/drawing.h"
#include "names/texts/files.h"

namespace filters {

namespace {

double lengthOf(int pixels, Resolution resolution) {
  constexpr double usual = 96;
  const double dots = resolution.perInch() > 0 ? resolution.perInch() : usual;
  return pixels / dots * unitsPerInch;
}

}  // namespace

Outcome<document::Drawing> drawingOf(const raster::ImagePtr& image) {
  return drawingOf(std::vector{image});
}

Outcome<document::Drawing> drawingOf(const std::vector<raster::ImagePtr>& images) {
  DrawingBuilder builder;
  for (const raster::ImagePtr& image : images) {
    const double width = lengthOf(image->width(), image->properties().horizontal);
    const double height = lengthOf(image->height(), image->properties().vertical);
    const Matrix place{width, 0, -width / 2, 0, height, -height / 2};
    builder.beginPage({.area = place.mapBox({0, 1, 1, 0})});
    builder.picture({.image = image, .matrix = place});
    builder.endPage();
  }
  return builder.finish();
}

Outcome<Drawing> readDrawing(const std::filesystem::path& path, Progress& progress,
                             const ReadRequest& request, int format) {
  const auto file = InputFile::open(path);
  if (!file) return file.result();
  const WFilterManager& manager = WFilterManager::instance();
  const Filter* filter = format == 0 ? manager.AutosenseFile(path) : manager.find(format);
  if (!filter || !filter->format().canRead) {
    // Of a drawing that is cut off or overwritten only the name tells what it was.
    const Filter* named = WFilterManager::instance().ofName(path);
    const bool wasDrawing = named && named->format().nature == Format::Nature::native;
    return Result::failure(loadString(wasDrawing ? texts::drawingDamaged : texts::importUnknown));
  }
  // Some readers take it for a drawing without pages.
  if (file->size() == 0 && !manager.isBlank(path)) return Result::failure(texts::importDamaged);
  auto content = filter->read(*file, request, progress);
  if (!content) return content.result();
  if (auto* drawing = std::get_if<Drawing>(&*content)) return std::move(*drawing);
  std::vector<raster::ImagePtr> pages{std::get<raster::ImagePtr>(*content)};
  const auto header = filter->readHeader(*file);
  std::vector<std::string> losses = header ? header->losses : std::vector<std::string>();
  for (int page = 1; header && request.image == 0 && page < header->images; ++page) {
    if (progress.isCancelled()) return Result::cancelled();
    const auto next = filter->read(*file, {.image = page}, progress);
    if (next) {
      pages.push_back(std::get<raster::ImagePtr>(*next));
    } else {
      losses = {next.reason()};
    }
  }
  auto drawing = drawingOf(pages);
  if (!drawing) return drawing.result();
  return Drawing{.content = *std::move(drawing), .losses = std::move(losses)};
}

}  // namespace filters
