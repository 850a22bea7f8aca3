// Asks to which server published pages go, and as whom.
#pragma once

#include "transfer/FtpUpload.h"

namespace web {

/// False when the user thinks better of it: then the server stays as it was.
bool askForServer(transfer::FtpServer& server);

}  // namespace web
