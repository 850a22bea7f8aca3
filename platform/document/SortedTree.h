// A sorted sequence that versions share: copying it costs a pointer, a change copies the few pages
// on its way, and pages that nobody else holds are changed in place.
//
// An Entry has a `key()`; no two entries of a tree have the same one.
#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "base/Pool.h"
#include "document/Shared.h"

namespace document {

// Entries are held only in leaves, all at the same depth; a branch keeps the pages below it with
// the first key of each, and every page counts the entries under it. So both a key and an index
// lead down a single way. A change first makes each page on that way its own, from the root down,
// and mends counts and first keys on the way back. No page in a tree is empty: an empty tree has
// no root.
template <class Entry>
class SortedTree {
 public:
  using Key = decltype(std::declval<const Entry&>().key());

  SortedTree() = default;
  /// Takes entries that are sorted already.
  explicit SortedTree(std::span<const Entry> sorted) { build(sorted); }

  std::size_t size() const { return root_ ? root_->total : 0; }
  bool isEmpty() const { return !root_; }
  /// Trees that share everything are equal for certain; others may be equal too.
  bool isSameAs(const SortedTree& other) const { return root_ == other.root_; }

  const Entry& first() const { return at(0); }
  // The tree must not be empty, as size() - 1 would wrap around.
  const Entry& last() const { return at(size() - 1); }

  // The index must be less than size(). Whole pages are skipped by their totals: with pages of 32,
  // 16 and 20 entries, index 40 leads to entry 8 of the second.
  const Entry& at(std::size_t index) const {
    const Page* page = root_.get();
    while (!page->isLeaf()) {
      const auto& pages = branch(*page).below;
      std::size_t i = 0;
      while (index >= pages[i]->total) index -= pages[i++]->total;
      page = pages[i].get();
    }
    return leaf(*page).entries[index];
  }

  /// How many entries come before the key.
  std::size_t indexOf(const Key& key) const {
    std::size_t before = 0;
    const Page* page = root_.get();
    while (page && !page->isLeaf()) {
      const auto& here = branch(*page);
      const std::size_t way = here.wayTo(key);
      for (std::size_t i = 0; i < way; ++i) before += here.below[i]->total;
      page = here.below[way].get();
    }
    // A key that falls between two pages leads to the left one, where lowerBound answers its
    // count: that is just as many as come before the next page. A key beyond all others gives
    // size().
    return page ? before + leaf(*page).lowerBound(key) : 0;
  }

  bool contains(const Key& key) const {
    const std::size_t index = indexOf(key);
    return index < size() && at(index).key() == key;
  }

  /// Calls `see(entry)` in order, until it answers false. Answers whether it went to the end.
  template <class See>
  bool forEach(See&& see) const {
    // An empty tree counts as gone through to the end. The tree must not be changed meanwhile,
    // since pages that it alone holds are changed in place.
    return !root_ || walk(*root_, see);
  }
  template <class See>
  bool forEachBackwards(See&& see) const {
    return !root_ || walkBackwards(*root_, see);
  }
  /// The same for the entries whose keys are not less than `from` and not greater than `to`.
  template <class See>
  bool forRange(const Key& from, const Key& to, See&& see) const {
    return !root_ || walkRange(*root_, from, to, see);
  }

  /// The new entry takes the place of one with the same key.
  void insert(const Entry& entry) {
    if (!root_) {
      build({&entry, 1});
      return;
    }
    // The root was split, so both halves go below a new one. Only here does an insertion make the
    // tree higher, and all leaves stay at the same depth.
    if (auto split = insertInto(root_, entry)) {
      auto above = makeShared<Branch>();
      above->add(std::move(root_));
      above->add(std::move(split));
      root_ = Shared<Page>(above.get());
    }
  }

  bool erase(const Key& key) {
    // Looking first keeps pages from being copied for nothing, and eraseFrom relies on the key
    // being there.
    if (!contains(key)) return false;
    eraseFrom(root_, key);
    if (root_->total == 0) root_ = {};
    // A root with a single page below it only lengthens the way, so that page becomes the root,
    // again and again if need be.
    while (root_ && !root_->isLeaf() && root_->count == 1) {
      root_ = Shared<Page>(branch(*root_).below[0]);
    }
    return true;
  }

