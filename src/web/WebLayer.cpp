#include "module/web/WebLayer.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageData.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/operations/WebObjects.h"
#include "document/preferences/WPrefsDoc.h"
#include "geometry/Shapes.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/operations.h"
#include "names/texts/writing.h"

namespace web {

double sizeOnPage(const WVGDoc& document) {
  const document::Version& version = document.version();
  const Rect& paper = version.find(version.data().activePage)->details->page->area();
  const WPrefsDoc usual;
  return double(std::max(paper.width(), paper.height())) /
         std::max(usual.GetPaperWidth(), usual.GetPaperHeight());
}

Result refusalOfWebLayer(const WVGDoc& document) {
  const document::Version& version = document.version();
  const document::Node* const here =
      document::webLayerOf(version, *version.find(version.data().activePage));
  if (!here) return {};
  const document::Bars bars = barsOf(version, *here);
  const bool isLocked = bars.has(document::Bar::lockedLayer);
  if (!isLocked && !bars.has(document::Bar::hiddenLayer)) return {};
  return Result::failure(
      filled(loadString(isLocked ? texts::operationActiveLocked : texts::operationActiveHidden),
             {here->name()}));
}

Result placeOnWebLayer(WVGDoc& document, document::PathType kind, Point corner,
                       const std::function<void(document::Draft&, document::NodeId)>& fill) {
  return document::allOrNothing(document, [&]() -> Result {
    const auto layer = LogLayerCreateHtml(document, loadString(texts::webTextLayer),
                                          colour::Colour::rgb(0, 112, 128));
    if (!layer) return layer.result();
    const document::Version& version = document.version();
    const document::Node& here =
        *document::webLayerOf(version, *version.find(version.data().activePage));
    if (Result refusal = refusalOfWebLayer(document); !refusal) return refusal;
    const document::Spot spot = document::Spot::frontOf(here.id);
    const auto added =
        document::addObjects(document, document::Operation::createObject, document::Selects::added,
                             [&](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
                               document::Node node;
                               node.pathType = kind;
                               node.transformation = Matrix::translation(corner.x, corner.y);
                               node.details = std::make_shared<document::Details>();
                               const document::NodeId id = draft.add(std::move(node), spot);
                               fill(draft, id);
                               return std::vector{id};
                             });
    return added.result();
  });
}

Result changeOnWebLayer(WVGDoc& document, const WNodeHandle& object,
                        const std::function<void(document::Draft&, document::NodeId)>& change) {
  return document::changeEach({document, {object}}, document::Operation::editFormObject, change);
}

void setPicture(document::Node& node, raster::ImagePtr picture, std::int32_t width,
                std::int32_t height) {
  auto details = std::make_shared<document::Details>(*node.details);
  details->image = std::move(picture);
  // Counted from the corner, so that the object grows to the right and down.
  details->imageBox = {0, 0, width, -height};
  node.path = std::make_shared<const geometry::Path>(geometry::rectangle(details->imageBox));
  node.details = std::move(details);
}

}  // namespace web
