// Data of the operations on texts.
#pragma once

#include <optional>

#include "com/Guid.h"
#include "document/TEXT.h"
#include "text/Case.h"
#include "text/Frame.h"

/// Of changes that were made already, through TEXT.
struct IDrawTextEditData {
  static constexpr IID iid = "{FB1BC67E-DFC8-11D3-B6B6-009027575F64}"_guid;
  TEXT_GLOBALUNDORECORD record;
};
struct IDrawTextUndoData {
  static constexpr IID iid = "{B060A0B2-DF33-11D3-B6B6-009027575F64}"_guid;
  WNodeHandle frame;
  TEXT_GLOBALUNDORECORD record;
};

/// The second frame follows the first in their story.
struct IDrawTextLinkFramesData {
  static constexpr IID iid = "{FB1BC647-DFC8-11D3-B6B6-009027575F64}"_guid;
  WNodeHandle first;
  WNodeHandle second;
  /// Made for this link, or none.
  WNodeHandle created;
  /// Whose text had to be recorded, or none.
  WNodeHandle recorded;
};

struct IDrawTextColumnsData {
  static constexpr IID iid = "{FB1BC67F-DFC8-11D3-B6B6-009027575F64}"_guid;
  TXT_Columns columns;
};

struct IDrawTextChangeCaseData {
  static constexpr IID iid = "{FB1BC680-DFC8-11D3-B6B6-009027575F64}"_guid;
  text::Case wanted = text::Case::sentences;
};
