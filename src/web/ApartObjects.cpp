#include "module/web/ApartObjects.h"

#include <algorithm>
#include <unordered_set>

#include "document/EffectGroups.h"
#include "document/PageData.h"
#include "document/PageTree.h"
#include "document/PictureLinks.h"
#include "document/PixelAt.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/operations/Rollovers.h"
#include "document/operations/WebAddresses.h"
#include "geometry/Path.h"
#include "geometry/WholeBox.h"
#include "module/web/ClickAreas.h"
#include "module/web/TextMarkup.h"
#include "raster/Image.h"
#include "text/Layout.h"

namespace web {

namespace {

using document::Node;
using document::PathType;

/// Upright, whole, and hiding all that lies behind it: so a browser can show its pixels as they
/// are.
bool isPlainBitmap(const Node& node) {
  const document::Details* const details = node.details.get();
  if (node.pathType != PathType::bitmap || !details || !details->image || !node.path) return false;
  const Matrix& map = node.transformation;
  return map.b == 0 && map.d == 0 && map.a > 0 && map.e > 0 && !details->transparency &&
         !details->lens && !details->image->alpha() && node.children.isEmpty() &&
         geometry::isBox(*node.path, details->imageBox) && !document::dotColoursOf(node) &&
         (!node.outline || node.outline->isNone());
}

/// Whether text makes way for an object, or for that whose effect it is.
bool isFlownAround(const document::Version& version, const Node& object) {
  if (document::repelling(version, object)) return true;
  const Node* const group = version.parent(object);
  return group && isEffectGroup(*group) &&
         std::ranges::any_of(document::controlsOf(*group), [&](document::NodeId id) {
           const Node* const control = version.find(id);
           return control && document::repelling(version, *control);
         });
}

/// Of a text with straight lines the room of these, and not of its frame.
std::vector<Rect> paintedBy(const document::Version& version, const Node& node) {
  const bool isStraight =
      document::isText(node) && !node.details->bends &&
      (hasOwnLines(node) || document::frameOf(node).kind == text::Frame::Kind::box);
  if (!isStraight) return {version.paintedBox(node)};
  std::vector<Rect> lines;
  for (const text::Line& line : node.details->layout->lines(node.details->frame)) {
    lines.push_back(
        node.transformation.mapBox(Rect{toUnit(line.start.x), toUnit(line.start.y + line.ascent),
                                        toUnit(line.end.x), toUnit(line.end.y + line.descent)}));
  }
  return lines;
}

class Search {
 public:
  Search(const Publication& publication, const Matrix& toPixels, PixelSize size)
      : publication_(publication),
        version_(publication.seen.version()),
        toPixels_(toPixels),
        size_(size) {}

  /// Of a group before what lies in it.
  void look(const Node& node) {
    seen_.insert(node.id);
    const bool isApart =
        !found.apart.empty() && version_.isWithin(node, found.apart.back().node->id);
    const std::string name = document::bookmarkShownBy(version_, node);
    if (isApart && name.empty()) return;
    const PixelRect box = pixelsOf(version_.box(node), toPixels_);
    const auto kind = isApart ? std::nullopt : kindHere(node);
    const bool isOnPage =
        !box.isEmpty() && box.intersected({0, 0, size_.width, size_.height}) == box;
    if (kind && isOnPage) {
      found.apart.push_back({&node, *kind, box, name});
    } else if (!name.empty()) {
      const PixelRect whole = pixelsOf(boxWithBody(version_, node), toPixels_);
      found.anchors.push_back({name, std::max(whole.top, 0)});
    }
  }

  /// Whether something is painted over an object.
  bool isCovered(const Node& page, const Node& object) const {
    auto all = version_.drawn(page, version_.box(object));
    std::erase_if(all, [this](const Node* each) { return !seen_.contains(each->id); });
    const auto place = std::ranges::find(all, &object);
    if (place == all.end()) return false;
    const std::vector<Rect> own = paintedBy(version_, object);
    return std::any_of(place + 1, all.end(), [&](const Node* above) {
      if (document::isText(object) && isFlownAround(version_, *above)) return false;
      const std::vector<Rect> others = paintedBy(version_, *above);
      return std::ranges::any_of(own, [&others](const Rect& box) {
        return std::ranges::any_of(others,
                                   [&box](const Rect& other) { return box.touches(other); });
      });
    });
  }

  PageObjects found;

