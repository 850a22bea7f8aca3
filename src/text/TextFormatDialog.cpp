#include "module/text/TextFormatDialog.h"

#include <algorithm>

#include "base/Units.h"
#include "module/text/TextAttributes.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"

using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;
using text::TabStop;

namespace {

constexpr int dialog = 9450;
constexpr int refreshTime = 200;

// The controls of each page count on from its number.
constexpr int characters = 100;
constexpr int paragraphs = 120;
constexpr int tabStops = 140;
constexpr int frames = 160;
constexpr int paths = 180;
constexpr int lastControl = 199;
constexpr int addStop = 210;
constexpr int removeStop = 211;
// What is enabled as a whole.
constexpr int everything = 220;
constexpr int indents = 221;
constexpr int chosenStop = 222;
constexpr int framePage = 223;
constexpr int pathPage = 224;

TextFormatDialog& theDialog() {
  static TextFormatDialog one;
  return one;
}

std::vector<TabStop> stops() {
  const TXT_Attributes* const now = text_values::current();
  return now && now->has(text::Field::tabs) ? now->paragraph.tabs.stops : std::vector<TabStop>();
}

/// Answers the place that the stop has got among the others.
int putStop(std::vector<TabStop> all, std::optional<TabStop> stop) {
  if (stop)
    std::erase_if(all, [&](const TabStop& each) { return each.position == stop->position; });
  auto place = std::ranges::lower_bound(all, stop ? stop->position : 0, {}, &TabStop::position);
  const int index = int(place - all.begin());
  if (stop) all.insert(place, *stop);
  text_values::change({text::Field::tabs},
                      [&](TXT_Attributes& attributes) { attributes.paragraph.tabs.stops = all; });
  return index;
}

Choice nameOf(const TabStop& stop) {
  return {units::format(stop.position, text_values::lengthFormat({}).unit), ""};
}

}  // namespace

TextFormatDialog* TextFormatDialog::shown() {
  return theDialog().GetSafeHwnd() ? &theDialog() : nullptr;
}

void TextFormatDialog::toggle() {
  shown() ? theDialog().EndDialog(IDCANCEL) : void(theDialog().Create(dialog));
}

const MessageMap& TextFormatDialog::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<TextFormatDialog> map(CDialog::GetMessageMap());
    for (UINT id = characters; id <= lastControl; ++id) {
      map.command(id, &TextFormatDialog::OnChange)
          .control(NBN_CHANGE, id, &TextFormatDialog::OnChange)
          .control(CBN_SELENDOK, id, &TextFormatDialog::OnChange)
          .control(CBN_KILLFOCUS, id, &TextFormatDialog::OnChange)
          .control(CBN_DROPDOWN, id, &TextFormatDialog::OnOpen);
    }
    map.command(addStop, &TextFormatDialog::OnAddStop)
        .command(removeStop, &TextFormatDialog::OnRemoveStop)
        .message(WM_TIMER, &TextFormatDialog::refresh);
    return map;
  }();
  return map;
}

bool TextFormatDialog::OnInitDialog() {
  using namespace text_values;
  bindings_.clear();
  const auto page = [this](int id, auto... fields) { (bind(id++, std::move(fields)), ...); };
  page(characters, family(), size(), style(), underline(), strikeout(), overline(), elevation(),
       capitals(), kerning(), horizontalShift(), verticalShift(), angle());
  page(paragraphs, alignment(), direction(), lineSpacing(), characterSpacing(), wordSpacing(),
       spaceBefore(), spaceAfter(), firstIndent(), leftIndent(), rightIndent(), hyphenation());
  bindTabStops();
  page(frames, columnCount(), gutter(), equalColumns(), verticalAlignment());
  page(paths, sideOfPath(), distanceFromPath(), placement(), offsetAlongPath(), orientation(),
       otherSide());
  refresh();
  SetTimer(1, refreshTime);
  return CDialog::OnInitDialog();
}

// A control is only written to when its value has changed, so that nobody is disturbed in typing.

void TextFormatDialog::bind(int id, NumberField field) {
  WNumbox& box = *GetDlgItem<WNumbox>(id);
  using Shown = std::pair<NumberFormat, std::optional<double>>;
  const auto shown = std::make_shared<std::optional<Shown>>();
  const auto show = [=, &box] {
    const Shown now{field.format(), field.value()};
    if (std::exchange(*shown, now) == now) return;
    box.SetFormat(now.first);
    now.second ? box.SetValue(*now.second) : box.SetAmbiguous();
  };
  const auto take = [=, &box] {
    shown->reset();
    if (!box.IsAmbiguous()) field.change(box.GetValue());
  };
  bindings_[id] = {show, take};
}

