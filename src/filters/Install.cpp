// Files of other programs: they are brought into drawings, and drawings are written for them.

#include "module/docview/files/Losses.h"
#include "module/docview/files/Opening.h"
#include "module/filters/ExchangeCommands.h"
#include "module/filters/ImportPlacing.h"
#include "module/filters/Importing.h"

namespace filters {

/// What is opened comes as it would be imported.
static Result placeConverted(WVGDoc& document, const std::string& path) {
  const auto imported = ImportFileIntoDocument(&document, path);
  if (imported) tellLosses(imported->losses);
  return imported.result();
}

void install() {
  addCommands<WVGDoc>(&addImportCommands);
  addCommands<WVGDoc>(&addExportCommands);
  initializeImportPlacing();
  openForeignFilesBy({.takes = &canBeConverted, .place = &placeConverted});
}

}  // namespace filters
