/*
 * Takes a link to its target according to its kind. Addresses and files end in openBesideWork,
 * which opens drawings in this program and hands the rest to the desktop in a task; bookmarks end
 * in showObject. Before that, openFile checks that the file is there, refuses programs, and asks
 * the user about endings it doesn't know, in this order, so that nobody is asked about a file that
 * won't be opened anyway.
 */
#include "module/links/LinkOpening.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "application/DesktopOpener.h"
#include "base/Answering.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/operations/WebAddresses.h"
#include "filters/WFilterManager.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ShowingObjects.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/selection/NodeTests.h"
#include "names/texts/links.h"
#include "tools/base/Creation.h"

namespace links {

namespace {

namespace fs = std::filesystem;

/// What only shows something.
constexpr std::string_view documents[] = {
    ".png", ".jpg", ".jpeg", ".tif", ".tiff", ".gif", ".bmp", ".webp", ".svg",  ".pdf",
    ".txt", ".csv", ".rtf",  ".odt", ".ods",  ".odp", ".odg", ".docx", ".xlsx", ".pptx"};
/// What desktops run.
constexpr std::string_view programs[] = {".desktop",  ".sh",  ".py",  ".pl",  ".exe", ".jar",
                                         ".appimage", ".run", ".bat", ".com", ".bin"};

bool hasEnding(const std::string& path, std::span<const std::string_view> endings) {
  // Only the last ending counts, in lower case: Photo.PNG gives .png, and a.tar.gz gives .gz. A
  // name without one gives an empty text, which is in neither list.
  const std::string ending = toLower(fs::path(path).extension().string());
  return std::ranges::count(endings, ending) > 0;
}

void openFile(const std::string& path) {
  std::error_code none;
  if (!isAnswering(path) || !fs::exists(path, none)) return ShowWarningText(missingText(path));
  // The user has been told by then, so nothing more is said.
  if (isRefusedAsProgram(path)) return;
  if (!hasEnding(path, documents) && !isDrawing(path) &&
      AppMessageBox({.text = filled(loadString(texts::linksOpenFile), {path}),
                     .type = MB_OKCANCEL | MB_ICONQUESTION}) != IDOK) {
    return;
  }
  // openBesideWork takes only what begins with a slash for a file, so a relative path must be made
  // absolute first.
  openBesideWork(fs::absolute(path).string());
}

/// Null for what is gone, or seen nowhere.
const document::Node* seenAs(const document::Version& version, document::NodeId object) {
  const document::Node* const node = version.find(object);
  return node ? selection::seenAs(version, *node) : nullptr;
}

}  // namespace

bool isDrawing(const std::string& path) {
  // Addresses don't begin with a slash and are never matched with a filter. The name alone
  // decides; whether the file exists is not looked at.
  const filters::Filter* const filter =
      path.starts_with('/') ? WFilterManager::instance().ofName(path) : nullptr;
  return filter && filter->format().nature == filters::Format::Nature::native;
}

// A drawing is opened before this returns, and failed may be called during the call. For anything
// else the task runs on, and failed is called when its result comes in, so what it captures must
// live that long.
void openBesideWork(const std::string& target, std::function<void()> failed) {
  if (isDrawing(target)) {
    if (!g_pVGApp->OpenFile(target) && failed) failed();
    return;
  }
  const std::string name = target.starts_with('/') ? fs::path(target).filename().string() : target;
  const auto task =
      LastingTask::start(target,
                         {.name = filled(loadString(texts::linksOpening), {name}),
                          .work = [target](Progress&) { return openWithDesktop(target); }},
                         [failed = std::move(failed)](const Result& opened) {
                           tools::report(opened);
                           if (!opened && failed) failed();
                         });
  if (isDoneSoon([&task] { return task->isDone(); })) task->finish();
}

bool isRefusedAsProgram(const std::string& path) {
  std::error_code none;
  // On some disks every file may be run: there its name tells what it is.
  const bool isRun = hasEnding(path, programs) ||
                     (fs::is_regular_file(path, none) && fs::path(path).extension().empty() &&
                      ::access(path.c_str(), X_OK) == 0);
  if (isRun) ShowWarningText(filled(loadString(texts::linksNoProgram), {path}));
  return isRun;
}

std::map<std::string, document::NodeId, std::less<>> bookmarksOf(const document::Version& version) {
  std::map<std::string, document::NodeId, std::less<>> all;
  // emplace keeps the first entry for a name. If two objects share a bookmark, the one met first
  // wins, and an object's own bookmark goes before a page address of the same name, because pages
  // are added last.
  for (const document::Node* const node : everything(version)) {
    if (std::string name = document::bookmarkOf(*node); !name.empty())
      all.emplace(std::move(name), node->id);
  }
  int number = 0;
  for (const document::Node* page : version.pages())
    all.emplace(bookmarkIn(document::pageAddress(++number)), page->id);
  return all;
}

// Drops the leading sign of the address, which must not be empty, or substr throws. The result
// points into the given string and is valid only as long as that is.
std::string_view bookmarkIn(const std::string& address) {
  return std::string_view(address).substr(1);
}

bool canShowObject(const WVGDoc& document, document::NodeId object) {
  const document::Version& version = document.version();
  const document::Node* const node = seenAs(version, object);
  // With no container open it is enough that the object is seen somewhere; otherwise it must also
  // pass isFree.
  return node && (version.data().openContainers.empty() ||
                  isFree(version, *node, document::toChoose - document::elsewhere));
}

void showObject(WVGDoc& document, document::NodeId object) {
  if (!canShowObject(document, object)) return;
  // A text that was left without letters goes with this.
  restartBaseState();
  // Looked up only now, because restartBaseState can remove objects, even the one that was just
  // found.
  const document::Node* const node = seenAs(document.version(), object);
  if (!node) return;
  const WNodeHandle shown = document.handle(*node);
  const bool isPage = node->treeNodeType == document::TreeNodeType::page;
  (void)goTo(document, shown.GetStaticID());
  // The object is looked up by its ID again after goTo, in the version that holds then. A page is
  // only gone to, not selected, and so is an object that isFree rejects.
  if (!isPage && isFree(document.version(), *document.version().find(shown.GetStaticID()),
                        document::toChoose)) {
    selection::choose(document, {shown});
  }
}

void openLink(WVGDoc& document, const Link& link) {
  switch (link.kind) {
    case LinkKind::web:
    case LinkKind::ftp:
    case LinkKind::mail: {
      const std::string address = fullAddress(link);
      // Others would say what the program behind them does.
      constexpr std::string_view known[] = {"http:", "https:", "ftp:", "ftps:", "sftp:", "mailto:"};
      // The case of the scheme doesn't matter: HTTPS: opens at once, while ssh: is put to the user
      // first.
      const bool isKnown = std::ranges::any_of(
          known, [&](std::string_view scheme) { return startsWithIgnoringCase(address, scheme); });
      if (isKnown || AppMessageBox({.text = filled(loadString(texts::linksOpenFile), {address}),
                                    .type = MB_OKCANCEL | MB_ICONQUESTION}) == IDOK) {
        openBesideWork(address);
      }
      return;
    }
    case LinkKind::bookmark: {
      const auto bookmarks = bookmarksOf(document.version());
      const auto object = bookmarks.find(bookmarkIn(link.target));
      if (object != bookmarks.end()) return showObject(document, object->second);
      return ShowWarningText(filled(loadString(texts::linksNoBookmark), {link.target}));
    }
    case LinkKind::picture:
    case LinkKind::file:
    case LinkKind::embeddedFile:
      return openFile(fileOf(link));
    // A symbol is listed for its definition and leads nowhere, so choosing it does nothing.
    case LinkKind::symbol:
      return;
  }
}

}  // namespace links
