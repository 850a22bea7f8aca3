/*
 * Gives linked pictures new pixels and a new link, or none, in one step; both Log functions end in
 * resolvePictureLink, with the image already read by the caller.
 */
#include "document/operations/PictureLinks.h"

#include "base/Strings.h"
#include "document/Log.h"
#include "document/TransactionTable.h"
#include "document/operations/BitmapPixels.h"
#include "names/texts/operations.h"

Result LogBitmapResolveLink(const document::Subject& picture,
                            std::shared_ptr<const raster::Image> image) {
  // The link stays empty, which makes the picture part of the drawing.
  IDrawBitmapResolveLinkData data{std::move(image)};
  return document::log(picture, document::Operation::changePicture, data);
}

Result LogBitmapLink(const document::Subject& picture, std::shared_ptr<const raster::Image> standIn,
                     document::PictureLink link) {
  // Built by hand instead of through document::log, so that the step can get its own name before
  // it is logged.
  const auto transaction = newTransaction(picture.document(), document::Operation::changePicture);
  *transaction->data<IDrawBitmapResolveLinkData>() = {std::move(standIn), std::move(link)};
  transaction->SetName(loadString(texts::undoUpdateLink));
  return logTransaction(transaction, picture);
}

Result document::operations::resolvePictureLink(Work& work, IDrawBitmapResolveLinkData& data) {
  bool isDone = false;
  for (const NodeId id : work.objects()) {
    // Other objects are skipped, and without an image all are, so the step is refused below. One
    // changed picture is enough for success.
    if (!isLinkedPicture(work.node(id)) || !data.image) continue;
    setPixels(work.draft, id, inShapeOf(*work.node(id).details->image, data.image));
    work.draft.changeDetails(id, [&](Details& picture) { setPictureLink(picture, data.link); });
    isDone = true;
  }
  return isDone ? Result() : refused(texts::operationNothingLinkedToFiles);
}
