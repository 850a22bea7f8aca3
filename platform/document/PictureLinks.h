// Pictures that stay in a file beside the drawing. The drawing itself holds a small one that stands
// for them; whoever prints or exports takes the file (filters/LinkedPictures.h).
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "document/Node.h"

namespace document {

struct PictureLink {
  /// With its whole path.
  std::string file;
  /// Which of several pictures in the file, from 0.
  int image = 0;
  /// When the file was written and how large it was, as the drawing knows it.
  std::int64_t written = 0;
  std::int64_t size = 0;
  /// Of the whole picture; empty where nobody has looked.
  PixelSize pixels = {};

  friend bool operator==(const PictureLink&, const PictureLink&) = default;
};

/// Of any object that follows a file.
std::optional<PictureLink> fileLinkOf(const Node& node);
/// Nothing for a picture that the drawing holds itself.
std::optional<PictureLink> pictureLinkOf(const Node& node);
bool isLinkedPicture(const Node& node);
/// Whether the drawing has a picture's pixels itself, so that they can be changed.
bool hasOwnPixels(const Node& node);
/// How many the whole picture has, also where the drawing holds a small one in its place.
PixelSize pixelsOf(const Node& picture);
/// Without a link the drawing holds the picture from then on.
void setPictureLink(Details& picture, const std::optional<PictureLink>& link);

}  // namespace document
