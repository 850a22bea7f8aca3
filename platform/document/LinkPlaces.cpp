/*
 * Rewrites the addresses of links within the drawing when page numbers or bookmark names change.
 * The functions that renew links work out how an old address turns into a new one and hand that
 * rule, with the nodes and texts concerned, to the inner renewAddresses, which applies it to
 * addresses that begin with bookmarkSign. Page numbers go through two lists of ids: the number
 * picks an id from the old list, and the place of that id in the present list gives the new
 * number.
 */
#include "document/LinkPlaces.h"

#include <algorithm>
#include <set>

#include "document/NumberedProperties.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/Within.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"

namespace document {

namespace {

std::vector<NodeId> pagesOf(const Version& version) {
  std::vector<NodeId> pages;
  const Node* const root = version.find(pagesRoot);
  if (root) root->children.fromFront([&](NodeId id) { pages.push_back(id); });
  return pages;
}

/// Whether all pages from before have the same numbers still: new ones behind them change none.
bool keepNumbers(const Version& before, const Version& now) {
  const Node *const old = before.find(pagesRoot), *const present = now.find(pagesRoot);
  // The same node on both sides means the same pages in the same order, which spares the
  // comparison.
  if (!old || old == present) return true;
  const std::size_t count = old->children.size();
  if (!present || present->children.size() < count) return false;
  // With pages A, B before and A, B, C now, both old places agree and the numbers hold; with A, C,
  // B now, the count stops at 1.
  std::size_t same = 0;
  while (same < count && old->children.at(same) == present->children.at(same)) ++same;
  return same == count;
}

using Addresses = std::function<std::string(const std::string& address)>;

void renewAddresses(Draft& draft, const std::vector<const Node*>& nodes,
                    const std::vector<const Node*>& texts, const Addresses& now) {
  for (const Node* const node : nodes) {
    const std::string address = propertyOf<std::string>(*node, webAddressProperty);
    // The nodes may be of an earlier version, so those that the draft has lost are passed over.
    if (!address.starts_with(bookmarkSign) || !draft.find(node->id)) continue;
    const std::string renewed = now(address);
    if (renewed == address) continue;
    draft.changeDetails(
        node->id, [&](Details& details) { setTextProperty(details, webAddressProperty, renewed); });
  }
  for (const Node* const text : texts) {
    const Node* const known = draft.find(text->id);
    if (!known) continue;
    const auto story = known->details->story;
    const auto edit = story->reformat({0, story->length()}, [&now](text::CharacterFormat& letters) {
      if (letters.link.starts_with(bookmarkSign)) letters.link = now(letters.link);
    });
    if (*edit.story != *story) setStory(draft, text->id, edit.story);
  }
}

/// Of a page that had another number before.
std::string pageNow(const std::vector<NodeId>& old, const std::vector<NodeId>& present,
                    const std::string& address) {
  const auto page = pageIn(address);
  if (!page || std::size_t(*page) > old.size()) return address;
  // Numbers count from 1, places from 0. With A, B, C before and A, C now, page 3 picks C, found
  // at place 1, and becomes page 2; page 2 picks B, which is gone, and gets lostPage.
  const auto place = std::ranges::find(present, old[std::size_t(*page) - 1]);
  return place == present.end() ? std::string(lostPage)
                                : pageAddress(int(place - present.begin()) + 1);
}

}  // namespace

void renewAddresses(Draft& draft, const Version& of, const Addresses& now) {
  renewAddresses(draft, everything(of), everyText(of), now);
}

void followPages(Draft& draft, const Version& before) {
  // Asked after every change.
  if (keepNumbers(before, draft.version())) return;
  const std::vector<NodeId> old = pagesOf(before), present = pagesOf(draft.version());
  renewAddresses(draft, before,
                 [&](const std::string& address) { return pageNow(old, present, address); });
}

void followPlaces(Draft& draft, const std::vector<NodeId>& copies, const Version& before) {
  const std::vector<NodeId> old = pagesOf(before), present = pagesOf(draft.version());
  const std::vector<const Node*> anchors = anchorsOf(before);
  const Version now = draft.version();
  renewAddresses(
      draft, everythingIn(now, copies), everyTextIn(now, copies), [&](const std::string& address) {
        // Bookmarks go first: the old name finds the object, and its id the name it has now. If
        // the object is gone or nameless, the address is tried as a page number.
        const auto anchor = std::ranges::find(
            anchors, address, [](const Node* each) { return bookmarkSign + bookmarkOf(*each); });
        const Node* const named = anchor == anchors.end() ? nullptr : now.find((*anchor)->id);
        const std::string name = named ? bookmarkOf(*named) : "";
        return name.empty() ? pageNow(old, present, address) : bookmarkSign + name;
      });
}

void leadToPages(Draft& draft, const std::vector<NodeId>& objects,
                 const std::vector<NodeId>& pages) {
  const Version now = draft.version();
  const std::vector<NodeId> present = pagesOf(now);
  // `pages` serves as the old list. If it holds noNode and X, and X is the third page here, page 2
  // becomes page 3, while page 1 gets lostPage.
  renewAddresses(draft, everythingIn(now, objects), everyTextIn(now, objects),
                 [&](const std::string& address) { return pageNow(pages, present, address); });
}

void leadToCopies(Draft& draft, const std::vector<NodeId>& copies,
                  const std::map<NodeId, NodeId>& copyOf) {
  // Starts from the draft's present pages, so the copies' links must still count by these. A page
  // that wasn't copied keeps its own id, and links to it stay.
  std::vector<NodeId> led = pagesOf(draft.version());
  for (NodeId& page : led)
    if (const auto copy = copyOf.find(page); copy != copyOf.end()) page = copy->second;
  leadToPages(draft, copies, led);
}

void tellApart(Draft& draft, const std::vector<NodeId>& come, const Version& before) {
  std::set<std::string> taken;
  for (const Node* const anchor : anchorsOf(before)) taken.insert(bookmarkOf(*anchor));
  const Version now = draft.version();
  const std::vector<const Node*> nodes = everythingIn(now, come);
  std::vector<const Node*> alike;
  for (const Node* const node : nodes)
    if (taken.contains(bookmarkOf(*node))) alike.push_back(node);
  if (alike.empty()) return;
  const std::vector<const Node*> texts = everyTextIn(now, come);
  std::set<std::string> wanted;
  // This pass changes nothing, as each address is answered unchanged; it only gathers where the
  // newcomers' links lead.
  renewAddresses(draft, nodes, texts, [&wanted](const std::string& address) {
    wanted.insert(address);
    return address;
  });
  // New names must also differ from those of the other newcomers.
  for (const Node* const node : nodes) taken.insert(bookmarkOf(*node));
  std::map<std::string, std::string> renamed;
  for (const Node* const node : alike) {
    const std::string name = bookmarkOf(*node);
    std::string other;
    if (wanted.contains(bookmarkSign + name)) {
      // If "Map" and "Map-2" are taken, this ends with "Map-3". A bookmark to which no newcomer
      // leads skips this and gets an empty name.
      for (int next = 2; other.empty() || taken.contains(other); ++next)
        other = name + '-' + std::to_string(next);
      taken.insert(other);
      renamed[bookmarkSign + name] = bookmarkSign + other;
    }
    draft.changeDetails(
        node->id, [&](Details& details) { setTextProperty(details, anchorNameProperty, other); });
  }
  renewAddresses(draft, nodes, texts, [&renamed](const std::string& address) {
    const auto found = renamed.find(address);
    return found == renamed.end() ? address : found->second;
  });
}

void forgetBookmarks(Draft& draft, const std::vector<NodeId>& copies) {
  // Gathered first, so that no node changes while the walk is still under way.
  std::vector<NodeId> named;
  for (const NodeId copy : copies) {
    forEachWithin(draft.version(), *draft.find(copy), [&](const Node& node) {
      if (findProperty<std::string>(node, anchorNameProperty)) named.push_back(node.id);
    });
  }
  for (const NodeId id : named)
    draft.changeDetails(id, [](Details& each) { each.properties.erase(anchorNameProperty); });
}

}  // namespace document
