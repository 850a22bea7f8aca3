// What macros draw on a layer.
#include <numbers>

#include "document/DocumentData.h"
#include "document/Draft.h"
#include "document/Dressing.h"
#include "document/NewTexts.h"
#include "document/PageTree.h"
#include "document/Step.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Guidelines.h"
#include "geometry/Path.h"
#include "module/automation/coVGLayer.h"
#include "module/automation/special/Symbols.h"
#include "module/automation/text/TextAttributes.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"
#include "text/LanguageNumbers.h"
#include "tools/base/Creation.h"
#include "tools/graphpaper/GraphPaperTool.h"
#include "tools/spiral/Spiral.h"

namespace {

/// Smaller boxes are nothing that anybody could see or select.
constexpr std::int32_t smallest = 2;

// Keeps both sides at 2 units or more and within 32 bits. shapeIn narrows width and height to 32
// bits without looking again, so a box has to pass here or through a check like the one in
// rectangle2 first.
void checkSize(const Rect& box) {
  if (box.width() < smallest || box.height() < smallest)
    com::fail(E_INVALIDARG, texts::automationTooSmall);
  // Two coordinates can each be in range and still lie too far apart: from -2000000000 to
  // 2000000000 is 4000000000, more than the 2147483647 that a recipe can hold.
  if (box.width() > INT32_MAX || box.height() > INT32_MAX) throw com::Error(DISP_E_OVERFLOW);
}

// The usual way from a macro's four edges to a box, so that the size is checked before a recipe or
// an outline is built from it.
Rect boxOf(com::X left, com::Y top, com::X right, com::Y bottom) {
  const Rect box = Rect::between({left, top}, {right, bottom});
  checkSize(box);
  return box;
}

// Recipes describe a shape from its own lower left corner, so the position goes into the matrix
// alone. The recipe comes by value: its width and height are overwritten here, and what the caller
// set there doesn't count.
template <class Recipe>
document::Node shapeIn(const Rect& box, document::PathType type, Recipe recipe) {
  recipe.width = std::int32_t(box.width());
  recipe.height = std::int32_t(box.height());
  return tools::shapeOf(type, document::Recipe(recipe), Matrix::translation(box.left, box.bottom));
}

/// How far the middles of lines are drawn in, as polygons keep it.
std::int32_t notchOf(double share) {
  constexpr double farthest = 100;
  // Millionths: a share of 0.25 becomes 250000. The clamp to 100 either way limits the result to
  // 100000000, which still fits into 32 bits.
  return toUnit(std::clamp(share, -farthest, farthest) * 1e6);
}

}  // namespace

// Whether new objects for this layer belong in the open container. That holds if a container is
// open and either this layer is the active one or the container in use lies on this layer.
bool coVGLayer::meansContainer() const {
  const document::Version& version = document().version();
  return !version.data().openContainers.empty() &&
         (version.data().activeLayer == data().id ||
          version.layerOf(*version.find(placeInUse(version))) == &data());
}

// For objects that `put` places by its own rules instead of at a given spot. They are found
// afterwards as the selected objects that the earlier version doesn't know, and are moved to this
// layer if an open container elsewhere may have taken them.
document::Nodes coVGLayer::bringHere(const std::function<void()>& put) {
  // A copy, as put() changes the document and the ids from before are needed to tell new objects
  // from old.
  const document::Version before = document().version();
  const bool isOutside = !before.data().openContainers.empty() && !meansContainer();
  // While a container is open elsewhere, the active layer is left alone; the move below brings the
  // objects here instead.
  if (!isOutside) activate();
  put();
  document::Nodes objects = document().TreeMgr()->selectedNodes();
  // Where nothing has come, others are selected still.
  std::erase_if(objects,
                [&](const WNodeHandle& object) { return before.find(object.GetStaticID()); });
  // Without an open container elsewhere the layer was activated first, so nothing has to be moved.
  if (!isOutside || objects.empty()) return objects;
  need(document::changeEach({document(), objects}, document::Operation::replaceObject,
                            [&](document::Draft& draft, document::NodeId id) {
                              draft.move(id, document::Spot::frontOf(holderOf(data())));
                            }));
  return objects;
}

/// Also on layers that are hidden or locked: a macro may fill them before it shows them.
document::NodeId coVGLayer::placeOfNewShapes() {
  // Both refusals come before activate(), so a failed call leaves the active layer as it was.
  if (data().pathType == document::PathType::gridLayer)
    com::fail(E_FAIL, texts::automationGridLayer);
  // Pages take their own layers after it, but not what lies there.
  if (document::isOrdinaryLayer(data()) && !isOnOnePage() && !isMaster())
    com::fail(E_FAIL, texts::automationUnseenLayer);
  const document::Version& version = document().version();
  const bool isInContainer = meansContainer();
  // If a container is open that doesn't belong to this layer, the layer isn't activated; the shape
  // goes to it directly through the holder returned below.
  if (isInContainer || version.data().openContainers.empty()) activate();
  return isInContainer ? document::placeInUse(version) : document::holderOf(data());
}

