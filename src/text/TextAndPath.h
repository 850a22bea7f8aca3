#pragma once

#include <optional>

#include "document/WNodeHandle.h"

class WVGDoc;

/// A text and the object that it can be written along, when these two are selected.
struct TextAndPath {
  WNodeHandle text;
  WNodeHandle path;
};
std::optional<TextAndPath> selectedTextAndPath(const WVGDoc& document);
