/*
 * Works out the guidelines that the preferences ask for and makes the preset ones in the drawing
 * match them. presetGuidelines computes the lines for one paper, and wantedLines does so for the
 * whole drawing and says which page holds them. ApplyPresetGuidelines compares that with the lines
 * that are there and changes just the difference, as one step. SetMeasures stores new preferences
 * and makes a step of it if they move guides. The lists of lines must stay sorted by comesBefore,
 * since the searches and comparisons between them depend on it.
 */
#include "module/docview/PresetGuidelines.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <set>
#include <tuple>

#include "application/PrinterReach.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/HelpLayers.h"
#include "document/OneStep.h"
#include "document/Step.h"
#include "document/operations/DocumentPreferences.h"
#include "document/operations/Guidelines.h"
#include "document/operations/Objects.h"
#include "module/docview/GuidelineCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/rulers.h"

namespace {

using document::GuidelineRecipe;

constexpr double inch = unitsPerInch;
/// More lines on a page than this are no help.
constexpr std::size_t mostLines = 1000;
// Compared after each page and before duplicates are removed: with 800 lines a page, the 26th page
// brings 20 800 and is refused, even if the pages share their guides.
constexpr std::size_t mostOnAllPages = 20'000;

/// Where lines run down and across a paper.
struct Lines {
  // Places in x become upright lines and places in y level ones. Doubles and unsorted places are
  // allowed here; presetGuidelines cleans them up.
  std::vector<double> x;
  std::vector<double> y;