  /// Many changes at once; both lists are sorted by key. Costs no more than building the tree anew.
  void update(std::span<const Key> erased, std::span<const Entry> inserted) {
    // In a tree of 1000 entries, 124 changes are made one by one, while 125 build it anew. Either
    // way a key in both lists ends up inserted.
    if ((erased.size() + inserted.size()) * 8 < size()) {
      for (const auto& key : erased) erase(key);
      for (const auto& entry : inserted) insert(entry);
      return;
    }
    std::vector<Entry> merged;
    merged.reserve(size() + inserted.size());
    auto gone = erased.begin();
    auto next = inserted.begin();
    forEach([&](const Entry& entry) {
      const Key key = entry.key();
      while (next != inserted.end() && next->key() < key) merged.push_back(*next++);
      while (gone != erased.end() && *gone < key) ++gone;
      // An entry that is replaced is left out here. Its successor is still at `next` and goes in
      // before the following entry, or after the loop if none follows.
      const bool replaced = next != inserted.end() && next->key() == key;
      if (!replaced && (gone == erased.end() || *gone != key)) merged.push_back(entry);
      return true;
    });
    merged.insert(merged.end(), next, inserted.end());
    build(merged);
  }

 private:
  static constexpr std::size_t capacity = 32;

  struct Page : Counted {
    explicit Page(bool isLeaf) : leaf(isLeaf) {}
    virtual ~Page() = default;
    bool isLeaf() const { return leaf; }

    // Of all entries in or below this page, while `count` tells how many slots of the page itself
    // are used. In a leaf both are the same.
    std::size_t total = 0;
    std::uint32_t count = 0;
    const bool leaf;
  };

  struct Leaf final : Page, Pooled<Leaf> {
    Leaf() : Page(true) {}

    std::size_t lowerBound(const Key& key) const {
      const auto end = entries.begin() + this->count;
      return std::lower_bound(entries.begin(), end, key,
                              [](const Entry& entry, const Key& k) { return entry.key() < k; }) -
             entries.begin();
    }
    void insertAt(std::size_t i, const Entry& entry) {
      // There must be a free slot. Moving starts from the back, as the ranges overlap and entries
      // would otherwise be overwritten before they are moved.
      std::copy_backward(entries.begin() + i, entries.begin() + this->count,
                         entries.begin() + this->count + 1);
      entries[i] = entry;
      this->total = ++this->count;
    }

    std::array<Entry, capacity> entries;
  };

  struct Branch final : Page, Pooled<Branch> {
    Branch() : Page(false) {}

    /// Which page holds the key, or would.
    std::size_t wayTo(const Key& key) const {
      // The first key of page 0 is left out, so smaller keys lead there as well. With first keys
      // 10, 20 and 30, key 5 gives 0, and both 20 and 25 give 1.
      const auto begin = firsts.begin() + 1;
      return std::upper_bound(begin, firsts.begin() + this->count, key) - begin;
    }
    void add(Shared<Page> page) { insertAt(this->count, std::move(page)); }
    void insertAt(std::size_t i, Shared<Page> page) {
      std::move_backward(below.begin() + i, below.begin() + this->count,
                         below.begin() + this->count + 1);
      std::move_backward(firsts.begin() + i, firsts.begin() + this->count,
                         firsts.begin() + this->count + 1);
      // Key and total are read before the page is moved away. It must hold an entry already, or it
      // would have no first key.
      firsts[i] = firstKey(*page);
      this->total += page->total;
      below[i] = std::move(page);
      ++this->count;
    }
    void removeAt(std::size_t i) {
      this->total -= below[i]->total;
      std::move(below.begin() + i + 1, below.begin() + this->count, below.begin() + i);
      std::move(firsts.begin() + i + 1, firsts.begin() + this->count, firsts.begin() + i);
      // When the last page is removed nothing is moved over it, and without this its slot would go
      // on holding it.
      below[--this->count] = {};
    }

    std::array<Key, capacity> firsts;
    std::array<Shared<Page>, capacity> below;
  };

