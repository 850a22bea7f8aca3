// The desktop around the paper, which all pages share: what lies there is seen beside each of them,
// and never printed.
#pragma once

#include "document/Draft.h"

namespace document {

/// What a change has put beside the paper lies on the desktop from now on, and what it has brought
/// back belongs to the page again, on the layer on which it was; so does what a larger sheet
/// reaches. What touches or is tied together goes together. All else that was not moved stays where
/// it is, whatever page is in front. A drawing of one page needs no desktop. Of two pages that face
/// each other, an object belongs to the one on whose paper it lies, and what lies beside both stays
/// where it is: the desktop would jump with the page in use.
void followToDesktop(Draft& draft);

/// Puts objects into a layer, the hindmost first, and notes in those that come to the desktop where
/// they come from.
void moveToLayer(Draft& draft, const std::vector<NodeId>& objects, NodeId layer);

/// What lies there finds back to a layer that has another name now.
void followRenamedLayer(Draft& draft, const std::string& before, const std::string& now);

/// The objects that a change has taken to the desktop in this way, the frontmost first.
std::vector<NodeId> takenToDesktop(const Version& before, const Version& after);

/// The same for all objects of a page, wherever they have come from.
void sortDesktop(Draft& draft, NodeId page);

}  // namespace document
