/*
 * Runs a real layer properties dialog to check the helpers that drive dialogs and their check
 * boxes. In the first test a simulated user presses OK twice while a procedure looks at the
 * messages ahead of the dialog. The second works on a modeless dialog and follows focus and check
 * state as controls are disabled or switched between two and three states.
 */
#include "module/controls/DialogItems.h"

#include <gtest/gtest.h>

#include "document/DocumentData.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "names/dialogs/LayerProperties.h"
#include "src/states/Hand.h"
#include "windows/controls/CButton.h"

using enum dialogs::LayerProperties::Control;

TEST(DialogItems, AProcedureSeesMessagesFirstAndLeavesTheUsualToTheDialog) {
  RunningProgram program;
  User user(program.frame());
  int begun = 0;
  const auto procedure = [&](CDialog& dialog, const MSG& message) -> std::optional<LRESULT> {
    begun += message.message == WM_INITDIALOG;
    const bool isOk = message.message == WM_COMMAND && message.wParam.low() == IDOK;
    // An empty result passes the message on to the dialog. The check box serves as memory: the
    // first OK finds it clear, ticks it and is swallowed, the second finds it ticked and closes
    // the dialog.
    if (!isOk || dialog.IsDlgButtonChecked(visible)) return {};
    dialog.CheckDlgButton(visible, BST_CHECKED);
    return 0;  // it stays open
  };
  // Has to be set up beforehand, because the modal call below returns only once the dialog is
  // closed.
  user.inDialog([](CDialog& dialog) {
    dialog.SendMessage(WM_COMMAND, IDOK);
    EXPECT_TRUE(dialog);
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  EXPECT_EQ(RunModalDialogBox(&program.frame(), procedure, dialogs::layerProperties), IDOK);
  EXPECT_EQ(begun, 1);
  // No dialog template has this number, so creation fails and the result is -1 rather than a
  // button id.
  EXPECT_EQ(RunModalDialogBox(&program.frame(), procedure, 1'000'000), -1);
}

TEST(DialogItems, ControlsThatAreOffKeepNeitherAnswerNorKeyboard) {
  RunningProgram program;
  CDialog dialog(dialogs::layerProperties, &program.frame());
  ASSERT_TRUE(dialog.Create(dialogs::layerProperties, &program.frame()));
  test_input::awaitFocus();
  dialog.CheckDlgButton(visible, BST_CHECKED);
  EXPECT_EQ(GetDlgCheckState(dialog, visible), BST_CHECKED);
  dialog.GetDlgItem(visible)->SetFocus();
  program.settle();
  // Without the focus on the box to begin with, the check that it moves to master would prove
  // nothing.
  ASSERT_EQ(CWnd::GetFocus(), dialog.GetDlgItem(visible));
  EnableDlgItemKeepFocus(dialog, visible, false, master);
  // The box was ticked above, but once disabled it gives no answer and reads as mixed.
  EXPECT_EQ(GetDlgCheckState(dialog, visible), BST_INDETERMINATE);
  EXPECT_EQ(CWnd::GetFocus(), dialog.GetDlgItem(master));

  // Mixed is left by a click, and comes back only where it means something.
  auto& box = *dialog.GetDlgItem<CButton>(printable);
  for (const bool canBeMixed : {false, true}) {
    dialog.CheckDlgButton(printable, BST_INDETERMINATE);
    SetDlgCheckboxThreeState(dialog, printable, canBeMixed);
    bool isMixedAgain = false;
    // Three clicks take a three-state box from mixed through clear and ticked back to mixed; a
    // two-state box just alternates.
    for (int i = 0; i < 3; ++i) {
      box.Click();
      isMixedAgain |= box.GetCheck() == BST_INDETERMINATE;
    }
    EXPECT_EQ(isMixedAgain, canBeMixed);
  }
}
