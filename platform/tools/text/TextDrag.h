// What the mouse drags of a text: a handle, an edge of a frame or of a column, or selected words.
// It shows what a release would do for as long as it lives, and changes nothing before.
#pragma once

#include <functional>
#include <memory>

#include "base/Result.h"
#include "document/TextEdges.h"
#include "tools/base/DragTool.h"
#include "tools/text/TextHandles.h"

class OnscreenText;
class TEXT;

namespace tools {

class TextDrag {
 public:
  virtual ~TextDrag() = default;

  /// False when the drag has ended by that.
  virtual bool move(const Pointer& to) = 0;
  /// Makes one step.
  virtual Result drop(const Pointer& to) = 0;
};

/// What a frame shows, as outlines in its own coordinates; empty for long texts, or where the user
/// wants to see boxes alone.
geometry::Path lettersOf(const text::Layout& layout, int frame);

std::unique_ptr<TextDrag> dragOfHandle(CZozivorView& view, const TextHandle& handle, Point from);
std::unique_ptr<TextDrag> dragOfEdge(CZozivorView& view, WNodeHandle frame, document::TextEdge edge,
                                     Point from);
/// To another place of a text, onto the page, or out of the view. Control leaves the original.
std::unique_ptr<TextDrag> dragOfWords(CZozivorView& view, OnscreenText& edited);
/// Puts free text on the page, as one step, with the words that `insert` gives it.
bool dropOnPage(CZozivorView& view, Point place, const std::function<bool(TEXT&)>& insert);
/// Whether such words have left their view.
bool areWordsOutside();
/// Where they come back into their text. False when that is another one.
bool dropInOwnText(const TEXT* text, int position, bool leavesOriginal);

}  // namespace tools