  void addFrame(double left, double top, double right, double bottom) {
    x.insert(x.end(), {left, right});
    y.insert(y.end(), {top, bottom});
  }
  /// From a corner on, as far as they lie between two places. False for too many.
  static bool addSteps(std::vector<double>& to, double origin, double step, double from,
                       double end) {
    // Written as negations so that a step which is not a number is refused too, like zero and
    // negative ones. The check comes before the loop and so bounds how often it runs.
    if (!(step > 0) || !((end - from) / step < double(mostLines))) return false;
    // Starts at the first multiple that is not before the given place: with origin 0, step 25 and
    // a range from 10 to 100, i starts at 1 and gives 25, 50, 75 and 100. An origin inside the
    // range gives negative i as well. Multiplying instead of adding up keeps rounding errors from
    // growing.
    for (double i = std::ceil((from - origin) / step); origin + i * step <= end; ++i) {
      to.push_back(origin + i * step);
    }
    return true;
  }
  void addColumns(int count, double gap, double left, double right) {
    // Happens when the margins leave nothing between them.
    if (right <= left) return;
    // With more between them there would be no columns.
    gap = std::min(gap, (right - left) / (count - 1));
    // Three columns with a gap of 10 between 0 and 320 are (320 - 20) / 3 = 100 wide, with lines
    // at 0, 100, 110, 210, 220 and 320.
    const double width = (right - left - (count - 1) * gap) / count;
    for (int i = 0; i < count; ++i) {
      const double start = left + i * (width + gap);
      x.insert(x.end(), {start, start + width});
    }
  }
};

bool isMetric(Unit unit) {
  return unit == Unit::millimetre || unit == Unit::centimetre || unit == Unit::metre ||
         unit == Unit::kilometre;
}

// Adds up whichever ready-made layouts are switched on. The y axis points up, so moving inwards
// lowers the top and raises the bottom. False means that a grid would have too many lines.
bool addLayouts(Lines& lines, const WPrefsDoc& preferences, const Rect& paper,
                const std::optional<print::Margins>& margins) {
  // The unit of the horizontal ruler decides for both directions: 25 mm for metric units, else an
  // inch.
  const double step = isMetric(preferences.GetXRulerUnits()) ? 25 * unitsPerMillimetre : inch;
  const double left = paper.left, top = paper.top, right = paper.right, bottom = paper.bottom;
  if (preferences.GetOneInchMargin())
    lines.addFrame(left + step, top - step, right - step, bottom + step);
  // Without a bleed this frame would fall on the border of the page.
  if (preferences.GetBleedAreaMargin() && preferences.GetBleed() > 0) {
    const Rect bleed = paper.grown(preferences.GetBleed());
    lines.addFrame(bleed.left, bleed.top, bleed.right, bleed.bottom);
  }
  if (preferences.GetPageBorderMargin()) lines.addFrame(left, top, right, bottom);
  // Without an answer from the printer this frame is left out and the other layouts are still
  // made.
  if (preferences.GetPrintableAreaMargin() && margins) {
    lines.addFrame(left + margins->left, top - margins->top, right - margins->right,
                   bottom + margins->bottom);
  }
  // The columns lie within margins of one step, and their gap is a quarter of it: 6.25 mm for a
  // step of 25 mm.
  if (preferences.GetThreeColumnMargin()) lines.addColumns(3, step / 4, left + step, right - step);
  bool hasRoom = true;
  if (preferences.GetBasicGridMargin()) {
    hasRoom = Lines::addSteps(lines.x, left, step, left, right) &&
              Lines::addSteps(lines.y, bottom, step, bottom, top);
  }
  if (preferences.GetUpperLeftGridMargin()) {
    // The lines start from the left and top edges and end at the middle of the page. With the top
    // at 100, the middle at 50 and a step of 20, y gets 60, 80 and 100.
    hasRoom = hasRoom && Lines::addSteps(lines.x, left, step, left, (left + right) / 2) &&
              Lines::addSteps(lines.y, top, step, (top + bottom) / 2, top);
  }
  return hasRoom;
}

// The margins come first because they narrow left and right, and the columns are then laid out
// between them. The grid ignores them and covers the whole paper.
bool addOwn(Lines& lines, const WPrefsDoc& preferences, const Rect& paper) {
  double left = paper.left, right = paper.right;
  if (preferences.GetUseMarginGuidelines()) {
    const bool isMirrored = preferences.GetMirrorMarginGuidelines();
    const double above = preferences.GetTopMargin(), beside = preferences.GetLeftMargin();
    left += beside;
    // Mirrored margins use the left one on the right as well, and below, the top one at the
    // bottom.
    right -= isMirrored ? beside : preferences.GetRightMargin();
    lines.addFrame(left, paper.top - above, right,
                   paper.bottom + (isMirrored ? above : preferences.GetBottomMargin()));
  }
  if (preferences.GetUseColumnGuidelines()) {
    lines.addColumns(preferences.GetNumColumnGuidelines(),
                     preferences.GetDistanceBetweenGuidelines(), left, right);
  }
  if (!preferences.GetUseGridGuidelines()) return true;
  const auto step = [&](double frequency, Unit unit, double resolution) {
    // The frequency is the number of lines per ruler unit: 4 with inches makes a step of a quarter
    // inch. The resolution is passed along for units that depend on it.
    return units::toBase(1, unit, Resolution::perKilometre(resolution)) / frequency;
  };
  // The grid is counted from the drawing's origin, which is measured from the lower left corner of
  // the paper.
  const RealPoint origin =
      RealPoint(Point{paper.left, paper.bottom}) + preferences.GetDrawingOrigin();
  return Lines::addSteps(lines.x, origin.x,
                         step(preferences.GetHFrequencyForGuidelines(),
                              preferences.GetXRulerUnits(), preferences.GetHPixelResolution()),
                         paper.left, paper.right) &&
         Lines::addSteps(lines.y, origin.y,
                         step(preferences.GetVFrequencyForGuidelines(),
                              preferences.GetYRulerUnits(), preferences.GetVPixelResolution()),
                         paper.bottom, paper.top);
}

Result tooMany() {
  return Result::failure(texts::guidesTooMany);
}

using OnPage = std::pair<document::NodeId, GuidelineRecipe>;

// The page must stay the first key: leaveAlone picks out the lines of one page as one connected
// range.
bool comesBefore(const OnPage& a, const OnPage& b) {
  const auto rank = [](const OnPage& each) {
    const GuidelineRecipe& line = each.second;
    return std::tuple(each.first, line.angle, line.through.x, line.through.y);
  };
  return rank(a) < rank(b);
}

struct Old {
  OnPage line;
  WNodeHandle node;
  /// Nobody else can delete it.
  bool isLocked;
};

std::vector<Old> oldOnes(const WVGDoc& document) {
  std::vector<Old> found;
  forEachGuideline(document.version(), [&](const document::Node& page, const document::Node& line,
                                           const GuidelineRecipe& guideline) {
    // Guides that are not marked as preset are passed over, so the user's own are neither compared
    // nor deleted.
    if (guideline.isPreset)
      found.push_back({{page.id, guideline}, document.handle(line), line.flags.isLockedItself});
  });
  std::ranges::sort(found, comesBefore, &Old::line);
  return found;
}

/// Guides that all pages share lie on the master page.
document::NodeId holderOfGuides(const document::Version& version, const document::Node& page) {
  const document::Node* const layer =
      document::helpLayer(version, page, document::PathType::guidesLayer);
  return layer && layer->flags.master ? version.masterPage().id : page.id;
}

/// For all pages. Where the printer does not say what it reaches, the old ones stay.
Outcome<std::vector<OnPage>> wantedLines(WVGDoc& document, const document::Version& version,
                                         const WPrefsDoc& preferences,
                                         const std::vector<OnPage>& old) {
  // The printer is asked only if its answer will be used, since that may mean waiting.
  const bool asksPrinter = preferences.GetUseNubixPresets() && preferences.GetPrintableAreaMargin();
  std::vector<OnPage> wanted;
  for (const document::Node* page : version.pages()) {
    const Rect paper = page->details->page->area();
    const document::NodeId holder = holderOfGuides(version, *page);
    std::optional<print::Margins> margins;
    if (asksPrinter) {
      margins = awaitPrinterMargins(printerOf(document), std::int32_t(paper.width()),
                                    std::int32_t(paper.height()));
      const auto isHere = [holder](const OnPage& line) { return line.first == holder; };
      // Without an answer, the old lines of this holder are kept as a whole, other layouts
      // included. If there are none yet, the lines are made without the printable area.
      if (!margins && std::ranges::any_of(old, isHere)) {
        std::ranges::copy_if(old, std::back_inserter(wanted), isHere);
        continue;
      }
    }
    auto lines = presetGuidelines(preferences, paper, margins);
    if (!lines) return lines.result();
    for (const GuidelineRecipe& line : *lines) wanted.emplace_back(holder, line);
    if (wanted.size() > mostOnAllPages) return tooMany();
  }
  std::ranges::sort(wanted, comesBefore);
  // Pages that share the guides of the master page each bring the same lines: three equal pages
  // with 4 lines make 12, of which 4 remain. Sorting puts equal ones side by side, as unique
  // needs.
  const auto [rest, end] = std::ranges::unique(wanted);
  wanted.erase(rest, end);
  return wanted;
}

/// Where no others are asked for than before, those that are there stay, however few they are.
void leaveAlone(std::vector<OnPage>& wanted, const std::vector<OnPage>& askedBefore,
                const std::vector<OnPage>& old) {
  std::set<document::NodeId> pages;
  for (const OnPage& line : wanted) pages.insert(line.first);
  for (const OnPage& line : old) pages.insert(line.first);
  std::vector<OnPage> left;
  // The set runs through the pages in ascending order, so the new list is sorted like the old one.
  for (const document::NodeId page : pages) {
    const auto on = [page](const std::vector<OnPage>& lines) {
      return std::ranges::equal_range(lines, page, {}, &OnPage::first);
    };
    std::ranges::copy(std::ranges::equal(on(wanted), on(askedBefore)) ? on(old) : on(wanted),
                      std::back_inserter(left));
  }
  wanted = std::move(left);
}

}  // namespace

