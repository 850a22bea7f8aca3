#include "module/links/LinkedObjects.h"

#include <cerrno>
#include <filesystem>

#include "base/Answering.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/operations/PictureLinks.h"
#include "filters/LinkedPictures.h"
#include "filters/MovedFiles.h"
#include "module/app/Messages.h"
#include "module/docview/files/FormatTypes.h"
#include "module/links/EmbeddedObjects.h"
#include "module/links/FilePicture.h"
#include "module/links/LinkedBackgrounds.h"
#include "module/links/Links.h"
#include "names/texts/links.h"
#include "tools/base/Creation.h"
#include "windows/dialogs/CFileDialog.h"

namespace links {

namespace {

namespace fs = std::filesystem;

/// Each reader takes much memory.
constexpr unsigned filesAtOnce = 3;

/// An object that follows a file, and what was read of that.
struct Follower {
  WNodeHandle handle;
  /// As it was before.
  document::Node object;
  document::PictureLink link;
  raster::ImagePtr picture = {};
  std::string bytes = {};

  Result read(bool isWhole, Progress& progress) {
    const auto now = document::isLinkedPicture(object) ? filters::measuredLink(link)
                                                       : filters::presentLink(link);
    if (!now) return Result::failure(missingText(link.file));
    link = *now;
    if (document::isLinkedPicture(object)) {
      const auto image =
          isWhole ? filters::readLinked(link, progress) : filters::readStandIn(link, progress);
      if (image) picture = *image;
      if (image || progress.isCancelled()) return image.result();
      return Result::failure(
          filled(loadString(texts::linksNoImage), {fs::path(link.file).filename().string()}));
    }
    if (isWhole) {
      auto content = readFile(link.file, largestEmbeddedFile);
      if (!content) return content.result();
      bytes = *std::move(content);
    }
    picture = newPictureOf(link.file, object, progress);
    return picture ? Result() : Result::failure(texts::linksNoPicture);
  }

  Result follow(WVGDoc& document) const {
    if (document::isLinkedPicture(object))
      return LogBitmapLink({document, {handle}}, picture, link);
    document::EmbeddedFile file = document::embeddedFileOf(object);
    file.link = link;
    return takeContent(document, handle, picture, file);
  }

