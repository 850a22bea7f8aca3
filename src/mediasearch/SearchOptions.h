// How the results of a search are shown, which libraries are searched, and where their discs are.
#pragma once

#include "medialibrary/Libraries.h"
#include "module/mediasearch/SearchProfile.h"

namespace mediasearch {

/// What the user applies holds, also when he closes the dialog by Cancel afterwards.
void askForOptions(SearchProfile& profile, medialibrary::Libraries& libraries);

}  // namespace mediasearch
