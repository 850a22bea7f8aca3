// Lengths in the look of a text. A text keeps them in its own measures, which are not those of the
// page once it was enlarged; people see and type them as they are on the page.
#pragma once

#include "document/Node.h"
#include "document/WNodeHandle.h"
#include "text/Attributes.h"

namespace document {

/// What a text has, as it is seen on the page.
TXT_Attributes measuredOnPage(TXT_Attributes own, const Node& text);
text::ParagraphFormat measuredOnPage(text::ParagraphFormat own, const Node& text);
text::Columns measuredOnPage(text::Columns own, const Node& text);
/// Without a text it stays as it is.
TXT_Attributes measuredOnPage(TXT_Attributes own, WNodeHandle text);

/// What a text has to keep, to be seen so on the page.
TXT_Attributes measuredInText(TXT_Attributes seen, const Node& text);
text::ParagraphFormat measuredInText(text::ParagraphFormat seen, const Node& text);
text::Columns measuredInText(text::Columns seen, const Node& text);
TXT_Attributes measuredInText(TXT_Attributes seen, WNodeHandle text);

}  // namespace document
