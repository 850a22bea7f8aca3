/*
 * Adds to the plain document what a drawing program needs: defaults from the application, the way
 * the selection is being handled, and the state of saving. Whether a drawing is modified depends
 * on the version last marked as saved and on a count of changes made beside the versions. What a
 * file holds besides its content is put aside in take and joined with the content again in
 * drawing.
 */
#include "application/CZozivorDoc.h"

#include "application/CZozivorApp.h"
#include "application/DefaultFields.h"
#include "application/DefaultStyles.h"
#include "application/text/KeptLineBreaks.h"
#include "document/BegunText.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "filters/Saving.h"
#include "styles/WStyleList.h"

namespace {

// Without an application, the built-in defaults serve.
WPrefsDoc defaultPreferences() {
  CZozivorApp* app = DRAWGetAppInterface();
  WPrefsDoc preferences = app ? app->GetDefaultDocPrefs() : WPrefsDoc();
  // Settings of earlier versions have the corner itself, where now no way from there is told.
  const Rect paper =
      document::PageData{preferences.GetPaperWidth(), preferences.GetPaperHeight()}.area();
  if (preferences.GetDrawingOrigin() == Point{paper.left, paper.bottom})
    preferences.SetDrawingOrigin({});
  return preferences;
}

}  // namespace

CZozivorDoc::CZozivorDoc() : ZAdadTransDoc(defaultPreferences()) {
  // A new selection begins with plain stretching and with no centre of its own, whatever was set
  // for the last one.
  selectionFollowed_ = selectionChanged.listen([this] {
    distortMode_ = EDistortMode::stretch;
    selectionCentre_.reset();
    handlesChanged.tell();
  });
  if (CZozivorApp* const app = DRAWGetAppInterface()) {
    GetTransactionMgr()->SetNumUndosAllowed(app->GetAppPrefs().GetUndoLevels());
    DefaultStyles styles = defaultStyles(*version().data().styles);
    if (const auto rules = keptLineBreakRules()) {
      TXT_Attributes look;
      look.rules = rules;
      look.set = {text::Field::lineBreakRules};
      // The list is shared, so the line break rules go into a copy and not into the default styles
      // themselves.
      auto ruled = std::make_shared<WStyleList>(*styles.styles);
      ruled->changeDefaults(changesArtisticText | changesParagraphText, look);
      styles.styles = std::move(ruled);
    }
    const auto fields = defaultDataFields();
    (void)GetTransactionMgr()->correct([&](document::Draft& draft) {
      draft.data().styles = styles.styles;
      draft.data().colourStyles = styles.colours;
      if (fields) draft.data().dataFields = fields;
    });
    GetTransactionMgr()->Init();
    // Comes after the defaults are in place, so that a new drawing does not count as changed
    // because of them.
    markSaved(latest());
  }
}

void CZozivorDoc::SetModifiedFlag(bool modified) {
  CDocument::SetModifiedFlag(modified);
  if (modified) {
    ++changesBeside_;
  } else {
    markSaved(latest());
  }
}

void CZozivorDoc::SetDistortMode(EDistortMode mode) {
  if (std::exchange(distortMode_, mode) == mode) return;
  // A centre set by the user serves turning alone and does not outlast that mode.
  if (mode != EDistortMode::turn) selectionCentre_.reset();
  handlesChanged.tell();
}

void CZozivorDoc::setSelectionCentre(std::optional<RealPoint> centre) {
  if (std::exchange(selectionCentre_, centre) != centre) handlesChanged.tell();
}

int CZozivorDoc::GetActiveFrame() const {
  return version().data().shownFrames.active;
}

void CZozivorDoc::SetActiveFrame(int frame) {
  document::ShownFrames shown = version().data().shownFrames;
  // Frames count from 1, so 0 becomes 1.
  shown.active = std::clamp(frame, 1, document::mostFrames);
  SetShownFrames(shown);
}

int CZozivorDoc::GetLastFrameUsed() const {
  return document::lastFrame(version());
}

filters::Drawing CZozivorDoc::drawing() const {
  filters::Drawing drawing = rest_;
  drawing.content = document::BegunText::leftOut(*this);
  return drawing;
}

void CZozivorDoc::take(filters::Drawing drawing) {
  // Handles of the nodes that go must not find new ones.
  drawing.content.lastId = std::max(drawing.content.lastId, snapshot().lastId);
  replace(drawing.content);
  // The document holds the content from now on; a second copy would go stale and keep its memory.
  drawing.content = {};
  drawing.losses.clear();
  rest_ = std::move(drawing);
  CZozivorApp* const app = DRAWGetAppInterface();
  if (app && !version().preferences().GetSaveExtFacetSize())
    GetDocPrefs()->SetExtFacetSize(app->GetDefaultDocPrefs().GetExtFacetSize());
  // Stands at the end, so that the preference filled in above does not make a drawing that was
  // just opened count as changed.
  SetModifiedFlag(false);
}

void CZozivorDoc::savedAs(const filters::Receipt& receipt, unsigned changesBeside) {
  if (receipt.isWhole()) markSaved(receipt.drawing());
  // If the count handed in is 3 and it is 4 by now, something changed in between and the document
  // stays modified. The base class is called directly, as the method here would raise the count or
  // mark the latest version as saved instead of the one in the receipt.
  CDocument::SetModifiedFlag(!receipt.isAll() || changesBeside != changesBeside_);
}
