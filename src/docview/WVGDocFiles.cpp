// How a drawing begins, is saved and ends.

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/UnderWay.h"
#include "module/app/Messages.h"
#include "module/app/Occasions.h"
#include "module/app/WVGApp.h"
#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/Opening.h"
#include "module/frame/CMainFrame.h"
#include "names/texts/drawing.h"
#include "names/texts/saving.h"
#include "tools/base/Creation.h"

bool WVGDoc::OnNewDocument() {
  SetTitle(MakeUniqueDocumentTitle());
  if (!CZozivorDoc::OnNewDocument()) return false;
  // Its settings may ask for guides. They are there from the beginning, and no step of the user.
  tools::report(ApplyPresetGuidelines(*this));
  if (GetTransactionMgr()->GetNumUndos() > 0) take(drawing());
  return true;
}

bool WVGDoc::OnOpenDocument(const std::string& path) {
  return file_->open(path);
}

void WVGDoc::SetPathName(const std::string& path, bool addToRecentFiles) {
  CZozivorDoc::SetPathName(path, addToRecentFiles);
  if (addToRecentFiles) g_pVGApp->recentFiles().add(path);
}

bool WVGDoc::DoSave(const std::string& path) {
  const bool isUsual = path.empty() || path == GetPathName();
  const auto saved = isUsual ? file_->DoSaveDocument(path.empty()) : file_->saveTo(path);
  return saved == DocumentFile::Saved::running ? file_->finishSaving()
                                               : saved == DocumentFile::Saved::yes;
}

bool WVGDoc::IsEditingContainer(bool tells) const {
  if (version().data().openContainers.empty()) return false;
  if (!tells) return true;
  const WSelectionInfo& info = GetSelectionInfo();
  ShowWarningText(loadString(info.IsEditingRollover() ? texts::finishRolloverBeforeClosing
                             : info.IsEditingSymbol() ? texts::finishSymbolBeforeClosing
                                                      : texts::finishContentsBeforeClosing));
  return true;
}

static int askBeforeClosing(WVGDoc& document, TextId question) {
  // Of several drawings the user is to see the one that he is asked about, also in the panels.
  bringToFront(document);
  if (CMainFrame* frame = g_pVGApp->mainFrame()) frame->OnIdleUpdateCmdUI();
  return AfxMessageBox(filled(loadString(question), {document.GetTitle()}),
                       MB_YESNOCANCEL | MB_ICONQUESTION);
}

bool WVGDoc::SaveModified() {
  const auto refuse = [](TextId text) {
    ShowWarningText(loadString(text));
    return false;
  };
  if (IsExclusiveOperationRunning() || KeepsOpen::isKept(*this))
    return refuse(texts::drawingIsBusy);
  // What is half typed in a bar counts.
  document::leave(*this, document::Ground::version, document::Cause::file);
  if (!file_->finishSaving()) return false;
  if (IsEditingContainer(true) || !announce({Occasion::mayClose, this})) return false;
  // So does what is half drawn. All that goes on if the user changes his mind.
  const bool isChanged = IsModified() || document::canTakeBack(*this);
  const int answer = isChanged         ? askBeforeClosing(*this, texts::drawingSaveChanges)
                     : file_->isGone() ? askBeforeClosing(*this, texts::drawingSaveAgain)
                                       : IDNO;
  if (answer != IDYES && answer != IDNO) return false;
  const auto finish = [this] { restartTools(*this); };
  if (answer == IDNO) {
    finish();
    file_->giveUp();
    return true;
  }
  const DocumentFile::Saved saved = file_->DoSaveDocument(GetPathName().empty(), finish);
  if (saved == DocumentFile::Saved::no || !file_->finishSaving()) return false;
  // The selection alone, or one page of several, is not all that the user has.
  return !IsModified() || refuse(texts::drawingSavedInPart);
}

void WVGDoc::OnCloseDocument() {
  if (IsExclusiveOperationRunning()) return;
  announce({Occasion::closing, this});
  CZozivorDoc::OnCloseDocument();
}
