// Shapes and effects that components have made: the drawing keeps whose they are.
#pragma once

#include <string>

#include "document/NumberedProperties.h"
#include "document/Step.h"
#include "document/ZAdadTransDoc.h"

namespace ofComponents {

enum class Kind {
  shape = document::componentShapeProperty,
  effect = document::componentEffectProperty
};

/// The name of the component; null for what none has made.
inline const std::string* nameOfMaker(Kind kind, const document::Node& node) {
  return document::findProperty<std::string>(node, document::PropertyNumber(kind));
}
inline bool is(Kind kind, const document::Node& node) {
  return nameOfMaker(kind, node) != nullptr;
}

inline Result keepMaker(WNodeHandle object, Kind kind, std::string_view component) {
  return changeDrawing(*object.GetDocument(), document::Operation::marker,
                       [&](document::Draft& draft) {
                         draft.changeDetails(object.GetStaticID(), [&](document::Details& details) {
                           details.properties[int(kind)] = std::string(component);
                         });
                         return Result();
                       });
}

}  // namespace ofComponents
