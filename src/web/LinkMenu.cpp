// Leads what is selected to a place of the drawing, or to an address that is known already, from
// menus.

#include <algorithm>

#include "module/controls/ListDialog.h"
#include "module/docview/WVGDoc.h"
#include "module/web/LinkProperties.h"
#include "module/web/Web.h"
#include "names/commands.h"
#include "names/dialogs/LinkTo.h"
#include "tools/base/Creation.h"

namespace web {

namespace {

using Places = std::vector<LinkPlace>;

// Fills rows of menu commands with places that a link can lead to, and links the selection to the
// one chosen. The templates take the function that gathers the places as a parameter, so that
// updating a row and carrying out its command read the same kind of list. Nothing is kept between
// the two: a command finds its place again by its distance from the first command of its row, so
// the gathering function must give a stable order.
Places addressesOf(const WVGDoc& document) {
  Places places;
  for (const std::string& address : addressesIn(document.version())) {
    if (!address.starts_with(document::bookmarkSign)) places.push_back({address, address});
  }
  return places;
}

/// Without those that the drawing has: they are offered already.
Places recentAddresses(const WVGDoc& document) {
  const std::vector<std::string> known = addressesIn(document.version());
  Places places;
  for (const std::string& address : recentTexts(Recent::addresses)) {
    if (std::ranges::count(known, address) == 0) places.push_back({address, address});
  }
  return places;
}

/// A row of commands, each for one place. The first is `first`.
template <Places (*places)(const WVGDoc&), UINT first>
void linkToPlace(WVGDoc& document, UINT command) {
  const Places all = places(document);
  // The list is gathered anew here, so a command past its end does nothing.
  if (command - first < all.size())
    tools::report(linkSelection(document, all[command - first].address));
}

template <Places (*places)(const WVGDoc&), UINT first>
void updatePlace(WVGDoc& document, CCmdUI& ui) {
  // Without a selection that can be linked the list stays empty, which blanks and disables the
  // whole row.
  const Places all = canLinkSelection(document) ? places(document) : Places();
  // With `first` at 500, command 502 shows the third place; if there are only two, it is left
  // blank and disabled.
  const std::size_t place = ui.m_nID - first;
  ui.SetText(place < all.size() ? all[place].caption : "");
  ui.Enable(place < all.size());
}

/// More than a menu lists.
template <Places (*places)(const WVGDoc&)>
void linkToAny(WVGDoc& document) {
  const Places all = places(document);
  std::vector<std::string> captions;
  for (const LinkPlace& place : all) captions.push_back(place.caption);
  const int chosen = chooseFromList(dialogs::linkTo, captions);
  if (chosen >= 0) tools::report(linkSelection(document, all[std::size_t(chosen)].address));
}

template <Places (*places)(const WVGDoc&), std::size_t listed>
void updateAny(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(canLinkSelection(document) && places(document).size() > listed);
}

template <Places (*places)(const WVGDoc&), UINT first, UINT last>
void addPlaces(DocumentCommands& map) {
  map.commands(first, last, &linkToPlace<places, first>)
      .updates(first, last, &updatePlace<places, first>);
}

template <Places (*places)(const WVGDoc&), UINT more, std::size_t listed>
void addAny(DocumentCommands& map) {
  map.command(more, &linkToAny<places>).update(more, &updateAny<places, listed>);
}

}  // namespace

void addLinkMenu(DocumentCommands& map) {
  addPlaces<&placesIn, cmd::linkToFirstPage, cmd::linkToLastPage>(map);
  // Both ends of a row count: commands 500 to 509 would list ten places, and an eleventh place
  // enables the command for more.
  addAny<&placesIn, cmd::linkToMorePages, cmd::linkToLastPage - cmd::linkToFirstPage + 1>(map);
  addPlaces<&addressesOf, cmd::linkToFirstBookmark, cmd::linkToLastBookmark>(map);
  addAny<&addressesOf, cmd::linkToMoreBookmarks,
         cmd::linkToLastBookmark - cmd::linkToFirstBookmark + 1>(map);
  addPlaces<&recentAddresses, cmd::linkToFirstRecentAddress, cmd::linkToLastRecentAddress>(map);
}

}  // namespace web
