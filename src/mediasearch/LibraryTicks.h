// The media libraries as a list of boxes to tick: those that are searched.
#pragma once

#include "medialibrary/Libraries.h"
#include "windows/controls/WCheckTree.h"

namespace mediasearch {

void showTicks(WCheckTree& tree, const medialibrary::Libraries& libraries);
/// What the user has ticked holds from now on, also in the next run.
void takeTicks(const WCheckTree& tree, medialibrary::Libraries& libraries);
void keepSelection(const medialibrary::Libraries& libraries);

}  // namespace mediasearch
