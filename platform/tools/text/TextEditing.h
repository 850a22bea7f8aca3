// The state in which a text is edited in the drawing. The text tool calls it, and gets back what
// the text has no use for.
#pragma once

#include <memory>
#include <optional>

#include "document/WNodeHandle.h"
#include "tools/base/IDrawState.h"
#include "tools/text/TextHandles.h"

namespace document {
struct BegunText;
}

namespace tools {

/// Called with a request as the first parameter of SM_START.
constexpr GUID textEditingState = stateClass(0xE9);
constexpr int textEditingNumber = 101;
/// The same under another name, for those who look states up by their number.
constexpr GUID otherTextEditingState = stateClass(0xE8);
constexpr int otherTextEditingNumber = 100;

struct TextEditingRequest {
  WNodeHandle text;
  /// Of a text that was made for this, and is no step of the history yet.
  std::shared_ptr<document::BegunText> begun = {};
  /// Where the user has pressed the button to get here.
  std::optional<Point> pressed = {};
};

/// False when the text cannot be edited.
bool editText(const TextEditingRequest& request);
/// Letters that an effect bends do not stand where the lines of their text are: they are not edited
/// in the drawing.
bool isBent(WNodeHandle text);
/// The tool below goes on.
void endTextEditing();
/// Whether the button is pressed beside a text in which the user has written, which has ended that:
/// a click does no more.
bool isEndingByPress();

void registerTextEditing();

}  // namespace tools
