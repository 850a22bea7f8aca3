// Files of other programs: they are brought into drawings, and drawings are written for them.

#include "module/filters/ExchangeCommands.h"
#include "module/filters/ImportPlacing.h"

namespace filters {

void install() {
  addCommands<WVGDoc>(&addImportCommands);
  addCommands<WVGDoc>(&addExportCommands);
  initializeImportPlacing();
}

}  // namespace filters
