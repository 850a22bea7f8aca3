#include "filters/MovedFiles.h"

#include "document/Reach.h"
#include "filters/LinkedPictures.h"

namespace filters {

namespace fs = std::filesystem;

namespace {

constexpr const char* placeStream = "LinkedFilesFolder";
constexpr std::uint64_t longestPath = 1 << 16;

std::vector<const document::Node*> pagesOf(const document::Version& version) {
  std::vector<const document::Node*> pages = version.pages();
  pages.push_back(&version.masterPage());
  return pages;
}

}  // namespace

std::set<std::string> backgroundFilesOf(const document::Version& drawing) {
  std::set<std::string> files;
  for (const document::Node* page : pagesOf(drawing)) {
    const auto& background = page->details->page->background;
    if (background && !background->file.empty()) files.insert(background->file);
  }
  return files;
}

void changeBackgrounds(document::Draft& draft,
                       const std::function<bool(document::PageBackground&)>& change) {
  for (const document::Node* const page : pagesOf(draft.version())) {
    const auto& before = page->details->page->background;
    if (!before) continue;
    auto background = std::make_shared<document::PageBackground>(*before);
    if (!change(*background)) continue;
    draft.changeDetails(page->id, [&](document::Details& details) {
      auto data = std::make_shared<document::PageData>(*details.page);
      data->background = std::move(background);
      details.page = std::move(data);
    });
  }
}

MovedFiles movedFiles(const document::Version& drawing, const com::Storage& others,
                      const fs::path& file, Moved how) {
  MovedFiles moved;
  const com::Stream* const stream = others.stream(placeStream);
  const auto stored = stream ? stream->readAll(longestPath) : Outcome<std::string>(std::string());
  const fs::path before = stored ? *stored : std::string();
  const fs::path here = fs::absolute(file).parent_path();
  if (before == here || before.empty()) return moved;
  const auto look = [&](document::PictureLink link) {
    const fs::path beside = fs::path(link.file).lexically_relative(before);
    if (beside.empty() || (how == Moved::saved && linkWithinReach(link))) return;
    const std::string old = std::exchange(link.file, (here / beside).lexically_normal().string());
    if (old == link.file) return;
    if (const auto now = linkWithinReach(link)) moved.emplace(old, *now);
  };
  // Also of those that are locked: they stay what they are.
  for (const document::Node* const node : everything(drawing))
    if (const auto link = document::fileLinkOf(*node)) look(*link);
  for (const std::string& background : backgroundFilesOf(drawing)) look({.file = background});
  return moved;
}

void keepPlace(com::Storage& others, const fs::path& file, bool followsFiles) {
  if (followsFiles) {
    others.streams.insert_or_assign(placeStream, fs::absolute(file).parent_path().string());
  } else {
    others.streams.erase(placeStream);
  }
}

void follow(document::Draft& draft, const MovedFiles& moved) {
  std::vector<std::pair<document::NodeId, document::PictureLink>> changed;
  for (const document::Node* const node : everything(draft.version())) {
    auto link = document::fileLinkOf(*node);
    const auto found = link ? moved.find(link->file) : moved.end();
    if (found == moved.end()) continue;
    link->file = found->second.file;
    // A copy is written anew, and yet the same.
    if (found->second.size == link->size) link->written = found->second.written;
    changed.emplace_back(node->id, *link);
  }
  for (const auto& [id, link] : changed) {
    draft.changeDetails(
        id, [&link = link](document::Details& details) { setPictureLink(details, link); });
  }
  changeBackgrounds(draft, [&](document::PageBackground& background) {
    const auto found = moved.find(background.file);
    if (found == moved.end()) return false;
    background.file = found->second.file;
    return true;
  });
}

bool followMovedFiles(Drawing& drawing, const fs::path& file) {
  const MovedFiles moved = movedFiles(drawing.content.version, drawing.others, file, Moved::read);
  if (moved.empty()) return false;
  document::Draft draft(drawing.content.version, drawing.content.lastId);
  follow(draft, moved);
  if (draft.settle()) drawing.content.version = draft.version();
  return true;
}

}  // namespace filters
