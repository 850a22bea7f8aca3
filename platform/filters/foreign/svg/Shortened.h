// Most of a drawing's file are the places of its curves, and the parser would look at each of their
// signs three times. So it gets the file without them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace foreign::svg {

class Shortened {
 public:
  /// Refers to the file.
  explicit Shortened(std::string_view file);

  /// What stands for the file; itself where it has things in which not all is as it looks.
  std::string_view text() const { return text_.empty() ? file_ : std::string_view(text_); }
  /// What an attribute says in the file.
  std::string_view whole(std::string_view value) const;

 private:
  bool shorten();

  const std::string_view file_;
  std::string text_;
  std::vector<std::string_view> values_;
};

}  // namespace foreign::svg
