// Objects that are cut, joined and converted.

#include <algorithm>

#include "document/operations/Arranging.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "tools/base/Creation.h"

namespace {

using document::Nodes;
using Operation = IDrawShapingData::Operation;

/// The selected objects, the foremost first.
Nodes inStackingOrder(const WVGDoc& document) {
  const document::Version& version = document.version();
  std::vector<document::NodeId> ids = document.selection().ids();
  std::ranges::sort(ids, [&version](document::NodeId a, document::NodeId b) {
    return version.isBehind(*version.find(b), *version.find(a));
  });
  return document.handles(ids);
}

Result shapeOrdered(WVGDoc& document, const Nodes& objects, Operation operation,
                    bool keepsSources) {
  IDrawShapingData data{.operation = operation, .keepsSources = keepsSources};
  if (Result shaped = LogWeld({document, objects}, data); !shaped) return shaped;
  document.TreeMgr()->ClearSel();
  document.TreeMgr()->SelectNode(data.result);
  return {};
}

/// Each object loses what those in front of it hide.
Result trimHidden(WVGDoc& document) {
  if (Result ungrouped = LogUngroupAll(document);
      !ungrouped && selection::any(document, document::isUngroupable)) {
    return ungrouped;
  }
  const Nodes objects = inStackingOrder(document);
  Nodes results{objects.front()};
  Result last = Result::failure("");
  for (std::size_t i = 1; i < objects.size(); ++i) {
    Nodes targetAndSources{objects[i]};
    targetAndSources.insert(targetAndSources.end(), objects.begin(), objects.begin() + i);
    IDrawShapingData data{.operation = Operation::trimHidden, .keepsSources = true};
    Result trimmed = LogWeld({document, targetAndSources}, data);
    results.push_back(trimmed ? data.result : objects[i]);
    if (trimmed || !last) last = std::move(trimmed);
  }
  document.TreeMgr()->ClearSel();
  for (const WNodeHandle& node : results) document.TreeMgr()->SelectNode(node);
  return last;
}

Result shapeSelection(WVGDoc& document, Operation operation) {
  switch (operation) {
    case Operation::trimHidden:
      return trimHidden(document);
    case Operation::trimFront:
      return shapeOrdered(document, inStackingOrder(document), operation, false);
    case Operation::trimBack: {
      Nodes objects = inStackingOrder(document);
      std::ranges::reverse(objects);
      return shapeOrdered(document, objects, operation, false);
    }
    default: {
      IDrawShapingData data{.operation = operation,
                            .keepsTarget = operation == Operation::intersect,
                            .keepsSources = operation != Operation::weld};
      return LogWeld(document, data);
    }
  }
}

constexpr std::pair<UINT, Operation> shapings[] = {
    {33877, Operation::weld},       {33879, Operation::intersect}, {33881, Operation::trim},
    {33885, Operation::trimHidden}, {33886, Operation::trimFront}, {33887, Operation::trimBack},
};

void shape(WVGDoc& document, UINT command) {
  const auto row = std::ranges::find(shapings, command, &std::pair<UINT, Operation>::first);
  CTransactionMgr& history = *document.GetTransactionMgr();
  history.StartGroup();
  const Result shaped = shapeSelection(document, row->second);
  history.EndGroup();
  tools::report(shaped);
}

template <auto log>
void operate(WVGDoc& document) {
  tools::report(log(document));
}

template <std::size_t least>
void updateWithObjects(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected() >= least);
}

}  // namespace

void addShapingCommands(DocumentCommands& map) {
  for (const auto& [command, operation] : shapings) {
    map.command(command, &shape).update(command, &updateWithObjects<2>);
  }
  map.command(33583, &operate<LogCombine>)
      .update(33583, &updateWithObjects<2>)
      .command(33584, &operate<LogBreakApart>)
      .update(33584, &updateWithObjects<1>)
      .command(33586, &operate<LogConvertToCurves>)
      .update(33586, &updateWithObjects<1>)
      .command(34016, &operate<LogOutlineToObject>)
      .update(34016, &updateWithObjects<1>)
      .command(36164, &operate<LogCurveClose>)
      .update(36164, &updateWithObjects<1>);
}
