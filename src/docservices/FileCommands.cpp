// New, open, save, revert and close.

#include <filesystem>

#include "base/Answering.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/docservices/CWelcomeDialog.h"
#include "module/docservices/ServiceCommands.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/FileDialogs.h"
#include "module/docview/files/Opening.h"
#include "names/commands.h"
#include "names/texts/docservices.h"
#include "windows/OpenDocuments.h"

namespace fs = std::filesystem;

namespace {

void newDrawing(WVGApp&) {
  NewDocument();
}

void newFromTemplate(WVGApp&) {
  ShowWelcomeDialog();
}

void openDrawings(WVGApp&) {
  const auto chosen = file_dialogs::chooseDrawings();
  openChosenFiles(chosen.paths, chosen.codePage);
}

void openRecent(WVGApp& app, UINT command) {
  const std::vector<std::string> paths = app.recentFiles().paths();
  // The distance from the first command is the position in the list: firstRecentDrawing + 2 stands
  // for paths[2]. The list may be shorter than the range of commands.
  const std::size_t place = command - cmd::firstRecentDrawing;
  if (place >= paths.size()) return;
  const std::string& path = paths[place];
  const bool canBeSeen = isAnswering(path);
  // Only a place that answers is asked whether the file exists, since the question could hang on a
  // dead drive.
  if (std::error_code none; canBeSeen && !fs::exists(path, none)) {
    ShowWarningText(filled(loadString(texts::recentDrawingIsGone), {path}));
  } else if (app.OpenFile(path) || !canBeSeen) {
    return;
  }
  app.recentFiles().remove(path);
}

void updateRecent(WVGApp& app, CCmdUI& ui) {
  const std::vector<std::string> paths = app.recentFiles().paths();
  const std::size_t place = ui.m_nID - cmd::firstRecentDrawing;
  if (place < paths.size()) {
    ui.SetText(RecentFiles::captionOf(paths[place]));
  } else if (place == 0) {
    ui.SetText(loadString(texts::noRecentDrawings));
  }
  updateCommandEnable(ui, place < paths.size());
}

bool needsSaving(CDocument* document) {
  // The cast relies on each document of the program being a WVGDoc.
  return document->IsModified() && !static_cast<WVGDoc*>(document)->IsExclusiveOperationRunning();
}

void saveAll(WVGApp& app) {
  forEachDocument(app, [](CDocument& each) {
    if (!needsSaving(&each)) return true;
    auto& document = static_cast<WVGDoc&>(each);
    // A drawing without a path is brought forward first, so that the user sees which one is being
    // saved.
    if (!document.HasPathName()) bringToFront(document);
    // The result isn't looked at: a drawing that could not be saved doesn't keep the others from
    // their turn.
    document.file().DoSaveDocument(false);
    return true;
  });
}

void updateSaveAll(WVGApp& app, CCmdUI& ui) {
  updateCommandEnable(ui, std::ranges::any_of(app.documents(), needsSaving));
}

// One body serves two commands, because the map takes plain functions that have no room for a
// further argument.
template <bool saveAs>
void save(WVGDoc& document) {
  document.file().DoSaveDocument(saveAs);
}

void updateSave(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(needsSaving(&document));
}

void updateSaveAs(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(!document.IsExclusiveOperationRunning());
}

void revert(WVGDoc& document) {
  document.file().Revert(false);
}

void updateRevert(WVGDoc& document, CCmdUI& ui) {
  // Going back needs a file to go back to, changes to give up, and no operation that holds the
  // drawing.
  ui.Enable(!document.file().GetRevertFileName().empty() && document.IsModified() &&
            !document.IsExclusiveOperationRunning());
}

void closeDrawing(WVGDoc& document) {
  // SaveModified() may ask the user, so it comes after the cheap test, and its refusal keeps the
  // drawing open. Closing comes last because the document may be gone afterwards.
  if (!document.IsExclusiveOperationRunning() && document.SaveModified()) {
    document.OnCloseDocument();
  }
}

}  // namespace

void addFileCommands(AppCommands& map) {
  map.command(cmd::newDrawing, &newDrawing)
      .command(cmd::newFromTemplate, &newFromTemplate)
      .command(cmd::openDrawings, &openDrawings)
      .command(cmd::saveAll, &saveAll)
      .update(cmd::saveAll, &updateSaveAll)
      .commands(cmd::firstRecentDrawing, cmd::lastRecentDrawing, &openRecent)
      .updates(cmd::firstRecentDrawing, cmd::lastRecentDrawing, &updateRecent);
}

// The type of the map tells this overload from the one for the application; these commands need an
// open drawing.
void addFileCommands(DocumentCommands& map) {
  map.command(cmd::closeDrawing, &closeDrawing)
      .command(cmd::saveDrawing, &save<false>)
      .update(cmd::saveDrawing, &updateSave)
      .command(cmd::saveAs, &save<true>)
      .update(cmd::saveAs, &updateSaveAs)
      .command(cmd::revert, &revert)
      .update(cmd::revert, &updateRevert);
}
