#include "module/objectmanager/DrawingTree.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "module/selection/ObjectKinds.h"
#include "names/texts/objectmanager.h"
#include "names/texts/start.h"

using document::Node;
using document::TreeNodeType;

std::vector<RowId> DrawingTree::rowsIn(RowId parent) const {
  std::vector<RowId> rows;
  if (!version_) return rows;
  if (parent == topRow) {
    for (const Node* page : version_->pages()) rows.push_back(page->id);
    rows.push_back(document::masterPage);
  } else if (const Node* node = find(parent)) {
    node->children.fromBack([&rows](document::NodeId child) { rows.push_back(child); });
    std::ranges::reverse(rows);
  }
  return rows;
}

bool DrawingTree::hasRows(RowId row) const {
  const Node* const node = find(row);
  return node && !node->children.isEmpty();
}

RowId DrawingTree::parentOf(RowId row) const {
  const Node* const node = find(row);
  return !node || node->treeNodeType == TreeNodeType::page ? topRow : node->parent;
}

RowCell DrawingTree::cell(RowId row, int) const {
  const Node* const node = find(row);
  if (!node) return {};
  RowCell cell{.text = node->name(), .isFaint = !node->flags.visible};
  const document::DocumentData& data = version_->data();
  if (node->treeNodeType == TreeNodeType::page) {
    cell.isBold = row == data.activePage;
    if (row == document::masterPage) {
      cell.text = loadString(texts::objectsMasterPage);
    } else if (cell.text.empty()) {
      const auto pages = version_->pages();
      const auto place = std::ranges::find(pages, node) - pages.begin();
      cell.text = loadString(texts::pageWord) + std::to_string(place + 1);
    }
  } else if (node->treeNodeType == TreeNodeType::layer) {
    cell.isBold = row == data.activeLayer;
  } else if (cell.text.empty()) {
    cell.text = withCapital(kindText(*version_, *node));
  }
  return cell;
}