  static const Leaf& leaf(const Page& page) { return static_cast<const Leaf&>(page); }
  static Leaf& leaf(Page& page) { return static_cast<Leaf&>(page); }
  static const Branch& branch(const Page& page) { return static_cast<const Branch&>(page); }
  static Branch& branch(Page& page) { return static_cast<Branch&>(page); }

  static Key firstKey(const Page& page) {
    return page.isLeaf() ? leaf(page).entries[0].key() : branch(page).firsts[0];
  }

  /// Makes the page one that only this tree holds.
  static void own(Shared<Page>& page) {
    // Pages must be owned from the root down. A page below a shared branch may have only that one
    // holder and still belong to several trees; copying the branch gives it a second holder, so
    // that it is copied in its turn.
    if (page.isSole()) return;
    if (page->isLeaf()) {
      page = Shared<Page>(new Leaf(leaf(*page)));
    } else {
      page = Shared<Page>(new Branch(branch(*page)));
    }
  }

  /// The right half when the page had to be split.
  static Shared<Page> insertInto(Shared<Page>& page, const Entry& entry) {
    own(page);
    if (page->isLeaf()) return insertIntoLeaf(leaf(*page), entry);

    Branch& here = branch(*page);
    const Key key = entry.key();
    const std::size_t way = here.wayTo(key);
    const std::size_t before = here.below[way]->total;
    auto split = insertInto(here.below[way], entry);
    // After a split the page below is smaller than before and the difference wraps around, but the
    // sum comes out right. A full leaf of 32 that keeps 17 takes 15 away, and adding the split
    // half of 16 leaves one more.
    here.total += here.below[way]->total - before;
    // A key smaller than all others goes to page 0 and becomes its first.
    here.firsts[way] = firstKey(*here.below[way]);
    if (!split) return {};
    if (here.count < capacity) {
      here.insertAt(way + 1, std::move(split));
      return {};
    }
    // Pages filled from one end stay full: only the last part goes to the new page.
    const std::size_t middle = way + 1 == capacity ? capacity - 1 : capacity / 2;
    auto right = makeShared<Branch>();
    for (std::size_t i = middle; i < capacity; ++i) right->add(here.below[i]);
    while (here.count > middle) here.removeAt(here.count - 1);
    // Places are counted from the start of the right page now. If the new one belongs just at the
    // middle, it goes to the end of the left page.
    if (way + 1 > middle) {
      right->insertAt(way + 1 - middle, std::move(split));
    } else {
      here.insertAt(way + 1, std::move(split));
    }
    return Shared<Page>(right.get());
  }

  static Shared<Page> insertIntoLeaf(Leaf& here, const Entry& entry) {
    const Key key = entry.key();
    const std::size_t i = here.lowerBound(key);
    if (i < here.count && here.entries[i].key() == key) {
      // No count changes when an entry is replaced, so the branches above add nothing.
      here.entries[i] = entry;
      return {};
    }
    if (here.count < capacity) {
      here.insertAt(i, entry);
      return {};
    }
    // An entry behind a full leaf goes alone to a new one, so that filling in order leaves full
    // leaves behind. Elsewhere 16 entries stay and 16 move.
    const std::size_t middle = i == capacity ? capacity : capacity / 2;
    auto right = makeShared<Leaf>();
    std::copy(here.entries.begin() + middle, here.entries.end(), right->entries.begin());
    right->total = right->count = capacity - middle;
    here.total = here.count = middle;
    if (i > middle || middle == capacity) {
      right->insertAt(i - middle, entry);
    } else {
      here.insertAt(i, entry);
    }
    return Shared<Page>(right.get());
  }

