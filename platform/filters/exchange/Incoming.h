// Takes a drawing that was read from a file over into one that is open.
#pragma once

#include <string>
#include <vector>

#include "base/Result.h"
#include "document/Draft.h"

namespace filters {

struct Incoming {
  document::Version drawing;
  /// Some of its pages, at least one. The first comes onto the active page; the others become new
  /// pages behind that one, as they are.
  std::vector<document::NodeId> pages;
  /// Objects that lie on several layers come onto layers of the same names. Otherwise they become
  /// one group on the active layer, and what was hidden stays away.
  bool keepsLayers = true;
  /// Of that group.
  std::string name = {};
  /// Lines grow and shrink with their objects, on the way to their place too.
  bool scalesOutlines = false;
  /// Objects come so many times as large as they are in the drawing; their lines stay as wide.
  double scale = 1;
  /// Its lines are edges of bodies, seen in the projection of the drawing into which they come.
  bool showsBodies = false;
  /// Each group that holds no other one is a body, in whichever projection it is seen.
  bool isModel = false;

  /// The room that the objects of the first page take; empty when none are seen.
  Rect box() const;
  /// Whether objects stay away because their layer is hidden.
  bool losesHiddenObjects() const;
  /// `toPlace` moves the objects of the first page. Answers those. Fails where nothing can be put.
  Outcome<std::vector<document::NodeId>> putInto(document::Draft& draft,
                                                 const Matrix& toPlace) const;
};

}  // namespace filters
