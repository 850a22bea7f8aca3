#pragma once

namespace sites {

/// To the menus of folders: connecting to a site, keeping it, and what is done with files there.
void addSiteCommands();

}  // namespace sites
