// Words that the user has told the program to be right: for good, or until it ends.
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "base/Event.h"
#include "base/Result.h"

namespace spelling {

class UserWords {
 public:
  static UserWords& instance();

  /// Also with a capital letter in front, or in capitals.
  bool has(std::string_view word) const;
  /// Those that are kept.
  const std::set<std::string>& all() const;

  /// Several programs may run: each keeps what the others have added.
  Result add(std::string_view word) { return change(word, true); }
  Result remove(std::string_view word) { return change(word, false); }
  /// Until the program ends.
  void ignore(std::string_view word);
  bool isIgnoringAny() const { return !ignored_.empty(); }
  void stopIgnoring();

  Event<> changed;

  /// What is on the disk counts from now on.
  void forget();

 private:
  void read() const;
  Result change(std::string_view word, bool isAdded);

  mutable bool isRead_ = false;
  mutable std::set<std::string> kept_;
  std::set<std::string> ignored_;
};

}  // namespace spelling
