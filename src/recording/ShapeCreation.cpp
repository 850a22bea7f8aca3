// Shapes that were drawn: what draws them again on their layer, with their fill and outline.
#include <cmath>
#include <map>
#include <numeric>

#include "document/DocumentData.h"
#include "document/NumberedProperties.h"
#include "document/Paper.h"
#include "document/Pick.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/SnapPoint.h"
#include "module/recording/LookTexts.h"
#include "module/recording/Statements.h"

using document::Node;
using document::NodeId;
using document::PathType;
using document::TreeNodeType;

namespace {

/// A call that draws a shape where its own coordinates lie, moved by an offset.
struct Drawn {
  // The part of the statement after the layer's path and the dot, such as "CreateEllipse2(...)".
  // writeShape tests it before it declares a variable for the shape, so an empty one makes it
  // return false.
  std::string call;  // empty: there is none
  /// Turned shapes are drawn upright, and transformed then.
  bool isPlaced = false;
};

// The comma fold runs from left to right, so listed("1", "2", "3") gives "1, 2, 3". The arguments
// must be strings already, turned into the macro's units by the caller, and their order is the
// order of the parameters in the call.
template <class... Numbers>
std::string listed(const Numbers&... numbers) {
  std::string list;
  ((list += (list.empty() ? "" : ", ") + numbers), ...);
  return list;
}

/// Around the paper, whatever size that has when the macro runs.
Drawn pageFrame(const VBARecord& macro, const Node& page) {
  // The arguments are expressions that name the page's own properties, not numbers. The origin
  // stands for the middle of the paper, so half the width and half the height are taken off to
  // reach the corner where the rectangle begins.
  const std::string path = macro.GetPagePath(page.id), width = path + ".SizeWidth",
                    height = path + ".SizeHeight";
  return {joined("CreateRectangle2(",
                 listed(path + ".OriginX - " + width + " / 2",
                        path + ".OriginY - " + height + " / 2", width, height),
                 ")")};
}

Drawn rectangle(const VBARecord& macro, const Node& node, const document::RectangleRecipe& shape,
                RealPoint at) {
  const auto& corners = shape.corners;
  // Without round corners the short call with two opposite corners is enough. One radius other
  // than 0 leads to CreateRectangle2, which takes a size and four radii instead.
  if (std::ranges::all_of(corners, [](std::int32_t radius) { return radius == 0; })) {
    // A rectangle counts as the frame of the page when it is merely moved, not turned or
    // stretched, and its box equals the paper. Otherwise its own numbers are written.
    const Node* const page = macro.version().pageOf(node);
    if (page && node.transformation.isTranslation() &&
        macro.version().box(node) == paperOf(macro.version(), *page))
      return pageFrame(macro, *page);
    return {joined("CreateRectangle(",
                   listed(macro.X(at.x), macro.Y(at.y), macro.X(at.x + shape.width),
                          macro.Y(at.y + shape.height)),
                   ")")};
  }
  // No radius may go beyond half the shorter side. In a shape of 100 by 60 the limit is 30, so a
  // stored radius of 50 is written as 30.
  const std::int32_t most = std::min(shape.width, shape.height) / 2;
  const auto radius = [&](int corner) {
    return macro.Width(std::min(corners[std::size_t(corner)], most));
  };
  // The recipe's corner 0 comes last in the call. settingOf for rectangles keeps to the same
  // numbering, where corner 0 is "CornerRadius4"; the two must agree.
  return {joined("CreateRectangle2(",
                 listed(macro.X(at.x), macro.Y(at.y), macro.Width(shape.width),
                        macro.Height(shape.height), radius(1), radius(2), radius(3), radius(0)),
                 ")")};
}

Drawn ellipse(const VBARecord& macro, const document::EllipseRecipe& shape, RealPoint at) {
  // The call wants the middle and half the width and height, while the recipe counts from a corner
  // of the box. A shape 80 wide at x 10 gets its middle at 50 and a half width of 40.
  const double width = shape.width / 2.0, height = shape.height / 2.0;
  return {joined("CreateEllipse2(",
                 listed(macro.X(at.x + width), macro.Y(at.y + height), macro.Width(width),
                        macro.Height(height), numberText(toDegrees(shape.start)),
                        numberText(toDegrees(shape.end)), boolText(shape.isPie)),
                 ")")};
}

Drawn polygon(const VBARecord& macro, const document::PolygonRecipe& shape, const Matrix& matrix,
              RealPoint at) {
  const std::string corners = std::to_string(shape.corners);
  const Matrix& m = matrix;
  constexpr double exact = 1e-8;
  // True for a pure turn: a equals e, b is the opposite of d, and the determinant is 1. The
  // determinant rules out scaling. The small tolerance absorbs what sines and cosines lose in
  // floating point.
  const bool isTurned = std::abs(m.a - m.e) < exact && std::abs(m.b + m.d) < exact &&
                        std::abs(m.a * m.e - m.b * m.d - 1) < exact;
  // CreatePolygon2 knows a centre, one radius and an angle, so it can take a polygon without a
  // notch, in a square box, that is moved or turned. Everything else goes to CreatePolygon, which
  // takes a box.
  if (shape.notch == 0 && shape.width == shape.height && (m.isTranslation() || isTurned)) {
    const double radius = shape.width / 2.0;
    // The matrix is applied to the middle here, and the angle goes into the call. That is why the
    // result is marked as placed: writeShape would otherwise turn it a second time. A width of 100
    // moved by 20 and 30 has its centre at 70 and 80.
    const RealPoint centre = m.map(RealPoint{radius, radius});
    const double angle = m.isTranslation() ? 0 : m.rotationDegrees();
    std::string list = listed(macro.X(centre.x), macro.Y(centre.y), macro.Width(radius), corners);
    if (angle != 0) list += ", " + numberText(angle);
    // A step of 1 joins neighbouring corners and is a plain polygon. Larger steps make a star
    // whose sharpness is one less than the step, the same rule that writePolygon uses.
    if (shape.step > 1) list += joined(", Star:=True, Sharpness:=", std::to_string(shape.step - 1));
    return {joined("CreatePolygon2(", list, ")"), true};
  }
  // When corners and step share a divisor, the outline falls apart into that many closed paths.
  // Six corners with step 2 give two paths with step 1 each; five corners with step 2 give one
  // path with step 2.
  const int subPaths = std::gcd(shape.corners, shape.step);
  // Here the larger y comes before the smaller one, the other way round than in CreateRectangle.
  // The result isn't marked as placed, so writeShape adds the matrix afterwards if it does more
  // than move.
  return {joined(
      "CreatePolygon(",
      listed(macro.X(at.x), macro.Y(at.y + shape.height), macro.X(at.x + shape.width),
             macro.Y(at.y), corners, std::to_string(subPaths),
             std::to_string(shape.step / subPaths)),
      shape.notch == 0 ? "" : joined(", True, ", std::to_string(shape.notch), ", 1000000"), ")")};
}

std::string places(const VBARecord& macro, const geometry::Path& path, std::size_t first,
                   std::size_t count, RealPoint at) {
  // Lists x and y of `count` points from `first` on, each moved by `at`. All of them must exist in
  // the path, since the index isn't checked here.
  std::string list;
  for (std::size_t i = first; i < first + count; ++i)
    list += joined(list.empty() ? "" : ", ", macro.X(path.points[i].x + at.x), ", ",
                   macro.Y(path.points[i].y + at.y));
  return list;
}

/// Builds the path in the variable "crv".
void writePath(VBARecord& macro, const geometry::Path& path, RealPoint at) {
  // The variable holds one path at a time: each call writes a new Set, so its user must be written
  // before the next path is. curve and writeCurve both do so directly after this.
  macro.DeclareVariable("crv", "Curve");
  macro.WriteLine("Set crv = ", macro.GetDocumentPath(), ".CreateCurve()");
  bool isOpen = false, isClosed = false;
  const auto end = [&] {
    // Ends the With block of the subpath that is open. The exchange makes it do nothing before the
    // first start, so it can be called at every start and once after the loop.
    if (!std::exchange(isOpen, false)) return;
    if (isClosed) macro.WriteLine(".Closed = True");
    macro.EndWith();
  };
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    const geometry::NodeType type = path.types[i];
    // The former subpath is ended first because end() still reads its isClosed. Only then do the
    // two flags take the values of the new one.
    if (type.isStart()) {
      end();
      macro.BeginWith(joined("crv.CreateSubPath(", places(macro, path, i, 1, at), ")"));
      isOpen = true;
      isClosed = type.isClosed();
    } else if (type.kind() == geometry::PointKind::line) {
      // A line needs its end alone, as it begins where the segment before it ended.
      macro.WriteLine(".AppendLineSegment ", places(macro, path, i, 1, at));
    } else if (type.kind() == geometry::PointKind::curve && i >= 2) {
      // The point that ends a curve is stored after its two control points, but the call wants the
      // end first. Hence one place from i and then two from i - 2. The control points write
      // nothing when the loop passes them, and the test for i keeps the index from falling below
      // 0.
      macro.WriteLine(".AppendCurveSegment2 ", places(macro, path, i, 1, at), ", ",
                      places(macro, path, i - 2, 2, at));
    }
  }
  // No further start follows the last subpath, so its block has to be ended here.
  end();
}

