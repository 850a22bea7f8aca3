// Places of a drawing that the user has given a name, to come back to. They are saved with it.
#pragma once

#include <string>
#include <vector>

#include "base/Geometry.h"
#include "document/NodeTypes.h"

class WPrefsDoc;

namespace document {

struct SavedView {
  std::string name;
  /// The page may have been deleted since; with undo it comes back.
  NodeId page = noNode;
  Rect area;
  /// How large the drawing was shown.
  double percent = 100;
  bool restoresPage = true;
  bool restoresArea = true;

  friend bool operator==(const SavedView&, const SavedView&) = default;
};

std::vector<SavedView> savedViewsOf(const WPrefsDoc& preferences);
void setSavedViews(WPrefsDoc& preferences, const std::vector<SavedView>& views);

}  // namespace document
