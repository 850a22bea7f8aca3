// Dictionaries are written in many encodings. Only their readers see this.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct UConverter;

namespace spelling {

class Encoding {
 public:
  /// By the name that a dictionary has for it.
  explicit Encoding(std::string name);
  ~Encoding();

  /// Nothing when the encoding lacks one of the characters.
  std::optional<std::string> fromUtf8(std::string_view text) const;
  std::string toUtf8(std::string_view bytes) const;

 private:
  /// Null for UTF-8.
  UConverter* converter_ = nullptr;
};

}  // namespace spelling