Drawn curve(VBARecord& macro, const geometry::Path& path, RealPoint at) {
  using enum geometry::PointKind;
  // Looks at the kind alone, so whether a point also closes its subpath doesn't matter to it.
  const auto is = [&](std::size_t i, geometry::PointKind kind) {
    return path.types[i].kind() == kind;
  };
  const std::size_t count = path.points.size();
  // Two points joined by a line, and four points that form one open curve, have calls of their own
  // and need no variable. In the second case the four points are start, two controls and end,
  // already in the order of the call.
  if (count == 2 && is(1, line))
    return {joined("CreateLineSegment(", places(macro, path, 0, 2, at), ")")};
  if (count == 4 && is(3, geometry::PointKind::curve) && !path.types[0].isClosed())
    return {joined("CreateCurveSegment2(", places(macro, path, 0, 4, at), ")")};
  // This writes statements at once, ahead of the call that is returned, because that call refers
  // to "crv" and must find it filled.
  writePath(macro, path, at);
  return {"CreateCurve(crv)"};
}

/// A group of equal rectangles that fill a box, row by row.
Drawn gridBoxes(const VBARecord& macro, const Node& group) {
  const document::Version& version = macro.version();
  if (group.treeNodeType != TreeNodeType::group || group.children.isEmpty()) return {};
  // The first child sets the measure for all others. Its box must have a width and a height, as
  // both are divisors further down.
  const Rect cell = version.box(macro.node(group.children.front()));
  bool isGrid = cell.width() > 0 && cell.height() > 0;
  version.forEachChild(group, [&](const Node& child) {
    const Rect box = version.box(child);
    // Each child must be an unturned rectangle whose size differs by at most 1 from the first. The
    // tolerance is there because a box divided evenly seldom gives whole numbers.
    isGrid &= child.pathType == PathType::rectangle && child.transformation.isTranslation() &&
              std::abs(box.width() - cell.width()) <= 1 &&
              std::abs(box.height() - cell.height()) <= 1;
  });
  if (!isGrid) return {};
  const Rect box = version.box(group);
  // Rounding evens out the small differences in size. A box of 300 by 200 with cells of 100 by 100
  // gives 3 columns and 2 rows, and is taken if the group has 6 children.
  const auto columns = std::lround(double(box.width()) / double(cell.width()));
  const auto rows = std::lround(double(box.height()) / double(cell.height()));
  if (std::size_t(columns * rows) != group.children.size()) return {};
  return {joined("CreateGridBoxes(",
                 listed(macro.X(box.left), macro.Y(box.bottom), macro.X(box.right),
                        macro.Y(box.top), std::to_string(columns), std::to_string(rows)),
                 ")"),
          true};
}

