#include "module/text/TextFormatDialog.h"

#include <algorithm>

#include "base/Units.h"
#include "module/controls/DialogItems.h"
#include "module/selection/UncoveredSelection.h"
#include "module/selection/text/TextAttributes.h"
#include "names/dialogs/TextFormat.h"
#include "names/texts/text.h"
#include "text/EachField.h"
#include "tools/base/Creation.h"

using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;
using text::TabStop;

namespace {

constexpr int refreshTime = 200;

// The controls of each page count on from its first.
constexpr int characters = dialogs::TextFormat::family;
constexpr int paragraphs = dialogs::TextFormat::alignment;
constexpr int tabStops = dialogs::TextFormat::stop;
constexpr int frames = dialogs::TextFormat::columns;
constexpr int paths = dialogs::TextFormat::side;
constexpr int bullets = dialogs::TextFormat::bullet;
constexpr int lastControl = dialogs::TextFormat::capHangs;

using dialogs::TextFormat::addStop;
using dialogs::TextFormat::removeStop;
// What is enabled as a whole.
using dialogs::TextFormat::bullet;
using dialogs::TextFormat::bulletLook;
using dialogs::TextFormat::chosenStop;
using dialogs::TextFormat::dropCap;
using dialogs::TextFormat::dropCapLook;
using dialogs::TextFormat::everything;
using dialogs::TextFormat::framePage;
using dialogs::TextFormat::indents;
using dialogs::TextFormat::pathPage;

TextFormatDialog& theDialog() {
  static TextFormatDialog one;
  return one;
}

/// Of several paragraphs those of the first. The others have theirs, and change where they have the
/// same.
std::vector<TabStop> stops() {
  const TXT_Attributes* const now = text_values::current();
  return now ? now->paragraph.tabs.stops : std::vector<TabStop>();
}

/// Answers the place that the stop has got among the others.
int putStop(std::optional<TabStop> former, const TabStop& stop) {
  text_values::changeEach(eachTabStop(std::move(former), stop));
  const auto all = stops();
  const auto isBefore = [](std::int32_t one, std::int32_t other) {
    return one < other && !text::isSameLength(one, other);
  };
  return int(std::ranges::lower_bound(all, stop.position, isBefore, &TabStop::position) -
             all.begin());
}

Choice nameOf(const TabStop& stop) {
  const NumberFormat rulers = text_values::lengthFormat({});
  return {units::format(stop.position * rulers.scale, rulers.unit, {}, rulers.resolution), ""};
}

}  // namespace

TextFormatDialog::TextFormatDialog() : WTrackingDlg(dialogs::textFormat) {}

TextFormatDialog* TextFormatDialog::shown() {
  return theDialog().GetSafeHwnd() ? &theDialog() : nullptr;
}

void TextFormatDialog::toggle() {
  if (shown())
    theDialog().EndDialog(IDCANCEL);
  else
    theDialog().Create(dialogs::textFormat);
}

void TextFormatDialog::edit(const text_values::Letters& letters, bool isFramed) {
  if (shown()) toggle();
  const text_values::Instead instead(letters);
  TextFormatDialog dialog;
  dialog.isFramed_ = isFramed;
  dialog.DoModal();
}

const MessageMap& TextFormatDialog::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<TextFormatDialog> map(WTrackingDlg::GetMessageMap());
    panels::BoundFields::listen(map, characters, lastControl, &TextFormatDialog::OnChange,
                                &TextFormatDialog::OnOpen);
    map.command(addStop, &TextFormatDialog::OnAddStop)
        .command(removeStop, &TextFormatDialog::OnRemoveStop)
        .message(WM_TIMER, &TextFormatDialog::refresh);
    return map;
  }();
  return map;
}

bool TextFormatDialog::OnInitDialog() {
  using namespace text_values;
  fields_.bindFrom(characters, family(), size(), style(), underline(), strikeout(), overline(),
                   elevation(), capitals(), kerning(), horizontalShift(), verticalShift(), angle());
  fields_.bindFrom(paragraphs, alignment(), direction(), lineSpacing(), characterSpacing(),
                   wordSpacing(), spaceBefore(), spaceAfter(), firstIndent(), leftIndent(),
                   rightIndent(), hyphenation());
  bindTabStops();
  fields_.bindFrom(frames, columnCount(), gutter(), equalColumns(), verticalAlignment(),
                   frameFollowsColumns());
  fields_.bindFrom(paths, sideOfPath(), distanceFromPath(), placement(), offsetAlongPath(),
                   orientation(), otherSide());
  fields_.bindFrom(bullets, text_values::bullet(), bulletSign(), bulletFont(), bulletSize(),
                   bulletShift(), bulletIndent(), bulletHangs(), text_values::dropCap(),
                   dropCapLines(), dropCapDistance(), dropCapHangs());
  refresh();
  SetTimer(1, refreshTime);
  const bool focusToFirst = WTrackingDlg::OnInitDialog();
  CenterIfNotRestored(AfxGetMainWnd());
  if (!isFramed_) uncoverSelection(*this);
  return focusToFirst;
}

