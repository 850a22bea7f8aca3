// Objects that stay more than a picture on web pages: they lie on a layer of their own, and show in
// the drawing roughly what a browser will.
#pragma once

#include <functional>

#include "base/Result.h"
#include "document/Draft.h"
#include "raster/Image.h"

class WVGDoc;

namespace web {

/// By how much the active page is larger than the paper of a new drawing: what a click places there
/// is so, too.
double sizeOnPage(const WVGDoc& document);
/// Why the web layer of the active page takes no objects.
Result refusalOfWebLayer(const WVGDoc& document);

/// Puts a new object onto the web layer of the active page, which is made when there is none. It is
/// selected, and all of it one step. `fill` gives it its properties and its look.
Result placeOnWebLayer(WVGDoc& document, document::PathType kind, Point corner,
                       const std::function<void(document::Draft&, document::NodeId)>& fill);

/// Changes what such an object is, as one step. Locked ones stay as they are.
Result changeOnWebLayer(WVGDoc& document, const WNodeHandle& object,
                        const std::function<void(document::Draft&, document::NodeId)>& change);

/// The upper left corner of the object stays.
void setPicture(document::Node& node, raster::ImagePtr picture, std::int32_t width,
                std::int32_t height);

}  // namespace web
