// How well something fits what is looked for: from 0 to 100.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

namespace medialibrary {

constexpr std::uint16_t wholeRelevance = 100;

/// By their member `relevance`; equals stay in their order. There may be hundreds of thousands.
template <class Item>
std::vector<Item> bestFirst(const std::vector<Item>& items) {
  std::array<std::size_t, wholeRelevance + 1> counts{}, places{};
  for (const Item& item : items) ++counts[item.relevance];
  for (std::size_t i = wholeRelevance; i > 0; --i) places[i - 1] = places[i] + counts[i];
  std::vector<Item> sorted(items.size());
  for (const Item& item : items) sorted[places[item.relevance]++] = item;
  return sorted;
}

}  // namespace medialibrary
