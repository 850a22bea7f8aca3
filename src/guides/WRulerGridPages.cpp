/*
 * Lets the user edit ruler and grid settings through the object that rulersOfSheet gives for the
 * view. Choices of unit, scale and grid snapping go into that object at once, so that the pages
 * can follow each other; the remaining boxes are read when the ruler page is left or on OK. When a
 * page becomes active it shows again what another one may have changed. Only OnOK applies the
 * settings to the view, and then loads them back.
 */
#include "module/guides/WRulerGridPages.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/docview/WVGView.h"
#include "module/guides/WNewUnitDialog.h"
#include "names/texts/rulers.h"
#include "tools/base/Creation.h"
#include "windows/controls/UnitChoice.h"
#include "windows/controls/WNumbox.h"

namespace {

// Rulers.
using enum dialogs::RulerPage::Control;

// Grid.
using enum dialogs::GridPage::Control;

// Limits the origins in both directions from zero, in base units.
constexpr double farthest = 457'200'000;
/// Of the two sides of a scale. A hundredth of a millimetre can still be read; less would be told
/// as none at all.
constexpr units::Range anyLength{unitsPerMillimetre / 100.0, 1e15};

/// So long on paper, so long in reality.
struct Scale {
  // The world scale is world divided by paper: {1, 50} stands for 50 and {10, 1} for 0.1.
  int paper;
  int world;
};
// The place in this table is also the row in the list of scales, so both must keep one order. The
// list has one more row after these, for a scale of the user's own.
constexpr Scale typicalScales[] = {
    {1, 1},   {1, 2},   {1, 4},    {1, 5},  {1, 8},  {1, 10}, {1, 12}, {1, 16},  {1, 20},  {1, 24},
    {1, 30},  {1, 32},  {1, 40},   {1, 48}, {1, 50}, {1, 64}, {1, 96}, {1, 100}, {1, 128}, {1, 192},
    {1, 384}, {1, 768}, {1, 1536}, {2, 1},  {4, 1},  {8, 1},  {10, 1}, {100, 1}};

/// Preferences count thousandths of dots per metre.
constexpr double dotsPerInch = 39.37007874015748 * 1000;

void showNumber(CDialog& dialog, int control, double value, units::Range range) {
  dialog.GetDlgItem<WNumbox>(control)->Initialize({.range = range, .unit = Unit::integer}, value);
}

double valueOf(const CDialog& dialog, int control) {
  return dialog.GetDlgItem<WNumbox>(control)->GetValue();
}

Unit unitOf(const CDialog& dialog, int control) {
  return chosenUnit(*dialog.GetDlgItem<CComboBox>(control), Unit::millimetre);
}

/// Boxes show less than they were given: who has not touched one keeps its value.
void takeIfNew(double& value, double shown, double precision) {
  // The difference is relative. With a precision of 0.001, a stored 11'811'000 is shown as 300
  // dots per inch, which reads back as about 11'811'024; that is two millionths off, so the stored
  // value stays. Typing 301 is over three thousandths off and is taken. A stored zero gives way to
  // any other number, while zero over zero compares false and leaves it.
  if (std::abs(shown / value - 1) > precision) value = shown;
}

}  // namespace

const MessageMap& WRulerPage::GetMessageMap() const {
  // Built once, on the first call, and used by later pages too. A lambda is needed because the
  // loops add several boxes to one handler.
  static const auto map = [this] {
    MessageMapOf<WRulerPage> map(CPropertyPage::GetMessageMap());
    map.control(CBN_SELENDOK, unitAcross, &WRulerPage::OnUnit)
        .control(CBN_SELENDOK, unitDown, &WRulerPage::OnUnit)
        .command(sameUnits, &WRulerPage::OnSameUnits)
        .control(CBN_SELENDOK, typicalScale, &WRulerPage::OnTypicalScale)
        .command(sameDots, &WRulerPage::OnSameDots)
        .control(NBN_CHANGE, dotsAcross, &WRulerPage::OnSameDots);
    // The unit matters here as well as the number, for OnScale also remembers the unit of the
    // paper side.
    for (const int box : {int(onPaper), int(inWorld)}) {
      map.control(NBN_CHANGE, UINT(box), &WRulerPage::OnScale)
          .control(NBN_UNIT, UINT(box), &WRulerPage::OnScale);
    }
    // These only mark the page as modified; take() reads their values later.
    for (const int box : {int(originX), int(originY), int(dotsDown), int(ticks)}) {
      map.control(NBN_CHANGE, UINT(box), &WRulerPage::OnChange);
    }
    for (const int box : {int(nudge), int(superNudge), int(microNudge)})
      map.control(NBN_CHANGE, UINT(box), &WRulerPage::OnNudge);
    map.control(NBN_UNIT, nudge, &WRulerPage::OnNudgeUnit);
    for (const int tick : {int(showFractions), int(showRulers)}) {
      map.command(UINT(tick), &WRulerPage::OnChange);
    }
    return map;
  }();
  return map;
}

