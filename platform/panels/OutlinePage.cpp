/*
 * Binds the controls for a pen to the outline on show and records what the user does as a list of
 * edits, not as a finished outline. An edit is applied to the shown outline at once, and changes()
 * later replays the list on other objects, which keep whatever was not touched. begin() starts
 * with an empty list, take() with one edit that makes objects alike. Edits must therefore go
 * through change() or set(); writing to outline directly would show but never reach the objects.
 */
#include "panels/OutlinePage.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "fills/Alike.h"
#include "fills/DeliveredPens.h"
#include "names/dialogs/Outline.h"
#include "names/texts/panels.h"
#include "names/texts/status.h"
#include "panels/Dashes.h"
#include "panels/ScreenDialog.h"
#include "panels/Swatch.h"
#include "panels/UserLibrary.h"
#include "windows/Report.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"
#include "windows/menus/CMenu.h"

namespace {

using fills::Outline;

using enum dialogs::Outline::Control;
constexpr double widest = 10.0 * unitsPerInch;
constexpr int widestSample = 144;

fills::Library& library() {
  return fills::Library::ofProgram();
}

/// Several strands take the room that they need.
constexpr auto applyStyle = [](Outline& own, const fills::LineStyle& style) { style.applyTo(own); };

}  // namespace

// The order counts, as a later edit works on the result of the earlier ones. Objects without a
// line are dealt with by orNew, from a fresh outline and as bare_ says.
Each<Outline> OutlinePage::changes() const {
  const auto inTurn = [](Outline& own, const std::vector<Each<Outline>>& changes) {
    for (const Each<Outline>& change : changes) own = *change.of(&own);
  };
  return Each<Outline>(inTurn, changes_).orNew(Outline(), bare_);
}

void OutlinePage::begin(Outline shown) {
  outline = std::move(shown);
  changes_.clear();
  bare_ = Bare::joinAlone;
}

// Earlier edits are thrown away, as the one put in their place settles the whole outline.
// isChanged() is true from here on, even if nothing differs.
void OutlinePage::take(const Outline& taken) {
  outline = taken;
  changes_ = {fills::alike(taken)};
  bare_ = Bare::join;
}

void OutlinePage::bind() {
  bindNumber(
      widthBox, panels::lengths(unit, 0, widest, resolution), [this] { return outline.width; },
      [this](double width) { set(&Outline::width, toUnit(width)); });
  bindColour(
      colourList, false, [this] { return outline.colour; },
      [this](const colour::Colour& colour) { change(fills::recolour, colour); });
  bindButton(penButton, "line-width", [this] { choosePen(); });
  bindButton(screenButton, [this] {
    // The dialog works on a copy, so nothing is recorded when it is not confirmed.
    fills::Screen screen = outline.screen;
    if (panels::askForScreen(screen, outline.colour)) set(&Outline::screen, screen);
  });
  bindStyle();
  bindDashes();
  listArrowheads();
  bindArrow(startList, &Outline::startArrow);
  bindArrow(endList, &Outline::endArrow);
  bindButton(swapArrows,
             [this] { change([](Outline& own) { own.startArrow.swap(own.endArrow); }); });
  bindButton(forgetArrowhead, "list-remove", [this] {
    library().removeArrowhead(ownArrowhead());
    listArrowheads();
    succeeds(panels::saveUserLibrary());
  });
  bindShape();
  bindCheck(
      behindFill, [this] { return outline.behindFill; },
      [this](bool on) { set(&Outline::behindFill, on); });
  bindCheck(
      growsWithObject, [this] { return outline.scalesWithObject; },
      [this](bool on) { set(&Outline::scalesWithObject, on); });
}

