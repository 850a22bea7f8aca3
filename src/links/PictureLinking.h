// What users do with pictures that follow files.
#pragma once

#include <functional>

#include "module/docview/WVGDoc.h"

namespace links {

/// Reads the files again and shows what is new. The drawing waits while they are read. `then` is
/// called when all have been tried.
void updatePictures(WVGDoc& document, const document::Nodes& pictures,
                    std::function<void()> then = {});
/// The drawing holds them from now on, with all their pixels.
void embedPictures(WVGDoc& document, const document::Nodes& pictures);
/// The user shows where the file is now. Others that were in the same folder are found there too.
void findPicture(WVGDoc& document, const WNodeHandle& picture);

/// All pictures of the layers that can be edited.
document::Nodes linkedPictures(const WVGDoc& document);

/// A drawing was moved together with its files: they are found beside it, as they lay beside the
/// old place. Nothing to undo, and nothing to save.
void followMovedDrawing(WVGDoc& document);
/// Keeps for that where the drawing is being saved.
void keepPlace(WVGDoc& document, const std::string& file);

}  // namespace links
