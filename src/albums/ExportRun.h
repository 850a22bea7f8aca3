// An export of many files beside the user's work: he sees how far it is, is asked about files that
// are there already, and gets a list of what has failed.
#pragma once

#include "module/albums/ExportBatch.h"

namespace albums {

void startExport(std::shared_ptr<ExportBatch> batch);
/// The same, and returns when it is done. A failure when not all were exported.
Result runExport(std::shared_ptr<ExportBatch> batch);

/// All that are under way, when the user ends the program: he waits for them, or stops them.
void finishExports();
/// The same when nobody can be asked. What has been written stays.
void stopExports();

}  // namespace albums
