/*
 * Makes an arrowhead of a drawn shape and stores it in the user's library.
 * createArrowheadFromSelection asks first and reports the outcome; createArrowhead does the work
 * and can be called on its own, as it tests the node itself.
 */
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
bool isShape(const document::Node* node) {
  using document::PathType;
  // Null fails the first test, so callers can pass on what single() gives them.
  return node && node->treeNodeType == document::TreeNodeType::object &&
         node->pathType != PathType::paragraphText && node->pathType != PathType::bitmap &&
         hasPath(*node);
}

}  // namespace

bool CanCreateArrowhead(const WVGDoc& document) {
  return isShape(document.GetSelectionInfo().single());
}

Outcome<int> createArrowhead(const document::Node* node) {
  if (!isShape(node)) return Result::failure(texts::arrowheadNoArea);
  geometry::Path shape = pathOf(*node);
  // Takes in the object's own transformation, so that a turned shape gives a turned arrowhead.
  shape.transform(node->transformation);
  const auto arrowhead = fills::Arrowhead::fromShape(shape, node->name());
  if (!arrowhead) return Result::failure(texts::arrowheadNoArea);
  const int number = fills::Library::ofProgram().addArrowhead(arrowhead);
  // 0 is no arrowhead's number but says that there is no room left.
  if (number == 0) return Result::failure(texts::arrowheadFull);
  const Result saved = panels::saveUserLibrary();
  if (!saved) return saved;
  return number;
}

void createArrowheadFromSelection(const WVGDoc& document) {
  // Without a suitable shape nothing is asked and nothing happens.
  if (!CanCreateArrowhead(document) ||
      AppMessageBox({.text = loadString(texts::arrowheadQuestion),
                     .type = MB_OKCANCEL | MB_ICONQUESTION}) != IDOK)
    return;
  const Outcome<int> added = createArrowhead(document.GetSelectionInfo().single());
  tools::report(added.result());
  if (added) StatusSetMessageText(loadString(texts::arrowheadAdded));
}
