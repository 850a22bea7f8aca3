// Operations that give bitmaps other pixels.
#pragma once

#include "colour/Profile.h"
#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"

struct IDrawConvertByProfileData {
  static constexpr IID iid = "{72577C21-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::convertColours};
  std::string file{};
};

/// Throws away the pixels around the outline that cuts the picture out.
Result LogBitmapCrop(const document::Subject& bitmaps);
/// Takes the pixels for numbers of the profile in a file, and turns them into the drawing's.
Result LogConvertByICCProfile(const document::Subject& bitmaps, std::string file);

namespace document {
struct Work;

bool canBeCropped(const Node& node);

}  // namespace document
namespace document::operations {

Result cropBitmaps(Work& work);
Result convertByProfile(Work& work, IDrawConvertByProfileData& data);

}  // namespace document::operations
