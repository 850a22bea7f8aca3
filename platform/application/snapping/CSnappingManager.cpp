#include "application/snapping/CSnappingManager.h"

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/snapping/SnapKeys.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/snapping/SnapPreferences.h"

CSnappingManager::CSnappingManager(CZozivorView& view) : view_(view), mark_(view) {}

CSnappingManager::~CSnappingManager() {
  ResetSnappingData();
}

document::SnapSettings CSnappingManager::settingsFor(const How& how) const {
  using document::SnapKind;
  const WPrefsApp& program = DRAWGetAppInterface()->GetAppPrefs();
  const WPrefsDoc& drawing = view_.GetDocument()->version().preferences();
  if (const SnapKey* held = heldSnapKey()) {
    return held->kind ? document::snapSettingsFor(*held->kind, program, drawing)
                      : document::SnapSettings{.ofObjects = {}, .ofGuidelines = {}};
  }
  document::SnapSettings settings = document::snapSettings(program, drawing);
  if (how.wantsTies) {
    settings.ofObjects.add(SnapKind::node);
    settings.ofObjects.add(SnapKind::centre);
  }
  if (how.onlyPoints) {
    settings.ofObjects.remove(SnapKind::edge);
    settings.ofGuidelines = {};
    settings.grid.reset();
    settings.showsGuides = false;
  }
  return settings;
}

RealPoint CSnappingManager::Snap(RealPoint pointer, const How& how) {
  const document::Version& version = view_.GetDocument()->version();
  const document::Node* page = version.find(version.data().activePage);
  const document::SnapRequest request{.pointer = pointer,
                                      .pixel = view_.zoom().pixelsInDrawing(1),
                                      .anchor = how.anchor,
                                      .counts = how.counts,
                                      .dragged = how.dragged,
                                      .plane = view_.drawingPlane(),
                                      .frames = view_.desktop().frames};
  const document::Snapped* snapped =
      page ? finder_.find(version, *page, settingsFor(how), request) : nullptr;
  if (snapped) lastPlace_ = snapped->place;

  const WPrefsApp& preferences = DRAWGetAppInterface()->GetAppPrefs();
  if (snapped && how.showsMark && preferences.GetHighlightSnapNodes()) {
    mark_.show(*snapped, {.name = preferences.GetShowSnapScreenTip() && !how.onlyPoints,
                          .distance = preferences.GetShowDistanceScreenTip(),
                          .angle = preferences.GetShowAngleTip()});
    view_.GetTransientObjectMgr().AddObject(mark_);
  } else {
    hideMark();
  }
  isCurrent_ = true;
  return snapped ? snapped->place : pointer;
}

void CSnappingManager::AddDynamicGuide(RealPoint place, RealPoint through) {
  finder_.addGuide(place, through);
  guides_.add(place, through - place);
  view_.GetTransientObjectMgr().AddObject(guides_);
}

void CSnappingManager::hideMark() {
  isCurrent_ = false;
  mark_.dropTips();
  view_.GetTransientObjectMgr().RemoveObject(mark_);
}

std::string CSnappingManager::GetSnapHint() const {
  return current() ? Tarmis::hintOf(last()->kind) : std::string();
}

void CSnappingManager::ResetSnappingData() {
  hideMark();
  view_.GetTransientObjectMgr().RemoveObject(guides_);
  guides_.clear();
  finder_.reset();
  lastPlace_.reset();
}
