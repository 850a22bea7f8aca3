#include "filters/WFilterManager.h"

#include <algorithm>

#include "base/Text.h"
#include "filters/NativeFilter.h"
#include "filters/PictureFilter.h"
#include "filters/PluginFilter.h"
#include "filters/exchange/DrawingFilter.h"

namespace {

/// 3D models that are written as text. Their numbers would fill hundreds of pages.
bool isNoTextToRead(const std::filesystem::path& path) {
  constexpr const char* endings[] = {".stl", ".obj", ".ply", ".wrl", ".sat"};
  return std::ranges::any_of(endings, [ending = path.extension().string()](const char* each) {
    return equalsIgnoringCase(each, ending);
  });
}

}  // namespace

WFilterManager::WFilterManager() {
  using raster::FileFormat;
  filters_.push_back(std::make_unique<filters::NativeFilter>());
  const auto addPicture = [&](int id, FileFormat format, std::vector<std::string> endings) {
    filters_.push_back(std::make_unique<filters::PictureFilter>(id, format, std::move(endings)));
  };
  addPicture(filters::pngId, FileFormat::png, {".png"});
  addPicture(filters::jpegId, FileFormat::jpeg, {".jpg", ".jpeg"});
  addPicture(772, FileFormat::tiff, {".tif", ".tiff"});
  addPicture(773, FileFormat::gif, {".gif"});
  addPicture(filters::bmpId, FileFormat::bmp, {".bmp"});
  for (auto& filter : filters::drawingFilters()) filters_.push_back(std::move(filter));
  for (const plugins::Description& plugin : plugins::installed()) {
    if (plugin.kind != plugins::Description::Kind::format) continue;
    const int id = filters::PluginFilter::idOf(plugin);
    if (!find(id)) filters_.push_back(std::make_unique<filters::PluginFilter>(id, plugin));
  }
}

const WFilterManager& WFilterManager::instance() {
  static const WFilterManager manager;
  return manager;
}

const filters::Filter* WFilterManager::find(int id) const {
  const auto found =
      std::ranges::find(filters_, id, [](const auto& filter) { return filter->format().id; });
  return found == filters_.end() ? nullptr : found->get();
}

const filters::Filter* WFilterManager::ofName(const std::filesystem::path& path) const {
  const std::string ending = path.extension();
  for (const auto& filter : filters_) {
    const auto isIt = [&](const std::string& other) { return equalsIgnoringCase(other, ending); };
    if (std::ranges::any_of(filter->format().endings, isIt)) return filter.get();
  }
  return nullptr;
}

const filters::Filter* WFilterManager::AutosenseFile(const std::filesystem::path& path) const {
  const auto file = InputFile::open(path);
  if (!file) return nullptr;
  if (file->size() == 0) return ofName(path);
  for (const auto& filter : filters_) {
    if (!filter->format().canRead || !filter->recognises(*file)) continue;
    // Nearly everything passes for text, also a light picture of a plug-in's format, and what is
    // broken.
    if (filter->format().isText && isNoTextToRead(path)) return nullptr;
    const filters::Filter* const named = filter->format().isText ? ofName(path) : nullptr;
    if (!named || named->format().isText) return filter.get();
    // Drawings may begin with long remarks; their readers look at all of it.
    const bool isTried = named->format().nature == filters::Format::Nature::drawing;
    return named->format().canRead && (isTried || named->recognises(*file)) ? named : nullptr;
  }
  return nullptr;
}

bool WFilterManager::isBlank(const std::filesystem::path& path) const {
  std::error_code none;
  if (std::filesystem::file_size(path, none) != 0 || none) return false;
  const filters::Filter* const named = ofName(path);
  return !named || named->format().isText ||
         named->format().nature == filters::Format::Nature::native;
}
