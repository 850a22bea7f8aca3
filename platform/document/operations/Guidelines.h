// Operations on guidelines, which lie on the guides layer of a page or of all pages.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/Recipe.h"

struct IDrawGuidelineData {
  static constexpr IID iid = "{72577C0C-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::changeGuide};
  WNodeHandle guideline{};
  document::GuidelineRecipe recipe{};
};

Result LogGuidelineModify(const document::Subject& document, WNodeHandle guideline,
                          const document::GuidelineRecipe& recipe);

namespace document {
struct Work;
class Draft;

/// Puts a guideline on the guides layer of a page, the active one unless it is named.
NodeId addGuideline(Draft& draft, const GuidelineRecipe& recipe, NodeId page = noNode);

}  // namespace document
namespace document::operations {

Result changeGuideline(Work& work, IDrawGuidelineData& data);

}  // namespace document::operations