 private:
  std::optional<ApartObject::Kind> kindHere(const Node& node) const {
    const auto kind = kindOf(node);
    for (const Node* around = version_.parent(node); kind && !isStructural(around->treeNodeType);
         around = version_.parent(*around)) {
      // Of what a container holds a part is seen.
      if (around->treeNodeType == document::TreeNodeType::object) return {};
      // What is transparent together is so in one picture.
      const bool isWhole =
          around->details && (around->details->transparency || around->details->lens);
      if (isWhole && (kind == ApartObject::Kind::text || kind == ApartObject::Kind::bitmap))
        return {};
    }
    return kind;
  }

  std::optional<ApartObject::Kind> kindOf(const Node& node) const {
    const WHTMLExportSettings& settings = publication_.settings;
    if (settings.hasScripts && document::shownStateOf(node) != document::MouseState::none)
      return ApartObject::Kind::rollover;
    if (node.pathType == PathType::formObject) return ApartObject::Kind::formField;
    if (node.pathType == PathType::activeObject) return ApartObject::Kind::active;
    const bool keepsFile = settings.keepsLinkedFiles && document::pictureLinkOf(node);
    if ((settings.keepsBitmaps || keepsFile) && isPlainBitmap(node))
      return ApartObject::Kind::bitmap;
    const bool isExact = settings.layout != Layout::table;
    if (settings.textAsPicture || !canStayText(node, isExact)) return {};
    const Node* const layer = version_.layerOf(node);
    const bool isForWeb = layer && layer->pathType == PathType::webLayer;
    return isForWeb || isExact || hasOwnLines(node) ? std::optional(ApartObject::Kind::text)
                                                    : std::nullopt;
  }

