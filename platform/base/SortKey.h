// A text as compareForUser() of base/Text.h sees it. To put thousands in order, compare these: the
// work is done once for each, and not for each pair.
#pragma once

#include <memory>
#include <string_view>

class SortKey {
 public:
  SortKey() = default;
  /// For any thread.
  explicit SortKey(std::string_view text);

  friend bool operator<(const SortKey& a, const SortKey& b);

 private:
  struct Content;
  std::shared_ptr<const Content> content_;
};
