#include "document/BegunText.h"

#include "document/ZAdadTransDoc.h"

namespace document {

WNodeHandle BegunText::begin(ZAdadTransDoc& document,
                             const std::function<std::optional<NodeId>(Draft&)>& add) {
  std::optional<NodeId> made;
  const Result done = change(document, [&](Draft& draft) { made = add(draft); });
  return done && made ? document.handle(*made) : WNodeHandle();
}

Result BegunText::change(ZAdadTransDoc& document, const std::function<void(Draft&)>& change) {
  return document.edit([&](Draft& draft) {
    change(draft);
    return Result();
  });
}

void BegunText::takeBack(ZAdadTransDoc& document) {
  document.GetTransactionMgr()->TakeBackUnlogged();
}

}  // namespace document
