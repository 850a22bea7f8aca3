#include "document/Children.h"

namespace document {

NodeId Children::inFrontOf(std::uint64_t place) const {
  const std::size_t index = tree_.indexOf(place) + 1;
  return index < size() ? tree_.at(index).id : noNode;
}

NodeId Children::behind(std::uint64_t place) const {
  const std::size_t index = tree_.indexOf(place);
  return index > 0 ? tree_.at(index - 1).id : noNode;
}

}  // namespace document
