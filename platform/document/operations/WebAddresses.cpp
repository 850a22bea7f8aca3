#include "document/operations/WebAddresses.h"

#include <algorithm>

#include "base/Text.h"
#include "document/Log.h"
#include "document/NumberedProperties.h"
#include "document/TransactionTable.h"

Result LogUrlUpdate(const document::Subject& objects, URLINFO address) {
  IDrawUrlUpdateData data{.address = std::move(address)};
  return document::log(objects, 259, data);
}

Result LogUrlBookmark(const document::Subject& object, std::string bookmark) {
  IDrawUrlUpdateData data{.what = IDrawUrlUpdateData::What::bookmark,
                          .bookmark = std::move(bookmark)};
  return document::log(object, 259, data);
}

namespace document {

URLINFO webAddressOf(const Node& node) {
  URLINFO info{propertyOf<std::string>(node, webAddressProperty)};
  if (info.address.empty()) return info;
  if (const auto* const region = findProperty<std::int64_t>(node, webRegionProperty))
    info.region = URLINFO::Region(std::clamp<std::int64_t>(*region, 0, 2));
  return info;
}

std::string schemeOf(const std::string& address) {
  const std::size_t colon = address.find(':');
  if (colon == std::string::npos || colon == 0) return {};
  const std::string_view start = std::string_view(address).substr(0, colon);
  const auto isFit = [](unsigned char sign) {
    return std::isalnum(sign) || sign == '+' || sign == '-' || sign == '.';
  };
  // "example.org:8080" has none.
  const bool isPort = colon + 1 < address.size() && std::isdigit(address[colon + 1]) &&
                      start.find('.') != std::string_view::npos;
  return std::ranges::all_of(start, isFit) && !isPort ? toLower(start) : std::string();
}

std::string fullAddress(const std::string& address) {
  const std::string target(trimmed(address));
  if (target.empty() || !schemeOf(target).empty()) return target;
  return (startsWithIgnoringCase(target, "ftp.") ? "ftp://" : "http://") + target;
}

std::string bookmarkOf(const Node& node) {
  return propertyOf<std::string>(node, anchorNameProperty);
}

Result operations::updateAddresses(Work& work, IDrawUrlUpdateData& data) {
  for (const NodeId id : work.nodes) {
    work.draft.changeDetails(id, [&](Details& details) {
      if (data.what == IDrawUrlUpdateData::What::bookmark)
        return setTextProperty(details, anchorNameProperty, data.bookmark);
      setTextProperty(details, webAddressProperty, data.address.address);
      if (data.address.address.empty() || data.address.region == URLINFO::Region::none) {
        details.properties.erase(webRegionProperty);
      } else {
        details.properties[webRegionProperty] = std::int64_t(data.address.region);
      }
    });
  }
  return {};
}

}  // namespace document
