// Work that is only tried out: a drag, a choice that is still being made.
#pragma once

#include "document/ZAdadTransDoc.h"

namespace document {

/// What is done as long as it lives shows in the drawing, and is taken back whole, without a trace
/// in the history, unless it is kept. Trials can lie within each other.
class Trial {
 public:
  explicit Trial(ZAdadTransDoc& document);
  ~Trial() { takeBack(); }
  Trial(const Trial&) = delete;
  Trial& operator=(const Trial&) = delete;

  /// Ends it: what was done is one step.
  void keep() { end(true); }
  void takeBack() { end(false); }

 private:
  void end(bool keeps);

  const DocumentKey& drawing_;  // the user may close it
  bool isOver_ = false;
};

}  // namespace document
