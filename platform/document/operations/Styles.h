// Operations on the styles of the document, and on the objects and texts that follow them. What an
// object has of its own stays when its style changes.
#pragma once

#include <functional>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"

/// A style that is made, or changed.
struct IDrawStyleData {
  static constexpr IID iid = "{FB1BC663-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::createStyle,
                                                       document::Operation::saveStyle,
                                                       document::Operation::changeStyle};
  styles::Kind kind = styles::Kind::graphic;
  std::string name{};
  TXT_Attributes attributes{};
  /// Given back.
  WStylePtr style{};
};

struct IDrawStyleApplyData {
  static constexpr IID iid = "{FB1BC664-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::applyStyle};
  std::string name{};
};

struct IDrawStyleDeleteData {
  static constexpr IID iid = "{FB1BC666-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::deleteStyle};
  std::string name{};
};

struct IDrawStyleRenameData {
  static constexpr IID iid = "{FB1BC667-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::renameStyle};
  std::string name{};
  std::string newName{};
  /// Another style of that name gives way, and what follows it follows this one.
  bool replaces = false;
};

struct IDrawStyleLoadData {
  static constexpr IID iid = "{FB1BC668-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::loadStyles};
  std::string file{};
  WStyleList::Clash clash = WStyleList::Clash::takesOther;
  /// What the file holds, where it has been read already.
  std::shared_ptr<const WStyleList> styles{};
  /// They take the place of those that are the same ones here.
  std::shared_ptr<const styles::ColourStyles> colourStyles{};
};

/// Answers the new style.
Outcome<WStylePtr> LogStyleNew(const document::Subject& document, styles::Kind kind,
                               std::string name, const TXT_Attributes& attributes);
/// The same from the look of an object or a text.
Outcome<WStylePtr> LogStyleSaveAs(const document::Subject& document, styles::Kind kind,
                                  std::string name, const TXT_Attributes& attributes);
Result LogStyleUpdate(const document::Subject& document, std::string name,
                      const TXT_Attributes& attributes);
/// Other styles, which objects that are there do not follow: for the defaults of new ones. New
/// lines look so on the layer in use, too, where that had a style of its own.
Result LogStyleKeepList(ZAdadTransDoc& document, std::shared_ptr<const WStyleList> styles,
                        bool forNewLines = false);
/// What followed the style keeps its look.
Result LogStyleDelete(const document::Subject& document, std::string name);
Result LogStyleRename(const document::Subject& document, std::string name, std::string newName,
                      bool replaces = false);

// While a text is edited on the screen, these two go to the paragraphs where something is selected.

/// A style for drawn objects gives texts its fill and outline, and they go on following their own.
Result LogStyleApply(const document::Subject& objects, std::string name);
/// Takes back what the objects have of their own.
Result LogStyleRevertTo(const document::Subject& objects);

Result LogStyleSheetLoad(const document::Subject& document, std::string file,
                         WStyleList::Clash clash);
/// The styles of a template, which has been read from the file, take the place of those with the
/// same names; so do its colour styles, wherever they have been changed meanwhile.
Result LogStyleSheetLoad(ZAdadTransDoc& document, std::string file, const document::Version& model);

namespace document {
struct Work;
}  // namespace document
namespace document::operations {

/// Puts a changed list in the place of the old one: objects and texts follow their styles.
/// `renamed` tells the style that has another name. What follows a default style may stay as it is.
Result changeStyles(Work& work, const std::function<Result(WStyleList&)>& change,
                    std::string_view renamed = {}, std::string_view newName = {},
                    bool followDefaults = true);
Result makeStyle(Work& work, IDrawStyleData& data);
Result updateStyle(Work& work, IDrawStyleData& data);
Result deleteStyle(Work& work, IDrawStyleDeleteData& data);
Result renameStyle(Work& work, IDrawStyleRenameData& data);
Result loadStyles(Work& work, IDrawStyleLoadData& data);
Result applyStyle(Work& work, IDrawStyleApplyData& data);
Result revertToStyle(Work& work);

}  // namespace document::operations
