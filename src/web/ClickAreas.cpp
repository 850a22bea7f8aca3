/*
 * Finds what can be clicked on a page and writes it as an HTML image map or as a map file for
 * servers. clickAreasOf hands the nodes of the page to a Search, which collects areas in pixels.
 * clipped cuts them to one piece of the picture and counts them from its corner; mapMarkup and
 * serverMap round the corners to whole pixels and write them. The order of the areas is kept all
 * the way, since an earlier one wins over a later one at the same place. Two corners mean a
 * rectangle everywhere, so a polygon must never be left with just two.
 */
#include "module/web/ClickAreas.h"

#include <algorithm>
#include <ranges>

#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/TextFrames.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Areas.h"
#include "geometry/Flatten.h"
#include "geometry/Shapes.h"
#include "geometry/WholeBox.h"
#include "module/web/ApartObjects.h"
#include "module/web/Markup.h"
#include "text/Layout.h"

namespace web {

namespace {

using document::Node;
using document::Version;
using Corners = std::vector<RealPoint>;

/// What a rubber band around them encloses.
Corners bandAround(Corners places) {
  // Sorted by x and then by y, so that one walk finds one side of the band and the walk back the
  // other.
  std::ranges::sort(places, {}, [](RealPoint place) { return std::pair(place.x, place.y); });
  Corners band;
  // There and back: a corner goes where the next one is reached without it.
  for (int way = 0; way < 2; ++way) {
    // Corners found on the first way lie before this and are not taken away on the second.
    const std::size_t start = band.size();
    for (const RealPoint place : places) {
      // A product of 0 means a straight line, so corners on it go too: of (0,0), (1,0) and (2,0)
      // the middle one is dropped when the third comes.
      while (band.size() > start + 1 &&
             cross(band.back() - band[band.size() - 2], place - band.back()) <= 0)
        band.pop_back();
      band.push_back(place);
    }
    // Where one way ends the next begins, so this place would be there twice. A single place
    // leaves no band at all, and places on one line leave two corners.
    if (!band.empty()) band.pop_back();
    std::ranges::reverse(places);
  }
  return band;
}

// The size of the upright box around the corners, not of the polygon itself; it serves only to
// compare.
double sizeOf(const Corners& corners) {
  geometry::Box box;
  for (const RealPoint corner : corners) box.include(corner);
  return (box.right - box.left) * (box.top - box.bottom);
}

/// Servers read no longer polygons.
constexpr std::size_t mostCorners = 100;

// Collects the areas of one page in three lists. look() takes the nodes one by one, the frontmost
// first; all() joins the lists in the order in which they should be found. It moves them out, so
// it comes last and only once.
class Search {
 public:
  Search(const Version& version, const PageLinks& links, const Matrix& toPixels, bool isForServers)
      : version_(version), links_(links), toPixels_(toPixels), isForServers_(isForServers) {}

  void look(const Node& node) {
    if (!node.details) return;
    // Before the area of the text itself, so that linked letters win over a link of the whole
    // text.
    addLetters(node);
    // Address, words and target come from this node, but the place to click from the one that was
    // passed in; they need not be the same.
    const Node& linked = document::linkedBy(version_, node);
    const URLINFO url = document::webAddressOf(linked);
    ClickArea area = areaFor(node, url.address);
    area.words = document::alternativeTextOf(linked);
    // Words alone are enough for an area, which then leads nowhere but still shows them.
    if (area.address.empty() && area.words.empty()) return;
    takeTarget(area, linked);
    // Gets a copy, since addShape() writes corners into the area below.
    addAmidLines(node, area);
    if (url.region == URLINFO::Region::shape) return addShape(node, area);
    if (document::isText(node)) return addBox(node, area);
    // Around it there may be parts with links of their own, which can be clicked where they are
    // seen. Its rectangle has the rest.
    addShape(node, area);
    // A single object that is a rectangle is covered already. For a group the corners are just
    // those left over from its last part, so they say nothing about the whole, and its type has to
    // be asked too.
    const bool isWhole = node.treeNodeType == document::TreeNodeType::object && area.isRectangle();
    if (!isWhole) around_.push_back({&node, std::move(area)});
  }

  std::vector<ClickArea> all() {
    // Of two groups, one in the other, the smaller comes first and can still be reached. Those of
    // equal size stay in their order, the front one first.
    std::ranges::stable_sort(amidLines_, {}, [](const auto& each) { return sizeOf(each.corners); });
    std::ranges::move(amidLines_, std::back_inserter(found_));
    // Last of all, so that a rectangle around a group catches only clicks that nothing else has
    // taken.
    for (auto& [node, area] : around_) addBox(*node, area);
    return std::move(found_);
  }

