// Which text is meant. Each has a name, such as texts::severalLayers, made from resources/texts: a
// text that is not there does not compile.
#pragma once

#include <string_view>

struct TextId {
  /// Under which it stands in the files of resources/texts: "layer.several", or a number.
  const char* id = "";

  friend constexpr bool operator==(TextId a, TextId b) { return std::string_view(a.id) == b.id; }
};
