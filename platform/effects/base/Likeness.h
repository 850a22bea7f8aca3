// Objects as parts of an effect: they look the same, with all that lies in them, but follow nobody.
#pragma once

#include <map>

#include "document/Effect.h"
#include "document/operations/shapes/PagePaths.h"

namespace effects {

class Likeness {
 public:
  /// Appends what is seen of a node, within another part if one is named. Text becomes curves.
  void add(const document::Version& version, const document::Node& node,
           std::vector<document::Node>& parts, document::NodeId within = document::noNode);

 private:
  void addText(const document::Node& text, document::Node part, std::vector<document::Node>& parts);

  /// Whoever draws the same text many times makes its curves once.
  struct Text {
    std::shared_ptr<const text::Layout> layout;
    int frame = 0;
    fills::FillPtr fill;
    fills::OutlinePtr outline;
    std::shared_ptr<const document::Bends> bends;

    friend auto operator<=>(const Text&, const Text&) = default;
  };
  std::map<Text, std::vector<document::Letters>> letters_;
};

}  // namespace effects