bool WRulerPage::OnInitDialog() {
  const CRulerGridBehavior& settings = *settings_;
  // The lists of units come first, because followScale() below reads the chosen rows back.
  fillUnits(settings.across.unit);
  CheckDlgButton(sameUnits, settings.across.unit == settings.down.unit);
  CComboBox& scales = *GetDlgItem<CComboBox>(typicalScale);
  for (const Scale& each : typicalScales) {
    scales.AddString(filled(loadString(texts::rulerScale),
                            {std::to_string(each.paper), std::to_string(each.world)}));
  }
  // Its index is the size of the table, the very one that showTypicalScale() selects when nothing
  // matches.
  scales.AddString(loadString(texts::scaleOfYourOwn));
  GetDlgItem<WNumbox>(originX)->Initialize(lengths(settings.across), settings.across.origin);
  GetDlgItem<WNumbox>(originY)->Initialize(lengths(settings.down), settings.down.origin);
  GetDlgItem<WNumbox>(nudge)->Initialize(lengths(settings.across), settings.nudge);
  showScale();
  followScale();
  // Thousandths of dots per metre become dots per inch: 11'811'024 shows as 300.
  showNumber(*this, dotsAcross, settings.across.dots / dotsPerInch, {10, 10000});
  showNumber(*this, dotsDown, settings.down.dots / dotsPerInch, {10, 10000});
  // The tick has no setting of its own; it follows from equal resolutions.
  CheckDlgButton(sameDots, settings.across.dots == settings.down.dots);
  enableItem(dotsDown, settings.across.dots != settings.down.dots);
  showTicks();
  CheckDlgButton(showFractions, settings.showsFractions);
  showNumber(*this, superNudge, settings.superNudge, {1, 100});
  showNumber(*this, microNudge, settings.microNudge, {1, 100});
  // followScale() has already written these results, but before the two factors were in their
  // boxes.
  showNudges();
  CheckDlgButton(showRulers, settings.showsRulers);
  return CPropertyPage::OnInitDialog();
}

void WRulerPage::fillUnits(Unit chosen) {
  CComboBox& across = *GetDlgItem<CComboBox>(unitAcross);
  fillWithUnits(across, units::lengths(), chosen);
  // The row for a new unit carries Unit::newCustom as its data, by which OnUnit() knows it. It is
  // added after the shared units, and only on this side, so the indexes of the others still agree
  // with the list for down.
  across.SetItemData(across.AddString(loadString(texts::rulerNewUnit)), Unit::newCustom);
  fillWithUnits(*GetDlgItem<CComboBox>(unitDown), units::lengths(), settings_->down.unit);
}

NumberFormat WRulerPage::lengths(const CRulerGridBehavior::Axis& axis) const {
  // The boxes hold lengths on paper, and the world scale in the format turns them into lengths in
  // reality for display.
  return {.range = {-farthest, farthest},
          .unit = axis.unit,
          .resolution = Resolution::perKilometre(axis.dots),
          .scale = settings_->worldScale,
          .units = units::lengths()};
}

