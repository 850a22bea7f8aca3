// A colour that the user is still mixing: the selected objects show it, and one step comes of it
// when he has come to the end.
#pragma once

#include <optional>

#include "colour/Colour.h"
#include "module/frame/TryOut.h"

class Recolouring {
 public:
  enum class Part { fill, outline };

  /// Nothing happens while no objects are selected, or letters are.
  void preview(Part part, const colour::Colour& colour);
  bool isRunning() const { return tryOut_.has_value(); }
  /// Whether objects or letters are selected that can take a colour.
  static bool isPossible();
  void apply(Part part, const colour::Colour& colour);
  void cancel() { tryOut_.reset(); }

 private:
  WVGDoc* document_ = nullptr;
  std::optional<TryOut> tryOut_;
};
