// Flowing texts of other programs as paragraph text, and back.
#pragma once

#include "document/Draft.h"
#include "document/NewTexts.h"
#include "filters/Filter.h"
#include "filters/foreign/Port.h"
#include "text/Story.h"

namespace filters {

std::shared_ptr<const text::Story> storyOf(const foreign::Flow& flow);
/// The text as it is in plain type and alignment; without tabulators and the like.
foreign::Flow flowOf(const text::Story& story);

/// The text without what it shall not keep.
foreign::Flow with(KeptLook look, foreign::Flow flow);

/// Puts the text on a page. Where it goes on, pages like that one follow.
std::vector<Table> addFlow(document::Drawing& drawing, document::NodeId page,
                           const foreign::Flow& flow);

/// A drawing that holds nothing else, on pages like this one. `edges` are those of the cells in
/// paragraphs that are rows of a table.
Drawing drawingOf(const std::shared_ptr<const text::Story>& story, const document::TextPage& like,
                  const std::vector<std::vector<double>>& edges = {});
/// The same of a text that has been read: in place of those that its file says it fills pages like
/// this one.
void flowOnto(const document::TextPage& like, Drawing& text);

}  // namespace filters
