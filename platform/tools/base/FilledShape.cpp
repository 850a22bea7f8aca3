/*
 * Leads a place to the object seen there, or else to the outline around it, and selects that alone
 * if it can be changed.
 */
#include "tools/base/FilledShape.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/EffectGroups.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "tools/base/Pointing.h"

namespace tools {

void selectFilledAt(CZozivorView& view, Point place, bool takesText) {
  CZozivorDoc& document = *view.GetDocument();
  const document::Version& version = document.version();
  const document::Node* object = objectAt(view, place);
  object = object ? &seenAt(version, *object, place) : outlineAround(view, place);
  if (object) object = version.find(modelOf(version, object->id));
  if (!object) return;
  // A drag across a selected box may begin on one of the letters in it.
  const document::Node* const around = version.find(document::shapeFilledBy(*object));
  // A text fails here if the shape it fills is selected; it then has to pass canReshape like any
  // other object.
  const bool isText = takesText && document::isText(*object) &&
                      isFree(version, *object, document::toChange) &&
                      !(around && isSelected(document, *around));
  // If neither holds, the selection stays as it was.
  if (isText || canReshape(version, *object)) selectOnly(document, {object->id});
}

Matrix fillToPage(const document::Version& version, const document::Node& shape) {
  // The shape's own transformation comes first, as the second matrix starts from its result.
  return then(shape.transformation, wayFromFoot(version, &shape));
}

}  // namespace tools
