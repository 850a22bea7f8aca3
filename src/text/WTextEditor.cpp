/*
 * Keeps an edit box and a text of the drawing in step, in both directions. What the user types
 * reaches the text through OnWords, which replaces only the changed part; what other commands do
 * to the text comes back through follow, which a timer calls by way of refresh. `words_` and
 * `chosen_` hold the state on which both sides last agreed, and a difference from them shows which
 * side has moved. Before anything reads or changes the look, selected() carries the selection of
 * the box over to the text.
 */
#include "module/text/WTextEditor.h"

#include <algorithm>

#include "base/Text.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/Opening.h"
#include "module/selection/text/TextAttributes.h"
#include "module/text/TextValues.h"
#include "names/commands.h"
#include "names/dialogs/EditText.h"
#include "text/Commands.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"

namespace {

using dialogs::EditText::words;
// In milliseconds. Changes from outside are found by asking this often, not by being told.
constexpr int refreshTime = 200;
// Bold, italic and underline, then font, size and style.
constexpr int firstButton = dialogs::EditText::bold;
constexpr int firstList = dialogs::EditText::family;
constexpr int lastList = dialogs::EditText::style;
/// What the buttons on the right start.
constexpr std::pair<int, UINT> writingTools[] = {{dialogs::EditText::find, cmd::findText},
                                                 {dialogs::EditText::replace, cmd::replaceText},
                                                 {dialogs::EditText::spelling, cmd::checkSpelling},
                                                 {dialogs::EditText::thesaurus, cmd::replaceWord},
                                                 {dialogs::EditText::options, cmd::textOptions}};

/// How many characters stand before a place that counts UTF-16 units.
int positionOf(std::u32string_view text, int units) {
  // A place inside a surrogate pair counts as behind it: with an "a" and then a character above
  // 0xFFFF, 2 units and 3 units both give position 2.
  int position = 0;
  for (const char32_t character : text) {
    if (units <= 0) break;
    units -= character > 0xFFFF ? 2 : 1;
    ++position;
  }
  return position;
}

// The way back from positionOf: for the same two characters, position 2 gives 1 + 2 = 3 units.
int unitsBefore(std::u32string_view text, int position) {
  int units = 0;
  for (const char32_t character : text.substr(0, std::size_t(position)))
    units += character > 0xFFFF ? 2 : 1;
  return units;
}

}  // namespace

WTextEditor::WTextEditor(TEXT& text) : WTrackingDlg(dialogs::editText), text_(text) {}

const MessageMap& WTextEditor::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<WTextEditor> map(WTrackingDlg::GetMessageMap());
    map.control(EN_CHANGE, words, &WTextEditor::OnWords).message(WM_TIMER, &WTextEditor::refresh);
    panels::BoundFields::listen(map, firstButton, lastList, &WTextEditor::OnChange,
                                &WTextEditor::OnOpen);
    for (const auto& [button, command] : writingTools)
      map.command(UINT(button), &WTextEditor::OnTool);
    return map;
  }();
  return map;
}

CEdit& WTextEditor::box() const {
  return *GetDlgItem<CEdit>(words);
}

bool WTextEditor::OnInitDialog() {
  const std::string now = text_.story()->text();
  // Set before the box is filled, so that OnWords finds no difference if the box reports this as a
  // change.
  words_ = toUtf32(now);
  box().SetWindowText(now);
  files_.Register(box());

  const text_values::Letters letters{
      .attributes =
          [this] {
            // Each call overwrites `look_`, so what the returned pointer shows lasts only until
            // the next call.
            look_ = asShown(selected().GetSelectionAttributes(), text_.FirstFrame());
            return &look_;
          },
      .apply =
          [this](const TXT_SetAttributes& change) {
            selected().ApplyAttributes(suitedTo(text_.FirstFrame(), change));
          },
      .words = [this] { return GetFontSample(selected()); }};
  for (int id = firstButton; id < firstList; ++id) {
    // Needs the commands from cmd::bold on to be numbered in the same order as the buttons.
    const int command = cmd::bold + id - firstButton;
    GetDlgItem<CButton>(id)->SetIcon(framework::Commands::all().find(UINT(command))->icon);
    // Copies `letters`, which is gone when OnInitDialog returns, while the fields live as long as
    // the window.
    const auto isOn = [=] {
      bool isChecked = false;
      return HandleTXTUpdateUI(*letters.attributes(), command, isChecked) && isChecked;
    };
    fields_.bind(
        id, panels::SwitchField{isOn, [=, this](bool) { selected().RunEditCommand(command); }});
  }
  fields_.bindFrom(firstList, family(letters), size(letters), style(letters));
  for (const auto& [button, command] : writingTools) {
    const framework::Command& row = *framework::Commands::all().find(command);
    GetDlgItem<CButton>(button)->SetIcon(row.icon);
    GetDlgItem(button)->SetToolTip(row.caption);
  }
  refresh();
  SetTimer(1, refreshTime);
  WTrackingDlg::OnInitDialog();
  box().SetFocus();
  // False tells the system that the focus is already set and must stay in the box.
  return false;
}

