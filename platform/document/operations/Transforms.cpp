#include "document/operations/Transforms.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Log.h"
#include "document/Masters.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/Reach.h"
#include "document/Recipe.h"
#include "document/SharedPlane.h"
#include "document/StandingBodies.h"
#include "document/Step.h"
#include "document/TextEdges.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/TransactionTable.h"
#include "document/Within.h"
#include "document/operations/Targets.h"
#include "names/texts/operations.h"

using document::Subject;

namespace {

std::vector<document::NodeId> nodesOf(const Subject& objects) {
  const ZAdadTransDoc& document = objects.document();
  if (objects.isSelection()) return document::selectedNow(document);
  std::vector<document::NodeId> nodes;
  for (const WNodeHandle& node : objects.nodes())
    if (node) nodes.push_back(node.GetStaticID());
  return nodes;
}

/// Of the figure that is meant alone.
const document::Node* dimensionAround(const Subject& objects) {
  const document::Version& version = objects.document().version();
  const std::vector<document::NodeId> nodes = nodesOf(objects);
  const document::Node* const text = nodes.size() == 1 ? version.find(nodes.front()) : nullptr;
  const bool isFigure = text && isText(*text) && !isFree(version, *text, {document::Bar::figure});
  return isFigure ? version.parent(*text) : nullptr;
}

/// Figures are placed by what their dimension knows of them.
Result moveFigure(ZAdadTransDoc& document, const document::Node& dimension, Point way) {
  return document::changeEach(
      {document, {document.handle(dimension)}}, document::Operation::editDimension,
      [way](document::Draft& draft, document::NodeId id) {
        auto measure = *draft.find(id)->details->recipe->as<document::DimensionRecipe>();
        using Kind = document::DimensionRecipe::Kind;
        const bool isStraight = measure.kind == Kind::leader && measure.vertex == measure.text;
        measure.text = {measure.text.x + way.x, measure.text.y + way.y};
        if (isStraight) measure.vertex = measure.text;
        setMeasures(draft, id, measure);
      });
}

}  // namespace

std::optional<Matrix> document::planeOfMove(const Version& version, Point way) {
  const auto inUse = planeInUse(version);
  const CDrawingProfile& profile = version.data().drawingProfile;
  const bool isAlongAxis = std::ranges::any_of(
      profile.axes(), [&](RealPoint axis) { return isAlong(RealPoint(way), axis); });
  return isAlongAxis || inUse == EDrawingPlane::flat ? std::nullopt
                                                     : std::optional(profile.matrixOf(inUse));
}

Result LogDistortMove(const Subject& objects, Point offset, bool leavesOriginals) {
  return LogDistortMove(objects, offset, leavesOriginals,
                        planeOfMove(objects.document().version(), offset));
}

Result LogDistortMove(const Subject& objects, Point offset, bool leavesOriginals,
                      std::optional<Matrix> plane) {
  if (const document::Node* const dimension = leavesOriginals ? nullptr : dimensionAround(objects))
    return moveFigure(objects.document(), *dimension, offset);
  IDrawMoveData data{offset, leavesOriginals, {}, plane};
  return document::log(objects, document::Operation::move, data);
}

Result LogDistortMoveAbsolute(const Subject& objects, Point offset, bool leavesOriginals,
                              int referencePoint) {
  if (const document::Node* const dimension = leavesOriginals ? nullptr : dimensionAround(objects))
    return moveFigure(objects.document(), *dimension, offset);
  IDrawMoveData data{offset,
                     leavesOriginals,
                     {},
                     planeOfMove(objects.document().version(), offset),
                     referencePoint};
  return document::log(objects, document::Operation::moveTo, data);
}

Result LogDistortStretch(const Subject& objects, double x, double y, int referencePoint,
                         bool leavesOriginals) {
  IDrawStretchData data{x, y, referencePoint, false, leavesOriginals, {}};
  return document::log(objects, document::Operation::stretch, data);
}

Result LogDistortStretchAbsolute(const Subject& objects, double x, double y, int referencePoint,
                                 bool leavesOriginals, const document::MeasuringGround& ground) {
  IDrawStretchData data{x, y, referencePoint, false, leavesOriginals, {}, ground};
  return document::log(objects, document::Operation::stretchTo, data);
}

