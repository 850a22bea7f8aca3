// The user's turn in the middle of a step: a macro that has begun one asks him something, or an
// operation takes the ground away from what he has under way.
#pragma once

#include "document/CTransactionMgr.h"

namespace document {

/// As long as it lives, no step is open. If the drawing changes meanwhile, what had been done
/// before becomes a step of its own, and what comes afterwards another one; else the step goes on
/// as if nothing had been.
class Interlude {
 public:
  explicit Interlude(ZAdadTransDoc& document);
  ~Interlude();
  Interlude(const Interlude&) = delete;
  Interlude& operator=(const Interlude&) = delete;

 private:
  const DocumentKey& drawing_;  // the user may close it
  const Version before_;
};

}  // namespace document