/// One of the two is a single unit, as people say it: 1 to 50, or 10 to 1.
void WRulerPage::showScale() {
  const Unit unit = settings_->across.unit;
  // At scale 1 both sides use the ruler's unit; otherwise the paper side may have its own. With
  // metres on the ruler, centimetres on paper and a scale of 100, the boxes show 1 cm and 1 m.
  // Below 1 the world side is the single ruler unit: a scale of 0.1 gives ten units on paper for
  // one.
  const Unit pageUnit = settings_->worldScale == 1 ? unit : settings_->worldPageUnit;
  const double scale = settings_->worldScale;
  const double paper = scale < 1 ? units::toBase(1, unit) / scale : units::toBase(1, pageUnit);
  const auto show = [&](int box, double length, Unit in) {
    GetDlgItem<WNumbox>(box)->Initialize(
        {.range = anyLength, .unit = in, .units = units::lengths()}, length);
  };
  show(onPaper, paper, pageUnit);
  show(inWorld, paper * scale, unit);
}

void WRulerPage::showTypicalScale() {
  const auto same = std::ranges::find_if(typicalScales, [this](const Scale& each) {
    // Relative, so that rounding in a quotient such as 1/10 does not hide a match. Without one the
    // search stops at the end of the table, and that index is the row for a scale of the user's
    // own.
    return std::abs(settings_->worldScale * each.paper / each.world - 1) < 1e-9;
  });
  GetDlgItem<CComboBox>(typicalScale)->SetCurSel(int(same - typicalScales));
}

void WRulerPage::followScale() {
  showTypicalScale();
  // Must come before followMeasure(), which goes by this tick.
  if (settings_->worldScale != 1) CheckDlgButton(sameUnits, true);
  followMeasure();
}

void WRulerPage::followMeasure() {
  const bool areSame = IsDlgButtonChecked(sameUnits);
  CComboBox& below = *GetDlgItem<CComboBox>(unitDown);
  // The index may be copied because the row for a new unit is no longer chosen by now: OnUnit()
  // has put a real unit in its place.
  if (areSame) below.SetCurSel(GetDlgItem<CComboBox>(unitAcross)->GetCurSel());
  enableItem(unitDown, !areSame);
  // Set before the formats below are made, since the one for originY takes its unit from here.
  // SetFormat changes how a box shows its length, without giving it a new one.
  settings_->down.unit = unitOf(*this, unitDown);
  GetDlgItem<WNumbox>(originX)->SetFormat(lengths(settings_->across));
  GetDlgItem<WNumbox>(originY)->SetFormat(lengths(settings_->down));
  NumberFormat step = lengths(settings_->across);
  // A step has no direction, so unlike an origin it cannot be negative.
  step.range = {0, 152'400'000};
  if (!settings_->isNudgeInRulerUnit) step.unit = settings_->nudgeUnit;
  GetDlgItem<WNumbox>(nudge)->SetFormat(step);
  showNudges();
}

/// Nobody has chosen a number: those of the unit count, whichever it becomes.
void WRulerPage::showTicks() {
  const int chosen = settings_->minorTicks;
  showNumber(*this, ticks, chosen > 0 ? chosen : units::divisions(settings_->across.unit), {1, 20});
}

void WRulerPage::showNudges() {
  const double distance = valueOf(*this, nudge);
  // The results borrow unit, scale and resolution from the nudge box, so they read like the number
  // above them.
  const NumberFormat& as = GetDlgItem<WNumbox>(nudge)->format();
  const auto show = [&](int label, double length) {
    const std::string text = units::format(length * as.scale, as.unit, {}, as.resolution);
    SetDlgItemText(label, filled(loadString(texts::rulerNudgeResult), {text}));
  };
  show(superNudgeDistance, distance * valueOf(*this, superNudge));
  // A nudge of 2 mm with a divisor of 4 reads 0.5 mm. The lower bound of 1 keeps out a division by
  // zero.
  show(microNudgeDistance, distance / std::max(valueOf(*this, microNudge), 1.0));
}

/// The page of the paper may have got another unit.
bool WRulerPage::OnSetActive() {
  // The list still shows the unit from before if another page has changed the setting, and then
  // all that depends on it is shown anew.
  if (unitOf(*this, unitAcross) != settings_->across.unit) {
    fillUnits(settings_->across.unit);
    CheckDlgButton(sameUnits, settings_->across.unit == settings_->down.unit);
    showScale();
    showTicks();
    followScale();
  }
  return CPropertyPage::OnSetActive();
}