void OutlinePage::choosePen() {
  CMenu menu;
  // Starts at 1 because the number is also the menu's answer, where 0 stands for no choice.
  for (int pen = 1; pen < fills::presetPens; ++pen) {
    const std::int32_t width = fills::presetPen(pen).width;
    const bool isHairline = width == Outline::hairline;
    menu.AppendMenu(pen, isHairline ? loadString(texts::outlineHairline)
                                    : units::format(width, unit, {}, resolution))
        .checked = width == outline.width;
  }
  const PixelRect button = GetDlgItem(penButton)->GetWindowRect();
  if (const UINT pen = menu.choose(*this, {button.left, button.bottom})) {
    set(&Outline::width, fills::presetPen(int(pen)).width);
  }
}

void OutlinePage::listStyles() {
  CComboBox& list = *GetDlgItem<CComboBox>(styleList);
  list.ResetContent();
  // Two fifths of the preview, up to 144: a preview of 560 gives 144, one of 200 gives 80.
  const PixelSize size{std::min(widestSample, previewSize_.width * 2 / 5), 16};
  for (const fills::LineStyle& style : outline_samples::styles()) {
    list.SetItemBitmap(list.AddString(""), outline_samples::of(style, size));
  }
}

void OutlinePage::bindStyle() {
  listStyles();
  bindChoice(
      styleList, [this] { return outline_samples::placeOfStyle(outline); },
      [this](int place) { change(applyStyle, outline_samples::styles()[place]); });
  // A dot length of 0 is shown as the line's width.
  bindNumber(
      dotLengthBox, panels::lengths(unit, 0, widest, resolution),
      [this] { return outline.dotLength > 0 ? outline.dotLength : outline.width; },
      [this](double length) {
        const auto resize = [](Outline& own, std::int32_t wanted) {
          // Tested on the outline that is being changed, not on the shown one: the edit is
          // replayed on others, and solid ones among them must stay as they are.
          if (own.kind != fills::OutlineKind::solid) own.dotLength = wanted;
        };
        change(resize, toUnit(length));
      });
  bindNumber(
      strandBox, panels::lengths(unit, 1, widest, resolution),
      [this] { return outline.wideLine ? outline.wideLine->penWidth : Outline::hairline; },
      [this](double width) {
        const auto resize = [](Outline& own, std::int32_t wanted) {
          if (!own.wideLine) return;
          // The strands are held by a shared pointer, so a changed copy takes their place; writing
          // into them would alter other outlines that share them.
          auto strands = std::make_shared<fills::WideLine>(*own.wideLine);
          strands->penWidth = wanted;
          own.wideLine = std::move(strands);
        };
        change(resize, toUnit(width));
      });
}

void OutlinePage::bindDashes() {
  bindText(
      dashField,
      [this] {
        // Showing fills the field from the outline again, so whatever bad text stood there is
        // gone.
        hasBadDashes_ = false;
        return outline.kind == fills::OutlineKind::dashed ? panels::textOf(outline.dashes) : "";
      },
      [this](const std::string& text) {
        const auto dashes = panels::dashesFrom(text);
        // Bad text leaves the outline alone and is merely remembered, until checkDashes() asks.
        hasBadDashes_ = !dashes;
        if (dashes) change(applyStyle, fills::LineStyle(*dashes));
      });
  const auto save = [this] {
    listStyles();
    succeeds(panels::saveUserLibrary());
  };
  auto& styles = library().standardStyles();
  // save is captured by copy, since it is a local that is gone by the time the button is pressed;
  // styles refers to the library's own list.
  bindButton(keepStyle, "list-add", [=, this, &styles] {
    styles.emplace_back(outline.dashes);
    save();
  });
  bindButton(forgetStyle, "list-remove", [=, this, &styles] {
    // Needs a style that is in the list, or the place would be -1; showRest() opens the button for
    // no other.
    styles.erase(styles.begin() + library().styleOf(outline));
    save();
  });
}

void OutlinePage::listArrowheads() {
  for (const auto& [id, end] :
       {std::pair(startList, &Outline::startArrow), std::pair(endList, &Outline::endArrow)}) {
    CComboBox& list = *GetDlgItem<CComboBox>(id);
    list.ResetContent();
    // Runs up to and including the count, as 0 is the line for no arrowhead. Places in the list
    // are thus the library's numbers.
    for (int number = 0; number <= library().arrowheadCount(); ++number) {
      list.SetItemBitmap(list.AddString(""), outline_samples::of(end, library().arrowhead(number)));
    }
  }
}