  static void eraseFrom(Shared<Page>& page, const Key& key) {
    own(page);
    if (page->isLeaf()) {
      Leaf& here = leaf(*page);
      const std::size_t i = here.lowerBound(key);
      // The key must be there: otherwise the entry after it would be lost.
      std::copy(here.entries.begin() + i + 1, here.entries.begin() + here.count,
                here.entries.begin() + i);
      here.total = --here.count;
      return;
    }
    Branch& here = branch(*page);
    const std::size_t way = here.wayTo(key);
    eraseFrom(here.below[way], key);
    --here.total;
    // An empty page has no first key, so it is taken out at once. If that empties this branch, the
    // one above does the same with it.
    if (here.below[way]->count == 0) {
      here.removeAt(way);
      return;
    }
    here.firsts[way] = firstKey(*here.below[way]);
    // The page is compared with the one before it, or page 0 with the next. They are joined at 16
    // entries or fewer, which leaves half of the page free, so that insertions don't split it
    // again soon.
    const std::size_t left = way > 0 ? way - 1 : 0;
    if (left + 1 < here.count &&
        here.below[left]->count + here.below[left + 1]->count <= capacity / 2) {
      joinWithNext(here, left);
    }
  }

  static void joinWithNext(Branch& above, std::size_t i) {
    own(above.below[i]);
    // This handle keeps the page alive after removeAt. Other trees may hold it too, so its
    // contents are copied and not moved out.
    const Shared<Page> next = above.below[i + 1];
    Page& page = *above.below[i];
    if (page.isLeaf()) {
      std::copy(leaf(*next).entries.begin(), leaf(*next).entries.begin() + next->count,
                leaf(page).entries.begin() + page.count);
      page.count += next->count;
      page.total = page.count;
    } else {
      for (std::size_t j = 0; j < next->count; ++j) branch(page).add(branch(*next).below[j]);
    }
    above.removeAt(i + 1);
    // removeAt has taken off the entries of the page, but they are still there, in the one before
    // it.
    above.total += next->total;
  }

  // Fills leaves from the left, then puts level upon level of branches over them until one page is
  // left. 1025 entries make 33 leaves, two branches and a root; no entries make no root.
  void build(std::span<const Entry> sorted) {
    std::vector<Shared<Page>> pages;
    for (std::size_t i = 0; i < sorted.size(); i += capacity) {
      auto page = makeShared<Leaf>();
      const std::size_t count = std::min(capacity, sorted.size() - i);
      std::copy_n(sorted.begin() + i, count, page->entries.begin());
      page->total = page->count = count;
      pages.emplace_back(page.get());
    }
    while (pages.size() > 1) {
      std::vector<Shared<Page>> above;
      for (std::size_t i = 0; i < pages.size(); i += capacity) {
        auto page = makeShared<Branch>();
        const std::size_t end = std::min(i + capacity, pages.size());
        for (std::size_t j = i; j < end; ++j) page->add(std::move(pages[j]));
        above.emplace_back(page.get());
      }
      pages = std::move(above);
    }
    root_ = pages.empty() ? Shared<Page>() : std::move(pages.front());
  }

  template <class See>
  static bool walk(const Page& page, See& see) {
    for (std::size_t i = 0; i < page.count; ++i) {
      // A false answer passes up through all levels and ends the whole walk.
      if (!(page.isLeaf() ? see(leaf(page).entries[i]) : walk(*branch(page).below[i], see))) {
        return false;
      }
    }
    return true;
  }

  template <class See>
  static bool walkBackwards(const Page& page, See& see) {
    for (std::size_t i = page.count; i-- > 0;) {
      if (!(page.isLeaf() ? see(leaf(page).entries[i])
                          : walkBackwards(*branch(page).below[i], see))) {
        return false;
      }
    }
    return true;
  }

  template <class See>
  static bool walkRange(const Page& page, const Key& from, const Key& to, See& see) {
    if (page.isLeaf()) {
      // Only in the first leaf can the start lie further in; in later ones all keys are greater
      // than `from`, and lowerBound gives 0.
      for (std::size_t i = leaf(page).lowerBound(from); i < page.count; ++i) {
        const Entry& entry = leaf(page).entries[i];
        // Passing the end of the range isn't a stop by `see`, so the answer is true. The branches
        // above find that the next page begins beyond `to` and end as well.
        if (to < entry.key()) return true;
        if (!see(entry)) return false;
      }
      return true;
    }
    const Branch& here = branch(page);
    for (std::size_t i = here.wayTo(from); i < here.count && !(i > 0 && to < here.firsts[i]); ++i) {
      if (!walkRange(*here.below[i], from, to, see)) return false;
    }
    return true;
  }

  Shared<Page> root_;
};

}  // namespace document
