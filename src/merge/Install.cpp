// Print merge: one drawing, many copies, each with its own data.

#include "module/app/Occasions.h"
#include "module/frame/PropertyFields.h"
#include "module/merge/PrintMerge.h"
#include "names/texts/merge.h"

namespace merge {

void install() {
  onOccasion([](const Announcement& announcement) {
    if (announcement.occasion == Occasion::closing) putBarAway(*announcement.document);
    return announcement.occasion != Occasion::mayClose ||
           mayLoseRecords(*announcement.document, texts::mergeRecordsLost);
  });
  addCommands<WVGDoc>(&addMergeCommands);
  addFields(&registerFieldPlacing);
  initializeFieldPlacing();
}

}  // namespace merge