void WRulerPage::OnUnit() {
  Unit unit = unitOf(*this, unitAcross);
  if (unit == Unit::newCustom) {
    // If no unit comes back, the old one stays. The lists are filled again in either case, to show
    // a new unit and to leave the row that asked for it.
    unit = askForNewUnit(settings_->across.unit).value_or(settings_->across.unit);
    fillUnits(unit);
  }
  // Stores the unit and compares it with the former one in a single step. A choice in the list for
  // down also arrives here; it finds nothing new and goes straight to followMeasure().
  if (unit != std::exchange(settings_->across.unit, unit)) {
    CheckDlgButton(showFractions, units::divisions(unit) != 10);
    // Eight marks to an inch mean nothing on millimetres.
    GetDlgItem<WNumbox>(ticks)->SetValue(units::divisions(unit));
    showScale();
  }
  followMeasure();
  SetModified();
}

void WRulerPage::OnSameUnits() {
  // Two units are possible only at scale 1, so clearing the tick at another scale asks first.
  // After a yes the scale is 1 and the tick stays clear; after a no followScale() sets it again.
  if (!IsDlgButtonChecked(sameUnits) && settings_->worldScale != 1) {
    if (AppMessageBox({.text = loadString(texts::rulerTwoUnits),
                       .type = MB_YESNO | MB_ICONQUESTION}) == IDYES) {
      settings_->worldScale = 1;
      showScale();
    }
    return followScale();
  }
  OnUnit();
}

void WRulerPage::OnTypicalScale() {
  const int chosen = GetDlgItem<CComboBox>(typicalScale)->GetCurSel();
  // The last row stands for a scale of the user's own and changes nothing until he types one.
  if (chosen < 0 || chosen >= int(std::size(typicalScales))) return;
  const auto [paper, world] = typicalScales[chosen];
  settings_->worldScale = double(world) / paper;
  // Both sides start from one unit again, so that 1 to 50 reads as just that.
  settings_->worldPageUnit = settings_->across.unit;
  showScale();
  followScale();
  SetModified();
}

void WRulerPage::OnScale() {
  // The boxes are not filled again from here, as that would overwrite what is being typed.
  takeIfNew(settings_->worldScale, valueOf(*this, inWorld) / valueOf(*this, onPaper), 1e-9);
  settings_->worldPageUnit = GetDlgItem<WNumbox>(onPaper)->format().unit;
  followScale();
  SetModified();
}

/// Another unit than that of the ruler stays when the ruler's is changed.
void WRulerPage::OnNudgeUnit() {
  settings_->nudgeUnit = GetDlgItem<WNumbox>(nudge)->format().unit;
  // Choosing the ruler's own unit ties the nudge to the ruler again, and followMeasure() then lets
  // it change along.
  settings_->isNudgeInRulerUnit = settings_->nudgeUnit == settings_->across.unit;
  OnNudge();
}

void WRulerPage::OnSameDots() {
  const bool areSame = IsDlgButtonChecked(sameDots);
  enableItem(dotsDown, !areSame);
  // This also runs when the number across changes, so the disabled box keeps up with it.
  if (areSame) GetDlgItem<WNumbox>(dotsDown)->SetValue(valueOf(*this, dotsAcross));
  SetModified();
}

/// The other pages go by what has been typed here.
bool WRulerPage::OnKillActive() {
  // If the base class refuses, the page stays active and nothing is taken from it.
  if (!CPropertyPage::OnKillActive()) return false;
  take();
  return true;
}

