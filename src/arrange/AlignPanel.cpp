#include "module/arrange/AlignPanel.h"

#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/arrange/Panels.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CMainFrame.h"
#include "module/selection/WSelectionInfo.h"
#include "names/dialogs/AlignAndDistribute.h"
#include "names/texts/arrange.h"
#include "windows/controls/CButton.h"

using framework::Choice;
using framework::ChoiceField;
using Info = AlignDistributeInfo;
using Side = Info::Side;
using Target = Info::Target;
using TextOrigin = IDrawAlignDistributeData::TextOrigin;
namespace ui = dialogs::AlignAndDistribute;

namespace {

struct SideButton {
  int control;
  Info::Direction Info::*direction;
  bool isDistributing;
  Side side;
  const char* icon;
};

constexpr SideButton sides[] = {
    {ui::alignLeft, &Info::horizontal, false, Side::second, "align-horizontal-left"},
    {ui::alignCentre, &Info::horizontal, false, Side::centre, "align-horizontal-center"},
    {ui::alignRight, &Info::horizontal, false, Side::first, "align-horizontal-right"},
    {ui::alignTop, &Info::vertical, false, Side::first, "align-vertical-top"},
    {ui::alignMiddle, &Info::vertical, false, Side::centre, "align-vertical-center"},
    {ui::alignBottom, &Info::vertical, false, Side::second, "align-vertical-bottom"},
    {ui::spreadLeft, &Info::horizontal, true, Side::second, "distribute-horizontal-left"},
    {ui::spreadCentre, &Info::horizontal, true, Side::centre, "distribute-horizontal-center"},
    {ui::spreadRight, &Info::horizontal, true, Side::first, "distribute-horizontal-right"},
    {ui::gapsAcross, &Info::horizontal, true, Side::gaps, "distribute-horizontal-gaps"},
    {ui::spreadTop, &Info::vertical, true, Side::first, "distribute-vertical-top"},
    {ui::spreadMiddle, &Info::vertical, true, Side::centre, "distribute-vertical-center"},
    {ui::spreadBottom, &Info::vertical, true, Side::second, "distribute-vertical-bottom"},
    {ui::gapsUp, &Info::vertical, true, Side::gaps, "distribute-vertical-gaps"},
};

/// A list whose places are the values of an enumeration.
template <class Value>
ChoiceField enumerated(std::initializer_list<TextId> names, Value& value,
                       std::function<void()> whenChosen) {
  std::vector<Choice> choices;
  for (const TextId name : names) choices.push_back({loadString(name), ""});
  return {{},
          120,
          [choices] { return choices; },
          [choices, &value] { return choices[std::size_t(value)]; },
          [&value, whenChosen = std::move(whenChosen)](std::size_t place) {
            value = Value(place);
            whenChosen();
          }};
}

bool areBaselinesAligned(const WVGDoc* document) {
  const WSelectionInfo* const info = document ? &document->GetSelectionInfo() : nullptr;
  constexpr auto text = WSelectionInfo::Kind::text;
  return info && info->HasSelection() && Info::ofProgram().textOrigin != TextOrigin::box &&
         (info->facts().kind == text || info->facts().kindOfAll == text);
}

}  // namespace

AlignPanel::AlignPanel() : FieldPanel(dialogs::alignAndDistribute) {}

bool AlignPanel::OnInitDialog() {
  bindSides();
  bindLists();
  return FieldPanel::OnInitDialog();
}

void AlignPanel::bindSides() {
  for (const SideButton& each : sides) {
    GetDlgItem<CButton>(each.control)->SetIcon(each.icon);
    Info::Direction& direction = Info::ofProgram().*each.direction;
    fields_.bind(each.control,
                 panels::SwitchField{
                     [&] {
                       return std::optional(direction.isDistributing == each.isDistributing &&
                                            direction.side == each.side);
                     },
                     [&](bool on) {
                       direction = {each.isDistributing, on ? each.side : Side::none};
                     }});
  }
  bool& overPage = Info::ofProgram().overPage;
  fields_.bind(ui::overSelection,
               panels::SwitchField{[&] { return !overPage; }, [&](bool) { overPage = false; }});
  fields_.bind(ui::overPage,
               panels::SwitchField{[&] { return overPage; }, [&](bool) { overPage = true; }});
}

void AlignPanel::bindLists() {
  Info& info = Info::ofProgram();
  fields_.bind(ui::target,
               enumerated({texts::alignToObject, texts::alignToPage, texts::alignToPageCentre,
                           texts::alignToGrid, texts::alignToPoint},
                          info.target, [&] {
                            if (info.target != Target::pageCentre) return;
                            info.horizontal = info.vertical = {false, Side::centre};
                          }));
  fields_.bind(ui::textOrigin,
               enumerated({texts::alignFirstLine, texts::alignLastLine, texts::alignTextBox},
                          info.textOrigin, [this] { alignByBaseline(); }));
}

void AlignPanel::alignByBaseline() const {
  if (!areBaselinesAligned(GetActiveVGDoc())) return;
  Info& info = Info::ofProgram();
  if (!info.horizontal.isDistributing) info.horizontal.side = Side::second;
  if (!info.vertical.isDistributing) info.vertical.side = Side::first;
}

void AlignPanel::Refresh() {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  const std::size_t count = document ? document->GetSelectionInfo().GetNumSelected() : 0;
  const bool isFixed = areBaselinesAligned(document);
  alignByBaseline();
  for (const SideButton& each : sides) {
    enableItem(each.control, each.isDistributing ? count > 1 : count > 0 && !isFixed);
  }
  for (const int each : {ui::overSelection, ui::overPage}) enableItem(each, count > 1);
  for (const int each : {ui::targetLabel, ui::target, ui::originLabel, ui::textOrigin}) {
    enableItem(each, count > 0);
  }
  enableItem(ui::apply, document && CanAlignDistribute(*document, Info::ofProgram()));
  FieldPanel::Refresh();
}

void AlignPanel::onButton(UINT control) {
  if (control == ui::apply) apply();
}

void AlignPanel::apply() {
  if (WVGDoc* const document = GetActiveVGDocIfIdle()) {
    ApplyAlignDistribute(*document, Info::ofProgram());
  }
}
