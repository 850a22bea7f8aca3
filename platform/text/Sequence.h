// A list that never changes in place. Versions of it share all items, and nearly all of the list
// itself, with those they came from.
#pragma once

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

namespace text {

/// Items have an extent() of at least 1, so that they can be found by the extents before them.
template <class Item>
class Sequence {
 public:
  using Pointer = std::shared_ptr<const Item>;

  int size() const {
    return chunks_.empty() ? 0 : chunks_.back().firstItem + chunks_.back().size();
  }
  int extent() const { return chunks_.empty() ? 0 : chunks_.back().start + chunks_.back().extent; }

  const Pointer& operator[](int index) const {
    const Chunk& chunk = chunkOf(index);
    return (*chunk.items)[index - chunk.firstItem];
  }

  /// The sum of the extents before an item.
  int startOf(int index) const {
    const Chunk& chunk = chunkOf(index);
    int start = chunk.start;
    for (int i = chunk.firstItem; i < index; ++i)
      start += (*chunk.items)[i - chunk.firstItem]->extent();
    return start;
  }

  struct Found {
    int index = 0;
    int offset = 0;  ///< from the item's start
  };
  /// The item that covers a position from 0 up to, but without, the extent of the whole.
  Found find(int position) const {
    const Chunk& chunk =
        *std::prev(std::upper_bound(chunks_.begin() + 1, chunks_.end(), position,
                                    [](int value, const Chunk& c) { return value < c.start; }));
    Found found{chunk.firstItem, position - chunk.start};
    for (const Pointer& item : *chunk.items) {
      if (found.offset < item->extent()) break;
      found.offset -= item->extent();
      ++found.index;
    }
    return found;
  }

  /// Replaces `count` items from `first` on.
  void splice(int first, int count, std::vector<Pointer> items) {
    std::size_t from = 0;
    std::size_t to = 0;
    if (!chunks_.empty()) {
      from = &chunkOf(std::min(first, size() - 1)) - chunks_.data();
      to = count == 0 ? from + 1 : &chunkOf(first + count - 1) - chunks_.data() + 1;
      const Chunk& head = chunks_[from];
      const Chunk& tail = chunks_[to - 1];
      items.insert(items.begin(), head.items->begin(),
                   head.items->begin() + (first - head.firstItem));
      items.insert(items.end(), tail.items->begin() + (first + count - tail.firstItem),
                   tail.items->end());
      // Chunks that shrank join their neighbour, so that there are never many small ones.
      if (items.size() < usualChunk / 2 && to < chunks_.size()) {
        const auto& next = *chunks_[to++].items;
        items.insert(items.end(), next.begin(), next.end());
      }
    }

    std::vector<Chunk> made;
    for (std::size_t done = 0; done < items.size();) {
      const std::size_t left = items.size() - done;
      const std::size_t size = left <= 2 * usualChunk ? left : usualChunk;
      const auto begin = std::make_move_iterator(items.begin() + done);
      auto part = std::make_shared<const std::vector<Pointer>>(begin, begin + size);
      Chunk chunk;
      for (const Pointer& item : *part) chunk.extent += item->extent();
      chunk.items = std::move(part);
      made.push_back(std::move(chunk));
      done += size;
    }
    chunks_.erase(chunks_.begin() + from, chunks_.begin() + to);
    chunks_.insert(chunks_.begin() + from, made.begin(), made.end());
    for (std::size_t i = from; i < chunks_.size(); ++i) {
      if (i == 0) {
        chunks_[i].firstItem = chunks_[i].start = 0;
        continue;
      }
      const Chunk& previous = chunks_[i - 1];
      chunks_[i].firstItem = previous.firstItem + previous.size();
      chunks_[i].start = previous.start + previous.extent;
    }
  }

  /// How many items two lists share at their start, and at their end behind those. Quick for lists
  /// that came from one another.
  struct Shared {
    int atStart = 0;
    int atEnd = 0;
  };
  Shared sharedWith(const Sequence& other) const {
    const int count = std::min(size(), other.size());
    Shared shared;
    while (shared.atStart < count) {
      const int i = shared.atStart;
      const Chunk& mine = chunkOf(i);
      const Chunk& theirs = other.chunkOf(i);
      if (mine.items == theirs.items && mine.firstItem == theirs.firstItem) {
        shared.atStart = mine.firstItem + mine.size();
      } else if ((*this)[i] == other[i]) {
        ++shared.atStart;
      } else {
        break;
      }
    }
    while (shared.atStart + shared.atEnd < count) {
      const int i = size() - 1 - shared.atEnd;
      const int j = other.size() - 1 - shared.atEnd;
      const Chunk& mine = chunkOf(i);
      if (mine.items == other.chunkOf(j).items && i == mine.firstItem + mine.size() - 1 &&
          shared.atStart + shared.atEnd + mine.size() <= count) {
        shared.atEnd += mine.size();
      } else if ((*this)[i] == other[j]) {
        ++shared.atEnd;
      } else {
        break;
      }
    }
    return shared;
  }

 private:
  static constexpr std::size_t usualChunk = 64;

  struct Chunk {
    std::shared_ptr<const std::vector<Pointer>> items;
    int extent = 0;
    int firstItem = 0;
    int start = 0;  ///< extents of all chunks before

    int size() const { return int(items->size()); }
  };

  const Chunk& chunkOf(int index) const {
    return *std::prev(
        std::upper_bound(chunks_.begin() + 1, chunks_.end(), index,
                         [](int value, const Chunk& c) { return value < c.firstItem; }));
  }

  std::vector<Chunk> chunks_;
};

}  // namespace text