// The other overloads end here. `add` puts one object into the draft at the front of the place for
// new shapes and returns its id; the new object becomes the selection and is handed back as a
// shape.
ComPtr<coVGShape> coVGLayer::create(const Add& add, document::Operation operation) {
  // Found before the step begins, since it may activate the layer or refuse it. A refusal then
  // leaves nothing half added.
  const document::Spot spot = document::Spot::frontOf(placeOfNewShapes());
  const auto made =
      document::addObjects(document(), operation, document::Selects::added,
                           [&](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
                             const auto id = add(draft, spot);
                             // Handed on as the outcome of the whole step, so that need() below
                             // reports it to the macro.
                             if (!id) return id.result();
                             return std::vector{*id};
                           });
  need(made.result());
  return boundTo<coVGShape>(drawing(), made->front());
}

// For a node that is complete but for its dressing, which is worked out against the current
// version and this layer. Callers that build objects in the draft themselves, such as gridBoxes
// and write, use the overload above and skip this.
ComPtr<coVGShape> coVGLayer::create(document::Node node) {
  document::dress(node, document().version(), &data());
  return create([&](document::Draft& draft, const document::Spot& spot) {
    // The node is moved out, so this function can do its work just once.
    return draft.add(std::move(node), spot);
  });
}

// Lines, curves and spirals come this way: they are plain curves and keep no recipe of their
// measures.
ComPtr<coVGShape> coVGLayer::create(geometry::Path path) {
  document::Node node;
  node.pathType = document::PathType::curve;
  node.path = std::make_shared<geometry::Path>(std::move(path));
  return create(std::move(node));
}

// ---- Shapes that keep their measures

ComPtr<coVGShape> coVGLayer::makeRectangle(const Rect& box, std::array<std::int32_t, 4> radii) {
  document::RectangleRecipe recipe;
  // Lengths, not percent, clockwise from the lower left: lower left, upper left, upper right,
  // lower right. Both callers reorder their arguments for this and keep each radius between 0 and
  // half the shorter side.
  recipe.corners = radii;
  return create(shapeIn(box, document::PathType::rectangle, recipe));
}

// The radii of a rectangle begin at the lower left corner.

ComPtr<coVGShape> coVGLayer::rectangle(com::X left, com::Y top, com::X right, com::Y bottom,
                                       int upperLeft, int upperRight, int lowerRight,
                                       int lowerLeft) {
  const Rect box = boxOf(left, top, right, bottom);
  // Half the shorter side is the largest radius, at which two neighbouring corners meet.
  const double half = double(std::min(box.width(), box.height())) / 2;
  const auto radius = [half](int percent) {
    // In a box of 200 by 100, half is 50, so 30 percent gives a radius of 15. Percentages below 0
    // count as 0 and those above 100 as 100, without an error.
    return std::int32_t(std::lround(half * std::clamp(percent, 0, 100) / 100));
  };
  return makeRectangle(
      box, {radius(lowerLeft), radius(upperLeft), radius(upperRight), radius(lowerRight)});
}

// Measures from the corner x, y to the right and upwards. Radii are lengths here, and one that
// doesn't fit fails, where rectangle would clamp it.
ComPtr<coVGShape> coVGLayer::rectangle2(com::X x, com::Y y, com::Width width, com::Height height,
                                        com::Width upperLeft, com::Width upperRight,
                                        com::Width lowerRight, com::Width lowerLeft) {
  const std::array<std::int32_t, 4> radii{lowerLeft, upperLeft, upperRight, lowerRight};
  if (width < smallest || height < smallest) com::fail(E_INVALIDARG, texts::automationTooSmall);
  for (const std::int32_t radius : radii) {
    // The half is a whole number: with a shorter side of 101, a radius of 50 passes and 51 fails.
    if (radius < 0 || radius > std::min<std::int32_t>(width, height) / 2)
      com::fail(E_INVALIDARG, texts::automationRadius);
  }
  // Added in 64 bits, so that a far corner beyond the 32-bit range reaches inRange as it is
  // instead of wrapping round first.
  const Rect box =
      Rect::between({x, y}, {inRange(std::int64_t(x) + width), inRange(std::int64_t(y) + height)});
  return makeRectangle(box, radii);
}

