/*
 * Keeps one row for each link of a drawing, sorted by page number, lower-case name and row number.
 * follow compares the version it saw last with the latest one, takes out the entries of changed
 * objects and adds them again under their old row numbers. entries_ holds the data, ofNodes_ the
 * rows of each object, and rows_ the sorted order. Sorting reads entries_ and pages_, so neither
 * may change for a row in rows_ without that row being taken out or the list being sorted anew.
 */
#include "module/links/LinkList.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentKey.h"
#include "document/Reach.h"
#include "module/docview/files/FilePreview.h"
#include "module/symbols/SymbolPicture.h"
#include "names/texts/links.h"

namespace links {

namespace {

using document::Node;
using document::NodeId;

// Indexed by the number of the LinkState, so the order must match that enumeration; kindIcons
// depends on LinkKind in the same way.
constexpr const char* stateIcons[] = {"message-error", "message-warning",  "view-refresh",
                                      "check-mark",    "message-question", "message-warning"};
constexpr const char* kindIcons[] = {"internet-services", "folder-remote", "mail-message",
                                     "viewimage",         "document-open", "anchor",
                                     "document-multiple", "symbols"};

}  // namespace

std::vector<RowId> LinkList::rebuild(const WVGDoc* document) {
  // Without a known drawing follow takes its full path. last_ goes on counting, so rows from
  // before don't come back with another meaning.
  drawing_ = nullptr;
  return follow(document);
}

std::vector<RowId> LinkList::follow(const WVGDoc* document) {
  std::vector<RowId> added;
  const document::DocumentKey* const drawing = document ? &document->key() : nullptr;
  // Null always lands here too, and leaves an empty list.
  if (drawing != drawing_ || !drawing) {
    drawing_ = drawing;
    entries_.clear();
    ofNodes_.clear();
    rows_.clear();
    version_ = {};
    if (!document) return added;
    version_ = document->latest();
    numberPages();
    for (const NodeId root : {document::pagesRoot, document::masterRoot})
      addTree(*version_.find(root), added);
    // Symbols are handed over one by one, because addTree looks at the node itself only when it
    // lies directly under the symbol root.
    version_.forEachChild(*version_.find(document::symbolRoot),
                          [&](const Node& symbol) { addTree(symbol, added); });
    insert(added);
    return added;
  }
  const document::Version now = document->latest();
  const std::vector<document::Change> changes = diff(version_, now);
  if (changes.empty()) return added;
  // Switched before the changes are handled, since add and addTree look up pages and contents in
  // the new version.
  const document::Version before = std::exchange(version_, now);
  bool hasOtherPages = false;
  for (const auto& [old, node] : changes) {
    const NodeId id = old ? old->id : node->id;
    hasOtherPages = hasOtherPages || id == document::pagesRoot;
    // Moving a group can put everything in it on another page while the contents themselves are
    // unchanged, so the whole tree is added again.
    const bool isMoved = old && node && old->parent != node->parent;
    // What only lies in something that has changed is as it was.
    if (old && node && !isMoved && old->details == node->details) continue;
    if (!node) {
      remove(id);
    } else if (isMoved) {
      addTree(*node, added);
    } else {
      // remove gives back the old rows for add to use again. For a new object they are empty; for
      // one that has lost its links add returns early, and the rows are gone.
      add(*node, remove(id), added);
    }
  }
  // Pages are renumbered only after all removals, because remove searches rows_ by the order that
  // the old numbers gave. If a page was put in front, every number behind it changes and the
  // remaining rows are sorted anew before insert relies on their order.
  if (hasOtherPages && numberPages()) {
    std::ranges::sort(rows_, [this](RowId a, RowId b) { return isBefore(a, b); });
  }
  insert(added);
  return added;
}

bool LinkList::numberPages() {
  const auto before = std::exchange(pages_, {});
  int number = 0;
  for (const Node* page : version_.pages()) pages_.emplace(page->id, ++number);
  return pages_ != before;
}

int LinkList::pageNumber(NodeId page) const {
  // 0 stands for an object on no numbered page. Such rows come before those of page 1, and cell
  // shows a text or nothing instead of the number.
  const auto found = pages_.find(page);
  return found == pages_.end() ? 0 : found->second;
}

void LinkList::addTree(const Node& node, std::vector<RowId>& added) {
  const auto addOne = [&](const Node& each) { add(each, remove(each.id), added); };
  // A symbol may come from a library.
  if (node.parent == document::symbolRoot) addOne(node);
  for (const Node* const each : everythingIn(version_, {node.id})) addOne(*each);
}

// The object's earlier entries must be out of entries_ already, as emplace doesn't overwrite.
// Links are matched by position: an object with rows 7 and 8 that now has three links keeps both
// and gets a new row for the third; with one link, row 8 goes.
void LinkList::add(const Node& node, const Rows& before, std::vector<RowId>& added) {
  if (!node.details) return;
  std::vector<Link> links = linksOf(node);
  // What a symbol shows is listed once, with its definition.
  if (links.empty() || !isFree(version_, node, {document::Bar::copy, document::Bar::part})) return;
  const Node* const page = version_.pageOf(node);
  for (std::size_t i = 0; i < links.size(); ++i) {
    const bool isKnown = i < before.size();
    const RowId row = isKnown ? before[i].first : ++last_;
    // A checked state holds only for the same link. Another target in the same row starts
    // unchecked.
    const LinkState state = isKnown && before[i].second.link == links[i] ? before[i].second.state
                                                                         : LinkState::unchecked;
    // Taken before the link is moved into the entry on the next line.
    std::string order = toLower(links[i].name);
    entries_.emplace(row, Entry{std::move(links[i]), node.id, page ? page->id : document::noNode,
                                state, std::move(order)});
    ofNodes_[node.id].push_back(row);
    added.push_back(row);
  }
}

LinkList::Rows LinkList::remove(NodeId node) {
  Rows removed;
  const auto known = ofNodes_.find(node);
  if (known == ofNodes_.end()) return removed;
  for (const RowId row : known->second) {
    // The search compares through entries_, so the entry may be extracted only afterwards.
    const auto place =
        std::ranges::lower_bound(rows_, row, [this](RowId a, RowId b) { return isBefore(a, b); });
    // A row added earlier in the same go is not in rows_ yet, and the search then ends at another
    // row or at the end.
    if (place != rows_.end() && *place == row) rows_.erase(place);
    removed.emplace_back(row, std::move(entries_.extract(row).mapped()));
  }
  ofNodes_.erase(known);
  return removed;
}

bool LinkList::isBefore(RowId a, RowId b) const {
  const Entry& first = entries_.at(a);
  const Entry& second = entries_.at(b);
  const int page = pageNumber(first.page), other = pageNumber(second.page);
  if (page != other) return page < other;
  const int compared = first.order.compare(second.order);
  // The row number decides between equal names, so no two rows are equal and a binary search finds
  // exactly the one it wants.
  return compared != 0 ? compared < 0 : a < b;
}

void LinkList::insert(const std::vector<RowId>& added) {
  const auto before = [this](RowId a, RowId b) { return isBefore(a, b); };
  std::vector<RowId> fresh = added;
  // One that was added and removed again in the same go.
  std::erase_if(fresh, [this](RowId row) { return !entries_.contains(row); });
  std::ranges::sort(fresh, before);
  // One that has changed in a group that was moved came twice.
  fresh.erase(std::ranges::unique(fresh).begin(), fresh.end());
  // A few rows are each put in by binary search. For more, shifting the tail every time would cost
  // too much, so they are appended and merged in one pass.
  constexpr std::size_t few = 16;
  if (fresh.size() <= few) {
    for (const RowId row : fresh) rows_.insert(std::ranges::lower_bound(rows_, row, before), row);
    return;
  }
  const auto middle = rows_.insert(rows_.end(), fresh.begin(), fresh.end());
  std::inplace_merge(rows_.begin(), middle, rows_.end(), before);
}

const LinkList::Entry* LinkList::find(RowId row) const {
  const auto found = entries_.find(row);
  return found == entries_.end() ? nullptr : &found->second;
}

void LinkList::setState(RowId row, LinkState state) {
  // Answers may arrive after their row has gone and are then dropped. The state plays no part in
  // the order, so nothing is sorted.
  if (const auto found = entries_.find(row); found != entries_.end()) found->second.state = state;
}

void LinkList::setPictureSide(int side) {
  pictureSide_ = side;
  // The kept pictures have the old size; pictureOf makes each again when it is next shown.
  for (auto& [row, entry] : entries_) entry.picture.reset();
}

CBitmap LinkList::pictureOf(const Entry& entry) const {
  const bool isSymbol = entry.link.kind == LinkKind::symbol;
  if (!isSymbol && entry.link.kind != LinkKind::picture) return {};
  // Made on first use and kept in the entry, which is why that member is mutable. An entry that is
  // renewed by add starts without one.
  if (!entry.picture) {
    const Node& node = *version_.find(entry.node);
    entry.picture = (isSymbol ? FilePreview{pictureOfSymbol(version_, node.id, pictureSide_)}
                              : FilePreview::of(*node.details->image))
                        .fittedInto({pictureSide_, pictureSide_}, 1);
  }
  return *entry.picture;
}

std::string LinkList::tip(RowId row) const {
  const Entry* const entry = find(row);
  return entry ? entry->link.target : std::string();
}

RowCell LinkList::cell(RowId row, int column) const {
  const Entry* const entry = find(row);
  if (!entry) return {};
  switch (column) {
    case stateColumn:
      // State 3, for instance, gets the text links.state-3 and the icon check-mark.
      return {.text = loadString("links.state-" + std::to_string(int(entry->state))),
              .icon = stateIcons[int(entry->state)]};
    case nameColumn:
      return {.text = entry->link.name,
              .icon = kindIcons[int(entry->link.kind)],
              .picture = pictureOf(*entry)};
    default: {
      const int page = pageNumber(entry->page);
      if (page > 0) return {std::to_string(page)};
      return {entry->link.kind == LinkKind::symbol ? "" : loadString(texts::linksAllPages)};
    }
  }
}

}  // namespace links
