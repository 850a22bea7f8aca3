// Print merge: one drawing, many copies, each with its own data.

#include "module/frame/PropertyFields.h"
#include "module/merge/PrintMerge.h"

namespace merge {

void install() {
  addCommands<WVGDoc>(&addMergeCommands);
  addFields(&registerFieldPlacing);
  initializeFieldPlacing();
}

}  // namespace merge
