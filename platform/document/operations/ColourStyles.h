// Operations on the colour styles of the document. Fills and outlines follow, those of letters too.
#pragma once

#include <unordered_map>

#include "base/Each.h"
#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "styles/ColourStyles.h"

namespace document {

/// The colour styles as they are to be.
struct ColourStylesData {
  std::shared_ptr<const styles::ColourStyles> styles;
  /// What begins to follow them in the objects that the operation is for.
  Each<fills::Fill> fills{};
  Each<fills::Outline> outlines{};
};

/// Colours like these get the styles beside them, and their colours.
using StyledColours = std::unordered_map<colour::Colour, styles::ColourStyleId>;
Each<fills::Fill> fillsFollowing(std::shared_ptr<const styles::ColourStyles> styles,
                                 StyledColours colours);
Each<fills::Outline> outlinesFollowing(std::shared_ptr<const styles::ColourStyles> styles,
                                       StyledColours colours);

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
