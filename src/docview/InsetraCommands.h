// Which object can hold others, and how they get there: for whoever lets the user, a macro or the
// tree of objects choose one.
#pragma once

#include "document/CTransactionMgr.h"

class WVGDoc;

struct PlaceInsideTarget {
  enum class Answer { accepted = 1, refused = -1, fullGroup = -2, noCandidate = -3 };

  Answer answer = Answer::noCandidate;
  /// Not always the object that was clicked: effects hold nothing, what they are made from does.
  WNodeHandle container = {};
};

PlaceInsideTarget GetPlaceInsideTarget(const WVGDoc& document, const WNodeHandle& candidate,
                                       const document::Nodes& objects);
/// The same for a row in the tree of objects: it means that object, and not the group around it.
PlaceInsideTarget GetPlaceInsideTargetOfRow(const WVGDoc& document, const WNodeHandle& row,
                                            const document::Nodes& objects);
/// Whether the objects come to the middle; the preferences decide where nobody says so.
Result PlaceInside(const document::Subject& objects, const WNodeHandle& container,
                   std::optional<bool> centres = {});
/// Copies of what a group holds, into the container that is selected.
Result PlaceCopyInside(WVGDoc& document, const WNodeHandle& group);
