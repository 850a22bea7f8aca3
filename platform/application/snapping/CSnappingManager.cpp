#include "application/snapping/CSnappingManager.h"

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/snapping/SnapPreferences.h"

CSnappingManager::CSnappingManager(CZozivorView& view) : view_(view), mark_(view) {}

CSnappingManager::~CSnappingManager() {
  hideMark();
}

RealPoint CSnappingManager::Snap(RealPoint pointer, const How& how) {
  const CZozivorDoc& document = *view_.GetDocument();
  const document::Node* page = document.version().find(document.version().data().activePage);
  const WPrefsApp& preferences = DRAWGetAppInterface()->GetAppPrefs();
  document::SnapSettings settings =
      document::snapSettings(preferences, document.version().preferences());
  if (how.onlyPoints) {
    settings.ofObjects.remove(document::SnapKind::edge);
    settings.ofGuidelines = {};
    settings.grid.reset();
    settings.showsGuides = false;
  }
  const document::Snapped* snapped = page ? finder_.find(document.version(), *page, settings,
                                                         {.pointer = pointer,
                                                          .pixel = view_.zoom().pixelsInDrawing(1),
                                                          .anchor = how.anchor,
                                                          .counts = how.counts,
                                                          .dragged = how.dragged,
                                                          .plane = view_.drawingPlane()})
                                          : nullptr;
  if (snapped && how.showsMark && preferences.GetHighlightSnapNodes()) {
    mark_.show(*snapped, preferences.GetShowSnapScreenTip() && !how.onlyPoints);
    view_.GetTransientObjectMgr().AddObject(mark_);
  } else {
    hideMark();
  }
  return snapped ? snapped->place : pointer;
}

void CSnappingManager::hideMark() {
  view_.GetTransientObjectMgr().RemoveObject(mark_);
}

std::string CSnappingManager::GetSnapHint() const {
  return last() ? Tarmis::hintOf(last()->kind) : std::string();
}

void CSnappingManager::ResetSnappingData() {
  hideMark();
  finder_.reset();
}
