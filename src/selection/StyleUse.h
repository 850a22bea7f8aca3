// What the user does with the named styles of a drawing: for the objects that are selected, for the
// text that he edits, and with the list itself. Each is one step.
#pragma once

#include <bitset>

#include "document/operations/Styles.h"
#include "module/docview/WVGDoc.h"

/// As the user knows it: those that come with the program go by fixed identifiers in files.
std::string nameForUser(const WStyle& style);
/// The one that the user knows by that name; null for none.
WStylePtr styleShownAs(const WStyleList& styles, const std::string& name);

/// What a style can be made from, and the style that it follows.
struct StyledObject {
  WNodeHandle object;
  WStylePtr style;
  /// Of the edited text what its selected letters have in common.
  TXT_Attributes look;
  /// It has something of its own.
  bool isOverridden = false;

  explicit operator bool() const { return bool(object); }
};
/// The edited text, or the first selected object: of an effect the one that it is made from. None
/// where that can have no style.
StyledObject GetStyleSourceObject(const WVGDoc& document);

/// The kinds of style that something selected can follow, by their numbers; of an edited text its
/// own.
std::bitset<styles::kinds> GetSelectionTextKinds(const WVGDoc& document);
/// The styles of these kinds by their names.
std::vector<WStylePtr> stylesForSelection(const WVGDoc& document);

Result ApplyStyleToSelection(WVGDoc& document, const std::string& style);
/// Takes back what the selected objects, or the paragraphs of the edited text, have of their own.
Result revertToStyle(WVGDoc& document);

/// "Object style", or with the first free number.
std::string MakeNewStyleName(const WVGDoc& document, styles::Kind kind);
/// A new style with a name that is free; without an object it looks as the default one.
Outcome<WStylePtr> CreateStyleFromObject(WVGDoc& document, styles::Kind kind, WNodeHandle object);
/// The name as the user types it.
Result RenameStyle(WVGDoc& document, const WStyle& style, const std::string& name);
/// A default style stays, which is no failure.
Result DeleteStyle(WVGDoc& document, const WStyle& style);
/// Without flags it goes on carrying what it does, and all in which the object looks otherwise.
Result UpdateStyleFromObject(WVGDoc& document, const WStyle& style, WNodeHandle object,
                             std::optional<STYLEFLAGS> flags = {});
Result UpdateStyleFromAttributes(WVGDoc& document, const WStyle& style, STYLEFLAGS flags,
                                 TXT_Attributes attributes);
