// Settings of a drawing that belong to its history: what is set at GetDocPrefs() does not.
#pragma once

#include <functional>
#include <memory>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"

class WPrefsDoc;

struct IDrawPreferencesData {
  static constexpr IID iid = "{CD94C82C-B3E2-40FE-9A27-B5E6EC0A59CF}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::changeSettings};
  std::shared_ptr<const WPrefsDoc> preferences{};
};

/// Undo gives those back that the change has touched. No step comes of one that changes nothing.
Result LogPreferences(ZAdadTransDoc& document, const std::function<void(WPrefsDoc&)>& change);

namespace document {
struct Work;
}
namespace document::operations {

Result setPreferences(Work& work, IDrawPreferencesData& data);

}  // namespace document::operations