void TextFormatDialog::bindTabStops() {
  const auto chosen = [this] {
    const auto all = stops();
    return stop_ < int(all.size()) ? std::optional(all[stop_]) : std::nullopt;
  };
  const auto valueOf = [=]<class As>(As, auto member) {
    return [=] { return chosen() ? std::optional(As((*chosen()).*member)) : std::nullopt; };
  };
  const auto set = [=, this]<class Value>(Value TabStop::*member, Value value) {
    const auto former = chosen();
    if (!former) return;
    TabStop stop = *former;
    stop.*member = value;
    stop_ = putStop(former, stop);
  };
  fields_.bind(tabStops,
               ChoiceField{.label = {},
                           .choices =
                               [] {
                                 std::vector<Choice> choices;
                                 for (const TabStop& stop : stops())
                                   choices.push_back(nameOf(stop));
                                 return choices;
                               },
                           .shown = [=] { return chosen() ? nameOf(*chosen()) : Choice(); },
                           .choose = [this](std::size_t place) { stop_ = int(place); }});
  fields_.bind(
      tabStops + 1,
      NumberField{.label = {},
                  .format =
                      [] {
                        return text_values::lengthFormat({0, 100 * unitsPerInch});
                      },
                  .value = valueOf(0.0, &TabStop::position),
                  .change = [=](double position) { set(&TabStop::position, toUnit(position)); }});
  fields_.bind(tabStops + 2,
               text_values::listOf(
                   {texts::textLeft, texts::textRight, texts::textCentre, texts::textDecimal},
                   valueOf(0, &TabStop::alignment),
                   [=](int place) { set(&TabStop::alignment, text::TabAlignment(place)); }));
  fields_.bind(tabStops + 3, text_values::Switch{valueOf(false, &TabStop::hasLeader),
                                                 [=](bool on) { set(&TabStop::hasLeader, on); }});
}

void TextFormatDialog::refresh() {
  WVGDoc* const document = GetActiveVGDoc();
  // With other objects selected nobody expects that new text changes.
  enableItem(everything,
             document && (isFramed_ || meansText(*document) || document->selection().isEmpty()));
  if (!document) return;
  const int stopCount = int(stops().size());
  stop_ = std::clamp(stop_, 0, std::max(0, stopCount - 1));
  fields_.show();
  const CurrentText& now = currentText(*document);
  const bool isFramed = isFramed_.value_or(now.hasFramed || now.texts.empty());
  for (const int id : {indents, framePage, bullet, dropCap}) enableItem(id, isFramed);
  enableItem(bulletLook, isFramed && text_values::bullet().value().value_or(false));
  enableItem(dropCapLook, isFramed && text_values::dropCap().value().value_or(false));
  enableItem(pathPage, !isFramed_ && now.fitted);
  enableItem(chosenStop, stopCount > 0);
  const text::Columns* const columns = text_values::current()->has(text::Field::columns)
                                           ? &text_values::current()->columns
                                           : nullptr;
  enableItem(dialogs::TextFormat::gutter, columns && columns->columns.size() > 1);
  EnableDlgItemKeepFocus(*this, addStop, stopCount < text::Tabs::mostStops, removeStop);
  EnableDlgItemKeepFocus(*this, removeStop, stopCount > 0, addStop);
}

void TextFormatDialog::OnChange(UINT id) {
  tools::report(fields_.take(int(id)));
  refresh();
}

void TextFormatDialog::OnOpen(UINT id) {
  fields_.fill(int(id));
}

void TextFormatDialog::OnOK() {
  tools::report(fields_.takeTyped());
  refresh();
}

void TextFormatDialog::OnAddStop() {
  constexpr std::int32_t apart = 200'000;
  const auto all = stops();
  stop_ = putStop({}, {.position = (all.empty() ? 0 : all.back().position) + apart});
  refresh();
}

void TextFormatDialog::OnRemoveStop() {
  const auto all = stops();
  if (stop_ >= int(all.size())) return;
  text_values::changeEach(eachTabStop(all[stop_], {}));
  refresh();
}