/// "s1.SnapPoints(-4)": nodes count from 1, corners and sides of the box backwards from -1. Empty
/// for the object as a whole.
std::string snapPoint(const VBARecord& macro, const document::Link& tie) {
  namespace points = document::snapIndex;
  // The order of the entries is what counts: the macro's index is -1 minus the position in this
  // list. Corners and sides take turns around the box, from -1 to -8, and the centre is -9.
  constexpr int aroundBox[] = {
      points::firstCorner,     points::firstSide,       points::firstCorner - 1,
      points::firstSide - 3,   points::firstCorner - 3, points::firstSide - 1,
      points::firstCorner - 2, points::firstSide - 2,   points::centre};
  int index = 0;
  if (tie.point >= 0) {
    const geometry::Path& path = *macro.node(tie.node).path;
    // Ties refer to a position among all points of the path, whereas macros count nodes. With a
    // start, two control points and an end, point 3 becomes node 2.
    for (int i = 0; i <= tie.point && i < int(path.types.size()); ++i)
      index += path.types[std::size_t(i)].isNode();
  } else {
    // The middle of a line that is a side of the box is meant by that.
    const document::Version& version = macro.version();
    const auto placeOf = [&](int point) {
      return objectPoint(version, macro.node(tie.node), point);
    };
    // Midpoints are compared by where they lie as well, so that one which falls on a place of the
    // box can be named by that place. Other points have to match by their number.
    const auto isMeant = [&](int point) {
      const bool isMiddle = tie.point <= points::firstMidpoint;
      return point == tie.point || (isMiddle && placeOf(point) == placeOf(tie.point));
    };
    const auto* const found = std::ranges::find_if(aroundBox, isMeant);
    if (found == std::end(aroundBox)) return {};
    index = -1 - int(found - aroundBox);
  }
  return joined(macro.GetShapePath(tie.node), ".SnapPoints(", std::to_string(index), ")");
}

