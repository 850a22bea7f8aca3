/*
 * Turns a pointer position into the place it snaps to, and keeps the view's mark in step with the
 * outcome. Snap gathers settings from the preferences, the drawing and the caller's How, lets
 * finder_ search the active page, and then shows the mark or takes it away. The result stays in
 * finder_, while isCurrent_ tells whether it still holds, so last() outlives hideMark() and
 * current() does not. ResetSnappingData clears the mark, the guides, the finder and the last place
 * together.
 */
#include "application/snapping/CSnappingManager.h"

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/snapping/SnapKeys.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/snapping/SnapPreferences.h"
#include "framework/Sounds.h"
#include "names/texts/tools.h"

namespace {

bool isOnGuideline(const document::Snapped& snapped) {
  return snapped.kind == document::SnapKind::guidelineSide ||
         snapped.kind == document::SnapKind::guidelineCorner;
}

}  // namespace

CSnappingManager::CSnappingManager(CZozivorView& view) : view_(view), mark_(view) {}

CSnappingManager::~CSnappingManager() {
  // Takes mark_ and guides_ out of the view's manager before these members are destroyed.
  ResetSnappingData();
}

document::SnapSettings CSnappingManager::settingsFor(const How& how) const {
  using document::SnapKind;
  const WPrefsApp& program = DRAWGetAppInterface()->GetAppPrefs();
  const document::Version& drawing = view_.GetDocument()->version();
  // A snap key overrules everything in how: its settings are returned before any of the
  // adjustments below.
  if (const SnapKey* held = heldSnapKey()) {
    return held->kind ? document::snapSettingsFor(*held->kind, program, drawing)
                      : document::SnapSettings{.ofObjects = {}, .ofGuidelines = {}};
  }
  document::SnapSettings settings = document::snapSettings(program, drawing);
  if (how.wantsGrid) settings.grid = document::gridOf(drawing);
  if (!how.findsGuides) settings.showsGuides = false;
  if (how.moves) settings.ofObjects.remove(SnapKind::tangent);
  if (how.wantsTies || how.onlyTies) {
    settings.ofObjects.add(SnapKind::node);
    settings.ofObjects.add(SnapKind::centre);
  }
  if (how.onlyTies) {
    settings.ofObjects.remove(SnapKind::quadrant);
    settings.ofObjects.remove(SnapKind::midpoint);
  }
  // Comes after the other adjustments, so that it also undoes a grid set by wantsGrid; nodes and
  // centres added for ties stay.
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
  std::vector<Rect> frames;
  if (view_.desktop().printable) frames.push_back(*view_.desktop().printable);
  if (view_.desktop().bleed && version.preferences().GetSnapToBleed()) {
    frames.push_back(*view_.desktop().bleed);
  }
  const document::SnapRequest request{.pointer = pointer,
                                      .hand = how.hand,
                                      .pixel = view_.zoom().pixelsInDrawing(1),
                                      .anchor = how.anchor,
                                      .steps = how.steps,
                                      .along = how.along,
                                      .boxFrom = how.boxFrom,
                                      .counts = how.counts,
                                      .dragged = how.dragged,
                                      .isHeldByPoint = how.isHeldByPoint,
                                      .onlyPoints = how.onlyPoints,
                                      .measures = how.measures,
                                      .plane = view_.drawingPlane(),
                                      .frames = frames};
  // Has to be read before find(), which replaces what last() gives. The sound then plays on
  // arriving at a guideline, not while the pointer moves along it.
  const bool wasOnGuideline = isCurrent_ && last() && isOnGuideline(*last());
  const document::Snapped* snapped =
      page ? finder_.find(version, *page, settingsFor(how), request) : nullptr;
  if (snapped && !wasOnGuideline && isOnGuideline(*snapped)) playSoundOf("SnaptoGuideline");
  const SnapKey* const held = heldSnapKey();
  isExact_ = held && !held->kind;
  // A miss leaves the earlier place standing. While the key for exact places is held, the pointer
  // itself counts as the place.
  if (snapped || isExact_) lastPlace_ = snapped ? snapped->place : pointer;

  const WPrefsApp& preferences = DRAWGetAppInterface()->GetAppPrefs();
  if (snapped && how.showsMark) {
    mark_.show(*snapped, {.mark = preferences.GetHighlightSnapNodes(),
                          .name = preferences.GetShowSnapScreenTip() && !how.onlyPoints,
                          .distance = preferences.GetShowDistanceScreenTip(),
                          .angle = preferences.GetShowAngleTip()});
    view_.GetTransientObjectMgr().AddObject(mark_);
  } else {
    hideMark();
  }
  // Must follow hideMark(), which clears it in the branch above. Thus current() also gives the
  // result of a snap that shows no mark.
  isCurrent_ = true;
  return snapped ? snapped->place : pointer;
}

void CSnappingManager::AddDynamicGuide(RealPoint place, RealPoint through) {
  finder_.addGuide(place, through);
  // The finder takes a second point, the drawn guide a direction: from (10, 10) through (30, 20)
  // the way is (20, 10).
  guides_.add(place, through - place);
  view_.GetTransientObjectMgr().AddObject(guides_);
}

void CSnappingManager::hideMark() {
  isCurrent_ = false;
  mark_.dropTips();
  view_.GetTransientObjectMgr().RemoveObject(mark_);
}

std::string CSnappingManager::GetSnapHint() const {
  // Asked first, since an exact place has no Snapped that could describe it.
  if (isCurrent_ && isExact_) return loadString(texts::atPointer);
  return current() ? Tarmis::hintOf(last()->kind) : std::string();
}

void CSnappingManager::ResetSnappingData() {
  hideMark();
  view_.GetTransientObjectMgr().RemoveObject(guides_);
  guides_.clear();
  finder_.reset();
  lastPlace_.reset();
}