 private:
  ClickArea areaFor(const Node& node, const std::string& address) const {
    return {.object = node.id,
            .address = links_.resolve(address),
            .words = {},
            .areWordsSeen = false,
            .targetFrame = {},
            .comment = {},
            .corners = {}};
  }

  static void takeTarget(ClickArea& area, const Node& node) {
    const TARGETFRAMEINFO target = document::targetFrameOf(node);
    area.targetFrame = target.frame;
    area.comment = target.comment;
  }

  void addBox(const Node& node, ClickArea& area) {
    const Rect& box = version_.box(node);
    if (box.isEmpty()) return;
    // As a path, so that the container can cut it. If a rectangle remains, addPath() stores it as
    // one again.
    if (isInContainer(node)) return addPath(node, geometry::rectangle(box), area);
    area.corners = cornersOf(box);
    found_.push_back(area);
  }

  Corners cornersOf(const Rect& box) const {
    // Two opposite corners, which describe the box only as long as the matrix doesn't turn it.
    // Which of them is the upper one in pixels is left open; cut() sorts them.
    return {toPixels_.map(RealPoint{double(box.left), double(box.top)}),
            toPixels_.map(RealPoint{double(box.right), double(box.bottom)})};
  }

  void addShape(const Node& node, ClickArea& area) {
    if (node.treeNodeType != document::TreeNodeType::object) {
      // Each visible part gets an area of its own with the same link, down through groups in
      // groups. Open lines are left out, as they enclose nothing; addAmidLines() takes care of
      // them.
      node.children.fromFront([&](document::NodeId id) {
        const Node& part = *version_.find(id);
        if (version_.isShown(part) && !isOpenLine(part)) addShape(part, area);
      });
      return;
    }
    const geometry::Path outline = document::pathOnPage(version_, node);
    // What has no outline counts with its box.
    outline.isEmpty() ? addBox(node, area) : addPath(node, outline, area);
  }

  /// Who clicks amid the lines of a part means that, and of several the smallest.
  void addAmidLines(const Node& node, ClickArea area) {
    if (node.treeNodeType == document::TreeNodeType::object) return;
    Corners places;
    for (const Node* const piece : piecesOf(version_, {node.id}, {})) {
      if (!isOpenLine(*piece)) continue;
      geometry::Polylines lines;
      geometry::flatten(document::pathOnPage(version_, *piece), toPixels_, 1, lines);
      for (std::size_t i = 0; i < lines.size(); ++i)
        places.insert(places.end(), lines[i].begin(), lines[i].end());
    }
    area.corners = bandAround(std::move(places));
    // A single straight line gives two corners. They enclose nothing and would be taken for a
    // rectangle.
    if (area.corners.size() > 2) amidLines_.push_back(std::move(area));
  }

  bool isInContainer(const Node& node) const {
    const Node* around = version_.parent(node);
    // Groups on the way up don't count, only an object that has the node inside.
    while (around && around->treeNodeType != document::TreeNodeType::object)
      around = version_.parent(*around);
    return around;
  }

  void addPath(const Node& node, const geometry::Path& outline, ClickArea& area) {
    const geometry::Path seen = seenOf(version_, node, outline);
    // Spares the polygon where an upright rectangle is left, also after containers have cut it.
    if (const Rect box = seen.pointBox(); geometry::isBox(seen, box)) {
      area.corners = cornersOf(box);
      found_.push_back(area);
      return;
    }
    // Where servers would pass the area over, curves become coarser until they don't.
    constexpr double finest = 0.7, coarsest = 25;
    // The tolerance runs through 0.7, 1.4, 2.8, 5.6, 11.2 and 22.4. If even the last leaves too
    // many corners, the area is kept for the page, and serverMap() passes it over. Without the
    // limit of servers the first round is enough.
    for (double tolerance = finest; tolerance < coarsest; tolerance *= 2) {
      geometry::Polylines lines;
      geometry::flatten(seen, toPixels_, tolerance, lines);
      area.corners.clear();
      for (std::size_t i = 0; i < lines.size(); ++i) {
        // Holes stay open in one area that goes to them and back on the same way.
        area.corners.insert(area.corners.end(), lines[i].begin(), lines[i].end());
        // Back to the start of this line, then to that of the first one. A square A B C D with a
        // hole E F G becomes A B C D A A E F G E A, so the way from A to E is gone in both
        // directions and encloses nothing. Repeated corners vanish in pixelsOf().
        area.corners.push_back(*lines[i].begin());
        area.corners.push_back(area.corners.front());
      }
      if (!isForServers_ || area.corners.size() <= mostCorners) break;
    }
    // Nothing is left when the containers hide the whole outline.
    if (area.corners.size() > 2) found_.push_back(area);
  }

