#include "filters/ObjectPainter.h"

#include "document/PageTree.h"
#include "filters/LinkedPictures.h"
#include "filters/PagePicture.h"

namespace filters {

Outcome<document::PaintedObjects> paintObjects(const document::Version& version,
                                               const std::vector<document::NodeId>& objects,
                                               const IDrawConvertToBitmapData& wanted,
                                               const Progress* progress) {
  const document::Node* page = version.find(objects.front());
  while (page && page->treeNodeType != document::TreeNodeType::page) {
    page = version.find(page->parent);
  }
  const PagePicture picture{.page = page ? page->id : document::noNode,
                            .objects = objects,
                            .resolution = Resolution::perInch(wanted.dotsPerInch),
                            .antialiased = wanted.antialiased,
                            .onlyPrintable = false,
                            .transparent = wanted.isTransparent,
                            .colours = wanted.colours,
                            .progress = progress};
  const document::Version whole = withWholePictures(version, objects);
  const auto image = paint(whole, picture);
  if (!image) return image.result();
  return document::PaintedObjects{*image, areaOf(whole, picture)};
}

}  // namespace filters
