// Asks web servers whether they have what an address names.
#pragma once

#include <string>

#include "base/Result.h"
#include "base/Threads.h"

namespace transfer {

/// The number that the server answers, such as 200 or 404, at the end of all redirections. Nothing
/// is fetched. Fails for servers that can't be reached, take too long or send from one place to the
/// next without an end. For any thread.
Outcome<int> askForStatus(const std::string& address, const Progress& progress);

}  // namespace transfer