ComPtr<coVGShape> coVGLayer::ellipse(com::X left, com::Y top, com::X right, com::Y bottom,
                                     double start, double end, bool isPie) {
  document::EllipseRecipe recipe;
  recipe.start = angleOf(start);
  // Angles a whole number of turns apart, such as 0 and 360 or 90 and 450, mean the full ellipse,
  // which the recipe expresses by equal start and end.
  recipe.end = std::remainder(end - start, 360) == 0 ? recipe.start : angleOf(end);
  // A full ellipse has no open ends to join to the centre, so the pie is dropped there.
  recipe.isPie = isPie && recipe.start != recipe.end;
  return create(shapeIn(boxOf(left, top, right, bottom), document::PathType::ellipse, recipe));
}
// Given by centre and radii; a second radius of 0 makes a circle. Centre 100, 50 with radii 30 and
// 0 gives a box from 70 to 130 across and from 20 to 80 upwards.
ComPtr<coVGShape> coVGLayer::ellipse2(com::X x, com::Y y, com::Width radius1, com::Height radius2,
                                      double start, double end, bool isPie) {
  const std::int32_t high = radius2 == 0 ? radius1.internal : radius2.internal;
  return ellipse(x - radius1, y + high, x + radius1, y - high, start, end, isPie);
}

ComPtr<coVGShape> coVGLayer::polygon(com::X left, com::Y top, com::X right, com::Y bottom,
                                     int sides, int subPaths, int complexity, bool isStar,
                                     int depth, int scale) {
  needWithin("Sides", sides, 3, 500);
  if (isStar && scale < 1) com::fail(E_INVALIDARG, texts::automationNotPositive, {"StarScale"});
  // Corners for each sub path. 12 sides in 2 sub paths give 6; an uneven division or no sub paths
  // give 0, which the next line refuses along with anything below a triangle.
  const int each = subPaths > 0 && sides % subPaths == 0 ? sides / subPaths : 0;
  if (each < 3) com::fail(E_INVALIDARG, texts::automationSubPaths);
  // The upper limit is the largest whole number below half of `each`: 2 for 5 or 6 corners, 3 for
  // 7, but 1 for 3 or 4, where no star is possible.
  needWithin("Complexity", complexity, 1, (each + 1) / 2 - 1);
  // With 6 corners, joining every second one would close after 3 and leave a triangle instead of
  // one sub path through all 6.
  if (complexity > 1 && each % complexity == 0) com::fail(E_INVALIDARG, texts::automationSubPaths);
  document::PolygonRecipe recipe;
  recipe.corners = sides;
  // Counted over all corners, so neighbours within one sub path are subPaths apart. 10 sides, 2
  // sub paths and complexity 2 give step 4: two five-pointed stars.
  recipe.step = subPaths * complexity;
  // The scale is at least 1 here, so the division is sound. Depth 1 at scale 4 draws the middles
  // in by a quarter.
  if (isStar) recipe.notch = notchOf(double(depth) / scale);
  return create(shapeIn(boxOf(left, top, right, bottom), document::PathType::polygon, recipe));
}

// A regular polygon around x, y. An inner radius of 0 means straight sides; otherwise the middles
// of the sides are moved to lie at that radius.
ComPtr<coVGShape> coVGLayer::polygon2(com::X x, com::Y y, com::Width radius, int sides,
                                      double angle, com::Width innerRadius, bool isStar,
                                      int sharpness) {
  needWithin("Sides", sides, 3, 500);
  const int step = isStar ? std::max(sharpness, 1) + 1 : 1;
  // Sharpness 1 joins every second corner. The limit for 5 sides is 1 and for 3 or 4 sides it is
  // 0, so a star needs at least 5 sides.
  if (isStar) needWithin("Sharpness", step - 1, 1, (sides - 1) / 2 - 1);
  if (radius < smallest || (innerRadius != 0 && innerRadius < smallest))
    com::fail(E_INVALIDARG, texts::automationTooSmall);
  // The two radii may come in either order; the larger one carries the corners.
  const double outer = std::max<std::int32_t>(radius, innerRadius);
  document::PolygonRecipe recipe;
  // Doubled as a floating number and checked in 64 bits, since twice a valid radius may exceed 32
  // bits.
  recipe.width = recipe.height = inRange(std::int64_t(2 * outer));
  recipe.corners = sides;
  recipe.step = step;
  // The recipe's square starts at its lower left corner. It has to be centred on the origin before
  // it is turned, or it would swing round that corner; the move to x, y comes last.
  const Matrix place =
      then(Matrix::translation(-outer, -outer),
           then(Matrix::rotation(toDegrees(angleOf(angle))), Matrix::translation(x, y)));
  if (innerRadius != 0) {
    const double inner = std::min<std::int32_t>(radius, innerRadius);
    // Middles of lines lie at outer * cos(pi * step / sides) from the centre. With 6 sides, outer
    // 100 and inner 50 that is 86.6, so the share is 1 - 50 / 86.6 = 0.423. An inner radius beyond
    // that distance gives a negative share. The step stays below half the sides, so the cosine is
    // above 0.
    recipe.notch = notchOf(1 - inner / (outer * std::cos(std::numbers::pi * step / sides)));
  }
  return create(tools::shapeOf(document::PathType::polygon, document::Recipe(recipe), place));
}

