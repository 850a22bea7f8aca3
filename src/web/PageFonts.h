// The fonts of the texts on a web page. They go with it, so that the texts look there as they do in
// the drawing.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "fonts/Style.h"

namespace web {

class PageFonts {
 public:
  void use(const std::string& family, fonts::Style style, std::u32string_view letters);

  struct File {
    std::string bytes;
    /// For a style sheet; the file's address is still to be put in the place of %1.
    std::string rule;
  };
  /// One for each font that is there and may go with the page. Browsers take another for the rest.
  std::vector<File> files() const;

 private:
  struct Key {
    std::string family;
    int weight = 0;
    bool italic = false;

    friend auto operator<=>(const Key&, const Key&) = default;
  };
  std::map<Key, std::u32string> letters_;
};

}  // namespace web
