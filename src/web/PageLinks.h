// Where links of a drawing lead: to its own pages and objects, or elsewhere.
#pragma once

#include <map>
#include <string>

#include "module/web/Publication.h"

namespace web {

/// Addresses as the published pages have them.
class PageLinks {
 public:
  explicit PageLinks(const Publication& publication);

  /// Empty where the address leads to nothing that there is.
  std::string resolve(const std::string& address) const;

 private:
  const std::vector<std::string>& fileNames_;
  /// The files of the pages on which objects with these names lie; empty for every page.
  std::map<std::string, std::string, std::less<>> anchors_;
};

}  // namespace web
