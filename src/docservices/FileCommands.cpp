// Open, save and revert.

#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/operations/Objects.h"
#include "filters/WFilterManager.h"
#include "module/app/AppCommands.h"
#include "module/dialogs/Busy.h"
#include "module/docservices/FileDialogs.h"
#include "module/docservices/Losses.h"
#include "module/docview/DocumentCommands.h"
#include "module/states/ImportPlacing.h"
#include "tools/base/Creation.h"
#include "windows/CDocTemplate.h"

namespace {

constexpr UINT firstRecent = 57616;
constexpr UINT lastRecent = 57631;

void openDrawings(WVGApp& app) {
  for (const std::string& path : file_dialogs::chooseDrawings()) app.OpenFile(path);
}

/// The drawing begins as a copy of the file, without its name.
void newFromTemplate(WVGApp& app) {
  const auto path = file_dialogs::chooseTemplate();
  if (!path) return;
  auto* drawing = static_cast<WVGDoc*>(app.docTemplates().front()->OpenDocumentFile(""));
  if (drawing && !drawing->OnOpenDocument(*path)) drawing->OnCloseDocument();
}

void openRecent(WVGApp& app, UINT command) {
  const std::vector<std::string> paths = app.recentFiles().paths();
  const std::size_t place = command - firstRecent;
  if (place >= paths.size()) return;
  const std::string& path = paths[place];
  if (std::filesystem::exists(path)) {
    app.OpenFile(path);
  } else {
    AfxMessageBox(filled(loadString(30726), {path}), MB_OK | MB_ICONEXCLAMATION);
    app.recentFiles().remove(path);
  }
}

void updateRecent(WVGApp& app, CCmdUI& ui) {
  const std::vector<std::string> paths = app.recentFiles().paths();
  const std::size_t place = ui.m_nID - firstRecent;
  if (place < paths.size()) ui.SetText(std::filesystem::path(paths[place]).filename().string());
  updateCommandEnable(ui, place < paths.size());
}

void saveAll(WVGApp& app) {
  for (CDocument* document : app.documents()) {
    if (document->IsModified() && !document->DoSave(document->GetPathName())) return;
  }
}

void updateSaveAll(WVGApp& app, CCmdUI& ui) {
  updateCommandEnable(ui, std::ranges::any_of(app.documents(), &CDocument::IsModified));
}

void closeDrawing(WVGDoc& document) {
  if (document.SaveModified()) document.OnCloseDocument();
}

void save(WVGDoc& document) {
  document.DoSave(document.GetPathName());
}

void saveAs(WVGDoc& document) {
  document.DoSave("");
}

void updateSave(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.IsModified());
}

/// The drawing stays as it is until the file has been read whole.
void revert(WVGDoc& document) {
  const std::string question = filled(loadString("file.revert"), {document.GetTitle()});
  if (AfxMessageBox(question, MB_YESNO | MB_ICONQUESTION) != IDYES) return;
  document.OnOpenDocument(document.GetPathName());
}

void updateRevert(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.HasPathName() && document.IsModified());
}

}  // namespace

void addFileCommands(AppCommands& map) {
  map.command(32855, &newFromTemplate)
      .command(32856, &openDrawings)
      .command(33192, &saveAll)
      .update(33192, &updateSaveAll)
      .commands(firstRecent, lastRecent, &openRecent)
      .updates(firstRecent, lastRecent, &updateRecent);
}

void addFileCommands(DocumentCommands& map) {
  map.command(33733, &closeDrawing)
      .command(57603, &save)
      .update(57603, &updateSave)
      .command(57604, &saveAs)
      .command(33708, &revert)
      .update(33708, &updateRevert);
}
