/*
 * Parks the open step on a stack in the history while the object lives, then puts it back; nested
 * ones return in reverse order.
 */
#include "document/Interlude.h"

#include "document/ZAdadTransDoc.h"

namespace document {

Interlude::Interlude(ZAdadTransDoc& document)
    : drawing_(document.key()), before_(document.latest()) {
  CTransactionMgr& history = *document.GetTransactionMgr();
  history.waiting_.push_back(std::exchange(history.open_, {}));
}

Interlude::~Interlude() {
  if (!drawing_.document()) return;
  CTransactionMgr& history = *drawing_.document()->GetTransactionMgr();
  const std::size_t bytes = history.open_.step.bytes;
  history.open_ = std::move(history.waiting_.back());
  history.waiting_.pop_back();
  // Carried over by hand, as the resumed step replaces the one that counted these bytes.
  history.open_.step.bytes += bytes;
  // What has not begun yet begins where the drawing is now.
  if (!history.open_.hasBegun && !drawing_.latest().isSameAs(before_))
    history.open_.step.before = history.whereabouts();
}

}  // namespace document
