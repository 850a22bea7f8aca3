/*
 * Keeps a node's link to a picture file as numbered properties of its details, and reads it back
 * from them. The property with the file's name alone decides whether there is a link.
 */
#include "document/PictureLinks.h"

#include "document/NumberedProperties.h"
#include "raster/Image.h"

namespace document {

bool isLinkedPicture(const Node& node) {
  return node.pathType == PathType::bitmap && node.details &&
         node.details->properties.contains(linkedFileProperty);
}

// Holding an image isn't enough, since a linked bitmap may hold one too.
bool hasOwnPixels(const Node& node) {
  return node.pathType == PathType::bitmap && node.details && node.details->image &&
         !isLinkedPicture(node);
}

// fileLinkOf doesn't look at the path type, so nodes other than bitmaps are sorted out here first.
std::optional<PictureLink> pictureLinkOf(const Node& node) {
  return isLinkedPicture(node) ? fileLinkOf(node) : std::nullopt;
}

std::optional<PictureLink> fileLinkOf(const Node& node) {
  if (!node.details || !node.details->properties.contains(linkedFileProperty)) return std::nullopt;
  return PictureLink{propertyOf<std::string>(node, linkedFileProperty),
                     int(propertyOf<std::int64_t>(node, linkedImageProperty)),
                     propertyOf<std::int64_t>(node, linkedTimeProperty),
                     propertyOf<std::int64_t>(node, linkedSizeProperty),
                     {int(propertyOf<std::int64_t>(node, linkedWidthProperty)),
                      int(propertyOf<std::int64_t>(node, linkedHeightProperty))}};
}

// Where the link knows no size, the held image answers, so the node must then have details with an
// image.
PixelSize pixelsOf(const Node& picture) {
  const auto link = pictureLinkOf(picture);
  return link && !link->pixels.isEmpty() ? link->pixels : picture.details->image->size();
}

void setPictureLink(Details& picture, const std::optional<PictureLink>& link) {
  // All six go first, so that a new link without a pixel size doesn't keep the width and height of
  // the old one.
  for (const PropertyNumber number :
       {linkedFileProperty, linkedImageProperty, linkedTimeProperty, linkedSizeProperty,
        linkedWidthProperty, linkedHeightProperty}) {
    picture.properties.erase(number);
  }
  if (!link) return;
  picture.properties[linkedFileProperty] = link->file;
  picture.properties[linkedImageProperty] = std::int64_t(link->image);
  picture.properties[linkedTimeProperty] = link->written;
  picture.properties[linkedSizeProperty] = link->size;
  if (link->pixels.isEmpty()) return;
  picture.properties[linkedWidthProperty] = std::int64_t(link->pixels.width);
  picture.properties[linkedHeightProperty] = std::int64_t(link->pixels.height);
}

}  // namespace document
