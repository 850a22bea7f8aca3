// Stretches of text on the clipboard: with all their formats for this program, as plain text for
// others.
#pragma once

#include "application/CZozivorApp.h"
#include "document/TEXT.h"

class COleDataObject;
class COleDataSource;

/// For the clipboard or a drag.
COleDataSource offerText(const text::Fragment& fragment);
/// As they were copied from a text of this program; nothing where they come from another one.
std::optional<text::Fragment> ownWordsIn(const COleDataObject& data);
bool holdsText(const COleDataObject& data);
/// Puts it in place of the selection. False when it is no text, or too long.
bool insertText(TEXT& text, const COleDataObject& data, TXTFormatAmt kept = TXTFormatAmt::all);

void copyText(const text::Fragment& fragment);

bool isTextOnClipboard();
/// Puts what is there in place of the selection. False when it is no text, or too long.
bool pasteText(TEXT& text, TXTFormatAmt kept);
/// For a text of another program with formats the user may choose what it keeps. Nothing when he
/// gives it up.
std::optional<TXTFormatAmt> chooseKeptFormats();
/// The same for a text with formats that comes from a file.
std::optional<TXTFormatAmt> askForKeptFormats();
/// In place of the selection.
bool insertFormatted(TEXT& text, text::Fragment fragment, TXTFormatAmt kept);
