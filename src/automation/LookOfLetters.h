// Letters of a text object, as macros read and write their fill or their outline.
#pragma once

#include <functional>

#include "module/automation/Bound.h"

template <typename Look>
struct LookOfLetters {
  ComPtr<DocumentBound> owner;
  WNodeHandle text;
  std::function<Look()> read;
  std::function<void(Look)> write;
  /// Goes through those that look alike.
  std::function<void(const std::function<void()>& call)> forEach;
};
