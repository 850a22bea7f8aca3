// Print merge: one drawing, many copies, each with its own data.

#include "base/Strings.h"
#include "module/app/Messages.h"
#include "module/app/Occasions.h"
#include "module/frame/PropertyFields.h"
#include "module/merge/PrintMerge.h"
#include "names/texts/merge.h"

namespace merge {

namespace {

/// Whatever was typed and is in no file goes with the drawing.
bool mayClose(WVGDoc& document) {
  const auto& data = contextOf(document).data;
  const bool isLost = data && data->sourceKind == CMergeData::Source::typed && !data->savesToFile &&
                      !data->records().empty();
  return !isLost || AppMessageBox({.text = loadString(texts::mergeRecordsLost),
                                   .type = MB_OKCANCEL | MB_ICONEXCLAMATION}) == IDOK;
}

}  // namespace

void install() {
  onOccasion([](const Announcement& announcement) {
    return announcement.occasion != Occasion::mayClose || mayClose(*announcement.document);
  });
  addCommands<WVGDoc>(&addMergeCommands);
  addFields(&registerFieldPlacing);
  initializeFieldPlacing();
}

}  // namespace merge
