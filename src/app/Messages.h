// How the program speaks to the user. Every message passes AppMessageBox, AfxMessageBox too: so no
// macro is held up by a box that nobody is there to answer.
//
// A failure that ends the work in hand is thrown, not shown here: the loop of messages tells the
// user (app/Troubles.h), and after a fault of the program itself it saves copies of all drawings
// first.
#pragma once

#include "application/CZozivorApp.h"

class WVGDoc;

/// On the turn of macros nothing is shown, and the answer is the safe one: No or Cancel, unless
/// `unasked` names another.
int AppMessageBox(MessageToUser message, int unasked = 0);

void ShowWarningText(const std::string& text);
void ShowWarningById(TextId text);
/// With a sign of warning, unless the type has another one.
int ShowMessageWithCaption(UINT type, const std::string& caption, const std::string& text,
                           int helpId = 0);
/// A warning that the user may switch off for the future. True for OK.
bool RunWarningDialog(const std::string& caption, const std::string& text, bool& notAgain,
                      bool showsCancel);
/// Asks how much of its formats an imported or pasted text shall keep. True for OK.
bool RunImportPasteTextWarning(const std::string& text, bool& notAgain, TXTFormatAmt& kept);
