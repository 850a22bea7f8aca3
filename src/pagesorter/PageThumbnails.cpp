/*
 * Draws small pictures of pages with background renderers and keeps the finished ones by page id.
 * show() sets the version to draw from and marks what it makes outdated, want() names the pages
 * and the scale, and startDrawing() then hands out pages in wanted order until mostAtOnce
 * renderers are at work. collect() has to be called repeatedly: it turns finished renderers into
 * bitmaps and fills the places they leave. show() must come before want() names any page, since
 * startDrawing() reads version_. An outdated picture is still answered by of() until collect()
 * replaces it.
 */
#include "module/pagesorter/PageThumbnails.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "application/CZozivorApp.h"
#include "application/Desktop.h"
#include "colour/WAppColorInfo.h"
#include "display/PageBackground.h"
#include "document/DocumentData.h"

namespace {

/// Enough to keep all threads busy.
constexpr std::size_t mostAtOnce = 12;
constexpr std::size_t mostKept = 400;

CBitmap bitmapOf(const display::Renderer& renderer) {
  CZozivorApp* const app = DRAWGetAppInterface();
  const colour::PixelConversion* screen = app ? app->GetAppColorInfo().screen().get() : nullptr;
  CBitmap bitmap;
  renderer.read([&](const display::Pixels& picture) {
    // The pixels are copied, from the first up to the start of the row after the last, so that the
    // colour conversion can work in place without touching the renderer's own picture.
    std::vector<display::Pixel> pixels(picture.first, picture.row(picture.size.height));
    if (screen) screen->row(pixels.data(), pixels.data(), pixels.size());
    bitmap = CBitmap(picture.size, pixels);
  });
  return bitmap;
}

}  // namespace

PixelSize PageThumbnails::sizeOf(const document::PageData& page) const {
  // The longer edge gets the whole side: with a side of 100, a page of 200 by 300 becomes 66 by
  // 100, cut to whole pixels. The 1 keeps the division from meeting zero.
  const double longer = std::max({page.width, page.height, 1});
  const auto pixels = [&](int length) { return std::max(int(side_ * (length / longer)), 1); };
  return {pixels(page.width), pixels(page.height)};
}

CBitmap PageThumbnails::of(document::NodeId page) const {
  const auto found = pictures_.find(page);
  return found == pictures_.end() ? CBitmap() : found->second.bitmap;
}

void PageThumbnails::show(const document::Version& version) {
  const std::optional<document::Version> before = std::exchange(version_, version);
  if (!before) return;
  std::set<document::NodeId> changed;
  for (const document::Change& change : diff(*before, version)) {
    // A removed node has no `after`, so its page is looked up in the earlier version.
    const document::Node* const page =
        change.after ? version.pageOf(*change.after) : before->pageOf(*change.before);
    if (page) changed.insert(page->id);
  }
  // The master page shows on all others, and so do settings and styles.
  const bool isAllNew = changed.contains(document::masterPage) ||
                        &before->preferences() != &version.preferences() ||
                        before->data().styles != version.data().styles;
  const auto isNew = [&](document::NodeId page) { return isAllNew || changed.contains(page); };
  for (auto& [page, picture] : pictures_) picture.isOutdated |= isNew(page);
  // A renderer still busy with the earlier state would be collected as if it were up to date, so
  // it is dropped and startDrawing() begins that page again.
  std::erase_if(drawing_, [&](const auto& each) { return isNew(each.first); });
  std::erase_if(pictures_, [&](const auto& each) { return !version.find(each.first); });
  startDrawing();
}

void PageThumbnails::want(std::vector<document::NodeId> pages, double scale) {
  if (scale != std::exchange(scale_, scale)) {
    for (auto& [page, picture] : pictures_) picture.isOutdated = true;
    drawing_.clear();
  }
  wanted_ = std::move(pages);
  const auto isUnwanted = [this](const auto& each) {
    return std::ranges::count(wanted_, each.first) == 0;
  };
  std::erase_if(drawing_, isUnwanted);
  // Up to this number unwanted pictures stay, and unchanged pages that are wanted again need no
  // new drawing.
  if (pictures_.size() > mostKept) std::erase_if(pictures_, isUnwanted);
  startDrawing();
}

void PageThumbnails::startDrawing() {
  for (const document::NodeId id : wanted_) {
    if (drawing_.size() >= mostAtOnce) return;
    const auto picture = pictures_.find(id);
    const bool isThere = picture != pictures_.end() && !picture->second.isOutdated;
    const document::Node* const page = version_->find(id);
    if (!isThere && page && !drawing_.contains(id)) draw(*page);
  }
}

void PageThumbnails::draw(const document::Node& page) {
  const document::PageData& paper = *page.details->page;
  const PixelSize size = sizeOf(paper);
  const PixelSize pixels{std::max(int(std::lround(size.width * scale_)), 1),
                         std::max(int(std::lround(size.height * scale_)), 1)};
  const Rect area = paper.area();
  const double x = pixels.width / std::max(double(area.width()), 1.0);
  const double y = pixels.height / std::max(double(area.height()), 1.0);
  display::Scene scene{
      .version = *version_, .pages = {{page.id, {}}}, .look = lookOf(*version_, 4)};
  // Fine lines stay finer than the rest.
  scene.look.widensThinLines = false;
  if (auto background = display::paintedBackground(*version_, page, {}, scene.look.colours)) {
    scene.decorations.push_back(*std::move(background));
  }
  auto& renderer = drawing_[page.id] = std::make_unique<display::Renderer>();
  // Heights in the drawing grow upwards and rows of pixels downwards, hence the minus: the left
  // top corner of the area lands on 0, 0.
  renderer->move({x, 0, -x * area.left, 0, -y, y * area.top}, pixels);
  renderer->show(std::move(scene));
}

std::vector<document::NodeId> PageThumbnails::collect() {
  std::vector<document::NodeId> finished;
  for (const auto& [page, renderer] : drawing_) {
    if (!renderer->isFinished()) continue;
    pictures_[page] = {bitmapOf(*renderer)};
    finished.push_back(page);
  }
  // Erased after the loop, because erasing inside it would invalidate the iterator that the loop
  // stands on.
  for (const document::NodeId page : finished) drawing_.erase(page);
  startDrawing();
  return finished;
}
