// Which site the user wants to visit, and as whom.
#pragma once

#include <optional>
#include <string>

#include "module/sites/LinkFiles.h"

namespace sites {

/// Offers those of the last time. None when the user wants none.
std::optional<SiteLink> AskSiteAddress();

struct Login {
  /// Empty for an anonymous one.
  std::string user;
  std::string password;
};
std::optional<Login> AskUserName(const std::string& host);

}  // namespace sites
