// Changes how a drawing shows depth. What is drawn already stays as it is.
#pragma once

#include "com/Guid.h"
#include "document/CDrawingProfile.h"
#include "document/CTransactionMgr.h"

struct IDrawProfileData {
  static constexpr IID iid = "{6B1D54A2-0C7E-4F39-8E52-A47D93C1F608}"_guid;
  CDrawingProfile profile{};
};

/// A profile that is not valid is refused as a whole.
Result LogDrawingProfile(const document::Subject& document, CDrawingProfile profile);

namespace document {
struct Work;
}
namespace document::operations {

Result setDrawingProfile(Work& work, IDrawProfileData& data);

}  // namespace document::operations
