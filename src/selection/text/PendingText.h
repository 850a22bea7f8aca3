// Font, size and style that the user has chosen on the bar wait until the keyboard leaves it, or
// until anything else is done to the drawing, and then make one step. They are meant for the text
// that was current when he chose them.
#pragma once

#include <functional>

#include "base/Result.h"
#include "text/Attributes.h"

class WVGDoc;

class PendingText {
 public:
  static void merge(WVGDoc& document, const TXT_SetAttributes& change);
  /// Of the current text, as they will be. Good until the next call.
  static const TXT_Attributes& attributes(WVGDoc& document);
  /// By how much the current text will grow with its letters; 1 while no size waits, and for
  /// frames, which keep theirs.
  static double growth(WVGDoc& document);
  /// What waits, together with one more change.
  static Result apply(WVGDoc& document, const TXT_SetAttributes& more = {});
  /// The same for any other change: both make one step.
  static Result applyWith(WVGDoc& document, const std::function<Result()>& change);
  static void drop();
};
