#include "module/frame/Arrowheads.h"

#include "application/Status.h"
#include "base/Strings.h"
#include "document/operations/shapes/PagePaths.h"
#include "fills/Arrowhead.h"
#include "fills/Library.h"
#include "module/app/Messages.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/frame.h"
#include "panels/UserLibrary.h"
#include "tools/base/Creation.h"

namespace {

/// Letters are shapes too.
const document::Node* selectedShape(const WVGDoc& document) {
  using document::PathType;
  const document::Node* const node = document.GetSelectionInfo().single();
  const bool isShape = node && node->treeNodeType == document::TreeNodeType::object &&
                       node->pathType != PathType::paragraphText &&
                       node->pathType != PathType::bitmap && hasPath(*node);
  return isShape ? node : nullptr;
}

Outcome<int> addArrowhead(const document::Node& node) {
  geometry::Path shape = pathOf(node);
  shape.transform(node.transformation);
  const auto arrowhead = fills::Arrowhead::fromShape(shape, node.name());
  if (!arrowhead) return Result::failure(texts::arrowheadNoArea);
  const int number = fills::Library::ofProgram().addArrowhead(arrowhead);
  if (number == 0) return Result::failure(texts::arrowheadFull);
  const Result saved = panels::saveUserLibrary();
  if (!saved) return saved;
  return number;
}

}  // namespace

bool CanCreateArrowhead(const WVGDoc& document) {
  return selectedShape(document) != nullptr;
}

int CreateArrowheadFromSelection(WVGDoc& document, bool silent) {
  const document::Node* const shape = selectedShape(document);
  if (!shape) return -1;
  if (!silent && AppMessageBox({.text = loadString(texts::arrowheadQuestion),
                                .type = MB_OKCANCEL | MB_ICONQUESTION}) != IDOK) {
    return -1;
  }
  const Outcome<int> added = addArrowhead(*shape);
  if (!silent) tools::report(added.result());
  if (!added) return -1;
  if (!silent) StatusSetMessageText(loadString(texts::arrowheadAdded));
  return *added;
}
