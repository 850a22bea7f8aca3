// What the text tool would write on at a place of the view.
#pragma once

#include "document/WNodeHandle.h"

class CZozivorView;
namespace document {
struct Node;
}

namespace tools {

/// The text under the pointer that can be edited; none beside texts.
WNodeHandle textAt(const CZozivorView& view, Point place);

/// Whether text can run along an object.
bool canCarryText(const document::Node& node);

struct TextTarget {
  enum class Kind { page, inside, along };

  Kind kind = Kind::page;
  WNodeHandle shape;
};

/// `inFrame`: the user wants paragraph text, which fills shapes wherever one points at them.
TextTarget textTargetAt(const CZozivorView& view, Point place, bool inFrame);

}  // namespace tools
