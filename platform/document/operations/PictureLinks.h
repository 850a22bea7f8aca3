// Operations on pictures that follow files. Whoever calls them has read the files.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/PictureLinks.h"

struct IDrawBitmapResolveLinkData {
  static constexpr IID iid = "b7d3f3a4-6a0b-4f0e-9c70-3f6a3a3d5c11"_guid;
  static constexpr document::Operation operations[] = {document::Operation::changePicture};
  /// What the drawing shows from now on.
  std::shared_ptr<const raster::Image> image{};
  /// Nothing for a picture that the drawing holds itself then.
  std::optional<document::PictureLink> link{};
};

/// Puts the whole picture into the drawing.
Result LogBitmapResolveLink(const document::Subject& picture,
                            std::shared_ptr<const raster::Image> image);
/// The picture follows a file, as it is now or another one.
Result LogBitmapLink(const document::Subject& picture, std::shared_ptr<const raster::Image> standIn,
                     document::PictureLink link);

namespace document {
struct Work;
}
namespace document::operations {

Result resolvePictureLink(Work& work, IDrawBitmapResolveLinkData& data);

}  // namespace document::operations
