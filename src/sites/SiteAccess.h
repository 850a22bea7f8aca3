// How the user gets into each site. Names and passwords are kept for as long as the program runs,
// and nowhere else.
#pragma once

#include <functional>

#include "base/Threads.h"
#include "module/sites/SiteDialogs.h"
#include "transfer/FtpServer.h"

namespace sites {

/// Asks a server something, for any thread but the user's own: he may have to say who he is, or
/// whether he accepts that the way there is not encrypted. `folder` is one on the site.
Result speakTo(const std::string& host, const std::string& folder, Progress& progress,
               const std::function<Result(const transfer::FtpServer&)>& work);

/// The user wants to come in another way.
void forgetAccess(const std::string& host);

}  // namespace sites
