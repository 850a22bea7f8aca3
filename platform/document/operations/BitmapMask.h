// Hides colours of bitmaps.
#pragma once

#include <optional>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "raster/ColourMask.h"

// Carries a colour mask from LogBitmapColorMask through the log to maskColours, which gives the
// same one to all chosen bitmaps. The conversion goes along because setting a mask needs it, and
// it must not be null.
struct IDrawBitmapMaskData {
  static constexpr IID iid = "{72577C05-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::maskColours};
  /// Without one all colours are seen again.
  std::optional<raster::ColourMask> mask{};
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
};

Result LogBitmapColorMask(const document::Subject& bitmaps, IDrawBitmapMaskData data);

namespace document {
struct Work;
}
namespace document::operations {

Result maskColours(Work& work, IDrawBitmapMaskData& data);

}  // namespace document::operations