void WRulerPage::take() {
  CRulerGridBehavior& settings = *settings_;
  takeIfNew(settings.worldScale, valueOf(*this, inWorld) / valueOf(*this, onPaper), 1e-9);
  // Who has chosen one of his own without typing it has the one from before.
  showTypicalScale();
  settings.across.origin = valueOf(*this, originX);
  settings.down.origin = valueOf(*this, originY);
  takeIfNew(settings.across.dots, valueOf(*this, dotsAcross) * dotsPerInch, 0.001);
  takeIfNew(settings.down.dots, valueOf(*this, dotsDown) * dotsPerInch, 0.001);
  // The page of the paper may have chosen another unit since they were shown.
  const int marks = int(std::lround(valueOf(*this, ticks)));
  // Zero means that the unit decides. A number equal to the unit's own divisions is stored as zero
  // and so follows a later change of unit; another number stays as it is.
  settings.minorTicks = marks == units::divisions(unitOf(*this, unitAcross)) ? 0 : marks;
  settings.showsFractions = IsDlgButtonChecked(showFractions);
  settings.nudge = toUnit(valueOf(*this, nudge));
  settings.superNudge = int(std::lround(valueOf(*this, superNudge)));
  settings.microNudge = int(std::lround(valueOf(*this, microNudge)));
  settings.showsRulers = IsDlgButtonChecked(showRulers);
  // Comes last, so that both get exactly the same value even where takeIfNew() has kept two
  // slightly different ones.
  if (IsDlgButtonChecked(sameDots)) settings.down.dots = settings.across.dots;
}

void WRulerPage::OnOK() {
  take();
  tools::report(settings_->ApplySettings(view_));
  // Reading back makes the object agree with what the view holds after the settings were applied.
  settings_->LoadSettings(view_);
  CPropertyPage::OnOK();
}

WGridPage::WGridPage(WVGView& view)
    : CPropertyPage(dialogs::gridPage),
      view_(view),
      settings_(rulersOfSheet(view)),
      steps_(*this, {distanceAcross, distanceDown, byDistance, byFrequency}) {}

const MessageMap& WGridPage::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<WGridPage> map(CPropertyPage::GetMessageMap());
    map.command(byDistance, &WGridPage::OnMode).command(byFrequency, &WGridPage::OnMode);
    for (const int box : {int(distanceAcross), int(distanceDown)}) {
      map.control(NBN_CHANGE, UINT(box), &WGridPage::OnChange);
    }
    for (const int button : {int(asLines), int(asDots), int(showGrid)}) {
      map.command(UINT(button), &WGridPage::OnChange);
    }
    // This switch has a handler of its own because it is written at once, not on OK.
    map.command(snapToGrid, &WGridPage::OnSnap);
    return map;
  }();
  return map;
}

bool WGridPage::OnInitDialog() {
  steps_.show(*settings_, {settings_->across.gridStep, settings_->down.gridStep},
              settings_->isGridByFrequency);
  CheckRadioButton(asLines, asDots, settings_->isGridOfLines ? asLines : asDots);
  CheckDlgButton(showGrid, settings_->showsGrid);
  return CPropertyPage::OnInitDialog();
}

/// The rulers may have got another unit or scale, and the page of snapping has the same switch.
bool WGridPage::OnSetActive() {
  CheckDlgButton(snapToGrid, settings_->snapsToGrid);
  // The boxes get back their own steps and mode, so what was typed survives while unit and scale
  // are brought up to date.
  steps_.show(*settings_, steps_.steps(), steps_.isByFrequency());
  return CPropertyPage::OnSetActive();
}

void WGridPage::OnSnap() {
  // The page of snapping shows the same switch and must find the new state when it is opened.
  settings_->snapsToGrid = IsDlgButtonChecked(snapToGrid);
  SetModified();
}

void WGridPage::OnOK() {
  const RealPoint steps = steps_.steps();
  // The steps are compared as distances, whichever mode the boxes are in, and an untouched one
  // keeps its exact stored value.
  takeIfNew(settings_->across.gridStep, steps.x, 1e-9);
  takeIfNew(settings_->down.gridStep, steps.y, 1e-9);
  settings_->isGridByFrequency = steps_.isByFrequency();
  settings_->isGridOfLines = IsDlgButtonChecked(asLines);
  settings_->showsGrid = IsDlgButtonChecked(showGrid);
  tools::report(settings_->ApplySettings(view_));
  settings_->LoadSettings(view_);
  CPropertyPage::OnOK();
}
