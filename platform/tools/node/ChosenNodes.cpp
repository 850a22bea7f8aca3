/*
 * Keeps the nodes that others have chosen until the node tool fetches them. While an object is
 * being edited, its own path tells which nodes are chosen; for the others waiting() does. Marks
 * belong to points by index alone, so they are ignored once the number of points differs.
 */
#include "tools/node/ChosenNodes.h"

#include <unordered_map>

#include "geometry/Nodes.h"
#include "tools/node/EditedCurve.h"
#include "tools/node/NodeTool.h"

namespace tools {

namespace {

using Marks = std::vector<geometry::NodeType>;

std::unordered_map<WNodeHandle, Marks>& waiting() {
  static std::unordered_map<WNodeHandle, Marks> marks;
  return marks;
}

const Marks& marksOf(WNodeHandle object) {
  static const Marks none;
  const EditedCurve* const edited = editedCurve();
  if (edited && edited->object() == object) return edited->path().types;
  const auto found = waiting().find(object);
  return found == waiting().end() ? none : found->second;
}

/// They hold as long as the path has as many points.
bool enable(geometry::Path& path, const Marks& marks) {
  geometry::enableAll(path, false);
  if (marks.size() != path.types.size()) return false;
  for (std::size_t i = 0; i < marks.size(); ++i) path.types[i].setEnabled(marks[i].isEnabled());
  return true;
}

}  // namespace

void chooseNodes(WNodeHandle object, const geometry::Path& marked) {
  // Handles that no longer lead to an object are swept out here, so the map does not grow with
  // them.
  std::erase_if(waiting(), [](const auto& each) { return !each.first; });
  waiting()[object] = marked.types;
  // Told while the entry still waits, so that a listener can take even an empty choice, which
  // clears the nodes. Afterwards an empty one has no use.
  nodesChosenByOthers().tell();
  if (geometry::enabledCount(marked) == 0) waiting().erase(object);
}

void markChosenNodes(WNodeHandle object, geometry::Path& path) {
  enable(path, marksOf(object));
}
bool isNodeChosen(WNodeHandle object, std::size_t point, std::size_t points) {
  const Marks& marks = marksOf(object);
  return marks.size() == points && marks[point].isEnabled();
}

bool takeChosenNodes(WNodeHandle object, geometry::Path& path) {
  const auto found = waiting().find(object);
  if (found == waiting().end()) return false;
  const Marks marks = std::move(found->second);
  waiting().erase(found);
  return enable(path, marks);
}

Event<>& nodesChosenByOthers() {
  static Event<> event;
  return event;
}

}  // namespace tools
