// What dialogs often do with their controls, and dialogs that need no class of their own.
#pragma once

#include "windows/dialogs/CDialog.h"

/// Opens a dialog and waits for its end; the answer is that of CDialog::DoModal. `procedure` sees
/// every message first. Without an answer the dialog does the usual: so it shows what it holds
/// at WM_INITDIALOG, and reads its controls when OK is pressed.
using DialogProcedure = std::function<std::optional<LRESULT>(CDialog& dialog, const MSG& message)>;
int RunModalDialogBox(CWnd* parent, DialogProcedure procedure, int templateId);
/// For its procedure. Buttons also send their command when they get or lose the focus.
bool isPressed(int button, const MSG& message);

/// 0 off, 1 on, 2 mixed; a box that is disabled says nothing and counts as mixed.
int GetDlgCheckState(const CDialog& dialog, int control);
/// Whether the user can tick the box to "mixed" too.
void SetDlgCheckboxThreeState(CDialog& dialog, int control, bool on);
/// Disabling a control that has the keyboard gives that to another one; with -1 it stays.
void EnableDlgItemKeepFocus(CDialog& dialog, int control, bool on, int focusTo = -1);
