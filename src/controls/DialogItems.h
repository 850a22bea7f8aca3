// What dialogs often do with their controls.
#pragma once

#include "windows/dialogs/CDialog.h"

/// 0 off, 1 on, 2 mixed; a box that is disabled says nothing and counts as mixed.
int GetDlgCheckState(const CDialog& dialog, int control);
/// Whether the user can tick the box to "mixed" too.
void SetDlgCheckboxThreeState(CDialog& dialog, int control, bool on);
/// Disabling a control that has the keyboard gives that to another one; with -1 it stays.
void EnableDlgItemKeepFocus(CDialog& dialog, int control, bool on, int focusTo = -1);
