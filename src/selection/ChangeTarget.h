// For whom the user sets something that waits until he applies it: it does not go to others.
#pragma once

#include <optional>

#include "document/Selection.h"
#include "text/Story.h"

class WVGDoc;

struct ChangeTarget {
  const WVGDoc* document = nullptr;
  /// With nothing selected it is for the page, or for what is drawn next.
  document::NodeId page = document::noNode;
  document::Selection selection;
  /// Those that he has marked, or his caret, while he edits a text.
  std::optional<text::Range> letters;

  /// In the drawing that he has in front of him.
  static ChangeTarget now();
  friend bool operator==(const ChangeTarget&, const ChangeTarget&) = default;
};
