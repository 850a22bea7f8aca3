// Bold, alignment, bullets and the like, the size in steps, and which letters are capitals.

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "document/TUSR.h"
#include "document/operations/text/TextLog.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/text/TextAttributes.h"
#include "text/Commands.h"
#include "text/Sizes.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/dialogs/CDialog.h"

namespace {

constexpr UINT firstCase = 33627;
constexpr int textTool = 7;

constexpr UINT formats[] = {33686, 33687, 33688, 33689, 33690, 33691, 33692, 33693, 33694,
                            33695, 33696, 33697, 33699, 33700, 33701, 33702, 33703, 33704,
                            33705, 33706, 33707, 33713, 33985, 33986, 33987, 33988};
/// These concern paragraphs in a frame.
constexpr UINT ofFrames[] = {33702, 33703, 33704, 33705, 33985, 33986, 33987, 33988};
constexpr UINT ofWriting[] = {33707, 33713};

bool hasText(const WVGDoc& document) {
  return OnscreenText::of(document) || !selectedTexts(document).empty();
}

bool isFramed(const document::Version&, const document::Node& node) {
  return node.pathType == document::PathType::paragraphText;
}

void format(WVGDoc& document, UINT command) {
  TXT_SetAttributes change;
  if (HandleTXTCmd(int(command), GetCurrentTextAttributes(document), change)) {
    tools::report(ApplyTextAttributes(document, change));
  }
}

void updateFormat(WVGDoc& document, CCmdUI& ui) {
  const bool isForFrames = std::ranges::count(ofFrames, ui.m_nID) > 0;
  const bool isForWriting = std::ranges::count(ofWriting, ui.m_nID) > 0;
  const bool isTextTool = SMGetBaseStateID(SMGetActiveStateMachine()) == textTool;
  ui.Enable(isForFrames    ? selection::any(document, isFramed)
            : isForWriting ? hasText(document) && !OnscreenText::of(document)
                           : hasText(document) || isTextTool);
  bool isChecked = false;
  if (ui.isEnabled() &&
      HandleTXTUpdateUI(GetCurrentTextAttributes(document), int(ui.m_nID), isChecked)) {
    ui.SetCheck(isChecked);
  }
}

void updateWithText(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(hasText(document));
}

// Sizes

std::int32_t nextSize(std::int32_t size, UINT command, std::int32_t step) {
  switch (command) {
    case 33655:
      return text::steppedSize(size, step);
    case 33657:
      return text::steppedSize(size, -step);
    default:
      return text::nextListedSize(size, command == 33656);
  }
}

/// Texts that don't change, clones among them, are passed over.
void stepSize(WVGDoc& document, UINT command) {
  const std::int32_t step = toUnit(unitsPerInch / 72.0);
  const auto next = [&](std::int32_t size) { return nextSize(size, command, step); };
  if (OnscreenText* edited = OnscreenText::of(document)) {
    edited->change([&](TEXT& text) { return text.ChangeSizes(next); });
    return;
  }
  CTransactionMgr& history = *document.GetTransactionMgr();
  history.StartGroup();
  for (const WNodeHandle& each : selectedTexts(document)) {
    const auto record = TUSRCreateUndoRecord(each);
    TEXT& text = *TUSRGetTextStreamPtr(each);
    text.BeginEdit(TEXT::EditState::byProgram);
    text.SelectAll();
    if (text.ChangeSizes(next) && record) tools::report(LogTextEdit(*record));
    text.EndEdit();
  }
  history.EndGroup();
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
  map.commands(33655, 33658, &stepSize).updates(33655, 33658, &updateWithText);
  map.command(33626, &askCase).update(33626, &updateWithText);
  map.commands(firstCase, 33631, &changeCase).updates(firstCase, 33631, &updateWithText);
  map.commands(33623, 33624, &putBack).updates(33623, 33624, &updateWithText);
}