  const Publication& publication_;
  const document::Version& version_;
  const Matrix toPixels_;
  const PixelSize size_;
  std::unordered_set<document::NodeId> seen_;
};

/// The paper, with all that reaches over its edges. Where pages face each other that is seen on the
/// next one.
Rect areaOf(const Publication& publication, const Node& page) {
  const filters::Seen& seen = publication.seen;
  if (!publication.drawing.part().objects.empty()) return seen.area();
  const Rect& paper = page.details->page->area();
  Rect area = paper;
  if (seen.version().preferences().GetFacingPages()) return area;
  seen.forEachOn(page.id, [&](const Node& node) {
    if (!isStructural(seen.version().parent(node)->treeNodeType)) return;
    const Rect& box = seen.version().paintedBox(node);
    if (box.touches(paper)) area.include(box);
  });
  return area;
}

bool overlap(const PixelRect& a, const PixelRect& b) {
  return !a.intersected(b).isEmpty();
}

/// Buttons side by side share their lines. As their pictures are cut from the page, each can show
/// its own part of it.
void partNeighbours(std::vector<ApartObject>& objects) {
  constexpr int small = 4;
  for (ApartObject& object : objects) {
    PixelRect& box = object.box;
    for (const ApartObject& other : objects) {
      if (&other == &object) break;
      const PixelRect both = box.intersected(other.box);
      if (object.kind != ApartObject::Kind::rollover || other.kind != object.kind || both.isEmpty())
        continue;
      const PixelRect whole = box;
      if (both.width() * small <= std::min(box.width(), other.box.width())) {
        box.left > other.box.left ? void(box.left = both.right) : void(box.right = both.left);
      } else if (both.height() * small <= std::min(box.height(), other.box.height())) {
        box.top > other.box.top ? void(box.top = both.bottom) : void(box.bottom = both.top);
      }
      // Of buttons in a row that is only their common line.
      constexpr int line = 2;
      object.isCut |= (box.height() < whole.height() && both.width() + line < whole.width()) ||
                      (box.width() < whole.width() && both.height() + line < whole.height());
    }
  }
}

}  // namespace

bool isIn(const document::Version& version, const Node& node,
          const std::vector<document::NodeId>& sorted) {
  const Node* around = &node;
  while (around && !std::ranges::binary_search(sorted, around->id))
    around = version.parent(*around);
  return around;
}

bool PageObjects::hasFields() const {
  return std::ranges::count(apart, ApartObject::Kind::formField, &ApartObject::kind) > 0;
}

std::vector<document::NodeId> PageObjects::ids() const {
  std::vector<document::NodeId> ids;
  for (const ApartObject& object : apart) ids.push_back(object.node->id);
  std::ranges::sort(ids);
  return ids;
}

std::vector<document::NodeId> PageObjects::hidden() const {
  std::vector<document::NodeId> ids;
  for (const ApartObject& object : apart)
    if (!object.isCut) ids.push_back(object.node->id);
  std::ranges::sort(ids);
  return ids;
}

void PageObjects::giveUp(const std::function<bool(const ApartObject&)>& isGivenUp) {
  std::erase_if(apart, [&](const ApartObject& object) {
    const bool goes = isGivenUp(object);
    if (goes && !object.anchor.empty()) anchors.push_back({object.anchor, object.box.top});
    return goes;
  });
}

void PageObjects::snapEdges(int tolerance, const std::function<bool(const PixelRect&)>& isBlank) {
  for (std::size_t i = 0; i < apart.size(); ++i) {
    PixelRect& box = apart[i].box;
    const auto nearest = [&](int PixelRect::*from, int PixelRect::*to) {
      int best = box.*from < tolerance ? 0 : box.*from;
      for (std::size_t j = 0; j < i; ++j) {
        for (const int edge : {apart[j].box.*from, apart[j].box.*to}) {
          const int way = box.*from - edge;
          if (way == 0) return 0;
          if (way > 0 && way < tolerance && (best == box.*from || edge > best)) best = edge;
        }
      }
      return best - box.*from;
    };
    const PixelRect moved = box.moved(nearest(&PixelRect::left, &PixelRect::right),
                                      nearest(&PixelRect::top, &PixelRect::bottom));
    const bool isFree = std::ranges::none_of(apart, [&](const ApartObject& other) {
      return &other != &apart[i] && overlap(other.box, moved);
    });
    if (isFree && isBlank(moved)) box = moved;
  }
}

bool isAbove(const ApartObject& object, const std::vector<ClickArea>& areas) {
  return std::ranges::any_of(clipped(areas, object.box),
                             [](const ClickArea& area) { return !area.address.empty(); });
}

PixelRect pixelsOf(const Rect& box, const Matrix& toPixels) {
  const RealPoint first = toPixels.map(RealPoint{double(box.left), double(box.top)});
  const RealPoint last = toPixels.map(RealPoint{double(box.right), double(box.bottom)});
  return {int(std::lround(first.x)), int(std::lround(first.y)), int(std::lround(last.x)),
          int(std::lround(last.y))};
}

PagePixels pixelsOf(const Publication& publication, const Node& page) {
  const double scale = double(publication.settings.dotsPerInch) / unitsPerInch;
  const auto pixels = [scale](auto length) {
    return std::max(1, int(std::lround(double(length) * scale)));
  };
  const Rect area = areaOf(publication, page);
  return {.size = {pixels(area.width()), pixels(area.height())},
          .toPixels = {scale, 0, -scale * area.left, 0, -scale, scale * area.top}};
}

PageObjects objectsOn(const Publication& publication, const Node& page, const Matrix& toPixels,
                      PixelSize size) {
  Search search(publication, toPixels, size);
  publication.seen.forEachOn(page.id, [&search](const Node& node) { search.look(node); });
  PageObjects& found = search.found;
  if (publication.settings.layout == Layout::picture) {
    found.giveUp([](const ApartObject&) { return true; });
  }
  // The pictures of a rollover show what lies above it too.
  found.giveUp([&](const ApartObject& object) {
    return object.kind != ApartObject::Kind::rollover && !object.mustStay() &&
           search.isCovered(page, *object.node);
  });
  if (publication.settings.layout != Layout::table) return std::move(found);
  // A table has no room for two in one place. What would be dead as a part of the picture has it
  // before others, and of several such the first.
  partNeighbours(found.apart);
  const auto needOf = [](const ApartObject& object) {
    return object.mustStay() ? 2 : object.kind == ApartObject::Kind::rollover ? 1 : 0;
  };
  // The words and the picture on a button leave the click to it.
  const auto areas = clickAreasOf(publication, page, PageLinks(publication), toPixels, found.ids());
  found.giveUp(
      [&](const ApartObject& object) { return needOf(object) == 0 && isAbove(object, areas); });
  const std::vector<ApartObject> all = found.apart;
  found.giveUp([&](const ApartObject& object) {
    bool isLater = false;
    return std::ranges::any_of(all, [&](const ApartObject& other) {
      isLater = isLater || other.node == object.node;
      const int need = needOf(object), otherNeed = needOf(other);
      const bool isStronger = otherNeed > need || (otherNeed == need && (need == 0 || !isLater));
      return other.node != object.node && isStronger && overlap(other.box, object.box);
    });
  });
  return std::move(found);
}

}  // namespace web
