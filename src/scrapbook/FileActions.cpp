/*
 * Carries out the user's commands on the files of a folder: insert, open, remove, rename, copy,
 * paste, drag and more. Work on a folder that may take long runs inside waitFor or waitForChange.
 * Its lambdas capture by value and leave their answers in shared pointers, because the user may
 * give up waiting while the work still runs. finishSavingOf comes before existing files are
 * removed, renamed or put elsewhere. Links among the favourites are corrected only after a move,
 * by followMoved.
 */
#include "module/scrapbook/FileActions.h"

#include <cerrno>
#include <map>

#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "document/PageTree.h"
#include "filters/WFilterManager.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/docservices/Pasting.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/FilePreview.h"
#include "module/docview/files/Opening.h"
#include "module/frame/CMainFrame.h"
#include "module/scrapbook/Fetching.h"
#include "module/scrapbook/FolderModel.h"
#include "names/texts/scrapbook.h"
#include "names/texts/tools.h"
#include "tools/base/Creation.h"
#include "windows/transfer/COleDataSource.h"

namespace fs = std::filesystem;

namespace scrapbook {
namespace {

/// What lies elsewhere is fetched when it is dropped or pasted.
COleDataSource offer(FolderChoice files) {
  COleDataSource data;
  if (areHere(files)) {
    data.CacheFiles(*pathsOf(files));
    return data;
  }
  // A mixed choice loses its folders, while one of folders alone keeps them: two files and a
  // folder leave two files.
  if (!std::ranges::all_of(files.items, &folders::Item::isFolder))
    std::erase_if(files.items, std::mem_fn(&folders::Item::isFolder));
  std::vector<std::string> addresses;
  for (const folders::Item& item : files.items) addresses.push_back(item.address);
  // The addresses have to be copied out before `files` is moved into the Fetching. The callback
  // owns that object through a shared pointer, so each copy of the callback uses the same load,
  // and a second request doesn't begin a new one while the first is good.
  data.OfferFilesElsewhere(std::move(addresses),
                           [fetching = std::make_shared<Fetching>(std::move(files))] {
                             const auto paths = fetching->paths();
                             // Whoever takes the files gets just an empty list after a failure, so
                             // the reason is told to the user here.
                             tools::report(paths.result());
                             return paths ? *paths : std::vector<std::string>();
                           });
  return data;
}

/// How many there are of each kind, and how large they are together.
std::string summaryOf(const std::vector<folders::Item>& items) {
  std::map<std::string, int> kinds;
  std::uint64_t size = 0;
  for (const folders::Item& item : items) {
    // The map sorts by name, so the lines come in the order of the names, whatever the order of
    // the items. An item without a known size counts as 0 below.
    ++kinds[kindOfFile(item).name];
    size += item.size.value_or(0);
  }
  std::string summary;
  for (const auto& [kind, count] : kinds) summary += kind + ": " + std::to_string(count) + '\n';
  // Nobody knows how large folders are.
  return size > 0 ? summary + fileSizeText(size) : summary;
}

/// Each question is one about a single item, and one about several.
bool agrees(const std::vector<folders::Item>& items, TextId aboutOne, TextId aboutSome) {
  const bool isOne = items.size() == 1;
  const std::string what = isOne ? items.front().name : std::to_string(items.size());
  return AfxMessageBox(filled(loadString(isOne ? aboutOne : aboutSome), {what}),
                       MB_OKCANCEL | MB_ICONQUESTION) == IDOK;
}

bool isThere(const fs::path& path) {
  std::error_code none;
  // The status is that of a link itself, not of what it leads to: a link whose target is gone
  // still counts as there. With the error code a failure gives an answer instead of an exception.
  return fs::exists(fs::symlink_status(path, none));
}

/// What leads to a file or folder that has another place now goes along.
void followMoved(const fs::path& from, const fs::path& to) {
  // Goes on only when the move is complete. After a copy, or a move that left the old one behind,
  // the links still lead to the right place.
  if (!isThere(to) || isThere(from)) return;
  followMovedFile(from, to);
  std::error_code none;
  const fs::directory_iterator favourites(folders::favourites(), none);
  // All entries are gathered before the first change, because the loop adds and renames entries in
  // this same folder, and a running iterator may or may not see those. If the folder can't be
  // read, the list is empty.
  const std::vector<fs::directory_entry> links(begin(favourites), end(favourites));
  for (const fs::directory_entry& each : links) {
    const fs::path& link = each.path();
    // With `from` as /a/b, a link to /a/b/c gives "c" and one to /a/b itself gives ".". One to
    // /a/x gives "../x" and is passed over, as is an entry that is no link, for which the path is
    // empty.
    const fs::path below = fs::read_symlink(link, none).lexically_relative(from);
    if (below.empty() || *below.begin() == "..") continue;
    const fs::path next = link.string() + '~';
    std::error_code failed;
    // The empty last part adds a slash that parent_path() takes off again, so that "." disappears
    // too: with `to` as /n, "c" becomes /n/c and "." becomes /n.
    fs::create_directory_symlink((to / below / "").lexically_normal().parent_path(), next, failed);
    // The new link is made under a name of its own and then takes the place of the old one in one
    // step. If it can't be made, the old one stays as it was.
    if (!failed) fs::rename(next, link, failed);
  }
}

// One move that the folder has reported. putFiles gathers them during the work and hands them to
// followMoved at the end.
struct Moved {
  fs::path from, to;
};

}  // namespace

void insertFiles(const FolderChoice& files) {
  if (files.items.empty() || !GetActiveVGDoc()) return;
  // The check above ends silently when there is no drawing. Null here therefore means that there
  // is one but it is busy, and the user is told so.
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return tools::report(Result::failure(texts::toolsBusy));
  // Some take minutes to be fetched.
  if (const auto place = placeOfNewObjects(document->version()); !place)
    return tools::report(place.result());
  const auto paths = pathsOf(files);
  tools::report(paths ? PlaceFilesBesideWork(*document, *paths, {}) : paths.result());
  g_pVGApp->mainFrame()->focusDrawing();
}

// The first command for opening that is offered takes the whole choice. Otherwise the files are
// divided: `forDrawing` goes into the active drawing, `alone` is opened file by file. Without a
// drawing all go to `alone`.
void openFiles(CWnd& owner, const FolderChoice& files) {
  for (const FolderCommand& command : folderCommands()) {
    if (command.isForOpening && command.isOffered(files)) return command.run(owner, files);
  }
  FolderChoice forDrawing{files.folder, {}}, alone = forDrawing;
  for (const folders::Item& item : files.items) {
    const filters::Filter* const filter = WFilterManager::instance().ofName(item.nameOfFile());
    // What was fetched goes with the program: nobody may save his work there.
    const bool isDrawing = filter && filter->format().nature == filters::Format::Nature::native &&
                           !files.folder->pathOf(item).empty();
    (isDrawing || !GetActiveVGDoc() ? alone : forDrawing).items.push_back(item);
  }
  // Comes before the opening below, since insertFiles works on whichever drawing is active at that
  // moment.
  insertFiles(forDrawing);
  if (alone.items.empty()) return;
  const auto paths = pathsOf(alone);
  if (!paths) return tools::report(paths.result());
  for (std::size_t i = 0; i < paths->size(); ++i) {
    const std::string& path = (*paths)[i];
    // Relies on pathsOf answering one path for each item, in the same order. An item without a
    // path in its folder was fetched, so its copy only serves as the start of a new document.
    if (files.folder->pathOf(alone.items[i]).empty()) {
      NewDocumentFromTemplate(path, true);
    } else {
      g_pVGApp->OpenFile(path);
    }
  }
}

// An empty path means that the item doesn't lie on this machine. An empty choice passes, even
// without a folder.
bool canMoveFiles(const FolderChoice& files) {
  return std::ranges::all_of(files.items, [&](const folders::Item& item) {
    return item.canRemove && files.folder && !files.folder->pathOf(item).empty();
  });
}

// Works in up to two rounds, each with its own question. The first uses the folder's usual way. If
// that ends with EXDEV, the user is asked again about what is left, and only then is it removed
// for good.
void removeFiles(const FolderChoice& files) {
  if (files.items.empty() || !std::ranges::all_of(files.items, &folders::Item::canRemove)) return;
  const bool hasTrash = files.folder->hasTrash();
  if (!agrees(files.items, hasTrash ? texts::browseRemoveOne : texts::browseDeleteOne,
              hasTrash ? texts::browseRemoveSome : texts::browseDeleteSome))
    return;
  std::vector<fs::path> places;
  for (const folders::Item& item : files.items) places.push_back(files.folder->pathOf(item));
  finishSavingOf(places);
  const auto left = std::make_shared<std::vector<folders::Item>>();
  const Result removed = waitFor(
      loadString(hasTrash ? texts::browseRemoving : texts::browseDeleting),
      [=](Progress& progress) {
        Result done = files.folder->remove(files.items, progress);
        if (done.systemError() != EXDEV) return done;
        // Some items may be gone before the error comes. If two of five are, the second question
        // and the final removal concern the other three.
        std::ranges::copy_if(files.items, std::back_inserter(*left),
                             [&](const auto& item) { return isThere(files.folder->pathOf(item)); });
        return done;
      });
  if (removed.systemError() != EXDEV || left->empty()) return tools::report(removed);
  if (!agrees(*left, texts::browseNoTrashOne, texts::browseNoTrashSome)) return;
  tools::report(waitFor(loadString(texts::browseDeleting), [=](Progress& progress) {
    return files.folder->removeForGood(*left, progress);
  }));
}

std::string renameFile(const folders::FolderPtr& folder, const folders::Item& item,
                       const std::string& name) {
  finishSavingOf({folder->pathOf(item)});
  const auto renamed = std::make_shared<folders::Item>();
  const Result done = waitFor(loadString(texts::browseRenaming), [=](Progress&) {
    auto answer = folder->rename(item, name);
    if (answer) *renamed = *answer;
    return answer.result();
  });
  tools::report(done);
  if (!done) return {};
  // An empty path belongs to an item that doesn't lie on this machine, and then no link has to
  // follow.
  if (const fs::path before = folder->pathOf(item); !before.empty())
    followMoved(before, folder->pathOf(*renamed));
  return renamed->address;
}

std::string makeFolder(const folders::FolderPtr& folder) {
  const auto made = std::make_shared<folders::Item>();
  const Result done = waitFor(loadString(texts::browseNewFolder), [=](Progress&) {
    auto answer = folder->makeFolder();
    if (answer) *made = *answer;
    return answer.result();
  });
  tools::report(done);
  return done ? made->address : std::string();
}

// Needs at least one item, since the first is taken when there aren't several. Several get a
// summary by kind, a single one gets what its preview tells.
void showProperties(const FolderChoice& files) {
  if (files.items.size() > 1) {
    const std::string count = std::to_string(files.items.size());
    ShowMessageWithCaption(MB_OK | MB_ICONINFORMATION,
                           filled(loadString(texts::browseCount), {count}), summaryOf(files.items));
    return;
  }
  const folders::Item& item = files.items.front();
  const std::string path = item.isFolder ? std::string() : files.folder->pathOf(item).string();
  const auto about = std::make_shared<std::string>();
  const Result read = waitFor(loadString(texts::browseReading), [=](Progress&) {
    if (!path.empty()) *about = FilePreview::of(path).everything();
    return Result();
  });
  if (!read) return;
  // Folders, files without a path here and files whose preview says nothing end here, with kind,
  // size and time as far as these are known.
  if (about->empty()) {
    *about = kindOfFile(item).name;
    if (item.size) *about += '\n' + fileSizeText(*item.size);
    if (item.changed) *about += '\n' + timeText(*item.changed);
  }
  ShowMessageWithCaption(MB_OK | MB_ICONINFORMATION, item.name, *about);
}

void copyFiles(const FolderChoice& files, bool cuts) {
  if (cuts && !canMoveFiles(files)) return;
  if (!cuts) return offer(files).SetClipboard();
  COleDataSource data;
  // A cut puts the paths on the clipboard at once, while a copy may put addresses there that are
  // fetched later. That is why canMoveFiles has to agree first.
  data.CacheCutFiles(*pathsOf(files));
  data.SetClipboard();
}

bool canPasteFiles() {
  return COleDataObject::clipboard().IsDataAvailable(formats::files);
}

bool putFiles(const folders::FolderPtr& folder, const std::vector<std::string>& files, bool moves) {
  if (files.empty()) return false;
  const std::vector<fs::path> paths(files.begin(), files.end());
  // Only a LocalFolder reports each single move, so only for it are favourites corrected
  // afterwards. For others `places` stays empty.
  const auto here = std::dynamic_pointer_cast<const folders::LocalFolder>(folder);
  // Nobody looks there whether it is the last state.
  if (!here && !saveOpenOnes(paths)) return false;
  finishSavingOf(paths);
  const auto places = std::make_shared<std::vector<Moved>>();
  const Result put = waitForChange(
      loadString(moves ? texts::browseMoving : texts::browseCopying),
      [=](Progress& progress) {
        if (!here || !moves) return folder->put(paths, moves, progress);
        return here->put(paths, moves, progress, [&](const fs::path& from, const fs::path& to) {
          places->push_back({from, to});
        });
      },
      [=] {
        // Runs when the work is over, so nothing is added to `places` any more. It also runs after
        // a move that stopped halfway: what was reported by then is followed.
        for (const Moved& each : *places) followMoved(each.from, each.to);
      });
  tools::report(put);
  return put.ok();
}

void pasteFiles(const folders::FolderPtr& folder) {
  if (!folder || !canPasteFiles()) return;
  const COleDataObject data = COleDataObject::clipboard();
  const bool moves = data.areFilesCut();
  std::vector<std::string> files = data.files();
  const bool areAllThere = putFiles(folder, files, moves);
  if (!moves) return;
  // Those that have moved are no longer where the clipboard says.
  COleDataSource left;
  // If one of three cut files has moved, the other two stay on the clipboard for another try.
  // After full success none stay, and the empty source still replaces the old one, so that the
  // same cut can't be pasted twice.
  std::erase_if(files, [&](const std::string& each) { return areAllThere || !isThere(each); });
  if (!files.empty()) left.CacheCutFiles(files);
  left.SetClipboard();
}

void dragFiles(CWnd& from, const FolderChoice& files, const CBitmap& picture) {
  // Whole folders don't come from a server.
  const bool areFolders = std::ranges::all_of(files.items, &folders::Item::isFolder);
  if (areFolders && !areHere(files)) return;
  const PixelSize size = picture ? picture.size() : PixelSize();
  // Copying is offered in each case, linking only for files that lie here, moving only where
  // canMoveFiles agrees. FolderDropTarget::OnDropEx turns a move that isn't among these into a
  // copy.
  const unsigned linking = areHere(files) ? DROPEFFECT_LINK : DROPEFFECT_NONE,
                 moving = canMoveFiles(files) ? DROPEFFECT_MOVE : DROPEFFECT_NONE;
  offer(files).DoDragDrop(from, DROPEFFECT_COPY | linking | moving,
                          {picture, {size.width / 2, size.height / 2}});
}

void addToFavourites(const folders::FolderPtr& folder) {
  const fs::path place = folders::favourites();
  std::error_code error;
  fs::create_directories(place, error);
  // Only the last part of the name is used, so that the link stands directly in the folder of
  // favourites: "a/b" becomes "b".
  const std::string name = fs::path(folder->name()).filename();
  fs::path link = place / name;
  // Another folder may have the same name.
  const auto isTaken = [&] {
    std::error_code none;
    return fs::exists(fs::symlink_status(link, none)) &&
           fs::read_symlink(link, none) != folder->address();
  };
  // Tries "Photos", "Photos (2)", "Photos (3)" until a name is free or already leads to this very
  // folder. In the latter case the test below finds the link and makes no second one.
  for (int number = 2; isTaken(); ++number)
    link = place / (name + " (" + std::to_string(number) + ")");
  if (folder->address().starts_with('/') && !fs::exists(fs::symlink_status(link, error)))
    fs::create_directory_symlink(folder->address(), link, error);
  if (error) tools::report(Result::failure(error.message(), error.value()));
  folders::placesChanged().tell();
}

}  // namespace scrapbook