Outcome<std::vector<GuidelineRecipe>> presetGuidelines(
    const WPrefsDoc& preferences, const Rect& paper, const std::optional<print::Margins>& margins) {
  Lines lines;
  const bool hasRoom = preferences.GetUseNubixPresets()
                           ? addLayouts(lines, preferences, paper, margins)
                           : addOwn(lines, preferences, paper);
  std::vector<GuidelineRecipe> guidelines;
  const auto add = [&](std::vector<double>& places, Angle angle, bool isAcross) {
    std::vector<std::int32_t> whole;
    // Rounded before duplicates are sought, so that places less than a unit apart can fall
    // together into one line.
    for (const double place : places) whole.push_back(toUnit(place));
    std::ranges::sort(whole);
    const auto [rest, end] = std::ranges::unique(whole);
    whole.erase(rest, end);
    for (const std::int32_t place : whole) {
      guidelines.push_back({.angle = angle,
                            .through = isAcross ? Point{0, place} : Point{place, 0},
                            .isPreset = true});
    }
  };
  add(lines.x, toAngle(90), false);
  add(lines.y, 0, true);
  // The limit also holds for both directions together: 600 upright and 500 level lines are
  // refused, though either alone would pass.
  if (!hasRoom || guidelines.size() > mostLines) return tooMany();
  return guidelines;
}

