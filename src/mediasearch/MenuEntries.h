// What the menus of folders and files offer for media libraries and web catalogues.
#pragma once

namespace mediasearch {

void addMenuEntries();

}  // namespace mediasearch
