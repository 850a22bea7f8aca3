// What the user can do next, with the tool in use and what is selected.
#pragma once

#include <string>

class WVGDoc;
class WVGView;

/// Sorts the selection for the topics of hints; 0 for none that has a topic of its own.
int GetSelectionHintKind(const WVGDoc* document);

/// "New rectangle on layer Parts"; empty for tools that draw nothing.
std::string newObjectHint(WVGView& view);
/// "Drag to draw a rectangle. Ctrl: square"
std::string toolPrompt(WVGView& view);
