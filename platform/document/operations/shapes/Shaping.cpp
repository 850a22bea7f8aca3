#include "document/operations/shapes/Shaping.h"

#include <algorithm>

#include "document/Log.h"
#include "document/TransactionTable.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Areas.h"
#include "geometry/Subpaths.h"

Result LogWeld(const document::Subject& objects, IDrawShapingData& data) {
  return document::log(objects, 106, data);
}

Result LogCombine(const document::Subject& objects) {
  IDrawShapingData data;
  data.isShaping = false;
  return document::log(objects, 106, data, 104);
}

Result LogBreakApart(const document::Subject& objects) {
  return document::log(objects, 105);
}

namespace document::operations {

namespace {

using geometry::Path;
using Operation = IDrawShapingData::Operation;
using Problem = IDrawShapingData::Problem;

/// Lines that are open have no area, and stay as they are.
Path welded(const std::vector<Path>& shapes) {
  std::vector<Path> areas;
  Path lines;
  for (const Path& shape : shapes) {
    areas.push_back(subpathsThatAre(true, shape));
    lines.append(subpathsThatAre(false, shape));
  }
  Path result = geometry::weld(areas);
  result.append(lines);
  return result;
}

/// Where groups hold several shapes, they count as one area.
Path areaOf(const Version& version, const Node& node) {
  if (node.treeNodeType == TreeNodeType::object) return pathOnPage(version, node);
  std::vector<Path> shapes;
  for (const NodeId id : objectsIn(version, {node.id})) {
    shapes.push_back(pathOnPage(version, *version.find(id)));
  }
  return welded(shapes);
}

/// The first shape is the target.
Path shaped(Operation operation, const std::vector<Path>& shapes) {
  if (operation == Operation::weld) return welded(shapes);
  std::vector<Path> areas;
  for (std::size_t i = 1; i < shapes.size(); ++i) {
    areas.push_back(subpathsThatAre(true, shapes[i]));
  }
  if (operation != Operation::intersect) {
    return geometry::trim(shapes.front(),
                          areas.size() == 1 ? areas.front() : geometry::weld(areas));
  }
  Path result = shapes.front();
  for (const Path& area : areas) result = geometry::intersect(result, area);
  return result;
}

/// A new object that looks like a model, where `place` lies.
NodeId addLike(Work& work, NodeId model, NodeId place, Path path) {
  const NodeId id = work.draft.copy(model, Spot::directlyInFrontOf(work.node(place)));
  setPathOnPage(work.draft, id, std::move(path));
  return id;
}

Result combine(Work& work, IDrawShapingData& data) {
  const std::vector<NodeId> objects = objectsIn(work.version(), work.nodes);
  Path all;
  NodeId model = noNode;
  int count = 0;
  for (const NodeId id : objects) {
    const Path path = pathOnPage(work.version(), work.node(id));
    if (path.isEmpty()) continue;
    if (model == noNode) model = id;
    all.append(path);
    ++count;
  }
  if (count < 2) return refused("two-to-combine");

  const NodeId foremost = *std::ranges::max_element(work.nodes, [&](NodeId a, NodeId b) {
    return work.version().isBehind(work.node(a), work.node(b));
  });
  const NodeId combined = addLike(work, model, foremost, std::move(all));
  for (const NodeId id : work.nodes) work.draft.remove(id);
  data.problem = Problem::none;
  data.result = work.document.handle(combined);
  work.result = {combined};
  return {};
}

}  // namespace

Result shape(Work& work, IDrawShapingData& data) {
  data.problem = Problem::failed;
  data.result = {};
  if (!data.isShaping) return combine(work, data);

  const NodeId target = work.nodes.front();
  std::vector<Path> shapes;
  for (const NodeId id : work.nodes) {
    Path area = areaOf(work.version(), work.node(id));
    if (!area.isEmpty()) shapes.push_back(std::move(area));
    if (shapes.empty()) return refused("target-without-outline");
  }
  if (shapes.size() < 2 && data.operation != Operation::weld) {
    return refused("two-to-shape");
  }
  Path result = shaped(data.operation, shapes);
  if (result.isEmpty()) {
    if (data.operation == Operation::intersect) {
      data.problem = Problem::nothingShared;
      return refused("no-overlap");
    }
    return refused("nothing-left");
  }

  const NodeId model = objectsIn(work.version(), {target}).front();
  const NodeId made = addLike(work, model, target, std::move(result));
  if (!data.keepsTarget) work.draft.remove(target);
  if (!data.keepsSources) {
    for (std::size_t i = 1; i < work.nodes.size(); ++i) work.draft.remove(work.nodes[i]);
  }
  data.problem = Problem::none;
  data.result = work.document.handle(made);
  work.result = {made};
  return {};
}

Result breakApart(Work& work) {
  std::vector<NodeId> pieces;
  bool changed = false;
  for (const NodeId id : work.nodes) {
    const Path whole = work.node(id).treeNodeType == TreeNodeType::object && work.node(id).path
                           ? pathOf(work.node(id))
                           : Path();
    const auto subpaths = subpathsOf(whole);
    if (subpaths.size() < 2) {
      pieces.push_back(id);
      continue;
    }
    NodeId last = id;
    for (const geometry::Subpath& subpath : subpaths) {
      last = work.draft.copy(id, Spot::directlyInFrontOf(work.node(last)));
      setPath(work.draft, last, extracted(whole, subpath));
      pieces.push_back(last);
    }
    work.draft.remove(id);
    changed = true;
  }
  if (!changed) return refused("one-part");
  work.result = std::move(pieces);
  return {};
}

}  // namespace document::operations
