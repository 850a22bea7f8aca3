#include "module/guides/WGuideListPage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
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
constexpr int byTwoPoints = 0, byAngle = 1;

/// Horizontal ones first, then by their direction and place.
bool comesBefore(const GuidelineRecipe& a, const GuidelineRecipe& b) {
  const auto rank = [](const GuidelineRecipe& each) {
    return std::tuple(directionOf(each), each.through.x, each.through.y);
  };
  return rank(a) < rank(b);
}

}  // namespace

WGuideListPage::WGuideListPage(WVGDoc& document)
    : CPropertyPage(dialogs::guideListPage), document_(document) {
  for (const WNodeHandle& node : guidelinesOnPage(document)) {
    if (node.GetLocked()) continue;
    const document::Node& line = *document.version().find(node.GetStaticID());
    entries_.push_back({*line.details->recipe->as<GuidelineRecipe>(), node});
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
                              .command(removeAll, &WGuideListPage::OnRemoveAll);
  return map;
}

bool WGuideListPage::OnInitDialog() {
  CComboBox& modes = *GetDlgItem<CComboBox>(mode);
  modes.AddString(loadString(texts::guidesByTwoPoints));
  modes.AddString(loadString(texts::guidesByAngle));
  modes.SetCurSel(byAngle);
  prepareBoxes();
  const auto selected =
      std::ranges::find(entries_, document_.TreeMgr()->FirstSelected(), &Entry::node);
  fill(selected == entries_.end() ? 0 : int(selected - entries_.begin()));
  return CPropertyPage::OnInitDialog();
}

bool WGuideListPage::isByTwoPoints() const {
  return GetDlgItem<CComboBox>(mode)->GetCurSel() == byTwoPoints;
}

/// Places are told as the rulers tell them.
void WGuideListPage::prepareBoxes() {
  const WPrefsDoc& preferences = document_.version().preferences();
  const auto prepare = [&](int box, Unit unit) {
    GetDlgItem<WNumbox>(box)->Initialize({.range = {-farthest, farthest},
                                          .unit = unit,
                                          .scale = preferences.GetWorldScale(),
                                          .units = units::lengths()},
                                         0);
  };
  for (const int box : {int(x), int(secondX)}) prepare(box, preferences.GetXRulerUnits());
  for (const int box : {int(y), int(secondY)}) prepare(box, preferences.GetYRulerUnits());
  GetDlgItem<WNumbox>(angle)->Initialize(
      {.range = {-360, 360}, .unit = Unit::degree, .text = {.decimals = 4}}, 0);
}

std::string WGuideListPage::textOf(const GuidelineRecipe& guideline) const {
  const WPrefsDoc& preferences = document_.version().preferences();
  const RealPoint place =
      (RealPoint(guideline.through) - RealPoint(preferences.GetDrawingOrigin())) *
      preferences.GetWorldScale();
  const std::string across = units::format(place.x, preferences.GetXRulerUnits());
  const std::string up = units::format(place.y, preferences.GetYRulerUnits());
  const Angle turned = directionOf(guideline);
  if (turned == 0) return filled(loadString(texts::guidesHorizontal), {up});
  if (turned == toAngle(90)) return filled(loadString(texts::guidesVertical), {across});
  return filled(
      loadString(texts::guidesSlanted),
      {across + "; " + up, units::format(toDegrees(turned), Unit::degree, {.decimals = 2})});
}

void WGuideListPage::fill(int chosen) {
  CListBox& list = *GetDlgItem<CListBox>(guideList);
  list.ResetContent();
  for (const Entry& entry : entries_) list.AddString(textOf(entry.guideline));
  list.SetCurSel(std::min(chosen, int(entries_.size()) - 1));
  OnSelect();
}

void WGuideListPage::OnSelect() {
  const int chosen = GetDlgItem<CListBox>(guideList)->GetCurSel();
  for (const int button : {int(modify), int(removeChosen)}) enableItem(button, chosen >= 0);
  enableItem(removeAll, !entries_.empty());
  OnMode();
}

void WGuideListPage::OnMode() {
  for (const int box : {int(secondX), int(secondY)}) enableItem(box, isByTwoPoints());
  enableItem(angle, !isByTwoPoints());
  const int chosen = GetDlgItem<CListBox>(guideList)->GetCurSel();
  if (chosen < 0) return;
  const GuidelineRecipe& guideline = entries_[std::size_t(chosen)].guideline;
  const RealPoint first = RealPoint(guideline.through) -
                          RealPoint(document_.version().preferences().GetDrawingOrigin());
  const double radians = toDegrees(guideline.angle) * std::numbers::pi / 180;
  // Another point of the line, far enough to keep its direction.
  const RealPoint second =
      first + RealPoint{std::cos(radians), std::sin(radians)} * (100.0 * unitsPerMillimetre);
  const auto show = [&](int box, double value) { GetDlgItem<WNumbox>(box)->SetValue(value); };
  show(x, first.x);
  show(y, first.y);
  show(secondX, second.x);
  show(secondY, second.y);
  show(angle, toDegrees(directionOf(guideline)));
}

std::optional<GuidelineRecipe> WGuideListPage::typed() const {
  const auto pointOf = [&](int across, int up) {
    return rounded(
        RealPoint{GetDlgItem<WNumbox>(across)->GetValue(), GetDlgItem<WNumbox>(up)->GetValue()});
  };
  return recipeOf(document_, {.kind = isByTwoPoints() ? GUIDELINE::Kind::twoPoints
                                                      : GUIDELINE::Kind::pointAndAngle,
                              .first = pointOf(x, y),
                              .second = pointOf(secondX, secondY),
                              .angle = toAngle(GetDlgItem<WNumbox>(angle)->GetValue())});
}

bool WGuideListPage::isThere(const GuidelineRecipe& guideline) const {
  return std::ranges::any_of(
      entries_, [&](const Entry& entry) { return areAlike(entry.guideline, guideline); });
}

void WGuideListPage::put(Entry entry) {
  const auto place =
      std::ranges::upper_bound(entries_, entry.guideline, comesBefore, &Entry::guideline);
  const auto index = place - entries_.begin();
  entries_.insert(place, std::move(entry));
  fill(int(index));
  SetModified();
}

void WGuideListPage::OnAdd() {
  const auto guideline = typed();
  if (!guideline) return tools::report(Result::failure(loadString(texts::guidesOnePoint)));
  if (!isThere(*guideline)) put({*guideline, {}});
}

void WGuideListPage::OnModify() {
  const int chosen = GetDlgItem<CListBox>(guideList)->GetCurSel();
  auto guideline = typed();
  if (!guideline) return tools::report(Result::failure(loadString(texts::guidesOnePoint)));
  if (chosen < 0 || isThere(*guideline)) return;
  Entry entry = entries_[std::size_t(chosen)];
  entries_.erase(entries_.begin() + chosen);
  // What is changed by hand no longer follows the preset guides.
  guideline->canTurn = entry.guideline.canTurn;
  entry.guideline = *guideline;
  put(std::move(entry));
}

void WGuideListPage::OnRemove() {
  const int chosen = GetDlgItem<CListBox>(guideList)->GetCurSel();
  if (chosen < 0) return;
  const auto entry = entries_.begin() + chosen;
  if (entry->node) removed_.push_back(entry->node);
  entries_.erase(entry);
  fill(chosen);
  SetModified();
}

void WGuideListPage::OnRemoveAll() {
  for (const Entry& entry : entries_) {
    if (entry.node) removed_.push_back(entry.node);
  }
  entries_.clear();
  fill(0);
  SetModified();
}

void WGuideListPage::OnOK() {
  CTransactionMgr& history = *document_.GetTransactionMgr();
  history.StartGroup();
  std::erase_if(removed_, [](const WNodeHandle& node) { return !node.NodeInUse(); });
  if (!removed_.empty()) tools::report(LogObjectDelete({document_, removed_}));
  removed_.clear();
  for (Entry& entry : entries_) {
    const document::Node* const line = document_.version().find(entry.node.GetStaticID());
    if (!entry.node || !line) {
      tools::report(RecordGuideline(document_, entry.guideline));
      entry.node = document_.TreeMgr()->FirstSelected();
    } else if (*line->details->recipe->as<GuidelineRecipe>() != entry.guideline) {
      tools::report(LogGuidelineModify(document_, entry.node, entry.guideline));
    }
  }
  history.EndGroup();
  CPropertyPage::OnOK();
}
