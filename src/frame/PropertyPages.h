// What the panel of the object's properties shows: a page for each thing that can be said about
// what is selected. Every feature adds the pages of its own objects.
#pragma once

#include "base/TextId.h"
#include "framework/WDrawDockPPage.h"

class WSelectionInfo;

struct PropertyPage {
  /// Names the page. Pages stand in the order of their numbers.
  int number = 0;
  TextId caption;
  /// Without a drawing there are no pages.
  std::function<bool(const WSelectionInfo&)> suits = {};
  /// The page looks again by WDrawDockPPage::Refresh.
  std::function<std::unique_ptr<WDrawDockPPage>()> make = {};
};

void registerPropertyPage(PropertyPage page);

/// Those that suit what is selected in the active drawing.
std::vector<const PropertyPage*> GetPropertyPages();
