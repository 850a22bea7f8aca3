// Data of the operations on texts.
#pragma once

#include <optional>

#include "base/Each.h"
#include "com/Guid.h"
#include "document/Operation.h"
#include "document/TEXT.h"
#include "document/TextShapes.h"
#include "text/Case.h"
#include "text/Frame.h"

/// Of changes that were made already, through TEXT.
struct IDrawTextEditData {
  static constexpr IID iid = "{FB1BC67E-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::editText,
                                                       document::Operation::typeText};
  TEXT_GLOBALUNDORECORD record;
};
struct IDrawTextUndoData {
  static constexpr IID iid = "{B060A0B2-DF33-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::type};
  WNodeHandle frame;
  TEXT_GLOBALUNDORECORD record;
};

/// The second frame follows the first in their story.
struct IDrawTextLinkFramesData {
  static constexpr IID iid = "{FB1BC647-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::linkFrames,
                                                       document::Operation::linkFramesOfGroup};
  WNodeHandle first;
  WNodeHandle second;
  /// Made for this link, or none.
  WNodeHandle created;
  /// Whose text had to be recorded, or none.
  WNodeHandle recorded;
};

struct IDrawTextColumnsData {
  static constexpr IID iid = "{FB1BC67F-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::columns};
  Each<TXT_Columns> each{};
};

/// How paragraph text flows around each object.
struct IDrawTextRepelData {
  static constexpr IID iid = "{FB1BC681-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::wrapText};
  Each<CTxtRepelInfo> each{};
};

/// The text runs along the outline of the object, or, without settings, fills it.
struct IDrawTextShapeData {
  static constexpr IID iid = "{6E0B7B6B-2B0C-4E0B-8C53-0D1C0C8B7A41}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::fitTextToPath,
                                                       document::Operation::placeTextInside};
  WNodeHandle text;
  WNodeHandle shape;
  std::optional<FITTEXTDATA> fit;
};

/// Letters that have all that `wanted` sets get what `change` sets.
struct IDrawTextReplaceData {
  static constexpr IID iid = "{72577C12-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::replaceText};
  TXT_Attributes wanted;
  TXT_SetAttributes change;
};

struct IDrawTextChangeCaseData {
  static constexpr IID iid = "{FB1BC680-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::changeCase};
  text::Case wanted = text::Case::sentences;
};
