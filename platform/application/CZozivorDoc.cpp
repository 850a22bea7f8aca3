#include "application/CZozivorDoc.h"

#include "application/CZozivorApp.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/Threads.h"
#include "document/PageTree.h"
#include "filters/NativeFile.h"
#include "filters/PagePicture.h"
#include "filters/exchange/PictureDrawing.h"

namespace {

WPrefsDoc defaultPreferences() {
  CZozivorApp* app = DRAWGetAppInterface();
  WPrefsDoc preferences = app ? app->GetDefaultDocPrefs() : WPrefsDoc();
  if (preferences.GetDrawingOriginX() == 0 && preferences.GetDrawingOriginY() == 0) {
    document::setOriginToCorner(preferences, {.width = preferences.GetPaperWidth(),
                                              .height = preferences.GetPaperHeight()});
  }
  return preferences;
}

}  // namespace

CZozivorDoc::CZozivorDoc() : ZAdadTransDoc(defaultPreferences()) {
  if (CZozivorApp* const app = DRAWGetAppInterface()) {
    GetTransactionMgr()->SetNumUndosAllowed(app->GetAppPrefs().GetUndoLevels());
  }
}

void CZozivorDoc::SetModifiedFlag(bool modified) {
  CDocument::SetModifiedFlag(modified);
  if (!modified) markSaved(latest());
}

filters::Drawing CZozivorDoc::drawing() const {
  filters::Drawing drawing = rest_;
  drawing.content = snapshot();
  return drawing;
}

bool CZozivorDoc::OnOpenDocument(const std::string& path) {
  Progress progress;
  Outcome<filters::Drawing> drawing = filters::readDrawing(path, progress);
  if (!drawing) {
    AfxMessageBox(drawing.reason(), MB_OK | MB_ICONEXCLAMATION);
    return false;
  }
  replace(drawing->content);
  drawing->content = {};
  rest_ = std::move(*drawing);
  SetModifiedFlag(false);
  return true;
}

bool CZozivorDoc::OnSaveDocument(const std::string& path) {
  constexpr int thumbnailPixels = 256;
  filters::Drawing saved = drawing();
  filters::sign(saved.summary);
  saved.thumbnail = filters::thumbnailOf(saved.content.version, thumbnailPixels);
  Progress progress;
  if (const Result result = filters::save(saved, path, progress); !result) {
    AfxMessageBox(result.reason(), MB_OK | MB_ICONEXCLAMATION);
    return false;
  }
  rest_.summary = saved.summary;
  CDocument::SetModifiedFlag(false);
  markSaved(saved.content.version);
  return true;
}

bool CZozivorDoc::SaveModified() {
  if (!IsModified()) return true;
  const std::string question = filled(loadString("drawing.save-changes"), {GetTitle()});
  switch (AfxMessageBox(question, MB_YESNOCANCEL | MB_ICONQUESTION)) {
    case IDYES:
      return DoSave(GetPathName());
    case IDNO:
      return true;
    default:
      return false;
  }
}
