// What stands by itself on a web page instead of being a part of the page's picture.
#pragma once

#include <string>
#include <vector>

#include "module/web/Publication.h"

namespace web {

struct ClickArea;

struct ApartObject {
  enum class Kind { text, bitmap, formField, active, rollover };

  const document::Node* node = nullptr;
  Kind kind = Kind::text;
  /// In pixels of the page.
  PixelRect box;
  /// By which links lead to it.
  std::string anchor;
  /// Something of it lies beside its box, since another one has that room. The page's picture shows
  /// it there.
  bool isCut = false;

  /// It would be of no use as a part of a picture.
  bool mustStay() const { return kind == Kind::formField || kind == Kind::active; }
};

/// Of an object that has become a part of the picture.
struct Anchor {
  std::string name;
  int top = 0;
};

struct PageObjects {
  /// The hindmost first.
  std::vector<ApartObject> apart;
  std::vector<Anchor> anchors;

  bool hasFields() const;
  /// Sorted.
  std::vector<document::NodeId> ids() const;
  /// Those that the page's picture leaves out; sorted.
  std::vector<document::NodeId> hidden() const;
  /// They go into the picture; links still lead to them.
  void giveUp(const std::function<bool(const ApartObject&)>& isGivenUp);
  /// Their left and upper edges come to lie on those of others, or of the page, that are closer
  /// than that, as long as they then cover nothing.
  void snapEdges(int tolerance, const std::function<bool(const PixelRect&)>& isBlank);
};

/// Whether it lies on something that can be clicked in the page's picture.
bool isAbove(const ApartObject& object, const std::vector<ClickArea>& areas);

/// Whether a node is one of these, or lies in one.
bool isIn(const document::Version& version, const document::Node& node,
          const std::vector<document::NodeId>& sorted);

PixelRect pixelsOf(const Rect& box, const Matrix& toPixels);

/// What is published of a page, in pixels.
struct PagePixels {
  PixelSize size;
  Matrix toPixels;
};
PagePixels pixelsOf(const Publication& publication, const document::Node& page);

PageObjects objectsOn(const Publication& publication, const document::Node& page,
                      const Matrix& toPixels, PixelSize size);

}  // namespace web
