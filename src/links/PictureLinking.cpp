/*
 * Loads the files behind linked pictures into the drawing, and mends links when files or the
 * drawing itself have moved. Updating, embedding and finding turn handles into records and pass
 * them through one shared reader, which loads the files as a task and then applies them as one
 * step; they differ in what is written for each picture. When the drawing is saved, its folder is
 * kept in a stream if any object follows a file. Later that folder is compared with the present
 * one, and links that lead nowhere are tried at the same relative place.
 */
#include "module/links/PictureLinking.h"

#include <cerrno>
#include <filesystem>

#include "application/Status.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/OneStep.h"
#include "document/operations/PictureLinks.h"
#include "filters/LinkedPictures.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/files/FormatTypes.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/selection/SelectionQuestions.h"
#include "names/texts/links.h"
#include "windows/dialogs/CFileDialog.h"

namespace links {

namespace {

namespace fs = std::filesystem;

/// Beside the drawing in its file: the folder in which that was saved.
constexpr const char* placeStream = "LinkedFilesFolder";
// 65536, the limit handed to readAll when the stored folder is read back.
constexpr std::uint64_t longestPath = 1 << 16;

// One picture on its way through the reader. The object is kept as a handle and not as a node
// pointer, because it is looked up again after the files are read. The image stays empty until the
// task has filled it.
struct ReadPicture {
  WNodeHandle object;
  document::PictureLink link;
  raster::ImagePtr image = {};
};

// Null when the handle has no document or the present version no longer holds the node, so callers
// test the result unless they have just taken the handle from that version.
const document::Node* nodeOf(const WNodeHandle& handle) {
  const ZAdadTransDoc* const document = handle.GetDocument();
  return document ? document->version().find(handle.GetStaticID()) : nullptr;
}

/// All of them or none: `use` makes one step of what was read.
void read(WVGDoc& document, std::vector<ReadPicture> pictures,
          std::function<Result(const ReadPicture&)> use, std::function<void()> then) {
  // With nothing to read, no task is started, but the caller's continuation still runs if there is
  // one.
  if (pictures.empty()) return then ? then() : void();
  // Shared by the two functions below: the first fills in links and images, the second uses them
  // after this method may have returned.
  const auto all = std::make_shared<std::vector<ReadPicture>>(std::move(pictures));
  document.operations().WaitFor(
      loadString(texts::linksReading),
      [all](Progress& progress) -> Result {
        progress.setTotal(all->size());
        for (ReadPicture& picture : *all) {
          // The link that presentLink gives back replaces the stored one, so the picture is read
          // from, and later linked to, the file that was really found.
          const auto now = filters::presentLink(picture.link);
          // The first missing file ends the task with a failure that names it. Of ten pictures
          // with the third missing, none is changed, because the closing function applies only a
          // successful result.
          if (!now)
            return Result::failure(filled(loadString(texts::linksMissing), {picture.link.file}));
          picture.link = *now;
          auto image = filters::readLinked(picture.link, progress);
          if (!image) return image.result();
          picture.image = *std::move(image);
          progress.advance();
        }
        return {};
      },
      [all, &document, use = std::move(use), then = std::move(then)](const Result& done) {
        Result result = done;
        if (result) {
          // A failure at one picture makes the whole step fail, so the drawing is not left with
          // some pictures changed and others not.
          result = document::allOrNothing(document, [&]() -> Result {
            for (const ReadPicture& picture : *all) {
              // It may have been deleted meanwhile.
              if (!nodeOf(picture.object)) continue;
              if (Result used = use(picture); !used) return used;
            }
            return {};
          });
        }
        reportUnlessCancelled(result);
        // Runs after failure and cancelling too, so it must not take for granted that the pictures
        // are new.
        if (then) then();
      });
}

// Handles whose node is gone or has no picture link are dropped, so the result can be shorter than
// the input, or empty.
std::vector<ReadPicture> toRead(const document::Nodes& pictures) {
  std::vector<ReadPicture> all;
  for (const WNodeHandle& picture : pictures) {
    const document::Node* const node = nodeOf(picture);
    if (const auto link = node ? document::pictureLinkOf(*node) : std::nullopt)
      all.push_back({picture, *link});
  }
  return all;
}

void follow(WVGDoc& document, std::vector<ReadPicture> pictures, std::function<void()> then = {}) {
  read(
      document, std::move(pictures),
      [&document](const ReadPicture& picture) {
        return LogBitmapLink({document, {picture.object}}, filters::standInFor(picture.image),
                             picture.link);
      },
      std::move(then));
}

// Walks the tree depth first, a parent before its children, and collects those that pass the test.
// The lambda gets itself as an argument because it cannot call itself by name.
document::Nodes objectsThat(const WVGDoc& document, bool withLocked,
                            const std::function<bool(const document::Node&)>& isWanted) {
  document::Nodes objects;
  const document::Version& version = document.version();
  const auto look = [&](const auto& self, const document::Node& node) -> void {
    // Returning here leaves out the whole branch: an unlocked picture inside a locked layer is not
    // collected either.
    if (node.flags.locked && !withLocked) return;
    if (isWanted(node)) objects.push_back(document.handle(node));
    version.forEachChild(node, [&](const document::Node& child) { self(self, child); });
  };
  for (const document::NodeId root : {document::pagesRoot, document::masterRoot})
    look(look, *version.find(root));
  return objects;
}

/// Pictures and files of other programs, also those that are locked: they are not changed.
document::Nodes followersOfFiles(const WVGDoc& document) {
  return objectsThat(document, true, [](const document::Node& node) {
    return document::fileLinkOf(node).has_value();
  });
}

}  // namespace

void updatePictures(WVGDoc& document, const document::Nodes& pictures, std::function<void()> then) {
  follow(document, toRead(pictures), std::move(then));
}

void embedPictures(WVGDoc& document, const document::Nodes& pictures) {
  read(document, toRead(pictures),
       [&document](const ReadPicture& picture) {
         return LogBitmapResolveLink({document, {picture.object}}, picture.image);
       },
       {});
}

// If the user chooses /b/new.png for the lost /a/old.png, another lost picture /a/two.png is tried
// as /b/two.png. The chosen file may have any name, the others must have kept theirs.
void findPicture(WVGDoc& document, const WNodeHandle& picture) {
  const document::Node* const node = nodeOf(picture);
  const auto lost = node ? document::pictureLinkOf(*node) : std::nullopt;
  if (!lost) return;
  CFileDialog dialog(CFileDialog::For::opening);
  dialog.title = filled(loadString(texts::linksFind), {fs::path(lost->file).filename().string()});
  dialog.types = readableTypes([](const filters::Format& format) {
    return format.nature == filters::Format::Nature::picture;
  });
  dialog.fileName = fs::path(lost->file).filename().string();
  if (dialog.DoModal() != IDOK) return;
  const fs::path chosen = dialog.GetPathName();
  std::vector<ReadPicture> found{{picture, *lost}};
  found.front().link.file = chosen.string();
  for (const WNodeHandle& other : linkedPictures(document)) {
    ReadPicture same{other, *document::pictureLinkOf(*nodeOf(other))};
    const fs::path path = same.link.file;
    // Passed over are the picture already in the list, pictures from other folders, and those
    // whose file is still where the link says.
    if (other == picture || path.parent_path() != fs::path(lost->file).parent_path() ||
        filters::presentLink(same.link)) {
      continue;
    }
    same.link.file = (chosen.parent_path() / path.filename()).string();
    // Only files that exist may join the list, since one missing file would make the reader give
    // up all of them, the chosen one included.
    if (filters::presentLink(same.link)) found.push_back(std::move(same));
  }
  follow(document, std::move(found));
}

document::Nodes linkedPictures(const WVGDoc& document) {
  return objectsThat(document, false, &document::isLinkedPicture);
}

void keepPlace(WVGDoc& document, const std::string& file) {
  auto& streams = document.others().streams;
  if (followersOfFiles(document).empty()) {
    // Without followers the stream goes, so no old folder stays behind after the last link was
    // removed.
    streams.erase(placeStream);
  } else {
    streams.insert_or_assign(placeStream, fs::absolute(file).parent_path().string());
  }
}

// With the folder /old stored and the drawing now in /new, a link to /old/pics/a.png becomes
// pics/a.png and then /new/pics/a.png.
void followMovedDrawing(WVGDoc& document) {
  const com::Stream* const stream = document.others().stream(placeStream);
  const auto stored = stream ? stream->readAll(longestPath) : Outcome<std::string>(Result());
  if (!stored || !document.HasPathName()) return;
  const fs::path before = *stored;
  const fs::path now = fs::absolute(document.GetPathName()).parent_path();
  if (before == now || before.empty()) return;
  (void)document.edit([&](document::Draft& draft) {
    for (const WNodeHandle& object : followersOfFiles(document)) {
      document::PictureLink link = *document::fileLinkOf(*nodeOf(object));
      // Worked out from the text of the paths alone, so the old folder need not exist any more.
      // The result is empty when no relative path can be made, and such a link is left as it is.
      const fs::path beside = fs::path(link.file).lexically_relative(before);
      // A file that is still at its old place keeps its link, even if a copy lies beside the moved
      // drawing.
      if (filters::presentLink(link) || beside.empty()) continue;
      link.file = (now / beside).lexically_normal().string();
      // Without a file at the new place the old link stays, so the user can still see what was
      // lost.
      if (!filters::presentLink(link)) continue;
      draft.changeDetails(object.GetStaticID(),
                          [&](document::Details& details) { setPictureLink(details, link); });
    }
    return Result();
  });
  document.markAsGoodAsSaved();
}

}  // namespace links
