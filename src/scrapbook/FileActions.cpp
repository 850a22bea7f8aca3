#include "module/scrapbook/FileActions.h"

#include <sys/stat.h>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/WFilterManager.h"
#include "folders/Errand.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docservices/Pasting.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/Opening.h"
#include "module/frame/CMainFrame.h"
#include "names/texts/scrapbook.h"
#include "tools/base/Creation.h"

namespace fs = std::filesystem;

namespace scrapbook {
namespace {

/// That other programs put beside files which are to vanish where they were.
constexpr std::string_view cutMark = "application/x-kde-cutselection";

/// The user can stop it, also when it never ends.
Result waitFor(const std::string& what, std::function<Result(Progress&)> work) {
  const auto answer = std::make_shared<Result>();
  const Errand errand([=](Progress& progress) { *answer = work(progress); });
  const auto isOver = [&] { return errand.isDone() || errand.progress()->isCancelled(); };
  waitStoppable(what, *errand.progress(), isOver);
  return errand.isDone() ? *answer : Result::failure("", ECANCELED);
}

/// On this machine. What had to be fetched stays there until the program ends, since the drawing
/// may read it later.
Outcome<std::vector<std::string>> pathsOf(const FolderChoice& files) {
  static std::vector<folders::LocalFile> fetched;
  const auto got = std::make_shared<std::vector<folders::LocalFile>>();
  const auto fetch = [=](Progress& progress) {
    std::uint64_t bytes = 0;
    for (const folders::Item& item : files.items) bytes += item.size.value_or(0);
    progress.setTotal(bytes);
    for (const folders::Item& item : files.items) {
      auto file = files.folder->fetch(item, progress);
      if (!file) return file.result();
      got->push_back(*std::move(file));
    }
    return Result();
  };
  const auto isHere = [&](const folders::Item& item) {
    return !files.folder->pathOf(item).empty();
  };
  Progress none;
  const Result done = std::ranges::all_of(files.items, isHere)
                          ? fetch(none)
                          : waitFor(loadString(texts::browseFetching), fetch);
  if (!done) return done;
  std::vector<std::string> paths;
  for (folders::LocalFile& file : *got) {
    paths.push_back(file.path.string());
    if (file.copy) fetched.push_back(std::move(file));
  }
  return paths;
}

void report(const Result& result) {
  if (result.systemError() != ECANCELED) tools::report(result);
}

bool isOnSameDisc(const fs::path& a, const fs::path& b) {
  struct stat first {
  }, second{};
  return ::stat(a.c_str(), &first) == 0 && ::stat(b.c_str(), &second) == 0 &&
         first.st_dev == second.st_dev;
}

void putFiles(const folders::FolderPtr& folder, const std::vector<std::string>& files, bool moves) {
  const std::vector<fs::path> paths(files.begin(), files.end());
  report(waitFor(loadString(moves ? texts::browseMoving : texts::browseCopying),
                 [=](Progress& progress) { return folder->put(paths, moves, progress); }));
}

}  // namespace

void insertFiles(const FolderChoice& files) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document || files.items.empty()) return;
  const auto paths = pathsOf(files);
  report(paths ? PlaceFilesBesideWork(*document, *paths, {}) : paths.result());
  g_pVGApp->mainFrame()->focusDrawing();
}

void openFiles(const FolderChoice& files) {
  for (const FolderCommand& command : folderCommands()) {
    if (command.isForOpening && command.isOffered(files))
      return command.run(*g_pVGApp->mainFrame(), files);
  }
  FolderChoice forDrawing{files.folder, {}}, alone = forDrawing;
  for (const folders::Item& item : files.items) {
    const filters::Filter* const filter = WFilterManager::instance().ofName(item.nameOfFile());
    // What was fetched goes with the program: nobody may save his work there.
    const bool isDrawing = filter && filter->format().nature == filters::Format::Nature::native &&
                           !files.folder->pathOf(item).empty();
    (isDrawing || !GetActiveVGDoc() ? alone : forDrawing).items.push_back(item);
  }
  insertFiles(forDrawing);
  if (alone.items.empty()) return;
  const auto paths = pathsOf(alone);
  if (!paths) return report(paths.result());
  for (std::size_t i = 0; i < paths->size(); ++i) {
    const std::string& path = (*paths)[i];
    if (files.folder->pathOf(alone.items[i]).empty()) {
      NewDocumentFromTemplate(path, true);
    } else {
      g_pVGApp->OpenFile(path);
    }
  }
}

bool canMoveFiles(const FolderChoice& files) {
  return std::ranges::all_of(files.items, [&](const folders::Item& item) {
    return item.canRemove && files.folder && !files.folder->pathOf(item).empty();
  });
}

void removeFiles(const FolderChoice& files) {
  if (files.items.empty() || !std::ranges::all_of(files.items, &folders::Item::canRemove)) return;
  const bool hasTrash = files.folder->hasTrash(), isOne = files.items.size() == 1;
  const TextId question = isOne      ? hasTrash ? texts::browseRemoveOne : texts::browseDeleteOne
                          : hasTrash ? texts::browseRemoveSome
                                     : texts::browseDeleteSome;
  const std::string what = isOne ? files.items.front().name : std::to_string(files.items.size());
  if (AfxMessageBox(filled(loadString(question), {what}), MB_OKCANCEL | MB_ICONQUESTION) != IDOK)
    return;
  report(waitFor(loadString(hasTrash ? texts::browseRemoving : texts::browseDeleting),
                 [=](Progress& progress) { return files.folder->remove(files.items, progress); }));
}