Result LogDistortRotate(const Subject& objects, Angle angle, Point centre, bool leavesOriginals) {
  IDrawRotateData data{centre, angle, leavesOriginals, {}};
  return document::log(objects, document::Operation::rotate, data);
}

Result LogDistortSkew(const Subject& objects, Angle x, Angle y, int referencePoint,
                      bool leavesOriginals) {
  IDrawSkewData data{x, y, referencePoint, leavesOriginals, {}};
  return document::log(objects, document::Operation::skew, data);
}

Result LogDistortProjectedStretch(const Subject& objects, const document::MeasuringGround& ground,
                                  double x, double y, int referencePoint, bool leavesOriginals) {
  IDrawStretchData data{x, y, referencePoint, false, leavesOriginals, {}, ground};
  return document::log(objects, document::Operation::stretch, data);
}

Result LogDistortProjectedRotate(const Subject& objects, const document::MeasuringGround& ground,
                                 Angle angle, Point centre, bool leavesOriginals,
                                 std::optional<Angle> wanted) {
  IDrawRotateData data{centre, angle, leavesOriginals, {}, ground};
  data.wanted = wanted;
  return document::log(objects, document::Operation::rotate, data);
}

Result LogDistortProjectedSkew(const Subject& objects, const document::MeasuringGround& ground,
                               Angle x, Angle y, int referencePoint, bool leavesOriginals) {
  IDrawSkewData data{x, y, referencePoint, leavesOriginals, {}, ground};
  return document::log(objects, document::Operation::skew, data);
}

Result LogDistortMatrix(const Subject& objects, const Matrix& matrix, bool isRelative) {
  IDrawMatrixData data{matrix, isRelative, false, {}};
  return document::log(objects, document::Operation::transform, data);
}

Result LogDistortResetTransfo(const Subject& objects) {
  return document::log(objects, document::Operation::clearTransformations);
}

