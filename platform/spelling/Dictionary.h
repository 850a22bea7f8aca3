// The words of a language, and what somebody who misspelt one may have meant. Dictionaries are read
// when they are first needed and kept; they are for the thread of the windows alone.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace spelling {

/// A word as dictionaries have it: with straight apostrophes, and without places where it may be
/// divided.
std::u32string plain(std::u32string_view word);
std::string plain(std::string_view word);

class Dictionary {
 public:
  /// For a language as in "en-GB"; null where none is installed. It waits while the dictionary is
  /// being read.
  static Dictionary* of(const std::string& language);
  /// Reading takes a while: begins it, and answers whether it is done. `whenDone` is called in
  /// another thread.
  static bool isRead(const std::string& language, const std::function<void()>& whenDone);

  Dictionary(const Dictionary&) = delete;
  Dictionary& operator=(const Dictionary&) = delete;
  ~Dictionary();

  bool knows(std::u32string_view word);
  /// The likeliest first.
  std::vector<std::string> suggest(std::string_view word) const;
  /// What a word is when it has no ending: "turn" for "turned".
  std::vector<std::string> stems(std::string_view word) const;

 private:
  struct Parts;
  explicit Dictionary(const std::string& file);

  std::unique_ptr<Parts> parts_;
};

}  // namespace spelling
