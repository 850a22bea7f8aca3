#include "document/operations/PictureLinks.h"

#include "base/Strings.h"
#include "document/Log.h"
#include "document/TransactionTable.h"
#include "document/operations/BitmapPixels.h"
#include "document/operations/shapes/PagePaths.h"
#include "names/texts/operations.h"

namespace {

constexpr int type = 313;

}  // namespace

Result LogBitmapResolveLink(const document::Subject& picture,
                            std::shared_ptr<const raster::Image> image) {
  IDrawBitmapResolveLinkData data{std::move(image)};
  return document::log(picture, type, data);
}

Result LogBitmapLink(const document::Subject& picture, std::shared_ptr<const raster::Image> standIn,
                     document::PictureLink link) {
  const auto transaction = TRACreateTransaction(picture.document(), type);
  *transaction->data<IDrawBitmapResolveLinkData>() = {std::move(standIn), std::move(link)};
  transaction->SetName(loadString(texts::undoUpdateLink));
  return TRALogTransaction(transaction, picture);
}

Result document::operations::resolvePictureLink(Work& work, IDrawBitmapResolveLinkData& data) {
  bool isDone = false;
  for (const NodeId id : objectsIn(work.version(), work.nodes)) {
    if (!isLinkedPicture(work.node(id)) || !data.image) continue;
    setPixels(work.draft, id, inShapeOf(*work.node(id).details->image, data.image));
    work.draft.changeDetails(id, [&](Details& picture) { setPictureLink(picture, data.link); });
    isDone = true;
  }
  return isDone ? Result() : refused(texts::operationNothingLinkedToFiles);
}
