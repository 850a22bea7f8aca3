#include "module/objectmanager/TreeLabels.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/PageTree.h"
#include "module/selection/ObjectDescription.h"
#include "names/texts/objectmanager.h"
#include "names/texts/start.h"

using document::Node;
using document::TreeNodeType;
using document::Version;

namespace {

std::string pageLabel(const Version& version, const Node& page) {
  if (page.id == document::masterPage) return loadString(texts::objectsMasterPage);
  const auto pages = version.pages();
  const auto number = std::to_string(std::ranges::find(pages, &page) - pages.begin() + 1);
  return page.name().empty() ? loadString(texts::pageWord) + number : number + ": " + page.name();
}

}  // namespace

std::string labelOf(const Version& version, const Node& node) {
  if (node.treeNodeType == TreeNodeType::page) return pageLabel(version, node);
  if (!node.name().empty() || isStructural(node.treeNodeType)) return node.name();
  return withCapital(linkedKindText(version, node));
}

std::string labelWithLooks(const Version& version, const Node& node) {
  std::string label = labelOf(version, node);
  if (node.treeNodeType != TreeNodeType::object) return label;
  std::string looks = node.fill ? describeFill(*node.fill) : std::string();
  if (node.outline) {
    if (!looks.empty()) looks += ", ";
    looks += describeOutline(*node.outline, version.preferences());
  }
  return looks.empty() ? label : label + " – " + looks;
}

const char* treeIcon(const Node& node) {
  if (node.treeNodeType == TreeNodeType::page) return "page-setup";
  return node.treeNodeType == TreeNodeType::layer ? "layer" : kindIcon(node);
}
