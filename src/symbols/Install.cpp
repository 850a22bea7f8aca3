// Symbols: drawn once, placed often, changed everywhere at once.

#include "module/frame/PropertyFields.h"
#include "module/symbols/Symbols.h"

namespace symbols {

void install() {
  addCommands<WVGDoc>(&addSymbolCommands);
  addFields(&registerSymbolsPanel);
}

}  // namespace symbols
