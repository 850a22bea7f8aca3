// What the text tool would write on at a place of the view.
#pragma once

#include "document/WNodeHandle.h"
#include "text/Frame.h"
#include "tools/base/DragTool.h"

class CZozivorDoc;
class CZozivorView;
namespace document {
struct Node;
}

namespace tools {

/// Whether text can run along an object.
bool canCarryText(const document::Node& node);

/// Lines of framed text need a path with two ends.
bool canRunAlong(WNodeHandle text, WNodeHandle path);

/// How a text runs along the object that it gets next: where it stood along the last one means
/// nothing there.
FITTEXTDATA fitFor(WNodeHandle text, WNodeHandle path);
/// Lines are drawn either way, but words on them are to be read: on an open one they come to the
/// side where they don't stand on their head. That is told by the place at which they begin, or by
/// the middle of words so wide; those that are still to be written may fill the line.
FITTEXTDATA fitToRead(FITTEXTDATA fit, const geometry::Path& line, const Matrix& toPage,
                      std::optional<RealPoint> place = {}, double width = HUGE_VAL);

struct TextTarget {
  enum class Kind { page, inside, along };

  Kind kind = Kind::page;
  WNodeHandle shape;
  /// How far from its place on its page it is seen: not at all unless it lies on the facing page.
  Point aside = {};
};

/// `inFrame`: the user wants paragraph text, which fills shapes wherever one points at them.
TextTarget textTargetAt(const CZozivorView& view, Point place, bool inFrame);

/// What fills an object, whatever else lies on it: that is the shape, or the page if it can't hold
/// text.
TextTarget textTargetIn(const CZozivorDoc& document, const document::Node& object);

/// The key that asks for framed text.
bool IsParagraphTextModifierDown(const Pointer& at);
/// What a click with the text tool would write on.
TextTarget DetectTextTarget(const CZozivorView& view, const Pointer& at);
Cursor GetTextToolCursor(const CZozivorView& view, const Pointer& at);
/// Where there is nothing to write on but the page.
Cursor cursorOfTextTool();
Cursor cursorInText(WNodeHandle frame);

}  // namespace tools
