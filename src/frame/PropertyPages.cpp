/*
 * Keeps the sections in a map by number, which gives them their order, and picks those that suit
 * the current selection.
 */
#include "module/frame/PropertyPages.h"

#include "module/docview/WVGDoc.h"

namespace {

std::map<int, PropertyPage>& registered() {
  // Made at the first call, so registration doesn't depend on the order in which files are
  // initialised.
  static std::map<int, PropertyPage> pages;
  return pages;
}

}  // namespace

void registerPropertyPage(PropertyPage page) {
  const int number = page.number;
  // A page with a number already in use replaces the earlier one.
  registered().insert_or_assign(number, std::move(page));
}

void withdrawPropertyPage(int number) {
  registered().erase(number);
}

std::vector<const PropertyPage*> GetPropertyPages() {
  std::vector<const PropertyPage*> suitable;
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) return suitable;
  for (const auto& [number, page] : registered()) {
    // A page without `suits` fits any selection. The pointers lead into the map and hold until
    // that page is withdrawn.
    if (!page.suits || page.suits(document->GetSelectionInfo())) suitable.push_back(&page);
  }
  return suitable;
}