/// What the ends of a connector hold on to.
std::vector<std::string> tiesOf(const VBARecord& macro, const Node& shape) {
  std::vector<std::string> members;
  // Shapes that aren't connectors, or have no details, give an empty list.
  if (shape.pathType != PathType::connector || !shape.details) return members;
  for (const document::Link& tie : shape.details->links.to) {
    const bool isStart = tie.role == document::LinkRole::start;
    if (!isStart && tie.role != document::LinkRole::end) continue;
    // The object at the other end is asked for before its path is put into the text below.
    macro.Need({tie.node});
    const std::string point = snapPoint(macro, tie);
    // An end whose point has no name still adds an empty entry. writeShape turns that into a
    // remark in the macro, where newTies gives up instead.
    members.push_back(
        point.empty()
            ? ""
            : joined(isStart ? ".Connector.StartPoint = " : ".Connector.EndPoint = ", point));
  }
  return members;
}

/// Whether nothing else is tied to an object than the one that it runs along or fills, as text.
bool standsByItself(const document::Details& details) {
  // True as well when there are no links. A control link counts as harmless when there is a
  // layout; any other link makes it false, and drawn then returns no call.
  return std::ranges::all_of(details.links.to, [&](const document::Link& tie) {
    return details.layout && tie.role == document::LinkRole::control;
  });
}

/// `text` is what one has by that call.
Drawn drawn(VBARecord& macro, const Node& shape, std::optional<NewText>& text) {
  // The tests go from the general to the particular. Connectors are handled before the details are
  // looked at, because their ties would fail standsByItself there.
  const Matrix& m = shape.transformation;
  const RealPoint at{m.c, m.f};
  if (isStructural(shape.treeNodeType)) return {};
  if (shape.treeNodeType != TreeNodeType::object) return gridBoxes(macro, shape);
  if (shape.pathType == PathType::connector && shape.path && shape.path->points.size() > 1) {
    // The ends are mapped through the whole matrix before rounding, so the call holds final places
    // and nothing is left to transform.
    const Point from = rounded(m.map(RealPoint(shape.path->points.front())));
    const Point to = rounded(m.map(RealPoint(shape.path->points.back())));
    return {joined("CreateFreeConnector(",
                   listed(macro.X(from.x), macro.Y(from.y), macro.X(to.x), macro.Y(to.y)), ")"),
            true};
  }
  // What others make of it needs a statement of its own.
  const document::Details* const details = shape.details.get();
  if (details && (details->bends || details->lens || details->transparency ||
                  !shape.children.isEmpty() || !standsByItself(*details)))
    return {};
  if (isText(shape)) {
    // Text along or inside another shape needs that shape to be nameable first. Such text counts
    // as placed because its position comes from the other shape, while free text still gets its
    // own matrix.
    const NodeId around = document::shapeOf(shape);
    if (around != document::noNode) {
      macro.Need({around});
      if (!canFill(macro.version(), shape)) return {};
    }
    text = callForText(macro, shape);
    return text ? Drawn{text->call, around != document::noNode} : Drawn();
  }
  // Curves carry a path and can do without a recipe, so they are tried before a missing recipe
  // ends the search.
  const document::Recipe* const recipe = details ? details->recipe.get() : nullptr;
  if (shape.pathType == PathType::curve && shape.path && !shape.path->isEmpty())
    return curve(macro, *shape.path, at);
  if (!recipe) return {};
  if (const auto* const each = recipe->as<document::RectangleRecipe>())
    return rectangle(macro, shape, *each, at);
  if (const auto* const each = recipe->as<document::EllipseRecipe>())
    return ellipse(macro, *each, at);
  if (const auto* const each = recipe->as<document::PolygonRecipe>())
    return polygon(macro, *each, m, at);
  if (const auto* const each = recipe->as<document::GuidelineRecipe>()) {
    return {joined("CreateGuideAngle(",
                   listed(macro.X(each->through.x), macro.Y(each->through.y),
                          numberText(toDegrees(each->angle))),
                   ")"),
            true};
  }
  return {};
}

