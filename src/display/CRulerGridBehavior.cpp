#include "module/display/CRulerGridBehavior.h"

#include "document/DocumentData.h"
#include "document/PageData.h"
#include "document/snapping/SnapPreferences.h"
#include "module/display/RulerUnits.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"

double CRulerGridBehavior::Axis::sizeOfUnit() const {
  return units::toBase(1, unit, Resolution::perKilometre(dots));
}

void CRulerGridBehavior::LoadSettings(const WVGView& view) {
  const document::Version& version = view.GetDocument()->version();
  const WPrefsDoc& preferences = version.preferences();
  const RealPoint origin = preferences.GetDrawingOrigin();
  const RealPoint step = document::gridStepOf(preferences);
  across = {preferences.GetXRulerUnits(), preferences.GetHPixelResolution(), origin.x, step.x};
  down = {preferences.GetYRulerUnits(), preferences.GetVPixelResolution(), origin.y, step.y};
  worldScale = preferences.GetWorldScale();
  worldPageUnit = preferences.GetWorldPageUnits();
  minorTicks = preferences.GetMinorTick();
  showsFractions = preferences.GetShowFraction();
  showsRulers = view.GetViewPrefs().GetShowRuler();
  isGridByFrequency = preferences.GetGridUseFrequency();
  isGridOfLines = preferences.GetGridShowAsLines();
  showsGrid = preferences.GetGridVisible();
  snapsToGrid = preferences.GetSnapToGrid();
  const NUDGETRANS distances = nudgeSettings(*view.GetDocument());
  nudge = distances.distance;
  superNudge = distances.superMultiple;
  microNudge = distances.microDivisor;
  nudgeUnit = distances.units;
  isNudgeInRulerUnit = distances.isSameUnits;
  loaded_ = nullptr;
  loaded_ = std::make_shared<CRulerGridBehavior>(*this);
}

WPrefsDoc CRulerGridBehavior::writtenTo(WPrefsDoc preferences) const {
  setRulerUnits(preferences, across.unit, down.unit);
  preferences.SetWorldPageUnits(worldScale == 1 ? across.unit : worldPageUnit);
  preferences.SetHPixelResolution(across.dots);
  preferences.SetVPixelResolution(down.dots);
  preferences.SetDrawingOrigin(rounded(RealPoint{across.origin, down.origin}));
  // Who sets the marks by hand wants to see them.
  if (minorTicks != preferences.GetMinorTick()) preferences.SetUseImperialTicksPerInch(false);
  preferences.SetMinorTick(minorTicks);
  preferences.SetShowFraction(showsFractions);
  preferences.SetXGridFreq(across.sizeOfUnit() / across.gridStep);
  preferences.SetYGridFreq(down.sizeOfUnit() / down.gridStep);
  preferences.SetGridUseFrequency(isGridByFrequency);
  preferences.SetGridShowAsLines(isGridOfLines);
  preferences.SetGridVisible(showsGrid);
  preferences.SetSnapToGrid(snapsToGrid);
  preferences.SetNudgeOffset(nudge);
  preferences.SetSuperNudgeMultiple(superNudge);
  preferences.SetMicroNudgeDivisor(microNudge);
  preferences.SetNudgeAndDuplicateUnits(isNudgeInRulerUnit ? across.unit : nudgeUnit);
  preferences.SetNudgeSameUnits(isNudgeInRulerUnit);
  return preferences;
}

Result CRulerGridBehavior::ApplySettings(WVGView& view) const {
  WVGDoc& document = *view.GetDocument();
  WPrefsDoc before = document.version().preferences();
  takeSharedNudgeSettings(document, before);
  WPrefsDoc preferences = before;
  preferences.takeChanges(loaded_ ? loaded_->writtenTo(before) : before, writtenTo(before));
  // Another page of the options may have chosen another unit meanwhile, in which lines are counted.
  const auto count = [](const Axis& axis, Unit unit) {
    return units::toBase(1, unit, Resolution::perKilometre(axis.dots)) / axis.gridStep;
  };
  if (loaded_ && loaded_->across.gridStep != across.gridStep)
    preferences.SetXGridFreq(count(across, preferences.GetXRulerUnits()));
  if (loaded_ && loaded_->down.gridStep != down.gridStep)
    preferences.SetYGridFreq(count(down, preferences.GetYRulerUnits()));
  // Guides of a grid begin at the zero point, and margins of an inch are others than those of 25
  // mm.
  const Result set = SetMeasures(document, preferences);
  shareNudgeSettings(document);
  view.GetViewPrefs().SetShowRuler(showsRulers);
  if (WDesktopPageView* const page = view.pageView()) page->RecalcLayout();
  const Result scaled = setDrawingScale(document, worldScale);
  return set ? scaled : set;
}

std::shared_ptr<CRulerGridBehavior> rulersOfSheet(const WVGView& view) {
  static std::weak_ptr<CRulerGridBehavior> open;
  std::shared_ptr<CRulerGridBehavior> shared = open.lock();
  if (!shared) {
    open = shared = std::make_shared<CRulerGridBehavior>();
    shared->LoadSettings(view);
  }
  return shared;
}
