/*
 * Sets or takes away the colour mask of each chosen bitmap that has pixels of its own, and refuses
 * if there is none.
 */
#include "document/operations/BitmapMask.h"

#include "document/ColourMasks.h"
#include "document/Log.h"
#include "document/PictureLinks.h"
#include "document/TransactionTable.h"
#include "names/texts/bitmap-pixels.h"

Result LogBitmapColorMask(const document::Subject& bitmaps, IDrawBitmapMaskData data) {
  return document::log(bitmaps, document::Operation::maskColours, data);
}

namespace document {

Result operations::maskColours(Work& work, IDrawBitmapMaskData& data) {
  bool isDone = false;
  for (const NodeId id : work.objects()) {
    if (!hasOwnPixels(work.node(id))) continue;
    Result masked;
    work.draft.changeDetails(
        id, [&](Details& bitmap) { masked = setColourMask(bitmap, data.mask, *data.colours); });
    // The result comes out of the callback through this variable; the first failure ends the loop.
    if (!masked) return masked;
    isDone = true;
  }
  return isDone ? Result() : refused(texts::operationNoBitmap);
}

}  // namespace document
