/*
 * Adds the commands for media libraries and web catalogues to the scrapbook's menus. Each command
 * has a test that decides from the current choice whether it is offered, and an action that gets
 * the same kind of choice when it is run. Helpers such as folderOf() and catalogueOf() answer with
 * something empty for unsuitable choices, and the tests build on that. Actions work out their
 * folder or address anew, as the tests keep nothing for them.
 */
#include "module/mediasearch/MenuEntries.h"

#include "application/Status.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/docview/files/Opening.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/mediasearch/CMedia_Web.h"
#include "module/mediasearch/MediaLibraries.h"
#include "module/scrapbook/ScrapbookPages.h"
#include "names/texts/media-search.h"
#include "names/texts/saving.h"
#include "webcatalogue/WebCatalogue.h"
#include "windows/dialogs/CFileDialog.h"

namespace mediasearch {

namespace {

using scrapbook::FolderChoice;
using webcatalogue::WebCatalogue;

/// The chosen folder, or that in which nothing is chosen; empty for what is no folder of this
/// machine.
std::filesystem::path folderOf(const FolderChoice& choice) {
  // Several chosen items give no folder, even if each of them is one.
  if (choice.items.size() > 1) return {};
  const bool isOutside = choice.items.empty();
  if (!isOutside && !choice.items.front().isFolder) return {};
  const std::string address = isOutside ? choice.folder->address() : choice.items.front().address;
  // "/home/pictures" is kept, while an address such as "search:roses" becomes empty.
  return address.starts_with('/') ? address : std::string();
}

bool isOneFile(const FolderChoice& choice) {
  return choice.items.size() == 1 && !choice.items.front().isFolder;
}

/// The address of the web catalogue that the chosen file names; empty for other files.
std::string catalogueOf(const FolderChoice& choice) {
  // For anything but a single file the path stays empty, fails the test of the ending, and
  // rootFrom() isn't called.
  const std::filesystem::path path =
      isOneFile(choice) ? choice.folder->pathOf(choice.items.front()) : std::filesystem::path();
  return endsWithIgnoringCase(path.native(), ".webcat") ? webcatalogue::rootFrom(path)
                                                        : std::string();
}

void openCatalogue(CWnd&, const FolderChoice& choice) {
  // The cast gives null if no page was shown or if it is of another class; then nothing is opened.
  auto* const page = dynamic_cast<CMedia_Web*>(scrapbook::showPage(scrapbook::Page::web));
  if (page) page->Navigate(catalogueOf(choice));
}

// Null for a folder that is no web catalogue, which the test of the save command uses as its
// answer. The shared pointer also lets a download hold on to the catalogue.
std::shared_ptr<const WebCatalogue> onServer(const FolderChoice& choice) {
  return std::dynamic_pointer_cast<const WebCatalogue>(choice.folder);
}

/// The user works on meanwhile.
void saveAs(CWnd& owner, const FolderChoice& choice) {
  // Relies on the command's test, which offers it for exactly one file; front() of an empty choice
  // would be undefined.
  const folders::Item item = choice.items.front();
  CFileDialog dialog(CFileDialog::For::saving, &owner);
  dialog.fileName = item.nameOfFile();
  if (dialog.DoModal() != IDOK) return;
  const std::filesystem::path path = dialog.GetPathName();
  // A file that is open as a document must not be replaced beneath it, so this is asked before the
  // download begins.
  if (FindDocumentByPathName(path))
    return ShowWarningText(filled(loadString(texts::saveIsOpen), {path.filename().string()}));
  // The work has its own copies of item and path and a share in the catalogue, so it doesn't
  // depend on the choice, which may be gone by then.
  LastingTask::start(
      {},
      {.name = filled(loadString(texts::mediaFetching), {item.name}),
       .work =
           [catalogue = onServer(choice), item, path](Progress& progress) {
             // An unknown size is passed on as a total of 0.
             progress.setTotal(item.size.value_or(0));
             return catalogue->fetchTo(item, path, progress);
           }},
      [name = item.name](const Result& fetched) {
        if (fetched) {
          StatusSetMessageText(filled(loadString(texts::mediaFetched), {name}));
        } else if (!fetched.isCancelled()) {
          // A cancelled download gets neither message, since the user ended it himself.
          ShowWarningText(fetched.reason());
        }
      },
      path);
}

}  // namespace

void addMenuEntries() {
  // Builds the test for a command: false asks for folders that are no library yet, true for those
  // that are. Making and updating are therefore never offered together. The empty path is ruled
  // out first, so isLibrary() is asked about real folders alone.
  const auto isFolder = [](bool wantsLibrary) {
    return [wantsLibrary](const FolderChoice& choice) {
      const std::filesystem::path folder = folderOf(choice);
      return !folder.empty() && isLibrary(folder) == wantsLibrary;
    };
  };
  // Serves both making and updating, as makeLibraryOf() finds out by itself whether the folder is
  // new.
  const auto make = [](CWnd&, const FolderChoice& choice) { makeLibraryOf(folderOf(choice)); };
  scrapbook::addFolderCommand({.caption = texts::mediaMakeLibrary,
                               .icon = "edit-find",
                               .isOffered = isFolder(false),
                               .run = make});
  scrapbook::addFolderCommand({.caption = texts::mediaUpdateLibrary,
                               .icon = "view-refresh",
                               .isOffered = isFolder(true),
                               .run = make});
  scrapbook::addFolderCommand(
      {.caption = texts::mediaForgetLibrary,
       .icon = "edit-delete",
       .isOffered = isFolder(true),
       .run = [](CWnd&, const FolderChoice& choice) { forgetLibraryOf(folderOf(choice)); }});
  scrapbook::addFolderCommand(
      {.caption = texts::mediaOpenCatalogue,
       .icon = "internet-services",
       .isOffered = [](const FolderChoice& choice) { return !catalogueOf(choice).empty(); },
       .run = &openCatalogue,
       .isForOpening = true});
  scrapbook::addFolderCommand(
      {.caption = texts::mediaSaveAs,
       .icon = "document-save-as",
       .isOffered =
           [](const FolderChoice& choice) { return isOneFile(choice) && onServer(choice); },
       .run = &saveAs});
}

}  // namespace mediasearch