  void addLetters(const Node& text) {
    for (const LinkedLetters& letters : linkedLettersOf(text)) {
      ClickArea area = areaFor(text, letters.address);
      // A link that resolves to nothing gets no area.
      if (area.address.empty()) continue;
      takeTarget(area, text);
      area.words = letters.words;
      // Keeps mapMarkup() from repeating as a tip what can be read in the picture anyway.
      area.areWordsSeen = true;
      for (const RealPoint corner : letters.corners) area.corners.push_back(toPixels_.map(corner));
      found_.push_back(std::move(area));
    }
  }

  std::vector<ClickArea> found_;
  std::vector<ClickArea> amidLines_;
  // The nodes belong to the version, which has to outlive the search.
  std::vector<std::pair<const Node*, ClickArea>> around_;
  const Version& version_;
  const PageLinks& links_;
  const Matrix toPixels_;
  const bool isForServers_;
};

/// Cuts off what lies beyond one side of a piece. `depth` is above 0 inside.
template <class Depth>
Corners cutOff(const Corners& corners, const Depth& depth) {
  Corners left;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    // After the last corner comes the first again, so the outline is closed without repeating it.
    const RealPoint from = corners[i], to = corners[(i + 1) % corners.size()];
    const double before = depth(from), after = depth(to);
    if (before >= 0) left.push_back(from);
    // The side is crossed between the two corners. With a depth of 2 before and -6 after, the new
    // corner lies 2 / 8, a quarter of the way along. The signs differ here, so the divisor is
    // never 0.
    if ((before >= 0) != (after >= 0))
      left.push_back(from + (to - from) * (before / (before - after)));
  }
  return left;
}

Corners cut(const ClickArea& area, const PixelRect& piece) {
  if (area.isRectangle()) {
    // The corners are sorted, so the first becomes the left upper one. From (10,10) and (50,40) a
    // piece from (30,0) to (100,20) keeps (30,10) and (50,20).
    const RealPoint first{
        std::max(std::min(area.corners[0].x, area.corners[1].x), double(piece.left)),
        std::max(std::min(area.corners[0].y, area.corners[1].y), double(piece.top))};
    const RealPoint last{
        std::min(std::max(area.corners[0].x, area.corners[1].x), double(piece.right)),
        std::min(std::max(area.corners[0].y, area.corners[1].y), double(piece.bottom))};
    // A rectangle that only touches the piece gives nothing.
    return first.x < last.x && first.y < last.y ? Corners{first, last} : Corners();
  }
  // One side after the other, each on what the one before has left.
  Corners corners = cutOff(area.corners, [&](RealPoint p) { return p.x - piece.left; });
  corners = cutOff(corners, [&](RealPoint p) { return piece.right - p.x; });
  corners = cutOff(corners, [&](RealPoint p) { return p.y - piece.top; });
  return cutOff(corners, [&](RealPoint p) { return piece.bottom - p.y; });
}

/// Whole pixels, each once in a row.
std::vector<PixelPoint> pixelsOf(const Corners& corners) {
  // From (0.2,0.4), (0.4,0.1), (5,0) and (0,0) come (0,0) and (5,0): the second falls on the pixel
  // before it, and the last on the first.
  std::vector<PixelPoint> pixels;
  for (const RealPoint corner : corners) {
    const PixelPoint pixel{int(std::lround(corner.x)), int(std::lround(corner.y))};
    if (pixels.empty() || !(pixels.back() == pixel)) pixels.push_back(pixel);
  }
  while (pixels.size() > 1 && pixels.front() == pixels.back()) pixels.pop_back();
  return pixels;
}

std::string pairOf(PixelPoint pixel) {
  return std::to_string(pixel.x) + ',' + std::to_string(pixel.y);
}

}  // namespace

geometry::Path seenOf(const Version& version, const Node& node, geometry::Path outline) {
  // Goes up to the root, so that of containers in containers only what all of them show is left.
  // Groups cut nothing.
  for (const Node* around = version.parent(node); around; around = version.parent(*around)) {
    if (around->treeNodeType == document::TreeNodeType::object)
      outline = geometry::intersect(outline, document::pathOnPage(version, *around));
  }
  return outline;
}

