// Operations on the colour styles of the document. Fills and outlines follow, those of letters too.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/ColourFollowing.h"
#include "document/Operation.h"
#include "styles/ColourStyles.h"

namespace document {

/// The colour styles as they are to be.
struct ColourStylesData {
  std::shared_ptr<const styles::ColourStyles> styles;
  /// Colours that begin to follow a style in the objects that the operation is for; in all of the
  /// drawing when it is for none.
  std::vector<StyledPlace> places = {};
};

}  // namespace document

struct IDrawColorStylesAutoCreateData : document::ColourStylesData {
  static constexpr IID iid = "{FB1BC684-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::createColourStyles};
};
struct IDrawColorStylesMoveData : document::ColourStylesData {
  static constexpr IID iid = "{FB1BC685-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::moveColourStyles};
};
struct IDrawColorStylesDeleteData : document::ColourStylesData {
  static constexpr IID iid = "{72577C03-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::deleteColourStyles};
};
struct IDrawColorStylesUpdateData : document::ColourStylesData {
  static constexpr IID iid = "{72577C04-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::changeColourStyles};
};

/// The new colour styles come as a value: copy document.version().data().colourStyles, change the
/// copy and hand it over. Fills and outlines follow.
Result LogColorStylesAutoCreate(const document::Subject& document,
                                document::ColourStylesData styles);
Result LogColorStylesMove(const document::Subject& document, document::ColourStylesData styles);
Result LogColorStylesDelete(const document::Subject& document, document::ColourStylesData styles);
Result LogColorStylesUpdate(const document::Subject& document, document::ColourStylesData styles);

namespace document {
struct Work;
}  // namespace document
namespace document::operations {

Result setColourStyles(Work& work, ColourStylesData& data);

}  // namespace document::operations