ComPtr<coVGShape> coVGLayer::gridBoxes(com::X left, com::Y top, com::X right, com::Y bottom,
                                       int columns, int rows) {
  constexpr int most = 5000;
  needWithin("Columns", columns, 1, most);
  needWithin("Rows", rows, 1, most);
  const Rect box = boxOf(left, top, right, bottom);
  const tools::Frame frame{std::int32_t(box.width()), std::int32_t(box.height()),
                           Matrix::translation(box.left, box.bottom)};
  // The graph paper is put into the draft by its own tool, so this uses the overload that takes a
  // function rather than a finished node.
  return create([&](document::Draft& draft, const document::Spot& spot) {
    return tools::addGraphPaper(draft, frame, columns, rows, spot);
  });
}

// ---- Lines

ComPtr<coVGShape> coVGLayer::line(com::X x1, com::Y y1, com::X x2, com::Y y2) {
  // No box is checked here: a level or upright line has no height or width and would be refused as
  // too small.
  geometry::Path path;
  path.moveTo({x1, y1});
  path.lineTo({x2, y2});
  return create(std::move(path));
}

ComPtr<coVGShape> coVGLayer::curve(com::X x1, com::Y y1, com::X controlX1, com::Y controlY1,
                                   com::X controlX2, com::Y controlY2, com::X x2, com::Y y2) {
  geometry::Path path;
  path.moveTo({x1, y1});
  path.curveTo({controlX1, controlY1}, {controlX2, controlY2}, {x2, y2});
  return create(std::move(path));
}

ComPtr<coVGShape> coVGLayer::spiral(com::X left, com::Y top, com::X right, com::Y bottom,
                                    int revolutions, int type, int growth) {
  needWithin("Revolutions", revolutions, 1, 100);
  needWithin("SpiralType", type, 0, 1);
  needWithin("Growth", growth, 1, 100);
  const Rect box = boxOf(left, top, right, bottom);
  // Type 0 has no growth, yet the number given for it must still be in range.
  geometry::Path path =
      tools::outlineOf({.turns = double(revolutions), .growth = type == 0 ? 0.0 : growth},
                       std::int32_t(box.width()), std::int32_t(box.height()));
  // The outline is made from the lower left corner of its box, like the recipes.
  path.transform(Matrix::translation(box.left, box.bottom));
  return create(std::move(path));
}

// ---- Text

ComPtr<coVGShape> coVGLayer::write(const Write& make, const std::string& text,
                                   const Lettering& look) {
  return create(
      [&](document::Draft& draft, const document::Spot& spot) -> Outcome<document::NodeId> {
        // `make` adds the text object without the text. Its formats then serve as the starting
        // point, so whatever `look` doesn't settle keeps the value that a new text has.
        const std::optional<document::NodeId> made = make(draft, spot.parent);
        if (!made) return Result::failure(texts::automationNoText);
        const document::Node& node = *draft.find(*made);
        const text::Paragraph& first = node.details->story->paragraph(0);
        text::CharacterFormat letters = *first.formatAt(0);
        text::ParagraphFormat paragraph = *first.format;
        look.applyTo(letters);
        // Other numbers leave the alignment of the new text as it is; 3, for example, means
        // centre.
        if (look.alignment >= 0 && look.alignment <= 5) {
          using enum text::Alignment;
          constexpr text::Alignment sides[] = {none, left, right, centre, full, forced};
          paragraph.alignment = sides[look.alignment];
        }
        const bool isFree = node.pathType == document::PathType::artisticText;
        const text::Story empty(letters, paragraph);
        auto story = text::directed(empty.replace({}, text, {}, isFree));
        // Upright where such texts are.
        if (node.details->story->isVertical()) {
          // The story was built anew from letters and paragraph format, so the vertical writing of
          // the one it replaces has to be set again.
          TXT_SetAttributes writing;
          writing.isVertical = true;
          writing.set = {text::Field::verticalWriting};
          story = story->apply({}, writing).story;
        }
        // Still within the step that added the object, so the text and its frame come as one
        // change.
        setStory(draft, *made, std::move(story));
        return *made;
      });
}

