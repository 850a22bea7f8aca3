// Shapes and effects that components have made: the drawing keeps whose they are.
#pragma once

#include <string>

#include "document/NumberedProperties.h"
#include "document/Step.h"
#include "document/ZAdadTransDoc.h"

namespace ofComponents {

/// The numbers of the properties under which the name of the component stands.
enum class Kind { shape = 16220, effect = 16221 };

inline bool is(Kind kind, const document::Node& node) {
  return document::findProperty<std::string>(node, document::PropertyNumber(kind)) != nullptr;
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