/// False, and nothing written, for shapes that macros can't draw.
bool writeShape(VBARecord& macro, const Node& shape, bool withLook) {
  const NodeId layer = macro.version().layerOf(shape)->id;
  std::optional<NewText> text;
  // Decides whether the shape can be drawn before a variable is declared for it. For a curve this
  // has already written the statements that fill "crv", and for text it sets `text`.
  const Drawn call = drawn(macro, shape, text);
  if (call.call.empty()) return false;
  // The ties are worked out ahead of the Set statement, as they may need other objects, but they
  // are written after it, when the connector exists.
  const std::vector<std::string> ties = tiesOf(macro, shape);
  const std::string path = macro.GetLayerPath(layer);
  const std::string name = macro.DeclareShapeVariable(shape.id);
  macro.WriteLine("Set ", name, " = ", path, ".", call.call);
  macro.SetCurrentSelection(Objects{shape.id});
  // What is drawn in an open container makes the layer of that the active one.
  if (!macro.version().data().openContainers.empty() && shape.pathType != PathType::guideline) {
    const Node& used = *document::layerInUse(macro.version(), shape);
    macro.SetCurrentPlace(used.parent, used.id);
  }
  for (const std::string& tie : ties)
    tie.empty() ? macro.WriteUnsupported("SnapConnect") : macro.WriteLine(name, tie);
  // Macros lead none along the axes.
  if (document::findProperty<std::int64_t>(shape, document::angledProperty))
    macro.WriteUnsupported("SnapConnect");
  const Matrix& m = shape.transformation;
  // The shape was drawn upright with its own origin at (c, f). Transforming it around that very
  // point leaves the origin where it is, so just the four other numbers of the matrix have to take
  // effect.
  if (!call.isPlaced && !m.isTranslation()) {
    macro.WriteLine(name, ".TransformAroundPoint ",
                    listed(numberText(m.a), numberText(m.b), numberText(m.d), numberText(m.e),
                           macro.X(m.c), macro.Y(m.f)));
  }
  if (text) writeNewFrame(macro, shape, text->frame);
  if (!withLook) return true;
  const bool isGuide = shape.pathType == PathType::guideline;
  // A grid is a group and has no look of its own here, so its first rectangle speaks for it. For a
  // single object this is the object itself.
  const Node& object = *firstPart(macro.version(), shape.id);
  try {
    // A shape without a fill is given a default one explicitly, instead of keeping whatever the
    // macro's program would choose. If the fill can't be recorded, a remark takes its place and
    // the outline is still written.
    if (!isGuide) RecordFill(macro, {{shape.id}}, object.fill ? *object.fill : fills::Fill());
  } catch (const Unrecordable&) {
    macro.WriteUnsupported("Fill");
  }
  // Guidelines get nothing but their colour; other shapes get all parts of the outline.
  RecordOutline(macro, {{shape.id}}, outlineToTell(object.outline, object),
                isGuide ? WOutlineFlags(WOutlineFlags::colour) : WOutlineFlags::all());
  if (text) writeLookOfText(macro, shape, *text->story);
  return true;
}