namespace document {

Point referencePoint(const Rect& box, int number) {
  const Point middle = rounded(box.centre());
  const bool isLeft = number >= 3 && number <= 5;
  const bool isRight = number == 1 || number == 7 || number == 8;
  const bool isTop = number >= 1 && number <= 3;
  const bool isBottom = number >= 5 && number <= 7;
  return {isLeft    ? box.left
          : isRight ? box.right
                    : middle.x,
          isTop      ? box.top
          : isBottom ? box.bottom
                     : middle.y};
}

namespace operations {

void changeOnGround(Draft& draft, NodeId id, const MeasuringGround& ground, const Matrix& flat) {
  const Matrix onPage = ground.onPage(flat);
  if (ground.plane().IsIdentity() || !ground.inUse()) return draft.transform(id, onPage);
  const DrawnPlane plane{draft.version().data().drawingProfile, *ground.inUse()};
  changeOn(plane, draft, id, onPage, ofUpright(ground.plane().GetMatrix(), onPage));
}

void workOn(Work& work, const std::vector<NodeId>& nodes, const MeasuringGround& ground) {
  if (goOnStanding(work.version(), nodes, ground)) work.draft.moveOn(ground.plane().GetMatrix());
}

void changeTogether(Draft& draft, const std::vector<NodeId>& nodes, const MeasuringGround& ground,
                    const Matrix& flat) {
  const Heights heights = heightsOf(draft, nodes, ground);
  for (const NodeId id : nodes) changeOnGround(draft, id, ground, flat);
  holdTogether(draft, heights, ground.onPage(flat));
}

namespace {

template <class Data>
void findGround(Work& work, Data& data) {
  const auto inUse = data.ground.inUse();
  if (std::exchange(data.wasDone, true) && inUse)
    data.ground = MeasuringGround::of(work.version(), work.nodes, *inUse);
  workOn(work, work.nodes, data.ground);
}

/// Copies are changed as if they had lain there before.
template <class Data>
std::vector<NodeId> settled(Work& work, const Data& data, std::vector<NodeId> targets) {
  if (data.leavesOriginals) work.draft.beginNextStep();
  return targets;
}

constexpr double traceOfStretch = 1e-9;
/// Other letters follow those elsewhere.
constexpr Bars ofItsOwn{Bar::copy, Bar::part, Bar::clone};

/// On the page, what a change does to an object that may be a label beside what lies on the ground.
Matrix changeOf(const Version& version, const Node& node, const MeasuringGround& ground,
                const Matrix& flat) {
  const Matrix onPage = ground.onPage(flat);
  return planeUnder(node, version.data().drawingProfile)
             ? onPage
             : comingAlong(version, node.id, onPage, ofUpright(ground.plane().GetMatrix(), onPage));
}

bool isAlongSides(const Matrix& own) {
  return std::max(std::abs(own.b), std::abs(own.d)) <= traceOfStretch;
}

/// What a change does to a box of text that is stretched along its sides by it; none where it does
/// something else.
std::optional<Matrix> alongSides(const Version& version, const Node& node,
                                 const MeasuringGround& ground, const Matrix& flat) {
  const Matrix& place = node.transformation;
  if (node.pathType != PathType::paragraphText || !place.isInvertible()) return std::nullopt;
  const Matrix own = then(then(place, changeOf(version, node, ground, flat)), place.inverted());
  return isAlongSides(own) && own.a > 0 && own.e > 0 ? std::optional(own) : std::nullopt;
}

/// How letters lie in a shape that is stretched along their sides, or mirrored: they lean as it
/// does by then, and can still be read. In a group they grow and shrink as far as that does to all
/// sides. None where the change does something else.
std::optional<Matrix> lookInShape(const Version& version, const Node& text,
                                  const MeasuringGround& ground, const Matrix& flat,
                                  bool isInGroup) {
  const Matrix& place = text.transformation;
  if (text.pathType != PathType::paragraphText || !place.isInvertible()) return std::nullopt;
  const Matrix now = then(place, changeOf(version, text, ground, flat));
  const Matrix own = then(now, place.inverted());
  if (isAlongSides(own)) {
    const auto [least, most] = std::minmax(std::abs(own.a), std::abs(own.e));
    const double size = isInGroup ? std::clamp(1.0, least, most) : 1;
    return then(Matrix::scaling(size, size), place);
  }
  const double size = std::abs(flat.a);
  const bool isMirrored =
      flat.determinant() < 0 && std::abs(size - std::abs(flat.e)) <= traceOfStretch;
  if (!isMirrored) return std::nullopt;
  const double letters = isInGroup ? 1 : 1 / size;
  return readOn(then(Matrix::scaling(letters, letters), now), runsForward(place));
}

/// A box of text gets another size, and its text flows anew: its letters would be distorted. Words
/// in a shape take the size of that, and can be read when it is mirrored.
bool resizeFrame(Draft& draft, NodeId id, const MeasuringGround& ground, const Matrix& flat,
                 bool isPicture) {
  const Node& node = *draft.find(id);
  const auto own = alongSides(draft.version(), node, ground, flat);
  const bool isInShape = shapeFilledBy(node) != noNode;
  if (isInShape && (!own || isPicture)) {
    if (const auto look = lookInShape(draft.version(), node, ground, flat, isPicture))
      draft.change(id, [&](Node& text) { text.transformation = *look; });
    return true;
  }
  if (!own) return false;
  // Letters that are turned or lie on a plane grow and shrink with all else.
  const Matrix& look = node.transformation;
  const bool isUpright =
      isAlongSides(look) && look.a > 0 && std::abs(look.a - look.e) <= traceOfStretch;
  if ((isPicture || !isUpright) && std::abs(own->a - own->e) <= traceOfStretch) return false;
  return isInShape || stretchFrame(draft, id, *own);
}

/// Words that fill a shape of the same group flow anew as well. Their letters grow and shrink as
/// far as the group does to all sides. So do those of a picture, of which the object is a part.
void stretchOnGround(Draft& draft, NodeId id, const MeasuringGround& ground, const Matrix& flat,
                     bool isPicture) {
  if (resizeFrame(draft, id, ground, flat, isPicture)) return;
  std::vector<std::pair<NodeId, Matrix>> letters;
  forEachWithin(draft.version(), *draft.find(id), [&](const Node& each) {
    const Node* const shape = draft.find(shapeFilledBy(each));
    if (!shape || !draft.version().isWithin(*shape, id) || !isFree(draft.version(), each, ofItsOwn))
      return;
    if (const auto look = lookInShape(draft.version(), each, ground, flat, true))
      letters.emplace_back(each.id, *look);
  });
  changeOnGround(draft, id, ground, flat);
  for (const auto& [text, look] : letters)
    draft.change(text, [&](Node& node) { node.transformation = look; });
  readOn(draft, id);
}

bool holdEffects(const Version& version, const std::vector<NodeId>& nodes) {
  bool found = false;
  for (const NodeId id : nodes) {
    forEachWithin(version, *version.find(id), [&](const Node& each) {
      found |= isEffectGroup(each);
      return !found;
    });
  }
  return found;
}

/// Around objects and what lies in groups and symbols, but for dimensions and connectors: letters
/// stay as large as they are, and ends where they are tied. Shadows make nothing larger.
Rect boxOfParts(const Version& version, const std::vector<NodeId>& nodes,
                const MeasuringGround& ground) {
  std::vector<NodeId> parts;
  for (const NodeId id : nodes) {
    forEachWithin(version, *version.find(id), [&parts](const Node& each) {
      const bool isGroup = each.treeNodeType == TreeNodeType::group ||
                           each.treeNodeType == TreeNodeType::symbolInstance;
      const bool isBeside = each.pathType == PathType::dimension ||
                            each.pathType == PathType::connector ||
                            each.pathType == PathType::dropShadow;
      if (!isGroup && !isBeside) parts.push_back(each.id);
      return isGroup;
    });
  }
  return ground.wholeBoxOf(version, parts);
}

/// Effects keep their lengths when all is stretched to one side, so groups that hold some come out
/// larger or smaller than meant: what is not effect makes up for it, as far as soft shadows let it.
Result fillBox(Draft& draft, const std::vector<NodeId>& nodes, const Rect& before, RealPoint fixed,
               const IDrawStretchData& data) {
  const auto changeAll = [&](const Matrix& flat) {
    for (const NodeId id : nodes) changeOnGround(draft, id, data.ground, flat);
    return draft.settle();
  };
  const Rect wanted = Matrix::scaling(data.x, data.y, fixed).mapBox(before);
  /// One side, and how far it was stretched so far.
  const auto rest = [](std::int64_t was, std::int64_t is, std::int64_t wanted, double done) {
    constexpr std::int64_t unseen = 3;
    if (is == 0 || std::abs(is - wanted) <= unseen) return 1.0;
    // Where much has happened it tells how much of it can be stretched.
    const bool isTold = std::abs(done - 1) > 0.1;
    const double solid = isTold ? double(is - was) / (done - 1) * done : double(is);
    const double more = 1 + double(wanted - is) / solid;
    return solid > 0 && more > 0 ? more : 1;
  };
  RealPoint done{std::abs(data.x), std::abs(data.y)};
  Result result = draft.settle();
  const auto boxNow = [&] { return boxOfParts(draft.version(), nodes, data.ground); };
  constexpr int mostTries = 6;
  for (int i = 0; result && i < mostTries; ++i) {
    const Rect now = boxNow();
    const RealPoint more{rest(before.width(), now.width(), wanted.width(), done.x),
                         rest(before.height(), now.height(), wanted.height(), done.y)};
    if (more == RealPoint{1, 1}) break;
    done = {done.x * more.x, done.y * more.y};
    result = changeAll(Matrix::scaling(more.x, more.y, now.centre()));
  }
  if (!result) return result;
  // What is fixed lies in the same part of the box.
  const Rect now = boxNow();
  const auto part = [](double place, std::int64_t from, std::int64_t size) {
    return size == 0 ? 0 : (place - double(from)) / double(size);
  };
  const RealPoint lies{
      now.left + part(fixed.x, wanted.left, wanted.width()) * double(now.width()),
      now.bottom + part(fixed.y, wanted.bottom, wanted.height()) * double(now.height())};
  return changeAll(Matrix::translation(fixed.x - lies.x, fixed.y - lies.y));
}

/// Turning back leaves a trace of rounding, and what stands upright is asked for that exactly.
constexpr double traceOfTurns = 1e-9;
double fromUpright(const Matrix& m) {
  return std::max({std::abs(m.a - 1), std::abs(m.b), std::abs(m.d), std::abs(m.e - 1)});
}
void straighten(Draft& draft, NodeId id) {
  std::vector<NodeId> upright;
  forEachWithin(draft.version(), *draft.find(id), [&upright](const Node& each) {
    const double most = fromUpright(each.transformation);
    if (most > 0 && most < traceOfTurns) upright.push_back(each.id);
    return true;
  });
  for (const NodeId each : upright) {
    draft.change(each, [](Node& node) {
      node.transformation = Matrix::translation(node.transformation.c, node.transformation.f);
    });
  }
}

}  // namespace

namespace {

/// How much nearer to the viewer all comes that moves along an axis, or on a plane.
double comesNearer(const CDrawingProfile& profile, RealPoint way,
                   const std::optional<Matrix>& plane) {
  const std::array<RealPoint, 3> axes = profile.axes();
  const auto& [x, y, z] = axes;
  const std::array toViewer{cross(y, z) / cross(x, y), cross(z, x) / cross(x, y), 1.0};
  const auto alongAxis = [&](RealPoint step) {
    for (std::size_t i = 0; i < 3; ++i)
      if (isAlong(step, axes[i])) return dot(step, axes[i]) / dot(axes[i], axes[i]) * toViewer[i];
    return 0.0;
  };
  if (!plane) return alongAxis(way);
  const RealPoint flat = plane->inverted().mapVector(way);
  return alongAxis(plane->mapVector({flat.x, 0})) + alongAxis(plane->mapVector({0, flat.y}));
}

/// One that holds the axis along which a move leads, unless the user draws flat.
std::optional<Matrix> planeAlongAxis(const Version& version, Point way) {
  if (planeInUse(version) == EDrawingPlane::flat) return std::nullopt;
  const CDrawingProfile& profile = version.data().drawingProfile;
  const bool leadsUp = isAlong(RealPoint(way), profile.axes()[1]);
  return profile.matrixOf(leadsUp ? EDrawingPlane::xy : EDrawingPlane::xz);
}

/// Whether copies would cover their originals, though these stand in front of them.
bool comeBehind(const Work& work, const IDrawMoveData& data) {
  const Version& version = work.version();
  const auto inUse = planeInUse(version);
  if (!data.plane && inUse == EDrawingPlane::flat) return false;
  const Rect box = wholeBoxIn({}, version, withBodies(version, work.nodes));
  return std::abs(data.offset.x) < box.width() && std::abs(data.offset.y) < box.height() &&
         comesNearer(version.data().drawingProfile, RealPoint(data.offset), data.plane) < 0;
}

}  // namespace

Result move(Work& work, IDrawMoveData& data) {
  if (data.plane) work.draft.moveOn(*data.plane);
  const bool leadAway = data.leavesOriginals && comeBehind(work, data);
  const auto plane = data.plane ? data.plane : planeAlongAxis(work.version(), data.offset);
  // Bodies tell more exactly what covers them.
  const bool isBehind = leadAway && !(plane && holdBodies(work.version(), work.nodes));
  const std::vector<NodeId> nodes = settled(work, data, targets(work, data, isBehind));
  const SeenOrder order =
      plane ? orderOfCopies(work.version(), nodes, *plane, leadAway) : SeenOrder();
  for (const NodeId id : nodes) work.draft.shift(id, data.offset.x, data.offset.y);
  order.layAnew(work.draft, Matrix::translation(data.offset.x, data.offset.y), 1);
  return {};
}

Result stretch(Work& work, IDrawStretchData& data) {
  findGround(work, data);
  const RealPoint fixed =
      referencePoint(data.ground.wholeBoxOf(work.version(), work.nodes), data.referencePoint);
  const Matrix flat = Matrix::scaling(data.x, data.y, fixed);
  if (!flat.isInvertible()) return refused(texts::operationNoSize);
  const std::vector<NodeId> nodes = settled(work, data, targets(work, data));
  const Rect before = boxOfParts(work.version(), nodes, data.ground);
  const Heights heights = heightsOf(work.draft, nodes, data.ground);
  // Several frames and nothing else get more room for their texts, as one does.
  const bool isPicture = nodes.size() > wordsInOthers(work.version(), nodes).size() + 1 &&
                         std::ranges::any_of(nodes, [&](NodeId id) {
                           return work.node(id).pathType != PathType::paragraphText;
                         });
  for (const NodeId id : nodes) {
    if (data.stretchesText)
      changeOnGround(work.draft, id, data.ground, flat);
    else
      stretchOnGround(work.draft, id, data.ground, flat, isPicture);
  }
  holdTogether(work.draft, heights, data.ground.onPage(flat));
  const bool isEven = std::abs(data.x) == std::abs(data.y);
  return isEven || !heights.parts.empty() || !holdEffects(work.version(), nodes)
             ? Result()
             : fillBox(work.draft, nodes, before, fixed, data);
}

Result rotate(Work& work, IDrawRotateData& data) {
  findGround(work, data);
  // Done again, others turn about their own middle, too. Copies go on around the same place.
  const Rect box = data.ground.wholeBoxOf(work.version(), work.nodes);
  const auto own = work.nodes.size() == 1
                       ? ownCentreOf(work.version(), work.node(work.nodes.front()))
                       : std::nullopt;
  const Point middle = own.value_or(rounded(data.ground.plane().GetMatrix().map(box.centre())));
  if (data.isAboutMiddle) data.centre = middle;
  constexpr double rounding = 2;
  data.isAboutMiddle =
      !data.leavesOriginals && length(RealPoint(data.centre) - RealPoint(middle)) <= rounding;
  const RealPoint centre = data.ground.plane().GetInverseMatrix().map(RealPoint(data.centre));
  changeTogether(work.draft, settled(work, data, targets(work, data)), data.ground,
                 Matrix::rotation(toDegrees(data.angle), centre));
  return {};
}

Result skew(Work& work, IDrawSkewData& data) {
  findGround(work, data);
  const RealPoint fixed =
      referencePoint(data.ground.wholeBoxOf(work.version(), work.nodes), data.referencePoint);
  const Matrix flat = Matrix::skewing(toDegrees(data.x), toDegrees(data.y), fixed);
  if (!flat.isInvertible()) return refused(texts::operationNoSize);
  changeTogether(work.draft, settled(work, data, targets(work, data)), data.ground, flat);
  return {};
}

namespace {

/// Where a matrix turns or stretches the objects: on the plane in use, or on another one if they
/// lie there.
MeasuringGround groundOf(const Work& work, const Matrix& matrix) {
  const Version& version = work.version();
  const auto inUse = planeInUse(version);
  const auto ground = MeasuringGround::of(version, work.nodes, inUse);
  if (staysOnPlane(ground.plane().GetMatrix(), matrix)) return ground;
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = version.data().drawingProfile.matrixOf(each);
    if (!staysOnPlane(plane, matrix)) continue;
    const auto there = MeasuringGround::of(version, work.nodes, each);
    if (there.plane().GetMatrix() == plane) return there;
  }
  return ground;
}

}  // namespace

Result applyMatrix(Work& work, IDrawMatrixData& data) {
  if (!data.matrix.isInvertible()) return refused(texts::operationNoSize);
  if (data.isRelative) {
    // Where it can be that of the objects, bodies go on standing there, and dimensions measure
    // there. What is only moved may come to lie on another part.
    const MeasuringGround ground = groundOf(work, data.matrix);
    if (!data.matrix.isTranslation() && staysOnPlane(ground.plane().GetMatrix(), data.matrix))
      workOn(work, work.nodes, ground);
    const std::vector<NodeId> nodes = targets(work, data);
    const Heights heights = heightsOf(work.draft, nodes, ground);
    for (const NodeId id : nodes) work.draft.transform(id, data.matrix);
    holdTogether(work.draft, heights, data.matrix);
    return {};
  }
  // Each gets the matrix, and nothing goes along with it.
  for (const NodeId id : data.leavesOriginals ? targets(work, data) : work.nodes) {
    const TreeNodeType type = work.node(id).treeNodeType;
    if (type != TreeNodeType::object && type != TreeNodeType::symbolInstance) continue;
    work.draft.transform(id, then(work.node(id).transformation.inverted(), data.matrix));
  }
  return {};
}

namespace {

/// The turns and stretches along the axes of which a change consists, in their order. Dimensions
/// follow each of these as when somebody makes it, but not all at once.
std::vector<Matrix> stepsOf(const Matrix& change) {
  double first = 0;
  if (isSkewed(change)) {
    const auto& [a, b, c, d, e, f] = change;
    // This way what is only stretched comes to lie along the axes.
    first = -Matrix{a * a + d * d - b * b - e * e, 0, 0, 2 * (a * b + d * e)}.rotationDegrees() / 2;
    const double quarter = 90 * std::round(turnOf(then(Matrix::rotation(-first), change)) / 90);
    first += change.determinant() < 0 ? -quarter : quarter;
  }
  const Matrix rest = then(Matrix::rotation(-first), change), last = Matrix::rotation(turnOf(rest));
  std::vector<Matrix> steps{Matrix::rotation(first), then(rest, last.inverted()), last};
  std::erase_if(steps, [](const Matrix& step) { return fromUpright(step) < traceOfTurns; });
  return steps;
}

/// What was changed alike on a ground, and all that takes it back.
struct Changed {
  std::vector<NodeId> objects;
  RealPoint middle;
  std::vector<Matrix> steps;
  Heights heights;
};

Changed changed(const Version& version, const std::vector<NodeId>& objects,
                const MeasuringGround& ground) {
  const RealPoint middle = ground.wholeBoxOf(version, objects).centre();
  std::vector<Matrix> steps = stepsOf(changeSinceDrawn(version, objects)->matrix.inverted());
  for (Matrix& step : steps)
    step = then(then(Matrix::translation(-middle.x, -middle.y), step),
                Matrix::translation(middle.x, middle.y));
  return {objects, middle, std::move(steps), {}};
}

/// Each where it lies.
void takeBack(Draft& draft, const DrawnPlane& plane, std::vector<Changed> all) {
  const MeasuringGround ground(plane.profile, plane.plane);
  const auto isLeft = [&](std::size_t i) {
    return std::ranges::any_of(all, [&](const Changed& each) { return i < each.steps.size(); });
  };
  for (std::size_t i = 0; isLeft(i); ++i) {
    // How they stand on each other is told before any of them moves.
    for (Changed& each : all)
      if (i < each.steps.size()) each.heights = heightsOf(draft, each.objects, ground);
    for (const Changed& each : all) {
      if (i >= each.steps.size()) continue;
      const Matrix step = ground.onPage(each.steps[i]);
      for (const NodeId id : each.objects) {
        if (ground.isPage())
          draft.transform(id, step);
        else
          changeOn(plane, draft, id, step, ofUpright(plane.matrix(), step));
      }
      holdTogether(draft, each.heights, step);
    }
    draft.beginNextStep();
  }
  std::vector<Point> ways;
  for (const Changed& each : all) {
    const RealPoint now = ground.wholeBoxOf(draft.version(), each.objects).centre();
    ways.push_back(rounded(ground.plane().GetMatrix().mapVector(each.middle - now)));
  }
  for (std::size_t i = 0; i < all.size(); ++i) {
    for (const NodeId id : all[i].objects) {
      draft.shift(id, ways[i].x, ways[i].y);
      straighten(draft, id);
    }
  }
}

}  // namespace

Result clearTransformations(Work& work) {
  const Version before = work.version();
  const CDrawingProfile& profile = before.data().drawingProfile;
  std::map<EDrawingPlane, std::vector<std::vector<NodeId>>> onPlanes;
  const auto find = [&](const std::vector<NodeId>& objects) {
    const auto change = changeSinceDrawn(before, objects);
    if (!change || change->matrix.isIdentity()) return false;
    onPlanes[change->plane].push_back(objects);
    return true;
  };
  if (const std::vector<NodeId> nodes = nodesPlaced(work); !find(nodes))
    for (const NodeId id : nodes) find({id});
  for (const auto& [plane, changes] : onPlanes) {
    // Bodies and dimensions ask on which plane a step was done.
    if (plane != onPlanes.begin()->first) work.draft.beginNextStep();
    const MeasuringGround ground(profile, plane);
    std::vector<Changed> all;
    for (const std::vector<NodeId>& objects : changes) {
      workOn(work, objects, ground);
      all.push_back(changed(work.version(), objects, ground));
    }
    takeBack(work.draft, {profile, plane}, std::move(all));
  }
  for (const NodeId id : work.nodes) readOn(work.draft, id);
  return {};
}

}  // namespace operations

}  // namespace document

Rect boxOnPlane(const Subject& objects, const CDrawingPlane& plane) {
  return wholeBoxIn(plane.GetInverseMatrix(), objects.document().version(), nodesOf(objects));
}
