// The look that a style gives to an object or a text, and what they have of their own beside it.
#pragma once

#include "document/Draft.h"
#include "styles/WStyle.h"
#include "text/Story.h"

namespace document {

/// The kind of style that an object follows.
styles::Kind styleKindOf(const Node& object);
/// The style that an object follows, or that all paragraphs of a text do; never null.
WStylePtr styleOf(const Version& version, const Node& object);
/// The same for a text that looks so.
WStylePtr styleOf(const Version& version, const Node& text, const TXT_Attributes& look);

/// What an object takes over of a style. A text does in its own measures: its letters look as large
/// as the style says. The name of the style stands in it where the object can follow it.
TXT_Attributes lookFrom(const WStyle& style, const Node& object);
/// The same of a text that was enlarged with it: its lengths have grown, but for the size of its
/// letters, which is its own from then on.
TXT_Attributes lookGrownFrom(const WStyle& style, const Node& text);
/// What it takes over of a look that is told as styles keep theirs.
TXT_Attributes lookFrom(TXT_Attributes look, const Node& object);
/// What an object, or all letters of a text in its frame, have in common.
TXT_Attributes lookOf(const Node& object);
/// The same for some letters.
TXT_Attributes lookOf(const Node& text, text::Range letters);
/// The same as a style keeps it.
TXT_Attributes styleFrom(const Node& object);
TXT_Attributes styleFrom(const Node& text, TXT_Attributes look);
/// The pen of a style for a line or an area: there it looks as the style says.
fills::OutlinePtr penFor(const Node& object, const fills::OutlinePtr& ofStyle);
/// Whether it has that pen, or has it from before it was enlarged, and the line with it.
bool hasPen(const Node& object, const fills::OutlinePtr& ofStyle);
/// Whether something of it is not as the style says.
bool departsFrom(const WStyle& style, const Node& object, const TXT_Attributes& look);

}  // namespace document
