#include "module/docview/CommandSteps.h"

#include <algorithm>

#include "base/Strings.h"
#include "module/docview/SelectionTests.h"
#include "names/texts/editing.h"
#include "tools/base/StateMachine.h"

void restartBaseState() {
  if (SMGetActiveStateMachine()) (void)SMStartAtState(pickState);
}

Result CheckSelectedConnectorEnds(const WVGDoc& document) {
  const bool isTied = selection::any(document, [&](const auto&, const document::Node& node) {
    return node.pathType == document::PathType::connector && node.details &&
           std::ranges::any_of(node.details->links.to, [&](const document::Link& end) {
             return selection::holdsEnd(document, end);
           });
  });
  return isTied ? Result::failure(loadString(texts::connectorWithConnectedObject)) : Result();
}
