/*
 * Edits a working copy of the active page's guidelines and tries it out in the drawing. entries_
 * holds the lines in the order of comesBefore(), and the rows of the list box are indexes into it,
 * so whatever changes entries_ has to call fill() afterwards. Adding and modifying set isChanged,
 * deleting notes the line's node in removed_; then show() runs write() as a trial and puts both
 * lists back. OnOK() ends the trial and runs write() for good.
 */
#include "module/guides/WGuideListPage.h"

#include <algorithm>
#include <cmath>

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageData.h"
#include "document/Paper.h"
#include "document/Reach.h"
#include "document/operations/Guidelines.h"
#include "document/operations/Objects.h"
#include "module/docview/GuidelineCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/rulers.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/WNumbox.h"

namespace {

using document::GuidelineRecipe;
using enum dialogs::GuideListPage::Control;

constexpr double farthest = 114'300'000;
// Rows of the mode box, so OnInitDialog() has to add its texts in this order.
constexpr int byTwoPoints = 0, byAngle = 1;

/// Chosen last, until the program ends.
int& usualMode() {
  static int mode = byAngle;
  return mode;
}

enum class Kind { horizontal, vertical, slanted };

Kind kindOf(const GuidelineRecipe& guideline) {
  const Angle turned = directionOf(guideline);
  return turned == 0 ? Kind::horizontal : turned == toAngle(90) ? Kind::vertical : Kind::slanted;
}

/// Horizontal ones first, then by their direction and place.
bool comesBefore(const GuidelineRecipe& a, const GuidelineRecipe& b) {
  const auto rank = [](const GuidelineRecipe& each) {
    // Level ones go through any x.
    const Angle direction = directionOf(each);
    // Tuples compare from left to right. Level lines through (500, 10) and (20, 30) rank as (0, 0,
    // 10) and (0, 0, 30), so their height alone decides.
    return std::tuple(direction, direction == 0 ? 0 : each.through.x, each.through.y);
  };
  return rank(a) < rank(b);
}

}  // namespace

WGuideListPage::WGuideListPage(WVGDoc& document)
    : CPropertyPage(dialogs::guideListPage), document_(document), shown_(document) {}

WGuideListPage::Entry WGuideListPage::entryOf(const GuidelineRecipe& guideline,
                                              const WNodeHandle& node) const {
  const document::Version& version = document_.version();
  const Rect paper = version.find(version.data().activePage)->details->page->area();
  const auto [enters, leaves] = IntersectGuidelineWithPaper(paper, guideline);
  // The second point has to differ from the first, or the two would make no line. Where the first
  // crossing is the line's own point, the other crossing is taken.
  return {guideline, node, enters == guideline.through ? leaves : enters};
}

// Drops lines that have gone from the drawing and takes in those it doesn't know yet. New entries
// have no node and stay, and so does a changed one whose line was deleted: write() records it
// anew.
void WGuideListPage::followDrawing() {
  std::erase_if(entries_, [](const Entry& entry) {
    return entry.node != WNodeHandle() && !entry.node.NodeInUse() && !entry.isChanged;
  });
  for (const WNodeHandle& node : guidelinesOnPage(document_)) {
    const bool isKnown = std::ranges::count(entries_, node, &Entry::node) > 0 ||
                         std::ranges::count(removed_, node) > 0;
    const document::Node& line = *document_.version().find(node.GetStaticID());
    // Lines that may not be changed stay out of the list, so OnRemoveAll() doesn't touch them
    // either. Those in removed_ may still be in the drawing and must not come back.
    if (isKnown || !isFree(document_.version(), line, document::toChange)) continue;
    entries_.push_back(entryOf(*line.details->recipe->as<GuidelineRecipe>(), node));
  }
  std::ranges::sort(entries_, comesBefore, &Entry::guideline);
}

