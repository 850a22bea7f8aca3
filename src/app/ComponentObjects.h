// Shapes and effects that components have made: the drawing keeps whose they are.
#pragma once

#include <string>

#include "document/NumberedProperties.h"

namespace ofComponents {

/// The numbers of the properties under which the name of the component stands.
enum class Kind { shape = 16220, effect = 16221 };

inline bool is(Kind kind, const document::Node& node) {
  return document::findProperty<std::string>(node, document::PropertyNumber(kind)) != nullptr;
}

inline void keepMaker(document::Details& details, Kind kind, std::string_view component) {
  details.properties[int(kind)] = std::string(component);
}

}  // namespace ofComponents