/// Macros draw in front of all that lies on the layer. What moves a new shape behind the others;
/// empty where it lies there already. Called while the macro sees the drawing without it.
std::string placeBehindOthers(VBARecord& macro, const Done& done, const Node& shape) {
  const document::Children& siblings = done.after.parent(shape)->children;
  // Walks towards the front, past neighbours that the macro has no name for, until it finds one to
  // refer to.
  NodeId next = siblings.inFrontOf(shape.place);
  while (next != document::noNode && !macro.CanName(next))
    next = siblings.inFrontOf(done.after.find(next)->place);
  if (next == document::noNode) return {};
  // With nothing behind the shape there is a command that needs no other object. Otherwise the
  // neighbour in front is the reference.
  if (siblings.behind(shape.place) == document::noNode) return ".OrderToBack";
  // The neighbour is put into a variable now, before the new shape is drawn, so that the text
  // returned here still means the same object when it is written afterwards.
  if (!macro.HasVariable(next)) {
    const std::string path = macro.GetShapePath(next);
    macro.WriteLine("Set ", macro.DeclareShapeVariable(next), " = ", path);
  }
  return ".OrderBackOf " + macro.VariableOf(next);
}

}  // namespace

void writeCreation(VBARecord& macro, const Done& done, const char*) {
  macro.See(done.after);
  macro.RecordActivateLayer(done.after.data().activeLayer);
  // The place is found while the macro sees the former drawing, the shape is written against the
  // new one, and the order comes last since it uses the variable that writeShape declares. An
  // object that no longer exists at the end is skipped.
  for (const NodeId id : done.objects) {
    const Node* const shape = done.after.find(id);
    if (!shape) continue;
    macro.See(done.before);
    const std::string place = placeBehindOthers(macro, done, *shape);
    macro.See(done.after);
    if (writeShape(macro, *shape, true)) {
      if (!place.empty()) macro.WriteLine(macro.VariableOf(id), place);
      continue;
    }
    // The shape can't be drawn: the macro gets a remark, and the object is noted as missing from
    // it.
    macro.WriteUnsupported();
    macro.Miss(id);
  }
}

void writeCurve(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawCurveEditData>();
  const NodeId id = done.objects.empty() ? document::noNode : done.objects.front();
  const Node* const before = done.before.find(id);
  const Node* const after = done.after.find(id);
  if (!before) throw Unrecordable();
  macro.NeedContent({id});
  // Editing can remove the last of a curve, and then the statement is a deletion.
  if (!after) {
    macro.RecordSelectionCall({id}, "Delete");
    return;
  }
  if (after->pathType != PathType::curve || data.isSource || !after->path) throw Unrecordable();
  geometry::Path path = *after->path;
  // The points are copied and mapped to their final places, so writePath needs no offset. The
  // drawing's own path stays as it is.
  path.transform(after->transformation);
  const std::string name = macro.GetShapePath(id);
  writePath(macro, path, {});
  macro.WriteLine(name, ".Curve.CopyAssign crv");
}

