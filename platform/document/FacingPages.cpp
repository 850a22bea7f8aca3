/*
 * Pairs pages as in an open book, and answers what follows from it: which page lies beside, how
 * far away, what is seen in front, and whether a place belongs to the other page. A distance is
 * positive when the other page lies to the right; taking it from an x of the active page gives the
 * x on the other one.
 */
#include "document/FacingPages.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/PageData.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

// Counted from 0: page 0 is a right one and page 1 a left one, or the reverse when the left page
// comes first.
bool isRightPage(const Version& version, std::size_t page) {
  return (page % 2 == 0) != version.preferences().GetLeftPageFirst();
}

FacingPage facing(const Version& version, const Node& page) {
  if (!version.preferences().GetFacingPages()) return {};
  const std::vector<const Node*> pages = version.pages();
  const auto own = std::ranges::find(pages, page.id, &Node::id) - pages.begin();
  if (own == std::ssize(pages)) return {};
  const bool isRight = isRightPage(version, std::size_t(own));
  // With a right page first, 0 stands alone, 1 faces 2 and 3 faces 4.
  const auto other = isRight ? own - 1 : own + 1;
  if (other < 0 || other >= std::ssize(pages)) return {};
  const Rect area = page.details->page->area();
  const Rect beside = pages[other]->details->page->area();
  // The inner edges meet: where both pages reach from -100 to 100, the distance is 200 from the
  // left page and -200 from the right one.
  return {pages[other], isRight ? area.left - beside.right : area.right - beside.left};
}

FacingPage besideActivePage(const Version& version) {
  const Node* const page = version.find(version.data().activePage);
  return page ? facing(version, *page) : FacingPage();
}

std::uint64_t heightOfLayer(const Version& version, const Node& layer) {
  // Layers of different pages can be compared only by the master page's layer that they share.
  return version.find(layer.details->layer->onMasterPage)->place;
}

bool isInFront(const Version& version, const Node* beside, const Node* own) {
  // With nothing beside the answer is no; with something there and nothing on the active page,
  // yes.
  if (!beside || !own) return beside != nullptr;
  const std::uint64_t height = heightOfLayer(version, *version.layerOf(*beside));
  const std::uint64_t ownHeight = heightOfLayer(version, *version.layerOf(*own));
  return height > ownHeight || (height == ownHeight && besideActivePage(version).distance > 0);
}

Version turnedTo(const Version& version, Point& place) {
  const Node* const page = version.find(version.data().activePage);
  // It has a page only if the active one was found, so `page` may be used once `other.page` is
  // known.
  const FacingPage other = besideActivePage(version);
  const Point there{place.x - other.distance, place.y};
  // Who works inside a container leaves alone what lies around it.
  if (!other.page || !version.data().openContainers.empty() ||
      page->details->page->area().contains(place) ||
      !other.page->details->page->area().contains(there))
    return version;
  place = there;
  return version.atPage(*other.page);
}

}  // namespace document
