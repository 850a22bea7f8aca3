// Each value of the current text that the user can see and change, described once for the bars and
// for the dialog. They are those of the active drawing.
#pragma once

#include "base/Each.h"
#include "framework/Fields.h"
#include "panels/BoundFields.h"
#include "text/Attributes.h"

namespace text_values {

using framework::ChoiceField;
using framework::NumberField;
using Switch = panels::SwitchField;

/// Null without a drawing.
const TXT_Attributes* current();
/// Lets `set` change a copy of the current attributes, and applies these fields of it.
void change(text::Fields fields, const std::function<void(TXT_Attributes&)>& set);
/// The same for what is more than one value, and may differ in the rest: each paragraph, and each
/// frame, makes it of its own.
void changeEach(const Each<TXT_Attributes>& each);

/// The letters whose font a field shows and changes.
struct Letters {
  /// Null when there are none.
  std::function<const TXT_Attributes*()> attributes;
  std::function<void(const TXT_SetAttributes&)> apply;
  /// The first few, on one line.
  std::function<std::string()> words;
};
/// Those of the current text.
Letters currentLetters();
/// As long as it lives, all fields show and change these in the place of the current text.
class Instead {
 public:
  explicit Instead(Letters letters);
  ~Instead();
};
/// The same, but changes wait in `PendingText`.
Letters pendingLetters();

/// A list of texts by their names, of which `value` tells the place.
ChoiceField listOf(std::vector<TextId> names, std::function<std::optional<int>()> value,
                   std::function<void(int)> change);
/// As the rulers tell it.
NumberFormat lengthFormat(units::Range range);

// Characters
ChoiceField family(const Letters& letters = currentLetters());
ChoiceField size(const Letters& letters = currentLetters());
ChoiceField webSize(const Letters& letters = currentLetters());
ChoiceField style(const Letters& letters = currentLetters());
ChoiceField underline();
ChoiceField strikeout();
ChoiceField overline();
ChoiceField elevation();
ChoiceField capitals();
NumberField kerning();
NumberField horizontalShift();
NumberField verticalShift();
NumberField angle();

// Paragraphs
ChoiceField alignment();
ChoiceField direction();
NumberField characterSpacing();
NumberField wordSpacing();
NumberField lineSpacing();
NumberField spaceBefore();
NumberField spaceAfter();
NumberField firstIndent();
NumberField leftIndent();
NumberField rightIndent();
Switch hyphenation();

// What paragraphs of framed text begin with
Switch bullet();
ChoiceField bulletSign();
ChoiceField bulletFont();
/// 0 for that of the text.
NumberField bulletSize();
NumberField bulletShift();
NumberField bulletIndent();
Switch bulletHangs();
Switch dropCap();
NumberField dropCapLines();
NumberField dropCapDistance();
Switch dropCapHangs();

// Frames
NumberField columnCount();
NumberField gutter();
Switch equalColumns();
/// For all frames: it is a preference.
Switch frameFollowsColumns();
ChoiceField verticalAlignment();

// Text on a curve
ChoiceField sideOfPath();
ChoiceField placement();
ChoiceField orientation();
NumberField distanceFromPath();
NumberField offsetAlongPath();
Switch otherSide();

}  // namespace text_values