namespace {

/// Ends that hold on to another point now. Macros don't move those that hold on to nothing.
std::vector<std::string> newTies(const VBARecord& macro, const Node& before, const Node& after) {
  std::vector<std::string> members;
  for (const bool isStart : {true, false}) {
    const auto role = isStart ? document::LinkRole::start : document::LinkRole::end;
    // Gives the first link with the wanted role, or nothing if there are no details or no such
    // link.
    const auto tieOf = [&](const Node& node) -> std::optional<document::Link> {
      if (!node.details) return {};
      const auto& ties = node.details->links.to;
      const auto found = std::ranges::find(ties, role, &document::Link::role);
      return found == ties.end() ? std::nullopt : std::optional(*found);
    };
    const auto placeOf = [&](const Node& node) {
      const std::vector<Point>& points = node.path->points;
      return node.transformation.map(isStart ? points.front() : points.back());
    };
    const auto now = tieOf(after);
    // An end is left out if its tie is unchanged, wherever the tied object has gone, or if it was
    // and is free and hasn't moved. A free end that moved, or one that let go, reaches the throw
    // below.
    if (now == tieOf(before) && (now || placeOf(after) == placeOf(before))) continue;
    if (!now) throw Unrecordable();
    macro.Need({now->node});
    const std::string point = snapPoint(macro, *now);
    if (point.empty()) throw Unrecordable();
    members.push_back(joined("Connector.", isStart ? "StartPoint" : "EndPoint", " = ", point));
  }
  return members;
}

/// What is set in a shape: "Rectangle" and "SetRadius 3".
struct Setting {
  // Appended to the shape's path to open the With block. It is empty when the members belong to
  // the shape itself, and writeMeasures recognises resized circles by that.
  const char* part = "";
  std::vector<std::string> members = {};
};

Setting settingOf(const VBARecord& macro, const document::RectangleRecipe& before,
                  const document::RectangleRecipe& now) {
  const auto& corners = now.corners;
  const auto radius = [&](std::size_t corner) {
    return macro.Width(std::min({corners[corner], now.width / 2, now.height / 2}));
  };
  // Smaller ones become as round as they can be.
  if (std::ranges::count(corners, corners[0]) == std::ssize(corners))
    return {".Rectangle",
            {joined("SetRadius IIf(.MaxRadius < ", radius(0), ", .MaxRadius, ", radius(0), ")")}};
  Setting setting{".Rectangle"};
  // Corners that differ from each other are written singly, and those that kept their radius are
  // left out. If none changed, the list stays empty and writeMeasures gives up.
  for (const std::size_t corner : {1, 2, 3, 0})
    if (corners[corner] != before.corners[corner])
      setting.members.push_back(
          joined("CornerRadius", std::to_string(corner == 0 ? 4 : corner), " = ", radius(corner)));
  return setting;
}

Setting settingOf(const VBARecord& macro, const document::EllipseRecipe& now) {
  // Brings angles from -360 up into the range from 0 to below 360: -90 becomes 270, and 360
  // becomes 0.
  const auto angle = [](Angle value) { return numberText(std::fmod(toDegrees(value) + 360, 360)); };
  // Equal angles mean the full ellipse, which is type 0 and needs no angles. An arc is type 1 and
  // a pie type 2.
  const bool isWhole = now.start == now.end;
  Setting setting{".Ellipse",
                  {"Type = " + macro.Constant("kvtEllipseType", isWhole     ? 0
                                                                : now.isPie ? 2
                                                                            : 1)}};
  if (isWhole) return setting;
  setting.members.push_back("StartAngle = " + angle(now.start));
  setting.members.push_back("EndAngle = " + angle(now.end));
  return setting;
}

/// Of rectangles that have got other corners, and ellipses that have got another size or show
/// another part. No members for others.
Setting settingOf(const VBARecord& macro, const Node& before, const Node& now) {
  // Both nodes must have details with a recipe; writeMeasures checks that before it calls this.
  const document::Recipe &was = *before.details->recipe, &is = *now.details->recipe;
  const auto placeOf = [](const Node& node, const auto& recipe, double part) {
    return node.transformation.map(RealPoint{part * recipe.width, part * recipe.height});
  };
  // Compares one point of the box before and after: part 0 is the shape's origin, 0.5 its middle
  // and 1 the opposite corner. Less than 5 units apart counts as the same place.
  const auto isNear = [&](const auto& one, const auto& other, double part) {
    constexpr double rounding = 5;
    return length(placeOf(before, one, part) - placeOf(now, other, part)) < rounding;
  };
  const auto *const rectangle = is.as<document::RectangleRecipe>(),
                    *const oldRectangle = was.as<document::RectangleRecipe>();
  // Both opposite corners have stayed, so the size is the same and the change lies in the corners.
  if (rectangle && oldRectangle && isNear(*oldRectangle, *rectangle, 0) &&
      isNear(*oldRectangle, *rectangle, 1))
    return settingOf(macro, *oldRectangle, *rectangle);
  const auto *const ellipse = is.as<document::EllipseRecipe>(),
                    *const oldEllipse = was.as<document::EllipseRecipe>();
  if (!ellipse || !oldEllipse || !isNear(*oldEllipse, *ellipse, 0.5)) return {};
  // The middle is known to have stayed. If the origin has too, the size is unchanged and the part
  // shown is different; if not, the size is different, which is written for full circles alone.
  if (isNear(*oldEllipse, *ellipse, 0)) return settingOf(macro, *ellipse);
  const bool isCircle = ellipse->width == ellipse->height && ellipse->start == ellipse->end;
  if (!isCircle) return {};
  return {"",
          {joined("SetSize ", macro.Width(ellipse->width), ", ", macro.Height(ellipse->height),
                  ", OnPlane:=True")}};
}

}  // namespace

