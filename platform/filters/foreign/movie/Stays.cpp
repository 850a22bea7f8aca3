#include <algorithm>

#include "filters/foreign/movie/Movie.h"

namespace foreign::movie {

namespace {

constexpr std::size_t nowhere = std::size_t(-1);

bool isSameThing(const Placed& a, const Placed& b) {
  return a.thing == b.thing && a.name == b.name;
}

/// For each thing of a frame, which one of the frame before it goes on with. The order stays.
std::vector<std::size_t> continuations(const std::vector<Placed>& before,
                                       const std::vector<Placed>& now) {
  std::vector<std::size_t> from(now.size(), nowhere);
  std::size_t first = 0;
  while (first < before.size() && first < now.size() && isSameThing(before[first], now[first])) {
    from[first] = first;
    ++first;
  }
  std::size_t endBefore = before.size(), end = now.size();
  while (endBefore > first && end > first && isSameThing(before[endBefore - 1], now[end - 1]))
    from[--end] = --endBefore;
  // Between what both frames begin and end with, the next one that is the same.
  std::unordered_map<std::size_t, std::vector<std::size_t>> places;
  for (std::size_t i = endBefore; i-- > first;) places[before[i].thing].push_back(i);
  std::size_t next = first;
  for (std::size_t i = first; i < end; ++i) {
    const auto found = places.find(now[i].thing);
    if (found == places.end()) continue;
    std::vector<std::size_t>& left = found->second;
    while (!left.empty() && left.back() < next) left.pop_back();
    if (left.empty() || before[left.back()].name != now[i].name) continue;
    from[i] = left.back();
    next = left.back() + 1;
  }
  return from;
}

}  // namespace

std::vector<std::vector<Stay>> staysIn(const std::vector<Frame>& frames) {
  std::vector<std::vector<Stay>> rows;
  /// The rows from back to front, and those in which the last frame's things are.
  std::vector<std::size_t> order;
  std::vector<std::size_t> lastRows;
  for (std::size_t number = 0; number < frames.size(); ++number) {
    const std::vector<Placed>& now = frames[number].placed;
    const std::vector<std::size_t> from =
        continuations(number > 0 ? frames[number - 1].placed : std::vector<Placed>(), now);
    std::vector<std::size_t> newOrder;
    std::vector<std::size_t> nowRows(now.size());
    std::size_t next = 0;
    for (std::size_t i = 0; i < now.size();) {
      // Things that are new here take the rows that are free in front of the next one that stays.
      std::size_t staying = i;
      while (staying < now.size() && from[staying] == nowhere) ++staying;
      const std::size_t row = staying < now.size() ? lastRows[from[staying]] : nowhere;
      for (; i < staying; ++i) {
        if (next < order.size() && order[next] != row) {
          nowRows[i] = order[next++];
        } else {
          nowRows[i] = rows.size();
          rows.emplace_back();
        }
        newOrder.push_back(nowRows[i]);
      }
      if (row == nowhere) break;
      while (order[next] != row) newOrder.push_back(order[next++]);
      newOrder.push_back(order[next++]);
      nowRows[i++] = row;
    }
    newOrder.insert(newOrder.end(), order.begin() + std::ptrdiff_t(next), order.end());
    order = std::move(newOrder);

    for (std::size_t i = 0; i < now.size(); ++i) {
      std::vector<Stay>& stays = rows[nowRows[i]];
      if (from[i] == nowhere) stays.push_back({now[i].thing, now[i].name, number, {}});
      stays.back().places.push_back(now[i].place);
    }
    lastRows = std::move(nowRows);
  }
  std::vector<std::vector<Stay>> ordered;
  for (const std::size_t row : order) ordered.push_back(std::move(rows[row]));
  return ordered;
}

}  // namespace foreign::movie
