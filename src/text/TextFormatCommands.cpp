// Bold, alignment, bullets and the like, the size in steps, which letters are capitals, and the
// marks that are shown with texts.

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "application/text/TextMarks.h"
#include "application/text/TextPreferences.h"
#include "document/operations/text/TextLog.h"
#include "module/app/WVGApp.h"
#include "module/selection/text/TextAttributes.h"
#include "module/text/PendingText.h"
#include "module/text/TextCommands.h"
#include "module/text/TextFormatDialog.h"
#include "module/text/ZAdadTextCommands.h"
#include "text/Commands.h"
#include "tools/base/Creation.h"
#include "windows/dialogs/CDialog.h"

namespace {

constexpr UINT firstCase = 33627;

constexpr UINT formats[] = {33686, 33687, 33688, 33689, 33690, 33691, 33692, 33693,
                            33694, 33695, 33696, 33697, 33702, 33703, 33704, 33705,
                            33707, 33713, 33985, 33986, 33987, 33988};
/// Lists and numbers on the bar; their controls do the work.
constexpr UINT fields[] = {33680, 33682, 33684, 33698, 33717, 33989, 35634,
                           35636, 35638, 35640, 35642, 35644, 35646};
/// These concern paragraphs in a frame.
constexpr UINT ofFrames[] = {33702, 33703, 33704, 33705, 33985, 33986, 33987, 33988, 33989, 35636};
constexpr UINT ofWriting[] = {33707, 33713};

bool hasText(WVGDoc& document) {
  return !currentText(document).texts.empty();
}

void format(WVGDoc& document, UINT command) {
  TXT_SetAttributes change;
  if (HandleTXTCmd(int(command), PendingText::attributes(document), change)) {
    tools::report(PendingText::apply(document, change));
  }
}

void updateFormat(WVGDoc& document, CCmdUI& ui) {
  const CurrentText& now = currentText(document);
  if (std::ranges::count(ofFrames, ui.m_nID) > 0) {
    ui.Enable(now.hasFramed);
  } else if (std::ranges::count(ofWriting, ui.m_nID) > 0) {
    ui.Enable(hasText(document) && !now.fitted && !OnscreenText::of(document));
  } else {
    ui.Enable(meansText(document));
  }
  bool isChecked = false;
  if (HandleTXTUpdateUI(PendingText::attributes(document), int(ui.m_nID), isChecked)) {
    ui.SetCheck(isChecked && ui.isEnabled());
  }
}

void updateWithText(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(hasText(document));
}

void updateDialog(WVGDoc&, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(TextFormatDialog::shown() != nullptr);
}

// What is shown of texts

void toggleUnseen(WVGDoc&) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  preferences.SetDisplayNonPrintingChars(!preferences.GetDisplayNonPrintingChars());
  TextMarks::showAnew();
}

void updateUnseen(WVGDoc& document, CCmdUI& ui) {
  const bool areShown = textPreferences().GetDisplayNonPrintingChars();
  ui.Enable(areShown || meansText(document));
  ui.SetCheck(areShown);
}

void toggleFrames(WVGDoc&) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  preferences.SetShowTextFramesOption(!preferences.GetShowTextFramesOption());
  TextMarks::showAnew();
}

void updateFrames(WVGDoc&, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(textPreferences().GetShowTextFramesOption());
}

// The kind of new text

int toolOfKind(UINT command) {
  constexpr UINT freeText = 35978;
  return command == freeText ? freeTextTool : framedTextTool;
}

void chooseKind(WVGDoc&, UINT command) {
  g_pVGApp->GetAppPrefs().SetCurrentTextTool(toolOfKind(command));
  onscreenTextChanged().tell();
}

void updateKind(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(!hasText(document) && meansText(document));
  ui.SetCheck(ui.isEnabled() && textPreferences().GetCurrentTextTool() == toolOfKind(ui.m_nID));
}

// Sizes

void stepSize(WVGDoc& document, UINT command) {
  ZAdadTextCommands::instance().StepFontSize(document, command);
}

// Capitals

void changeCase(WVGDoc& document, UINT command) {
  const auto wanted = text::Case(command - firstCase);
  if (OnscreenText* edited = OnscreenText::of(document)) {
    edited->change([&](TEXT& text) { return text.ChangeCase(wanted); });
  } else {
    tools::report(LogTextChangeCase(document, wanted));
  }
}

class ChangeCaseDialog : public CDialog {
 public:
  ChangeCaseDialog() : CDialog(9131) {}
  UINT wanted = firstCase;

 protected:
  bool OnInitDialog() override {
    CheckRadioButton(first, last, first);
    return CDialog::OnInitDialog();
  }
  void OnOK() override {
    wanted = firstCase + UINT(GetCheckedRadioButton(first, last) - first);
    CDialog::OnOK();
  }

 private:
  /// The buttons, in the order of the commands.
  static constexpr int first = 100;
  static constexpr int last = 104;
};

void askCase(WVGDoc& document) {
  ChangeCaseDialog dialog;
  if (dialog.DoModal() == IDOK) changeCase(document, dialog.wanted);
}

// Letters that were moved or turned one by one

void putBack(WVGDoc& document, UINT command) {
  constexpr UINT straighten = 33624;
  TXT_SetAttributes change;
  change.set = {text::Field::verticalShift};
  if (command == straighten) {
    change.set = change.set | text::Fields{text::Field::horizontalShift, text::Field::angle};
  }
  tools::report(ApplyTextAttributes(document, change));
}

}  // namespace

void addTextFormatCommands(DocumentCommands& map) {
  for (const UINT command : formats) map.command(command, &format).update(command, &updateFormat);
  for (const UINT command : fields) map.update(command, &updateFormat);
  map.command(33620, [](WVGDoc&) { TextFormatDialog::toggle(); }).update(33620, &updateDialog);
  map.command(33673, &toggleUnseen).update(33673, &updateUnseen);
  map.command(33215, &toggleFrames).update(33215, &updateFrames);
  map.commands(35978, 35979, &chooseKind).updates(35978, 35979, &updateKind);
  map.commands(33655, 33658, &stepSize).updates(33655, 33658, &updateWithText);
  map.command(33626, &askCase).update(33626, &updateWithText);
  map.commands(firstCase, 33631, &changeCase).updates(firstCase, 33631, &updateWithText);
  map.commands(33623, 33624, &putBack).updates(33623, 33624, &updateWithText);
}
