// Which text is meant. Each has a name, such as texts::severalLayers, made from resources/texts: a text
// that is not there does not compile.
#pragma once

struct TextId {
  /// Under which it stands in the files of resources/texts: "layer.several", or a number.
  const char* id = "";
};
