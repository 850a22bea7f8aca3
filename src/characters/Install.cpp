// All characters of a font: typed into texts, placed as curves, and made from objects.

#include "module/characters/Characters.h"
#include "module/characters/SymbolTiling.h"
#include "module/frame/PropertyFields.h"

namespace characters {

void install() {
  addCommands<WVGDoc>(&addFontCharacterCommand);
  addFields(&registerInsertCharacterPanel);
  registerSymbolState();
}

}  // namespace characters
