#include "module/links/EmbeddedObjects.h"

#include <algorithm>
#include <span>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/operations/Objects.h"
#include "filters/LinkedPictures.h"
#include "filters/PagePicture.h"
#include "filters/exchange/DrawingBuilder.h"
#include "filters/exchange/PictureDrawing.h"
#include "geometry/Path.h"
#include "geometry/Shapes.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/filters/Placing.h"
#include "names/texts/links.h"
#include "raster/Transform.h"

namespace links {

namespace {

namespace fs = std::filesystem;

/// Larger files are linked.
constexpr std::uint64_t largestFile = 256 << 20;
constexpr std::int32_t mm = unitsPerMillimetre;
const Resolution fineness = Resolution::perInch(150);
constexpr int longestSide = 2000;

/// Without the empty margins; null when nothing is to be seen.
raster::ImagePtr trimmed(const raster::ImagePtr& picture) {
  const raster::Image* const alpha = picture->alpha();
  if (!alpha) return picture;
  PixelRect area;
  for (int y = 0; y < alpha->height(); ++y) {
    const std::span row(alpha->row(y), std::size_t(alpha->width()));
    const auto isVisible = [](std::uint8_t value) { return value > 0; };
    const auto first = std::ranges::find_if(row, isVisible);
    if (first == row.end()) continue;
    const auto last = std::ranges::find_if(row.rbegin(), row.rend(), isVisible).base();
    area = area.united({int(first - row.begin()), y, int(last - row.begin()), y + 1});
  }
  if (area.isEmpty()) return nullptr;
  const auto rest = raster::cropped(*picture, area);
  return rest ? *rest : nullptr;
}

raster::ImagePtr painted(const document::Version& drawing, document::NodeId page) {
  std::vector<document::NodeId> objects;
  for (const document::Node* object :
       drawing.drawn(*drawing.find(page), drawing.paintedBox(*drawing.find(page)))) {
    objects.push_back(object->id);
  }
  if (objects.empty()) return nullptr;
  std::ranges::sort(objects);
  filters::PagePicture wanted{
      .page = page, .objects = objects, .resolution = fineness, .transparent = true};
  const Rect area = filters::areaOf(drawing, wanted);
  const double pixels = double(std::max(area.width(), area.height())) / unitsPerInch;
  if (pixels * fineness.perInch() > longestSide)
    wanted.resolution = Resolution::perInch(longestSide / pixels);
  const auto picture = filters::paint(drawing, wanted);
  return picture ? trimmed(*picture) : nullptr;
}

/// A sheet with a folded corner, and the name below.
raster::ImagePtr iconOf(const std::string& name) {
  constexpr std::int32_t width = 12 * mm, height = 16 * mm, fold = 4 * mm;
  auto sheet = std::make_shared<geometry::Path>();
  sheet->moveTo({-width / 2, 0});
  sheet->lineTo({width / 2, 0});
  sheet->lineTo({width / 2, height - fold});
  sheet->lineTo({width / 2 - fold, height});
  sheet->lineTo({-width / 2, height});
  sheet->close();
  auto corner = std::make_shared<geometry::Path>();
  corner->moveTo({width / 2 - fold, height});
  corner->lineTo({width / 2 - fold, height - fold});
  corner->lineTo({width / 2, height - fold});
  const foreign::Line line{.pen = {.width = mm / 4.0}, .colour = colour::Colour::grey(90)};
  filters::DrawingBuilder builder;
  builder.beginPage({{-100 * mm, 50 * mm, 100 * mm, -50 * mm}});
  builder.shape({.path = sheet, .fill = {.colour = colour::Colour::grey(250)}, .line = line});
  builder.shape({.path = corner, .line = line});
  builder.text({.characters = name,
                .family = "sans-serif",
                .size = 3.0 * mm,
                .matrix = Matrix::translation(0, -4.0 * mm),
                .anchor = foreign::Text::Anchor::middle,
                .fill = {.colour = colour::Colour::black()}});
  builder.endPage();
  const auto drawing = builder.finish();
  return drawing ? painted(drawing->version, drawing->version.pages().front()->id) : nullptr;
}

document::Node nodeOf(const document::EmbeddedFile& file, const raster::ImagePtr& picture,
                      Point middle, const std::optional<Rect>& room = {}) {
  const auto side = [](int pixels, Resolution resolution) {
    return std::max(1, toUnit(pixels / resolution.perInch() * unitsPerInch));
  };
  std::int32_t width = side(picture->width(), picture->properties().horizontal);
  std::int32_t height = side(picture->height(), picture->properties().vertical);
  if (room && !room->isEmpty()) {
    const double scale = std::min(double(room->width()) / width, double(room->height()) / height);
    width = std::max(1, toUnit(width * scale));
    height = std::max(1, toUnit(height * scale));
    middle = rounded(room->centre());
  }
  auto details = std::make_shared<document::Details>();
  details->image = picture;
  details->imageBox = {0, height, width, 0};
  details->name = file.name;
  setEmbeddedFile(*details, file);
  document::Node node;
  node.treeNodeType = document::TreeNodeType::object;
  node.pathType = document::PathType::embedded;
  node.path = std::make_shared<const geometry::Path>(geometry::rectangle(details->imageBox));
  node.transformation = Matrix::translation(middle.x - width / 2, middle.y - height / 2);
  node.details = std::move(details);
  return node;
}

}  // namespace

raster::ImagePtr pictureOf(const fs::path& path, const std::string& name, bool asIcon,
                           Progress& progress) {
  if (!asIcon) {
    if (const auto read = filters::readDrawing(path, progress)) {
      const document::Version& drawing = read->content.version;
      if (const auto picture = painted(drawing, drawing.pages().front()->id)) return picture;
    }
  }
  return iconOf(name);
}

void embedFile(WVGDoc& document, const fs::path& path, const EmbedOptions& options) {
  struct Read {
    document::EmbeddedFile file;
    raster::ImagePtr picture;
  };
  const auto read = std::make_shared<Read>();
  const std::string name = document::safeFileName(path.filename().string());
  document.operations().WaitFor(
      filled(loadString(texts::linksEmbedding), {name}),
      [=](Progress& progress) -> Result {
        read->file = {.name = name, .isIcon = options.asIcon};
        if (options.isLinked) {
          read->file.link = filters::presentLink({.file = fs::absolute(path).string()});
          if (!read->file.link)
            return Result::failure(filled(loadString(texts::linksMissing), {path.string()}));
        } else {
          Outcome<std::string> bytes = readFile(path, largestFile);
          if (!bytes) return bytes.result();
          read->file.bytes = *std::move(bytes);
        }
        read->picture = pictureOf(path, name, options.asIcon, progress);
        return read->picture ? Result() : Result::failure(loadString(texts::linksNoPicture));
      },
      [=, &document](const Result& done) {
        Result result = done;
        if (result) result = document::checkActiveLayer(document.version());
        if (result) {
          const Point middle = options.place.value_or(usualPlace());
          result = placeObjects(
                       document,
                       [&](document::Draft& draft) {
                         const document::NodeId layer =
                             document::placeOfNewObjects(draft.version());
                         return std::vector{
                             draft.add(nodeOf(read->file, read->picture, middle, options.room),
                                       document::Spot::frontOf(layer))};
                       },
                       &LogObjectCreate)
                       .result();
        }
        reportUnlessCancelled(result);
      });
}

Outcome<fs::path> writeInto(const fs::path& folder, const document::Node& object) {
  const document::EmbeddedFile file = document::embeddedFileOf(object);
  const fs::path path = folder / file.name;
  if (Result written = replaceFile(path, file.bytes); !written) return written;
  return path;
}

void showAsIcons(WVGDoc& document, const document::Nodes& objects, bool on, const fs::path& icon) {
  const auto folder = TemporaryFile::createFolder();
  if (!folder) {
    reportUnlessCancelled(folder.result());
    return;
  }
  struct Shown {
    document::Node object;
    raster::ImagePtr picture = {};
  };
  const auto all = std::make_shared<std::vector<Shown>>();
  for (const WNodeHandle& handle : objects) {
    const document::Node* const node = document.version().find(handle.GetStaticID());
    if (node && document::isEmbeddedFile(*node) &&
        (document::showsIcon(*node) != on || !icon.empty()))
      all->push_back({*node});
  }
  if (all->empty()) return;
  document.operations().WaitFor(
      loadString(texts::linksReading),
      [all, folder = *folder, on, icon](Progress& progress) -> Result {
        if (!icon.empty()) {
          const auto chosen = filters::readLinked({.file = icon.string()}, progress);
          if (!chosen) return chosen.result();
          for (Shown& each : *all) each.picture = filters::standInFor(*chosen);
          return {};
        }
        for (Shown& each : *all) {
          const auto link = document::fileLinkOf(each.object);
          const auto path =
              link ? Outcome<fs::path>(link->file) : writeInto(folder.path(), each.object);
          if (!path) return path.result();
          each.picture = pictureOf(*path, document::embeddedName(each.object), on, progress);
          if (!each.picture) return Result::failure(loadString(texts::linksNoPicture));
        }
        return {};
      },
      [all, &document, on, hasOwnIcon = !icon.empty()](const Result& done) {
        if (!reportUnlessCancelled(done)) return;
        document::Nodes changed;
        const Result result = document.edit([&](document::Draft& draft) {
          for (const Shown& each : *all) {
            if (!draft.find(each.object.id)) continue;
            document::EmbeddedFile file = document::embeddedFileOf(each.object);
            file.isIcon = on;
            const Rect before = draft.version().box(*draft.find(each.object.id));
            const Point middle = rounded(before.centre());
            constexpr std::int32_t half = 8 * mm;
            const Rect iconRoom{middle.x - half, middle.y + half, middle.x + half, middle.y - half};
            const document::Node now = nodeOf(file, each.picture, middle,
                                              hasOwnIcon ? std::optional(iconRoom) : std::nullopt);
            draft.change(each.object.id, [&](document::Node& node) {
              node.path = now.path;
              node.transformation = now.transformation;
              auto details = std::make_shared<document::Details>(*node.details);
              details->image = now.details->image;
              details->imageBox = now.details->imageBox;
              details->properties = now.details->properties;
              node.details = std::move(details);
            });
            changed.push_back(document.handle(each.object.id));
          }
          return Result();
        });
        if (result && !changed.empty())
          reportUnlessCancelled(LogObjectReplace({document, changed}));
      });
}

}  // namespace links
