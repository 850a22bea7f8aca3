#include "module/docview/CommandSteps.h"

#include <algorithm>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "module/docview/SelectionTests.h"
#include "names/texts/editing.h"
#include "names/texts/operations.h"
#include "tools/base/StateMachine.h"

void restartBaseState() {
  if (SMGetActiveStateMachine()) (void)SMStartAtState(pickState);
}

Result placeWithinReach(WVGDoc& document, const std::function<Result()>& change) {
  return document::allOrNothing(document, [&] {
    const Result done = change();
    if (!done) return done;
    const document::Version& version = document.version();
    const bool isWithinReach =
        std::ranges::all_of(document.selection().ids(), [&](document::NodeId id) {
          const Rect& box = version.box(*version.find(id));
          return box.left >= -farthestPlace && box.bottom >= -farthestPlace &&
                 box.right <= farthestPlace && box.top <= farthestPlace;
        });
    return isWithinReach ? done : document::refused(texts::operationOutOfRange);
  });
}

Result CheckSelectedConnectorEnds(const WVGDoc& document) {
  const bool isTied = selection::any(document, [&](const auto&, const document::Node& node) {
    return node.pathType == document::PathType::connector && node.details &&
           std::ranges::any_of(node.details->links.to, [&](const document::Link& end) {
             return selection::isSelected(document, end.node);
           });
  });
  return isTied ? Result::failure(loadString(texts::connectorWithConnectedObject)) : Result();
}
