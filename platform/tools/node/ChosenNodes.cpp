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

/// They hold as long as the path has as many points.
bool enable(geometry::Path& path, const Marks& marks) {
  geometry::enableAll(path, false);
  if (marks.size() != path.types.size()) return false;
  for (std::size_t i = 0; i < marks.size(); ++i) path.types[i].setEnabled(marks[i].isEnabled());
  return true;
}

}  // namespace

void chooseNodes(WNodeHandle object, const geometry::Path& marked) {
  std::erase_if(waiting(), [](const auto& each) { return !each.first; });
  waiting()[object] = marked.types;
  nodesChosenByOthers().tell();
  if (geometry::enabledCount(marked) == 0) waiting().erase(object);
}

void markChosenNodes(WNodeHandle object, geometry::Path& path) {
  const EditedCurve* const edited = CRVGetEditedCurve();
  const auto found = waiting().find(object);
  if (edited && edited->object() == object)
    enable(path, edited->path().types);
  else
    enable(path, found == waiting().end() ? Marks() : found->second);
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