  Result embed(WVGDoc& document) const {
    if (document::isLinkedPicture(object))
      return LogBitmapResolveLink({document, {handle}}, picture);
    document::EmbeddedFile file = document::embeddedFileOf(object);
    file.link.reset();
    file.bytes = bytes;
    return takeContent(document, handle, picture, file);
  }
};
using Followers = std::vector<Follower>;

Followers followersAmong(const document::Nodes& objects) {
  Followers all;
  for (const WNodeHandle& object : objects) {
    const document::Node* const node = nodeOf(object);
    if (const auto link = node ? document::fileLinkOf(*node) : std::nullopt)
      all.push_back({object, *node, *link});
  }
  return all;
}

FileStep stepWith(WVGDoc& document, Followers objects, bool isWhole,
                  Result (Follower::*use)(WVGDoc&) const) {
  struct Work {
    Followers objects;
    std::string failures;
  };
  const auto work = std::make_shared<Work>(Work{std::move(objects), {}});
  const auto read = [work, isWhole](Progress& progress) -> Result {
    Followers& objects = work->objects;
    progress.setTotal(objects.size());
    std::vector<Result> results(objects.size());
    parallelFor(
        objects.size(),
        [&](std::size_t i) {
          if (!progress.isCancelled()) results[i] = objects[i].read(isWhole, progress);
          progress.advance();
        },
        filesAtOnce);
    Followers read;
    for (std::size_t i = 0; i < objects.size(); ++i) {
      if (results[i])
        read.push_back(std::move(objects[i]));
      else
        work->failures += (work->failures.empty() ? "" : "\n") + results[i].reason();
    }
    objects = std::move(read);
    return progress.isCancelled() ? Result::cancelled() : Result();
  };
  const auto change = [work, use, &document]() -> Result {
    // Some may have been deleted meanwhile.
    std::erase_if(work->objects, [](const Follower& object) { return !nodeOf(object.handle); });
    if (!work->objects.empty()) {
      const Result changed = document::allOrNothing(document, [&]() -> Result {
        for (const Follower& object : work->objects) {
          if (Result used = (object.*use)(document); !used) return used;
        }
        return {};
      });
      if (!changed) return changed;
    }
    return work->failures.empty() ? Result() : Result::failure(work->failures);
  };
  return {loadString(texts::linksReading), read, change};
}

/// As far as it is still there; none on a machine that doesn't answer.
fs::path folderOf(const fs::path& file) {
  if (!isAnswering(file)) return {};
  std::error_code none;
  fs::path folder = file.parent_path();
  while (folder.has_relative_path() && !fs::is_directory(folder, none))
    folder = folder.parent_path();
  return folder;
}

enum class Which { editable, all };

std::vector<document::NodeId> objectsThat(
    const document::Version& version, Which which,
    const std::function<bool(const document::Node&)>& isWanted) {
  std::vector<document::NodeId> objects;
  for (const document::Node* const node : everything(version)) {
    if (isWanted(*node) && (which == Which::all || canBeUpdated(version, *node)))
      objects.push_back(node->id);
  }
  return objects;
}

/// Pictures and files of other programs.
std::vector<document::NodeId> followersIn(const document::Version& version, Which which) {
  return objectsThat(version, which, [](const document::Node& node) {
    return document::fileLinkOf(node).has_value();
  });
}

document::Nodes followersOfFiles(const WVGDoc& document, Which which) {
  return document.handles(followersIn(document.version(), which));
}

/// What the drawing shows stays, and no file belongs to it any more. One step.
Result keepShown(WVGDoc& document, const document::Nodes& objects) {
  return document::changeEach({document, objects}, document::Operation::replaceObject,
                              [](document::Draft& draft, document::NodeId id) {
                                draft.change(id, &document::forgetEmbeddedFile);
                              });
}
}  // namespace

bool canBeUpdated(const document::Version& version, const document::Node& object) {
  return isFree(version, object, document::toChange | document::Bars{document::Bar::lockedLayer});
}

const document::Node* nodeOf(const WNodeHandle& object) {
  const ZAdadTransDoc* const document = object.GetDocument();
  return document ? document->version().find(object.GetStaticID()) : nullptr;
}

FileStep updateLinks(WVGDoc& document, const document::Nodes& objects) {
  return stepWith(document, followersAmong(objects), false, &Follower::follow);
}

FileStep embedLinked(WVGDoc& document, const document::Nodes& objects) {
  return stepWith(document, followersAmong(objects), true, &Follower::embed);
}

void embedBesideWork(WVGDoc& document, const document::Nodes& objects) {
  document::Nodes there, lost;
  std::string names;
  for (const Follower& object : followersAmong(objects)) {
    const bool isThere = filters::linkWithinReach(object.link).has_value();
    (isThere ? there : lost).push_back(object.handle);
    if (!isThere)
      names += (names.empty() ? "" : ", ") + fs::path(object.link.file).filename().string();
  }
  if (!lost.empty() && AppMessageBox({.text = filled(loadString(texts::linksKeepShown), {names}),
                                      .type = MB_OKCANCEL | MB_ICONQUESTION}) == IDOK) {
    tools::report(keepShown(document, lost));
  }
  if (!there.empty()) doBesideWork(document, embedLinked(document, there));
}

FileStep linkTo(WVGDoc& document, const WNodeHandle& object, const std::string& file) {
  Followers objects = followersAmong({object});
  for (Follower& each : objects) each.link = {.file = fs::absolute(file).string()};
  return stepWith(document, std::move(objects), false, &Follower::follow);
}

std::optional<FileStep> askForFile(WVGDoc& document, const WNodeHandle& object) {
  Followers found = followersAmong({object});
  if (found.empty()) return std::nullopt;
  const fs::path lost = found.front().link.file;
  CFileDialog dialog(CFileDialog::For::opening);
  dialog.title = filled(loadString(texts::linksFind), {lost.filename().string()});
  if (document::isLinkedPicture(found.front().object)) {
    dialog.types = readableTypes(&filters::canBeFollowed);
  }
  dialog.folder = folderOf(lost).string();
  dialog.fileName = lost.filename().string();
  if (dialog.DoModal() != IDOK) return std::nullopt;
  const fs::path chosen = dialog.GetPathName();
  found.front().link.file = chosen.string();
  for (Follower& other : followersAmong(followersOfFiles(document, Which::editable))) {
    const fs::path path = other.link.file;
    if (other.handle == object || path.parent_path() != lost.parent_path() ||
        filters::linkWithinReach(other.link)) {
      continue;
    }
    other.link.file = (chosen.parent_path() / path.filename()).string();
    if (filters::linkWithinReach(other.link)) found.push_back(std::move(other));
  }
  return stepWith(document, std::move(found), false, &Follower::follow);
}

std::vector<ChangedFile> changedFiles(const document::Version& version, const Progress& progress) {
  std::vector<ChangedFile> changed;
  for (const document::NodeId object : followersIn(version, Which::editable)) {
    if (progress.isCancelled()) break;
    const auto known = document::fileLinkOf(*version.find(object));
    const auto now = filters::linkWithinReach(*known);
    if (now && *now != *known) changed.emplace_back(object, *now);
  }
  return changed;
}

document::Nodes linkedPictures(const WVGDoc& document) {
  return document.handles(
      objectsThat(document.version(), Which::editable, &document::isLinkedPicture));
}

void followMovedDrawing(WVGDoc& document, const std::string& file, filters::Moved how) {
  if (file.empty()) return;
  const filters::MovedFiles moved =
      filters::movedFiles(document.version(), document.others(), file, how);
  if (moved.empty()) return;
  const bool wasModified = document.IsModified();
  (void)document.GetTransactionMgr()->correct(
      [moved](document::Draft& draft) { filters::follow(draft, moved); });
  followMovedBackgrounds(document, moved);
  if (!wasModified) document.markAsGoodAsSaved();
}

void keepPlace(WVGDoc& document, const std::string& file) {
  followMovedDrawing(document, file, filters::Moved::saved);
  filters::keepPlace(document.others(), file,
                     !followersOfFiles(document, Which::all).empty() ||
                         !filters::backgroundFilesOf(document.version()).empty());
}

}  // namespace links
