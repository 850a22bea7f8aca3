#include "document/operations/DocumentPreferences.h"

#include "document/Figures.h"
#include "document/HelpLayers.h"
#include "document/Log.h"
#include "document/TransactionTable.h"

Result LogPreferences(ZAdadTransDoc& document, const std::function<void(WPrefsDoc&)>& change) {
  const auto changed = std::make_shared<WPrefsDoc>(document.version().preferences());
  change(*changed);
  if (*changed == document.version().preferences()) return {};
  IDrawPreferencesData data{changed};
  return document::log(document, document::Operation::changeSettings, data);
}

namespace document::operations {

Result setPreferences(Work& work, IDrawPreferencesData& data) {
  const WPrefsDoc before = work.draft.version().preferences();
  work.draft.preferences() = *data.preferences;
  showHelpLayers(work.draft);
  followPreferences(work.draft, before);
  return {};
}

}  // namespace document::operations