const MessageMap& WGuideListPage::GetMessageMap() const {
  static const auto map = MessageMapOf<WGuideListPage>(CPropertyPage::GetMessageMap())
                              .control(LBN_SELCHANGE, guideList, &WGuideListPage::OnSelect)
                              .control(CBN_SELENDOK, mode, &WGuideListPage::OnMode)
                              .command(add, &WGuideListPage::OnAdd)
                              .command(modify, &WGuideListPage::OnModify)
                              .command(removeChosen, &WGuideListPage::OnRemove)
                              .command(removeKind, &WGuideListPage::OnRemoveKind)
                              .command(removeAll, &WGuideListPage::OnRemoveAll);
  return map;
}

bool WGuideListPage::OnInitDialog() {
  CComboBox& modes = *GetDlgItem<CComboBox>(mode);
  modes.AddString(loadString(texts::guidesByTwoPoints));
  modes.AddString(loadString(texts::guidesByAngle));
  modes.SetCurSel(usualMode());
  // The boxes need their formats before fill(), which ends in OnMode() and writes the chosen line
  // into them.
  prepareBoxes();
  followDrawing();
  const auto selected =
      std::ranges::find(entries_, document_.TreeMgr()->FirstSelected(), &Entry::node);
  fill(selected == entries_.end() ? 0 : int(selected - entries_.begin()));
  return CPropertyPage::OnInitDialog();
}

bool WGuideListPage::OnSetActive() {
  prepareBoxes();
  followDrawing();
  fill(std::max(GetDlgItem<CListBox>(guideList)->GetCurSel(), 0));
  const auto isNew = [](const Entry& entry) { return entry.isChanged; };
  // OnKillActive() has ended the trial, so edits not yet written are shown again.
  if (!removed_.empty() || std::ranges::any_of(entries_, isNew)) show();
  return CPropertyPage::OnSetActive();
}

bool WGuideListPage::OnKillActive() {
  // Other pages write into the drawing as it is.
  shown_.end();
  return CPropertyPage::OnKillActive();
}

bool WGuideListPage::isByTwoPoints() const {
  return GetDlgItem<CComboBox>(mode)->GetCurSel() == byTwoPoints;
}

/// Places are told as the rulers tell them.
void WGuideListPage::prepareBoxes() {
  const WPrefsDoc& preferences = document_.version().preferences();
  for (const int box : {int(x), int(secondX), int(y), int(secondY)}) {
    NumberFormat format =
        drawnLength(preferences, {-farthest, farthest}, box == y || box == secondY);
    format.units = units::lengths();
    GetDlgItem<WNumbox>(box)->Initialize(std::move(format), 0);
  }
  GetDlgItem<WNumbox>(angle)->Initialize(
      {.range = {-360, 360}, .unit = Unit::degree, .text = {.decimals = 4}}, 0);
}

std::string WGuideListPage::textOf(const GuidelineRecipe& guideline) const {
  const WPrefsDoc& preferences = document_.version().preferences();
  // Places count from the zero of the rulers: 300 with the zero at 100 is told as 200, times the
  // scale of the format.
  const RealPoint place = RealPoint(guideline.through) - RealPoint(zeroOf(document_.version()));
  const auto written = [&](double length, bool isUpright) {
    const NumberFormat as = drawnLength(preferences, {}, isUpright);
    return units::format(length * as.scale, as.unit, {}, as.resolution);
  };
  const std::string across = written(place.x, false), up = written(place.y, true);
  switch (kindOf(guideline)) {
    case Kind::horizontal:
      return filled(loadString(texts::guidesHorizontal), {up});
    case Kind::vertical:
      return filled(loadString(texts::guidesVertical), {across});
    default:
      return filled(loadString(texts::guidesSlanted),
                    {across + "; " + up, units::format(toDegrees(directionOf(guideline)),
                                                       Unit::degree, {.decimals = 2})});
  }
}