void WTextEditor::refresh() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  const bool showsAny = preferences.GetDisplayNonPrintingChars();
  box().ShowMarks(showsAny && (preferences.GetDisplayTabs() || preferences.GetDisplaySpaces()),
                  showsAny && preferences.GetDisplayHardReturns());
  // Must come before the fields are shown: they read the look through selected(), which would put
  // the old selection of the box over one that a tool has just made in the text.
  follow();
  fields_.show();
}

void WTextEditor::follow() {
  const text::Range now = text_.GetSelection();
  const std::string words = text_.story()->text();
  const bool isChanged = toUtf32(words) != words_;
  // A caret that the user moves in the box does not count here, since `chosen_` still equals the
  // selection of the text. Only a selection made elsewhere passes.
  if (!isChanged && now == chosen_) return;
  if (isChanged) {
    words_ = toUtf32(words);
    box().SetWindowText(words);
  }
  chosen_ = now;
  box().SetSel({unitsBefore(words_, now.begin), unitsBefore(words_, now.end)});
}

bool WTextEditor::PreTranslateMessage(MSG& message) {
  using namespace dialogs::EditText;
  constexpr std::pair<int, int> buttons[] = {{'B', bold}, {'I', italic},  {'U', underline},
                                             {'F', find}, {'H', replace}, {VK_F1 + 6, spelling}};
  const int key = message.message == WM_KEYDOWN ? int(message.wParam.number()) : 0;
  const auto button = std::ranges::find(buttons, key, &std::pair<int, int>::first);
  // Letters need Ctrl and F7 needs it up: for B with Ctrl this compares true with false and goes
  // on to the click, for F7 with Ctrl true with true and passes the key on.
  if (button == std::end(buttons) || isKeyDown(VK_CONTROL) == (key == VK_F1 + 6))
    return WTrackingDlg::PreTranslateMessage(message);
  GetDlgItem<CButton>(button->second)->Click();
  return true;
}

void WTextEditor::OnTool(UINT id) {
  // Called for its effect: the tool has to start from the letters that are selected in the box.
  selected();
  const auto tool = std::ranges::find(writingTools, int(id), &std::pair<int, UINT>::first);
  AfxGetMainWnd()->SendMessage(WM_COMMAND, tool->second);
  refresh();
}

void WTextEditor::select(text::Range range) {
  // Noted here so that follow does not take the window's own choice for one from outside.
  chosen_ = range;
  // A look that was chosen for what is typed next lasts as long as the caret stays.
  if (range != text_.GetSelection()) text_.Select(range);
}

TEXT& WTextEditor::selected() {
  const TextRange chosen = box().GetSel();
  select({positionOf(words_, chosen.start), positionOf(words_, chosen.end)});
  return text_;
}

void WTextEditor::OnWords() {
  const std::u32string now = toUtf32(box().GetWindowText());
  if (now == words_) return;
  // Only what has changed, so that all other letters keep their look.
  const auto [old, fresh] = std::ranges::mismatch(words_, now);
  const int begin = int(old - words_.begin());
  std::size_t same = 0;
  // The equal end may not reach into the equal beginning. From "aa" to "a", `begin` is 1 and the
  // limit 0, so {1, 2} is replaced by nothing. From "cat" to "cart", `begin` is 2 and `same` 1, so
  // "r" goes in at {2, 2}.
  while (same < std::min(words_.size(), now.size()) - begin &&
         words_[words_.size() - 1 - same] == now[now.size() - 1 - same]) {
    ++same;
  }
  select({begin, int(words_.size() - same)});
  text_.ReplaceSelection(toUtf8(std::u32string_view(now).substr(begin, now.size() - same - begin)));
  words_ = now;
  if (text_.story()->length() == int(now.size())) return;
  // The text has not taken all characters, such as control codes: the box must count as it does.
  const int caret = box().GetSel().end - (int(now.size()) - text_.story()->length());
  words_ = toUtf32(text_.story()->text());
  box().SetWindowText(text_.story()->text());
  box().SetSel({caret, caret});
}

void WTextEditor::OnChange(UINT id) {
  tools::report(fields_.take(int(id)));
  refresh();
  // Only the buttons give the focus back; in a list the user may go on choosing.
  if (id < firstList) box().SetFocus();
}

void WTextEditor::OnOK() {
  const CWnd* const focus = GetFocus();
  if (!focus || focus->GetDlgCtrlID() < firstList || focus->GetDlgCtrlID() > lastList) {
    return WTrackingDlg::OnOK();
  }
  tools::report(fields_.takeTyped());
  box().SetFocus();
}

bool WTextEditor::FileTarget::takes(const COleDataObject& data) const {
  return data.IsDataAvailable(formats::files);
}

unsigned WTextEditor::FileTarget::OnDragOver(CWnd&, const COleDataObject&, UINT, PixelPoint) {
  return DROPEFFECT_COPY;
}

bool WTextEditor::FileTarget::OnDrop(CWnd& box, const COleDataObject& data, unsigned, PixelPoint) {
  for (const std::string& file : data.files()) {
    const std::optional<filters::Drawing> read = readOrTell(file);
    if (!read) return false;
    // The words go into the box alone and reach the text as typed ones do. When a later file
    // cannot be read, those of the earlier files stay.
    for (const document::Node* const text : everyText(read->content.version))
      static_cast<CEdit&>(box).ReplaceSel(text->details->story->text());
  }
  return true;
}