// Delivered arrowheads have the lowest numbers, so anything above their count is the user's. If 10
// were delivered, a start of 3 and an end of 12 give 12; with two of the user's own, the higher is
// meant.
int OutlinePage::ownArrowhead() const {
  static const int delivered = int(fills::deliveredArrowheads().size());
  const int last =
      std::max(library().numberOf(outline.startArrow), library().numberOf(outline.endArrow));
  return last > delivered ? last : 0;
}

void OutlinePage::bindArrow(int id, outline_samples::Arrow end) {
  bindChoice(
      id,
      [this, end] {
        // One that came with a drawing need not stand in the list.
        const int number = library().numberOf(outline.*end);
        // The library answers 0 both for no arrowhead and for one it does not know. The pointer
        // tells them apart, and -1 then leaves the list without a choice.
        return number == 0 && outline.*end ? -1 : number;
      },
      [this, end](int number) { set(end, library().arrowhead(number)); });
}

// The places are cast straight to Join and Cap, so the texts must stay in the order of those
// values.
void OutlinePage::bindShape() {
  bindChoice(
      cornerList, {texts::outlineMitred, texts::outlineRound, texts::outlineBevelled},
      [this] { return int(outline.join); },
      [this](int place) { set(&Outline::join, geometry::Join(place)); });
  bindChoice(
      capList, {texts::outlineFlat, texts::outlineRound, texts::outlineSquare},
      [this] { return int(outline.cap); },
      [this](int place) { set(&Outline::cap, geometry::Cap(place)); });
  bindPercent(
      nibStretchBox, 1, 100, [this] { return outline.nibStretch; },
      [this](int percent) { set(&Outline::nibStretch, percent); });
  bindNumber(
      nibAngleBox, panels::degrees(), [this] { return toDegrees(outline.nibAngle); },
      [this](double angle) { set(&Outline::nibAngle, toAngle(angle)); });
}

void OutlinePage::showRest() {
  enableItem(dotLengthBox, outline.kind != fills::OutlineKind::solid);
  const bool isDashed = outline.kind == fills::OutlineKind::dashed;
  const int style = library().styleOf(outline);
  // The two buttons exclude each other: a pattern can be added while the list lacks it, and
  // removed if it stands behind the delivered styles.
  enableItem(keepStyle, isDashed && style < 0);
  enableItem(forgetStyle, isDashed && style >= std::ssize(fills::deliveredStandardStyles()));
  enableItem(strandBox, outline.kind == fills::OutlineKind::enhanced && outline.wideLine);
  enableItem(forgetArrowhead, ownArrowhead() > 0);
  showItem(screenButton, outline.colour.isSpot());
  enableItem(nibAngleBox, outline.nibStretch < 100);
  GetDlgItem<CStatic>(preview)->SetBitmap(swatches::ofPen(outline, previewSize_));
}

bool OutlinePage::checkDashes() {
  if (!hasBadDashes_) return true;
  succeeds(Result::failure(filled(loadString(texts::outlineBadDashes),
                                  {std::to_string(fills::DashPattern::mostElements),
                                   std::to_string(fills::DashPattern::greatestSum)})));
  // Puts the outline's last good pattern back in the field, which also clears the flag, so a
  // second try passes.
  show();
  return false;
}

void OutlinePage::showIn(Unit other) {
  unit = other;
  for (const int box : {widthBox, dotLengthBox, strandBox}) {
    // These limits repeat the ones given in bind() and bindStyle(), and must be changed along with
    // them.
    const double least = box == strandBox ? 1 : 0;
    GetDlgItem<WNumbox>(box)->SetFormat(panels::lengths(unit, least, widest, resolution));
  }
}
