#include "document/PictureLinks.h"

#include "document/NumberedProperties.h"

namespace document {

namespace {

template <class Value>
Value valueOf(const Details& details, int number) {
  const auto found = details.properties.find(number);
  if (found == details.properties.end()) return {};
  const Value* const value = std::get_if<Value>(&found->second);
  return value ? *value : Value();
}

}  // namespace

bool isLinkedPicture(const Node& node) {
  return node.pathType == PathType::bitmap && node.details &&
         node.details->properties.contains(linkedFileProperty);
}

bool hasOwnPixels(const Node& node) {
  return node.pathType == PathType::bitmap && node.details && node.details->image &&
         !isLinkedPicture(node);
}

std::optional<PictureLink> pictureLinkOf(const Node& node) {
  return isLinkedPicture(node) ? fileLinkOf(node) : std::nullopt;
}

std::optional<PictureLink> fileLinkOf(const Node& node) {
  if (!node.details || !node.details->properties.contains(linkedFileProperty)) return std::nullopt;
  const Details& details = *node.details;
  return PictureLink{valueOf<std::string>(details, linkedFileProperty),
                     int(valueOf<std::int64_t>(details, linkedImageProperty)),
                     valueOf<std::int64_t>(details, linkedTimeProperty),
                     valueOf<std::int64_t>(details, linkedSizeProperty)};
}

void setPictureLink(Details& picture, const std::optional<PictureLink>& link) {
  for (const int number :
       {linkedFileProperty, linkedImageProperty, linkedTimeProperty, linkedSizeProperty}) {
    picture.properties.erase(number);
  }
  if (!link) return;
  picture.properties[linkedFileProperty] = link->file;
  picture.properties[linkedImageProperty] = std::int64_t(link->image);
  picture.properties[linkedTimeProperty] = link->written;
  picture.properties[linkedSizeProperty] = link->size;
}

}  // namespace document
