// Pages that face each other as in a book: they are shown side by side, and both can be worked on.
#pragma once

#include "document/Version.h"

namespace document {

/// The first page is a right one, unless the drawing begins with a left one.
bool isRightPage(const Version& version, std::size_t page);

struct FacingPage {
  const Node* page = nullptr;
  /// How far to the right its middle lies of that of the page which it faces.
  std::int32_t distance = 0;
};
/// The page that is shown beside another one; null when there is none.
FacingPage facing(const Version& version, const Node& page);
/// The page beside the active one.
FacingPage besideActivePage(const Version& version);

/// Two such pages are seen layer by layer, and on each layer the right one lies above the left one.
/// The layers of all pages have the same heights; the hindmost has the least.
std::uint64_t heightOfLayer(const Version& version, const Node& layer);
/// Whether an object beside the active page is seen in front of one on that. Either may be null.
bool isInFront(const Version& version, const Node* beside, const Node* own);

/// For who works at a place of the view, on whichever paper it lies: that page is the active one
/// then, and the place is the one there.
Version turnedTo(const Version& version, Point& place);

}  // namespace document
