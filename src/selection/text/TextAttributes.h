// The look of the text that the user means: the one being edited, or all that is selected. Bars,
// dialogs and commands read and change it here. Sizes are those that the letters have on the page,
// however their object was stretched.
#pragma once

#include <functional>

#include "document/TEXT.h"
#include "module/docview/WVGDoc.h"

/// What the user's changes go to.
struct CurrentText {
  /// What it has in common; the members that differ are not set. Without any text, what new text
  /// gets.
  TXT_Attributes attributes;
  /// The one that is edited, or the selected ones, the one selected last first.
  document::Nodes texts;
  bool hasFramed = false;
  /// The first that runs along a curve.
  WNodeHandle fitted;
};

/// Worked out once after each change, however many controls ask; good until the next change.
const CurrentText& currentText(WVGDoc& document);
inline const TXT_Attributes& GetCurrentTextAttributes(WVGDoc& document) {
  return currentText(document).attributes;
}

/// Attributes of a text as the user sees them.
TXT_Attributes asShown(TXT_Attributes attributes, WNodeHandle frame);
/// What a text can take of a change, in its own measures.
TXT_SetAttributes suitedTo(WNodeHandle frame, TXT_SetAttributes change);

/// There is a current text, or the text tool is about to make one.
bool meansText(WVGDoc& document);
/// The words that show the user fonts: the selected ones, else those from the start of the caret's
/// line on. Empty without a text.
std::string GetFontSample(WVGDoc& document);
std::string GetFontSample(const TEXT& text);

/// Makes one step. Without any text, new text will look so.
Result ApplyTextAttributes(WVGDoc& document, const TXT_SetAttributes& change);
/// Of the current paragraphs.
Result SetTextDirection(WVGDoc& document, bool isRightToLeft);
/// Each letter gets the size that `next` makes of its own. Clones are passed over.
Result StepFontSize(WVGDoc& document, const std::function<std::int32_t(std::int32_t)>& next);
/// Of all current texts that run along a curve.
Result changeFit(WVGDoc& document, const std::function<void(FITTEXTDATA&)>& change);