void TextFormatDialog::bind(int id, ChoiceField field) {
  CComboBox& box = *GetDlgItem<CComboBox>(id);
  const auto shown = std::make_shared<std::optional<std::string>>();
  const auto fill = [=, &box] {
    const std::string now = field.shown().text;
    box.ResetContent();
    for (const Choice& choice : field.choices()) {
      const int place = box.AddString(choice.text);
      if (!choice.icon.empty()) box.SetItemIcon(place, choice.icon);
    }
    box.SetCurSel(box.FindStringExact(now));
    if (field.type) box.SetWindowText(now);
    *shown = now;
  };
  const auto show = [=, &box] {
    if (*shown != field.shown().text && !box.GetDroppedState()) fill();
  };
  const auto take = [=, &box] {
    const int place = box.GetCurSel();
    const std::string text = field.type || place < 0 ? box.GetWindowText() : box.GetLBText(place);
    if (!*shown || text == **shown) return;
    shown->reset();
    const auto choices = field.choices();
    const auto listed = std::ranges::find(choices, text, &Choice::text);
    if (listed != choices.end()) return field.choose(std::size_t(listed - choices.begin()));
    if (field.type) tools::report(field.type(text));
  };
  bindings_[id] = {show, take, fill};
}

void TextFormatDialog::bind(int id, text_values::Switch field) {
  CButton& box = *GetDlgItem<CButton>(id);
  const auto show = [=, &box] {
    const int check = field.value().value_or(false) ? BST_CHECKED : BST_UNCHECKED;
    if (box.GetCheck() != check) box.SetCheck(check);
  };
  bindings_[id] = {show, [=] { field.change(!field.value().value_or(false)); }};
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
    auto stop = chosen();
    if (!stop) return;
    (*stop).*member = value;
    auto others = stops();
    others.erase(others.begin() + stop_);
    stop_ = putStop(std::move(others), stop);
  };
  bind(tabStops, ChoiceField{.label = {},
                             .choices =
                                 [] {
                                   std::vector<Choice> choices;
                                   for (const TabStop& stop : stops())
                                     choices.push_back(nameOf(stop));
                                   return choices;
                                 },
                             .shown = [=] { return chosen() ? nameOf(*chosen()) : Choice(); },
                             .choose = [this](std::size_t place) { stop_ = int(place); }});
  bind(tabStops + 1,
       NumberField{.label = {},
                   .format =
                       [] {
                         return text_values::lengthFormat({0, 100 * unitsPerInch});
                       },
                   .value = valueOf(0.0, &TabStop::position),
                   .change = [=](double position) { set(&TabStop::position, toUnit(position)); }});
  bind(tabStops + 2, text_values::listOf({"text.left", "text.right", "text.centre", "text.decimal"},
                                         valueOf(0, &TabStop::alignment), [=](int place) {
                                           set(&TabStop::alignment, text::TabAlignment(place));
                                         }));
  bind(tabStops + 3, text_values::Switch{valueOf(false, &TabStop::hasLeader),
                                         [=](bool on) { set(&TabStop::hasLeader, on); }});
}

void TextFormatDialog::refresh() {
  WVGDoc* const document = GetActiveVGDoc();
  enableItem(everything, document != nullptr);
  if (!document) return;
  const int stopCount = int(stops().size());
  stop_ = std::clamp(stop_, 0, std::max(0, stopCount - 1));
  for (const auto& [id, binding] : bindings_) binding.show();
  const CurrentText& now = currentText(*document);
  for (const int id : {indents, framePage}) enableItem(id, now.hasFramed || now.texts.empty());
  enableItem(pathPage, bool(now.fitted));
  for (const int id : {chosenStop, removeStop}) enableItem(id, stopCount > 0);
  enableItem(addStop, stopCount < text::Tabs::mostStops);
}

void TextFormatDialog::OnChange(UINT id) {
  if (const auto found = bindings_.find(int(id)); found != bindings_.end()) found->second.take();
  refresh();
}

void TextFormatDialog::OnOpen(UINT id) {
  bindings_.at(int(id)).fill();
}

void TextFormatDialog::OnOK() {
  for (const auto& [id, binding] : bindings_) {
    if (binding.fill) binding.take();
  }
  refresh();
}

void TextFormatDialog::OnAddStop() {
  constexpr std::int32_t apart = 200'000;
  const auto all = stops();
  stop_ = putStop(all, TabStop{.position = (all.empty() ? 0 : all.back().position) + apart});
  refresh();
}

void TextFormatDialog::OnRemoveStop() {
  auto all = stops();
  if (stop_ >= int(all.size())) return;
  all.erase(all.begin() + stop_);
  putStop(std::move(all), {});
  refresh();
}