void writeTies(VBARecord& macro, const Done& done, const char*) {
  macro.Need(done.objects);
  std::vector<std::pair<NodeId, std::vector<std::string>>> all;
  // All ties are worked out before any is written, because newTies may throw, and the macro would
  // then hold half of the operation.
  for (const NodeId id : done.objects)
    all.emplace_back(id, newTies(macro, *done.before.find(id), *done.after.find(id)));
  for (const auto& [id, members] : all) macro.WriteMembers(macro.GetShapePath(id), members);
}

void writePolygon(VBARecord& macro, const Done& done, const char*) {
  using document::PolygonRecipe;
  const auto polygonIn = [](const document::Version& version, NodeId id) {
    const Node& object = *version.find(id);
    const bool isDrawn = object.details && object.details->recipe;
    return isDrawn ? object.details->recipe->as<PolygonRecipe>() : nullptr;
  };
  Objects polygons = done.objects;
  // Objects without a polygon recipe are dropped, so the later code may follow the pointer for the
  // new version without a test.
  std::erase_if(polygons, [&](NodeId id) { return !polygonIn(done.after, id); });
  macro.Need(polygons);
  for (const NodeId id : polygons) {
    const PolygonRecipe& polygon = *polygonIn(done.after, id);
    // A notch may stay or go to 0. A new value throws, and this loop runs to its end before the
    // first polygon is written.
    if (polygon.notch != 0 && polygon.notch != polygonIn(done.before, id)->notch)
      throw Unrecordable();
  }
  macro.RecordOnEach(polygons, [&](NodeId id) {
    const PolygonRecipe& polygon = *polygonIn(done.after, id);
    macro.BeginWith(macro.GetShapePath(id) + ".Polygon");
    macro.WriteLine(".Type = ", macro.Constant("kvtPolygonType", document::isStar(polygon)));
    if (polygon.step > 1) macro.WriteLine(".Sharpness = ", std::to_string(polygon.step - 1));
    macro.WriteLine(".Sides = ", std::to_string(polygon.corners));
    macro.EndWith();
  });
}

void writeMeasures(VBARecord& macro, const Done& done, const char*) {
  Objects changed;
  std::map<NodeId, Setting> settings;
  for (const NodeId id : done.objects) {
    const Node *const before = done.before.find(id), *const now = done.after.find(id);
    if (!before || !now || !before->details || !now->details) throw Unrecordable();
    // Objects whose recipe stayed the same take no part. If that is true of all of them, nothing
    // is left to write and the function throws below.
    if (before->details->recipe == now->details->recipe) continue;
    if (!before->details->recipe || !now->details->recipe) throw Unrecordable();
    changed.push_back(id);
    // An empty list of members means that settingOf knows no statement for this change. It ends
    // the whole operation, before anything is set for the other objects.
    if ((settings[id] = settingOf(macro, *before, *now)).members.empty()) throw Unrecordable();
  }
  if (changed.empty()) throw Unrecordable();
  macro.Need(changed);
  // Circles keep their middle.
  if (std::ranges::any_of(settings, [](const auto& each) { return !*each.second.part; }))
    macro.RecordReferencePoint(document::centreOfBox);
  macro.RecordOnEach(changed, [&](NodeId id) {
    const Setting& setting = settings.at(id);
    macro.BeginWith(macro.GetShapePath(id) + setting.part);
    for (const std::string& member : setting.members) macro.WriteLine(".", member);
    macro.EndWith();
  });
}
