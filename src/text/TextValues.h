// Each value of the current text that the user can see and change, described once for the bars and
// for the dialog. They are those of the active drawing.
#pragma once

#include "framework/Fields.h"
#include "text/Attributes.h"

namespace text_values {

using framework::ChoiceField;
using framework::NumberField;

/// Null without a drawing.
const TXT_Attributes* current();
/// Lets `set` change a copy of the current attributes, and applies these fields of it.
void change(text::Fields fields, const std::function<void(TXT_Attributes&)>& set);

/// Something that is on or off; neither where the texts differ.
struct Switch {
  std::function<std::optional<bool>()> value;
  std::function<void(bool)> change;
};

/// A list of texts by their names, of which `value` tells the place.
ChoiceField listOf(std::vector<const char*> names, std::function<std::optional<int>()> value,
                   std::function<void(int)> change);
/// In the unit of the rulers.
NumberFormat lengthFormat(units::Range range);

// Characters
ChoiceField family();
ChoiceField size();
ChoiceField webSize();
ChoiceField style();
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

// Frames
NumberField columnCount();
NumberField gutter();
Switch equalColumns();
ChoiceField verticalAlignment();

// Text on a curve
ChoiceField sideOfPath();
ChoiceField placement();
ChoiceField orientation();
NumberField distanceFromPath();
NumberField offsetAlongPath();
Switch otherSide();

}  // namespace text_values