void WGuideListPage::fill(int chosen) {
  CListBox& list = *GetDlgItem<CListBox>(guideList);
  list.ResetContent();
  for (const Entry& entry : entries_) list.AddString(textOf(entry.guideline));
  // Past the end the last row is chosen: after deleting the last of three, row 2 becomes row 1. An
  // empty list gives -1, which chooses nothing.
  list.SetCurSel(std::min(chosen, int(entries_.size()) - 1));
  // A selection set by code sends no LBN_SELCHANGE.
  OnSelect();
}

void WGuideListPage::OnSelect() {
  const std::size_t chosen = GetDlgItem<CListBox>(guideList)->GetSelItems().size();
  enableItem(modify, chosen == 1);
  enableItem(removeChosen, chosen > 0);
  enableItem(removeKind, chosen == 1);
  enableItem(removeAll, !entries_.empty());
  OnMode();
}

// Runs for a new selection as well as a new mode, and replaces what was typed with the values of
// the chosen line. Both ways are filled in, so that switching between them tells of the same line.
// With no row chosen the boxes keep their values.
void WGuideListPage::OnMode() {
  usualMode() = GetDlgItem<CComboBox>(mode)->GetCurSel();
  for (const int box : {int(secondX), int(secondY)}) enableItem(box, isByTwoPoints());
  enableItem(angle, !isByTwoPoints());
  const int chosen = GetDlgItem<CListBox>(guideList)->GetCurSel();
  if (chosen < 0) return;
  const Entry& entry = entries_[std::size_t(chosen)];
  const RealPoint origin = zeroOf(document_.version());
  const RealPoint first = RealPoint(entry.guideline.through) - origin;
  const RealPoint second = RealPoint(entry.second) - origin;
  const auto show = [&](int box, double value) { GetDlgItem<WNumbox>(box)->SetValue(value); };
  show(x, first.x);
  show(y, first.y);
  show(secondX, second.x);
  show(secondY, second.y);
  show(angle, toDegrees(directionOf(entry.guideline)));
}

// The boxes count from the zero of the rulers, while an entry keeps places of the drawing. By
// angle the second point isn't what the user means, so entryOf() finds one at the edge of the
// paper.
std::optional<WGuideListPage::Typed> WGuideListPage::typed() const {
  const auto pointOf = [&](int across, int up) {
    return rounded(
        RealPoint{GetDlgItem<WNumbox>(across)->GetValue(), GetDlgItem<WNumbox>(up)->GetValue()});
  };
  const GUIDELINE entry{
      .kind = isByTwoPoints() ? GUIDELINE::Kind::twoPoints : GUIDELINE::Kind::pointAndAngle,
      .first = pointOf(x, y),
      .second = pointOf(secondX, secondY),
      .angle = toAngle(GetDlgItem<WNumbox>(angle)->GetValue())};
  const auto guideline = recipeOf(document_, entry);
  if (!guideline) return std::nullopt;
  if (!isByTwoPoints()) return Typed{*guideline, entryOf(*guideline, {}).second};
  const RealPoint origin = zeroOf(document_.version());
  // With the zero at (100, 50) a typed (20, 10) becomes (120, 60).
  return Typed{*guideline, rounded(origin + RealPoint(entry.second))};
}

bool WGuideListPage::isThere(const GuidelineRecipe& guideline) const {
  return std::ranges::any_of(
      entries_, [&](const Entry& entry) { return areAlike(entry.guideline, guideline); });
}

// Keeps entries_ sorted, inserting behind lines of equal rank. The index is taken first, because
// insert() may move the vector and make the iterator invalid.
void WGuideListPage::put(Entry entry) {
  const auto place =
      std::ranges::upper_bound(entries_, entry.guideline, comesBefore, &Entry::guideline);
  const auto index = place - entries_.begin();
  entries_.insert(place, std::move(entry));
  fill(int(index));
  show();
}