// Values that can't be used are passed over, not refused: an unknown language, a font that isn't
// installed or a size of 0 leaves the format as it was.
void coVGLayer::Lettering::applyTo(text::CharacterFormat& letters) const {
  constexpr double largest = 3000;  // points
  if (std::string known = text::languageOfNumber(language); !known.empty())
    letters.language = std::move(known);
  const auto family = font.empty() ? std::nullopt : installedFamily(font);
  for (text::Type& type : letters.types) {
    if (family) type.family = *family;
    if (size > 0 && size <= largest) type.size = text::fromPoints(size);
    // True is -1 in automation, while many macros pass 1, so both switch it on. Numbers other than
    // these and 0 change nothing.
    if (bold == -1 || bold == 1) type.style.weight = 700;
    if (bold == 0) type.style.weight = 400;
    if (italic == -1 || italic == 1 || italic == 0) type.style.italic = italic != 0;
    if (underline >= 0 && underline <= int(text::LineKind::doubledWords))
      type.underline = text::LineKind(underline);
  }
}

ComPtr<coVGShape> coVGLayer::artisticText(com::X left, com::Y bottom, const std::string& text,
                                          int language, int, const std::string& font, double size,
                                          int bold, int italic, int underline, int alignment) {
  if (text.empty()) com::fail(E_INVALIDARG, texts::automationNoText);
  return write(
      [&](document::Draft& draft, document::NodeId below) {
        return addArtisticText(draft, {left, bottom}, {}, below);
      },
      text, {language, font, size, bold, italic, underline, alignment});
}

ComPtr<coVGShape> coVGLayer::paragraphText(com::X left, com::Y top, com::X right, com::Y bottom,
                                           const std::string& text, int language, int,
                                           const std::string& font, double size, int bold,
                                           int italic, int underline, int alignment) {
  // Checked before anything is added. Unlike artisticText, an empty text is accepted, as the frame
  // itself can be seen.
  const Rect frame = boxOf(left, top, right, bottom);
  return write([&](document::Draft& draft,
                   document::NodeId below) { return addFramedText(draft, frame, below); },
               text, {language, font, size, bold, italic, underline, alignment});
}

// ---- What lies on layers of its own, or is an instance

ComPtr<coVGShape> coVGLayer::guideAt(com::X x, com::Y y, double angle) {
  const document::GuidelineRecipe guideline{.angle = angleOf(angle), .through = {x, y}};
  // Guidelines are added to the layer's parent, not to the layer, so the checks and the activation
  // in placeOfNewShapes don't apply.
  const auto made = document::addObjects(
      document(), document::Operation::createObject, document::Selects::added,
      [&, page = data().parent](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
        return std::vector{document::addGuideline(draft, guideline, page)};
      });
  need(made.result());
  return boundTo<coVGShape>(drawing(), made->front());
}
ComPtr<coVGShape> coVGLayer::guide(com::X x1, com::Y y1, com::X x2, com::Y y2) {
  // Two equal points give no direction.
  if (x1 == x2 && y1 == y2) com::fail(E_INVALIDARG, texts::automationTooSmall);
  // Converted before subtracting, so that points far apart don't overflow. From 0, 0 to 100, 100
  // the angle is 45 degrees.
  const double angle = std::atan2(double(y2) - y1, double(x2) - x1) * 180 / std::numbers::pi;
  return guideAt(x1, y1, angle);
}

ComPtr<coVGShape> coVGLayer::symbol(com::X x, com::Y y, const std::string& name,
                                    ComPtr<coVGSymbolLibrary> library) {
  // All symbols of a drawing are a library too.
  if (library && library->drawing() && library->drawing() != drawing())
    com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  const std::string file = library ? library->path() : std::string();
  // Without a file the symbol must already be defined in this document. With one, it is left to
  // PlaceSymbol to find the name, and its failure is reported below.
  if (file.empty() && !SymbolHelper::FindDefinition(document(), name))
    com::fail(E_INVALIDARG, texts::automationNoSymbol, {name});
  WNodeHandle placed;
  // PlaceSymbol takes a position but no layer, so bringHere sees to it that the instance ends up
  // on this one.
  bringHere([&] {
    const auto made = ISymbolManager::instance().PlaceSymbol(document(), name, file, {x, y});
    need(made.result());
    placed = *made;
  });
  return boundTo<coVGShape>(drawing(), placed);
}