// With null for the earlier version, the preset guides are brought exactly to what the preferences
// ask for. With a version, pages whose wishes have not changed since then are left as they are.
Result ApplyPresetGuidelines(WVGDoc& document, const document::Version* before) {
  const std::vector<Old> old = oldOnes(document);
  std::vector<OnPage> there;
  std::ranges::transform(old, std::back_inserter(there), &Old::line);
  const document::Version now = document.latest();
  auto wanted = wantedLines(document, now, now.preferences(), there);
  if (before) {
    const auto asked = wantedLines(document, *before, before->preferences(), there);
    // That they are too many was told when it was new.
    if (!wanted) return asked ? wanted.result() : Result();
    // If the earlier settings asked for too many lines, there is nothing to compare with, and the
    // new lines are taken as they are.
    if (asked) leaveAlone(*wanted, *asked, there);
  }
  if (!wanted) return wanted.result();
  std::vector<OnPage> missing;
  // Needs both lists in the order of comesBefore; what is wanted and not there yet remains.
  std::ranges::set_difference(*wanted, there, std::back_inserter(missing), comesBefore);
  document::Nodes needless, locked;
  for (const Old& each : old) {
    if (std::ranges::binary_search(*wanted, each.line, comesBefore)) continue;
    needless.push_back(each.node);
    if (each.isLocked) locked.push_back(each.node);
  }
  // Returns before a group is opened, so no empty step gets into the history.
  if (missing.empty() && needless.empty()) return {};

  CTransactionMgr& history = *document.GetTransactionMgr();
  // Within a group that is already open this is part of another step, which keeps its own name.
  const bool isOwnStep = history.GetOpenGroups() == 0;
  return document::allOrNothing(document, [&] {
    if (isOwnStep) history.NameStep(loadString(texts::guidesPresetStep));
    // Locked guides have to be unlocked first, or they could not be deleted. A failure on the way
    // keeps the later parts from running.
    Result result = locked.empty() ? Result() : LogObjectUnlock({document, locked});
    if (result && !needless.empty()) result = LogObjectDelete({document, needless});
    if (!result || missing.empty()) return result;
    return document::addObjects(
               document, document::Operation::createObject, document::Selects::nothing,
               [&](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
                 std::vector<document::NodeId> made;
                 for (const auto& [page, line] : missing)
                   made.push_back(document::addGuideline(draft, line, page));
                 return made;
               })
        .result();
  });
}

// Equal preferences change nothing. If the guides asked for stay the same, or the new ones are too
// many, the preferences are written directly and without a step; else they are logged as a named
// step.
Result SetMeasures(WVGDoc& document, const WPrefsDoc& wanted) {
  const document::Version version = document.latest();
  if (version.preferences() == wanted) return {};
  // Both calls get no old lines, so a silent printer affects them alike and does not pass for a
  // change.
  const auto before = wantedLines(document, version, version.preferences(), {});
  const auto after = wantedLines(document, version, wanted, {});
  // Guides that are too many are no reason to forget what was set.
  if (!after || (before && *before == *after)) {
    *document.GetDocPrefs() = wanted;
    // A success if the guides are the same, and the message about too many lines otherwise,
    // although the preferences have been stored by then.
    return after.result();
  }
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::guidesPresetStep));
    // The guides follow.
    return LogPreferences(document, [&](WPrefsDoc& preferences) { preferences = wanted; });
  });
}
