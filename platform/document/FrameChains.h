// The frames that a story runs through, one linked to the next. Texts are changed by what
// TextFrames.h has; this is for those who make such chains, or take them apart.
#pragma once

#include <memory>
#include <vector>

#include "document/Draft.h"
#include "text/Layout.h"

namespace document {

/// Makes these the frames of one story, in this order. What else was linked to them is not looked
/// after.
void show(Draft& draft, const std::vector<NodeId>& frames,
          const std::shared_ptr<const text::Layout>& layout);
std::vector<text::Frame> shapesOf(const Version& version, const std::vector<NodeId>& frames);

/// Of these frames those whose story runs through others, too. Separated from them they take along
/// what they show.
std::vector<NodeId> framesBesideOthers(const Version& version, const std::vector<NodeId>& texts);
/// For objects that show their words by themselves from now on: the other frames don't show them
/// again. A picture can't show what has no room: then it leaves all words to the others.
void takeWordsAlong(Draft& draft, const std::vector<NodeId>& objects, bool areForPicture = false);

}  // namespace document
