// What a part of the program keeps beside each open drawing, such as how it was printed last. It
// goes when the drawing is closed, and is no step of its history.
#pragma once

#include <map>

#include "document/DocumentKey.h"
#include "document/ZAdadTransDoc.h"

template <class Value>
class PerDrawing {
 public:
  /// Made from the arguments when the drawing has none yet.
  template <class Document, class... Arguments>
  Value& of(Document& document, Arguments&&... arguments) {
    std::erase_if(all_, [](const auto& each) { return !each.first->document(); });
    return all_.try_emplace(&document.key(), std::forward<Arguments>(arguments)...).first->second;
  }

 private:
  std::map<const document::DocumentKey*, Value> all_;
};
