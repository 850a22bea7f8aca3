// The parts of a page's picture that can be clicked, and how pages and servers are told of them.
#pragma once

#include <string>
#include <vector>

#include "base/Geometry.h"
#include "geometry/Path.h"
#include "module/web/PageLinks.h"
#include "text/Layout.h"

namespace web {

struct ClickArea {
  document::NodeId object = document::noNode;
  /// Empty for an object that has only words to show.
  std::string address;
  std::string words;
  /// They stand in the picture.
  bool areWordsSeen = false;
  std::string targetFrame;
  std::string comment;
  /// Around it, in pixels of the page. Two are the corners of a rectangle.
  std::vector<RealPoint> corners;

  bool isRectangle() const { return corners.size() == 2; }
};

/// Letters that lead somewhere, and their corners on the page. Several for those that run on.
struct LinkedLetters {
  std::string address;
  std::string words;
  text::Quad corners;
};
/// Those that a frame shows; none for other objects.
std::vector<LinkedLetters> linkedLettersOf(const document::Node& text);

/// What the containers around a node show of an outline on its page.
geometry::Path seenOf(const document::Version& version, const document::Node& node,
                      geometry::Path outline);

/// Of all objects on a page that have an address or words, and of letters that lead somewhere; the
/// frontmost first, since a browser follows the first one that it finds. `apart` stand on the web
/// page by themselves.
std::vector<ClickArea> clickAreasOf(const Publication& publication, const document::Node& page,
                                    const PageLinks& links, const Matrix& toPixels,
                                    const std::vector<document::NodeId>& apart);

/// What a piece of the picture shows of them, counted from its corner.
std::vector<ClickArea> clipped(const std::vector<ClickArea>& areas, const PixelRect& piece);

std::string mapMarkup(const std::vector<ClickArea>& areas, const std::string& name);
std::string serverMap(const std::vector<ClickArea>& areas, bool isCern);

}  // namespace web