void WGuideListPage::OnAdd() {
  if (const Result open = mayAddGuidelines(document_); !open) return tools::report(open);
  const auto added = typed();
  if (!added) return tools::report(Result::failure(texts::guidesOnePoint));
  // Without a node and with isChanged set, write() records it as a new line. One that is there
  // already is left out without a message.
  if (!isThere(added->guideline)) put({added->guideline, {}, added->second, true});
}

void WGuideListPage::OnModify() {
  const int chosen = GetDlgItem<CListBox>(guideList)->GetCurSel();
  auto changed = typed();
  if (!changed) return tools::report(Result::failure(texts::guidesOnePoint));
  // A line that was not altered finds itself here, so nothing is written for it.
  if (chosen < 0 || isThere(changed->guideline)) return;
  // A copy, since erase() destroys the original. Its node goes along, so that write() changes the
  // line in the drawing instead of making another.
  const Entry entry = entries_[std::size_t(chosen)];
  entries_.erase(entries_.begin() + chosen);
  // What is changed by hand no longer follows the preset guides.
  changed->guideline.canTurn = entry.guideline.canTurn;
  put({changed->guideline, entry.node, changed->second, true});
}

void WGuideListPage::OnRemove() {
  const std::vector<int> chosen = GetDlgItem<CListBox>(guideList)->GetSelItems();
  if (chosen.empty()) return;
  // From the back, so that the row numbers still to come stay right: of rows 1 and 3, erasing 1
  // first would make 3 mean the former 4. This counts on rising row numbers.
  for (auto place = chosen.rbegin(); place != chosen.rend(); ++place) {
    const auto entry = entries_.begin() + *place;
    if (entry->node) removed_.push_back(entry->node);
    entries_.erase(entry);
  }
  fill(chosen.front());
  show();
}

template <class Test>
void WGuideListPage::removeIf(Test isMeant) {
  for (const Entry& entry : entries_)
    if (entry.node && isMeant(entry)) removed_.push_back(entry.node);
  std::erase_if(entries_, isMeant);
  fill(0);
  show();
}

void WGuideListPage::OnRemoveKind() {
  const int chosen = GetDlgItem<CListBox>(guideList)->GetCurSel();
  if (chosen < 0) return;
  // Worked out beforehand, as the chosen entry is itself among those erased.
  const Kind kind = kindOf(entries_[std::size_t(chosen)].guideline);
  removeIf([kind](const Entry& entry) { return kindOf(entry.guideline) == kind; });
}

void WGuideListPage::OnRemoveAll() {
  removeIf([](const Entry&) { return true; });
}

void WGuideListPage::show() {
  SetModified();
  shown_.show([this](WVGDoc&) {
    // write() clears the isChanged flags and removed_, and gives new lines a node. Putting the
    // copies back undoes that, so that the next trial and OnOK() find the whole list of edits
    // again.
    const std::vector<Entry> entries = entries_;
    const document::Nodes removed = removed_;
    write();
    entries_ = entries;
    removed_ = removed;
  });
}

// Deletes first, then changes and adds, all inside one allOrNothing(). A failure is reported for
// its line and the loop goes on.
void WGuideListPage::write() {
  (void)document::allOrNothing(document_, [this] {
    std::erase_if(removed_, [](const WNodeHandle& node) { return !node.NodeInUse(); });
    if (!removed_.empty()) tools::report(LogObjectDelete({document_, removed_}));
    removed_.clear();
    for (Entry& entry : entries_) {
      if (!std::exchange(entry.isChanged, false)) continue;
      if (entry.node.NodeInUse()) {
        tools::report(LogGuidelineModify(document_, entry.node, entry.guideline));
      } else {
        const Result added = RecordGuideline(document_, entry.guideline);
        tools::report(added);
        // This relies on the line just recorded being the first one selected.
        if (added) entry.node = document_.TreeMgr()->FirstSelected();
      }
    }
    return Result();
  });
}

void WGuideListPage::OnOK() {
  // The trial has to end before the real writing, or the edits would meet those of the trial.
  shown_.end();
  write();
  CPropertyPage::OnOK();
}
