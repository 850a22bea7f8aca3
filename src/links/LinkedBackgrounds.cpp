#include "module/docview/files/LinkedBackgrounds.h"

#include "document/PageData.h"
#include "filters/ForeignPicture.h"

namespace {

using document::PageBackground;

bool isSamePicture(const raster::Image& a, const raster::Image& b) {
  if (a.kind() != b.kind() || a.size() != b.size() || a.planes() != b.planes()) return false;
  for (int y = 0; y < a.height(); ++y) {
    if (!std::equal(a.row(y), a.row(y) + a.rowBytes(), b.row(y))) return false;
  }
  return true;
}

/// Null where nothing has changed.
raster::ImagePtr newImageOf(const PageBackground& background, Progress& progress) {
  std::error_code none;
  if (background.file.empty() || !is_regular_file(std::filesystem::path(background.file), none)) {
    return nullptr;
  }
  const auto file = InputFile::open(background.file);
  const auto read =
      file ? filters::readPicture(*file, progress) : Outcome<raster::ImagePtr>(file.result());
  const bool isNew = read && !(background.image && isSamePicture(**read, *background.image));
  return isNew ? *read : nullptr;
}

}  // namespace

void followLinkedBackgrounds(filters::Drawing& drawing, Progress& progress) {
  document::Draft draft(drawing.content.version, drawing.content.lastId);
  std::vector<const document::Node*> pages = drawing.content.version.pages();
  pages.push_back(&drawing.content.version.masterPage());
  bool hasChanged = false;
  for (const document::Node* page : pages) {
    const auto& background = page->details->page->background;
    const raster::ImagePtr image = background ? newImageOf(*background, progress) : nullptr;
    if (!image) continue;
    draft.changeDetails(page->id, [&](document::Details& details) {
      auto newer = std::make_shared<PageBackground>(*background);
      newer->image = image;
      auto data = std::make_shared<document::PageData>(*details.page);
      data->background = std::move(newer);
      details.page = std::move(data);
    });
    hasChanged = true;
  }
  if (hasChanged) drawing.content.version = draft.version();
}
