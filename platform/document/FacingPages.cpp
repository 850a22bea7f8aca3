#include "document/FacingPages.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/PageData.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

FacingPage facing(const Version& version, const Node& page) {
  if (!version.preferences().GetFacingPages()) return {};
  const std::vector<const Node*> pages = version.pages();
  const auto own = std::ranges::find(pages, page.id, &Node::id) - pages.begin();
  if (own == std::ssize(pages)) return {};
  // The first one is a right one, unless the drawing begins with a left one.
  const bool isRight = (own % 2 == 0) != version.preferences().GetLeftPageFirst();
  const auto other = isRight ? own - 1 : own + 1;
  if (other < 0 || other >= std::ssize(pages)) return {};
  const Rect area = page.details->page->area();
  const Rect beside = pages[other]->details->page->area();
  return {pages[other], isRight ? area.left - beside.right : area.right - beside.left};
}

}  // namespace document