std::vector<LinkedLetters> linkedLettersOf(const Node& text) {
  std::vector<LinkedLetters> all;
  if (!document::isText(text)) return all;
  const text::Story& story = *text.details->story;
  const text::Range shown = document::rangeOfFrame(text);
  for (int i = 0; i < story.paragraphCount(); ++i) {
    // Runs know only where they end, so the beginning is carried along from one to the next.
    int begin = story.position({i, 0});
    for (const text::Run& run : story.paragraph(i).runs) {
      const int end = story.position({i, run.end});
      // A run that goes on in another frame is cut to the letters shown here.
      const text::Range letters{std::max(begin, shown.begin), std::min(end, shown.end)};
      // Before a run can be skipped, since the next one begins here in any case.
      begin = end;
      if (run.format->link.empty() || letters.isEmpty()) continue;
      // Each quad becomes an entry of its own with all the words of the run, so a link that breaks
      // over two lines gives two areas that say the same.
      for (text::Quad quad : text.details->layout->selection(letters, text.details->frame)) {
        for (RealPoint& corner : quad) corner = text.transformation.map(corner);
        all.push_back({run.format->link, story.text(letters), quad});
      }
    }
  }
  return all;
}

std::vector<ClickArea> clickAreasOf(const Publication& publication, const Node& page,
                                    const PageLinks& links, const Matrix& toPixels,
                                    const std::vector<document::NodeId>& apart) {
  const Version& version = publication.seen.version();
  std::vector<const Node*> all;
  publication.seen.forEachOn(page.id, [&](const Node& node) {
    if (!isIn(version, node, apart)) all.push_back(&node);
  });
  const WHTMLExportSettings& settings = publication.settings;
  // Only maps that aren't of the CERN kind have a limit for corners, as in serverMap().
  Search search(version, links, toPixels, settings.hasServerMaps && !settings.areServerMapsCern);
  // What lies in an object is in front of it.
  for (const Node* const node : std::views::reverse(all)) search.look(*node);
  return search.all();
}

std::vector<ClickArea> clipped(const std::vector<ClickArea>& areas, const PixelRect& piece) {
  std::vector<ClickArea> inside;
  for (const ClickArea& area : areas) {
    Corners corners = cut(area, piece);
    // Counted in whole pixels, so that slivers go. A polygon cut down to two corners goes as well,
    // or it would be read as a rectangle from here on.
    if (pixelsOf(corners).size() < (area.isRectangle() ? 2 : 3)) continue;
    for (RealPoint& corner : corners)
      corner = corner - RealPoint{double(piece.left), double(piece.top)};
    inside.push_back(area);
    inside.back().corners = std::move(corners);
  }
  return inside;
}

std::string mapMarkup(const std::vector<ClickArea>& areas, const std::string& name) {
  std::string map = "<MAP NAME=\"" + escaped(name) + "\">\r\n";
  for (const ClickArea& area : areas) {
    map += area.isRectangle() ? " <AREA SHAPE=RECT" : " <AREA SHAPE=POLY";
    map += area.address.empty() ? " NOHREF " : " HREF=\"" + escaped(area.address) + "\" ";
    map += " ALT=\"" + escaped(area.words) + "\" ";
    // A comment goes before the words, and words that are seen in the picture give no tip.
    const std::string& tip = area.comment.empty() && !area.areWordsSeen ? area.words : area.comment;
    if (!tip.empty()) map += " TITLE=\"" + escaped(tip) + "\" ";
    if (!area.targetFrame.empty()) map += " TARGET=\"" + escaped(area.targetFrame) + "\" ";
    map += " COORDS=\"";
    const std::vector<PixelPoint> pixels = pixelsOf(area.corners);
    // The first pixel is told by its address and gets no comma before it.
    for (const PixelPoint& pixel : pixels)
      map += (&pixel == &pixels.front() ? "" : ",") + pairOf(pixel);
    map += "\">\r\n";
  }
  return map + "</MAP>\r\n\r\n";
}

std::string serverMap(const std::vector<ClickArea>& areas, bool isCern) {
  std::string map;
  for (const ClickArea& area : areas) {
    const std::vector<PixelPoint> pixels = pixelsOf(area.corners);
    // An address with blanks or breaks would be read as several words.
    const bool isOneWord = area.address.find_first_of(" \t\r\n") == std::string::npos;
    if (area.address.empty() || !isOneWord || (!isCern && pixels.size() > mostCorners)) continue;
    map += area.isRectangle() ? "rect " : "poly ";
    // The two kinds differ in order and brackets. A rectangle that leads to a.htm is "rect a.htm
    // 1,2 30,40" in the one and "rect (1,2) (30,40) a.htm" in the CERN kind.
    if (!isCern) map += area.address + ' ';
    for (const PixelPoint& pixel : pixels)
      map += isCern ? '(' + pairOf(pixel) + ") " : pairOf(pixel) + ' ';
    if (isCern) map += area.address;
    map += "\r\n";
  }
  return map;
}

}  // namespace web