std::string renameFile(const folders::FolderPtr& folder, const folders::Item& item,
                       const std::string& name) {
  const auto renamed = std::make_shared<folders::Item>();
  const Result done = waitFor(loadString(texts::browseRenaming), [=](Progress&) {
    auto answer = folder->rename(item, name);
    if (answer) *renamed = *answer;
    return answer.result();
  });
  report(done);
  return done ? renamed->address : std::string();
}

std::string makeFolder(const folders::FolderPtr& folder) {
  const auto made = std::make_shared<folders::Item>();
  const Result done = waitFor(loadString(texts::browseNewFolder), [=](Progress&) {
    auto answer = folder->makeFolder();
    if (answer) *made = *answer;
    return answer.result();
  });
  report(done);
  return done ? made->address : std::string();
}

void copyFiles(const FolderChoice& files, bool cuts) {
  if (cuts && !canMoveFiles(files)) return;
  const auto paths = pathsOf(files);
  if (!paths) return report(paths.result());
  COleDataSource data;
  data.CacheFiles(*paths);
  if (cuts) data.CacheData(cutMark, "1");
  data.SetClipboard();
}

bool canPasteFiles() {
  return COleDataObject::clipboard().IsDataAvailable(formats::files);
}

void pasteFiles(const folders::FolderPtr& folder) {
  if (!folder || !canPasteFiles()) return;
  const COleDataObject data = COleDataObject::clipboard();
  const auto cut = data.GetData(cutMark);
  putFiles(folder, data.files(), cut && cut->starts_with('1'));
}

void dragFiles(CWnd& from, const FolderChoice& files, const CBitmap& picture) {
  const auto paths = pathsOf(files);
  if (!paths || paths->empty()) return report(paths.result());
  COleDataSource data;
  data.CacheFiles(*paths);
  const PixelSize size = picture ? picture.size() : PixelSize();
  const unsigned moving = canMoveFiles(files) ? DROPEFFECT_MOVE : DROPEFFECT_NONE;
  data.DoDragDrop(from, DROPEFFECT_COPY | DROPEFFECT_LINK | moving,
                  {picture, {size.width / 2, size.height / 2}});
  g_pVGApp->mainFrame()->focusDrawing();
}

void addToFavourites(const folders::FolderPtr& folder) {
  const fs::path place = folders::favourites();
  std::error_code error;
  fs::create_directories(place, error);
  const std::string name = fs::path(folder->name()).filename();
  fs::path link = place / name;
  // Another folder may have the same name.
  const auto isTaken = [&] {
    std::error_code none;
    return fs::exists(fs::symlink_status(link, none)) &&
           !fs::equivalent(link, folder->address(), none);
  };
  for (int number = 2; isTaken(); ++number)
    link = place / (name + " (" + std::to_string(number) + ")");
  if (folder->address().starts_with('/') && !fs::exists(fs::symlink_status(link, error)))
    fs::create_directory_symlink(folder->address(), link, error);
  if (error) tools::report(Result::failure(error.message(), error.value()));
  folders::placesChanged().tell();
}

unsigned FolderDropTarget::OnDragOver(CWnd& window, const COleDataObject& data, UINT keys,
                                      PixelPoint at) {
  const folders::FolderPtr folder = folderAt(window, at);
  const std::vector<std::string> files = data.files();
  const auto isThere = [&](const std::string& file) {
    return fs::path(file).parent_path() == folder->address() || file == folder->address();
  };
  if (!folder || files.empty() || std::ranges::any_of(files, isThere)) {
    mark(window, std::nullopt);
    return DROPEFFECT_NONE;
  }
  mark(window, at);
  if (keys & MK_CONTROL) return DROPEFFECT_COPY;
  const bool moves = keys & MK_SHIFT || isOnSameDisc(files.front(), folder->address());
  return moves ? DROPEFFECT_MOVE : DROPEFFECT_COPY;
}

void FolderDropTarget::OnDragLeave(CWnd& window) {
  mark(window, std::nullopt);
}

bool FolderDropTarget::OnDrop(CWnd& window, const COleDataObject& data, unsigned effect,
                              PixelPoint at) {
  const folders::FolderPtr folder = folderAt(window, at);
  mark(window, std::nullopt);
  if (!folder) return false;
  putFiles(folder, data.files(), effect == DROPEFFECT_MOVE);
  // The files have been moved already: nobody else is to remove them.
  return effect != DROPEFFECT_MOVE;
}

unsigned FolderDropTarget::OnDropEx(CWnd& window, const COleDataObject& data, unsigned effect,
                                    unsigned allowed, PixelPoint at) {
  const bool mayMove = allowed & DROPEFFECT_MOVE;
  if (effect == DROPEFFECT_MOVE && !mayMove) effect = allowed & DROPEFFECT_COPY;
  if (effect != DROPEFFECT_NONE) return COleDropTarget::OnDropEx(window, data, effect, allowed, at);
  OnDragLeave(window);
  return DROPEFFECT_NONE;
}

}  // namespace scrapbook
