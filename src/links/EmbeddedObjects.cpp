#include "module/links/EmbeddedObjects.h"

#include <algorithm>
#include <cerrno>
#include <span>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/operations/BitmapPixels.h"
#include "document/operations/Objects.h"
#include "filters/LinkedPictures.h"
#include "filters/PagePicture.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/DrawingBuilder.h"
#include "filters/exchange/PictureDrawing.h"
#include "geometry/Path.h"
#include "geometry/Shapes.h"
#include "module/docview/files/Exporting.h"
#include "module/filters/Placing.h"
#include "module/links/ChartPicture.h"
#include "names/texts/links.h"
#include "raster/Transform.h"

namespace links {

namespace {

namespace fs = std::filesystem;

constexpr std::int32_t mm = unitsPerMillimetre;
const Resolution fineness = Resolution::perInch(300);
constexpr int longestSide = 3600;
constexpr std::uint64_t largestTable = 1 << 20;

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

/// A file with what the drawing shows of it.
struct Shown {
  document::EmbeddedFile file;
  raster::ImagePtr picture = {};
  /// It is a picture itself, which the drawing follows.
  bool isLinkedPicture = false;

  Result read(const fs::path& path, const EmbedOptions& options, Progress& progress) {
    file = {.name = document::safeFileName(path.filename().string()), .isIcon = options.asIcon};
    if (options.isLinked) {
      file.link = filters::presentLink({.file = fs::absolute(path).string()});
      if (!file.link)
        return Result::failure(filled(loadString(texts::linksMissing), {path.string()}));
      const filters::Filter* const filter =
          options.asIcon ? nullptr : WFilterManager::instance().AutosenseFile(path);
      isLinkedPicture = filter && filters::canBeFollowed(filter->format());
    } else {
      Outcome<std::string> bytes = readFile(path, largestEmbeddedFile);
      if (bytes.result().systemError() == EFBIG)
        return Result::failure(filled(loadString(texts::linksTooLarge), {file.name}));
      if (!bytes) return bytes.result();
      file.bytes = *std::move(bytes);
    }
    if (!isLinkedPicture) {
      picture = pictureOf(path, file.name, options.asIcon, progress);
      return picture ? Result() : Result::failure(loadString(texts::linksNoPicture));
    }
    const auto whole = filters::readLinked(*file.link, progress);
    if (whole) picture = filters::standInFor(*whole);
    return whole.result();
  }
};

document::Node nodeOf(const Shown& shown, Point middle, const std::optional<Rect>& room = {}) {
  const auto& [file, picture, isLinkedPicture] = shown;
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
  document::Node node;
  node.treeNodeType = document::TreeNodeType::object;
  if (isLinkedPicture) {
    node.pathType = document::PathType::bitmap;
    setPictureLink(*details, file.link);
  } else {
    node.pathType = document::PathType::embedded;
    details->name = file.name;
    setEmbeddedFile(*details, file);
  }
  node.path = std::make_shared<const geometry::Path>(geometry::rectangle(details->imageBox));
  node.transformation = Matrix::translation(middle.x - width / 2, middle.y - height / 2);
  node.details = std::move(details);
  return node;
}

}  // namespace

raster::ImagePtr pictureOf(const fs::path& path, const std::string& name, bool asIcon,
                           Progress& progress) {
  const auto firstPage = [](const document::Version& drawing) {
    return painted(drawing, drawing.pages().front()->id);
  };
  if (!asIcon && toLower(fs::path(name).extension().string()) == ".csv") {
    const auto table = readFile(path, largestTable);
    const auto chart = table ? chartOf(*table) : std::nullopt;
    if (chart) return firstPage(chart->version);
  }
  if (!asIcon) {
    if (const auto read = filters::readDrawing(path, progress)) {
      if (const auto picture = firstPage(read->content.version)) return picture;
    }
  }
  return iconOf(name);
}

FileStep embedding(WVGDoc& document, std::vector<fs::path> files, const EmbedOptions& options) {
  struct Work {
    std::vector<Shown> shown;
    std::string failures;
  };
  const auto work = std::make_shared<Work>();
  const std::string caption = files.size() == 1 ? filled(loadString(texts::linksEmbedding),
                                                         {files.front().filename().string()})
                                                : loadString(texts::linksReading);
  const auto read = [=](Progress& progress) -> Result {
    progress.setTotal(files.size());
    for (const fs::path& file : files) {
      Shown shown;
      const Result done = shown.read(file, options, progress);
      if (progress.isCancelled()) return Result::failure("", ECANCELED);
      if (done) {
        work->shown.push_back(std::move(shown));
      } else {
        work->failures += (work->failures.empty() ? "" : "\n") + done.reason();
      }
      progress.advance();
    }
    return {};
  };
  const auto change = [=, &document]() -> Result {
    if (Result open = document::checkActiveLayer(document.version()); !open) return open;
    // Several would hide each other at one place.
    constexpr std::int32_t step = 5 * mm;
    Point middle = options.place.value_or(usualPlace());
    const auto put = [&](document::Draft& draft) {
      std::vector<document::NodeId> objects;
      for (const Shown& shown : work->shown) {
        objects.push_back(
            draft.add(nodeOf(shown, middle, options.room),
                      document::Spot::frontOf(document::placeOfNewObjects(draft.version()))));
        middle = {middle.x + step, middle.y - step};
      }
      return objects;
    };
    if (!work->shown.empty()) {
      const Result placed = placeObjects(document, put, &LogObjectCreate).result();
      if (!placed) return placed;
    }
    return work->failures.empty() ? Result() : Result::failure(work->failures);
  };
  return {caption, read, change};
}

raster::ImagePtr newPictureOf(const fs::path& path, const document::Node& object,
                              Progress& progress) {
  return document::showsIcon(object)
             ? object.details->image
             : pictureOf(path, document::embeddedName(object), false, progress);
}

Result takeContent(WVGDoc& document, const WNodeHandle& object, const raster::ImagePtr& picture,
                   const document::EmbeddedFile& file) {
  const document::NodeId id = object.GetStaticID();
  const Result changed = document.edit([&](document::Draft& draft) {
    const raster::Image& old = *draft.find(id)->details->image;
    setPixels(draft, id, document::operations::inShapeOf(old, picture));
    draft.changeDetails(id, [&](document::Details& details) { setEmbeddedFile(details, file); });
    return Result();
  });
  return changed ? LogObjectReplace({document, {object}}) : changed;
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
  struct Change {
    document::Node object;
    raster::ImagePtr picture = {};
  };
  const auto all = std::make_shared<std::vector<Change>>();
  for (const WNodeHandle& handle : objects) {
    const document::Node* const node = document.version().find(handle.GetStaticID());
    if (node && document::isEmbeddedFile(*node) &&
        (document::showsIcon(*node) != on || !icon.empty()))
      all->push_back({*node});
  }
  if (all->empty()) return;
  const auto read = [all, folder = *folder, on, icon](Progress& progress) -> Result {
    if (!icon.empty()) {
      const auto chosen = filters::readLinked({.file = icon.string()}, progress);
      if (!chosen) return chosen.result();
      for (Change& each : *all) each.picture = filters::standInFor(*chosen);
      return {};
    }
    for (Change& each : *all) {
      const auto link = document::fileLinkOf(each.object);
      const auto path =
          link ? Outcome<fs::path>(link->file) : writeInto(folder.path(), each.object);
      if (!path) return path.result();
      each.picture = pictureOf(*path, document::embeddedName(each.object), on, progress);
      if (!each.picture) return Result::failure(loadString(texts::linksNoPicture));
    }
    return {};
  };
  const auto change = [all, &document, on, hasOwnIcon = !icon.empty()]() -> Result {
    document::Nodes changed;
    const Result result = document.edit([&](document::Draft& draft) {
      for (const Change& each : *all) {
        if (!draft.find(each.object.id)) continue;
        Shown shown{document::embeddedFileOf(each.object), each.picture};
        shown.file.isIcon = on;
        const Rect before = draft.version().box(*draft.find(each.object.id));
        const Point middle = rounded(before.centre());
        constexpr std::int32_t half = 8 * mm;
        const Rect iconRoom{middle.x - half, middle.y + half, middle.x + half, middle.y - half};
        const document::Node now =
            nodeOf(shown, middle, hasOwnIcon ? std::optional(iconRoom) : std::nullopt);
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
    return result && !changed.empty() ? LogObjectReplace({document, changed}) : result;
  };
  doBesideWork(document, {loadString(texts::linksReading), read, change});
}

}  // namespace links
