// Objects are moved, turned, made larger and brought into line.
#include <cmath>

#include "document/DocumentData.h"
#include "document/MeasuringPlane.h"
#include "document/SharedPlane.h"
#include "document/Stacking.h"
#include "document/StandingBodies.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "module/docview/CommandSteps.h"
#include "module/recording/Statements.h"

using document::centreOfBox;
using document::Node;
using document::NodeId;
using document::referencePoint;
using document::Version;

namespace {

Rect boxOf(const Version& version, const Objects& objects) {
  return document::wholeBoxIn({}, version, objects);
}

/// On a drawing plane no member turns or stretches: there it is a matrix like any other. It holds
/// wherever the macro finds its objects, unless the user has told a place of the page.
template <class Data>
void writeOnPlane(VBARecord& macro, const Done& done, const Data& data, const Matrix& flat,
                  bool isAboutPlace = false) {
  // Stands before anything is written, since it throws if the change can't be told.
  needNoLabels(done, data.ground);
  const Matrix m = data.ground.onPage(flat);
  // From here on the change goes for what `copied` returns, not for the objects of the operation.
  const Objects objects = copied(macro, done, data.copies);
  // A place of the page is written with its own coordinates. Otherwise the matrix is written
  // relative to the objects the macro finds.
  if (isAboutPlace) return transformBy(macro, objects, m);
  transformInPlace(macro, done, objects, m);
}

/// One of the members that take a matrix.
void callWithMatrix(VBARecord& macro, const Objects& objects, const char* member, const Matrix& m) {
  // The numbers go out as a, b, d, e and then c, f, with the shift last: a move by 10 and 5 reads
  // 1, 0, 0, 1, 10, 5.
  const std::string text = macro.RecordSelectionChange(objects, VBARecord::noRange).text;
  macro.WriteLine(text, ".", member, " ", numberText(m.a), ", ", numberText(m.b), ", ",
                  numberText(m.d), ", ", numberText(m.e), ", ", numberText(m.c), ", ",
                  numberText(m.f));
}

/// About which a change turns, mirrors or scales. None where it moves all, or all but some that lie
/// too far away.
std::optional<RealPoint> fixedPlaceOf(const Matrix& m) {
  // What is left of a way to there: all places on a line stay where they are if that is no area.
  const Matrix rest{1 - m.a, -m.b, 0, -m.d, 1 - m.e, 0};
  // Measures how far the matrix is from a mere move, so that the test for a lost area doesn't
  // depend on scale. For a mere move it is 0, the place is then no number, both comparisons below
  // fail, and the result is none.
  const double size = rest.a * rest.a + rest.b * rest.b + rest.d * rest.d + rest.e * rest.e;
  const RealPoint way{m.c, m.f};
  // A half turn with a shift of 20 across has 2 and 2 left, which puts the place at 20 / 2 = 10.
  // Doubling the width with a shift of -10 leaves -1 and no area: the second way gives -1 * -10 /
  // 1 = 10, the nearest point of the line that stays.
  const RealPoint place =
      std::abs(rest.determinant()) > 1e-9 * size
          ? rest.inverted().map(way)
          : RealPoint{rest.a * way.x + rest.d * way.y, rest.b * way.x + rest.e * way.y} *
                (1 / size);
  // Without an area there may be no fixed place at all, as when a stretch in width also moves
  // upwards. Mapping the place once more shows that: it has to stay within one unit.
  const bool isFixed = length(m.map(place) - place) < 1;
  return isFixed && length(place) < farthestPlace ? std::optional(place) : std::nullopt;
}

/// For members that change objects on their drawing plane. Free lines don't tell it, and when the
/// macro runs another one may be in use.
std::string onPlaneText(const Done& done, const document::MeasuringGround& ground) {
  const CDrawingProfile& profile = done.before.data().drawingProfile;
  // Looks among the slanting planes for the one that has the matrix of this ground in the drawing
  // profile of the document.
  const auto* const plane =
      std::ranges::find(slantingPlanes, ground.plane().GetMatrix(),
                        [&](EDrawingPlane each) { return profile.matrixOf(each); });
  // The first test guards the second, as the end of the list must not be read. Only objects that
  // areFreeLines accepts for this plane get its number; for others "True" is written.
  const bool isNamed =
      plane != slantingPlanes.end() && areFreeLines(done.before, done.objects, *plane);
  return ", OnPlane:=" + (isNamed ? std::to_string(int(*plane)) : "True");
}

/// Not where bodies go on standing, as they do on a front that lies as the page does.
bool isOnPage(const Done& done, const document::MeasuringGround& ground) {
  return ground.plane().IsIdentity() && !goOnStanding(done.before, done.objects, ground);
}

/// Members measure all that is seen: a body whose front lies as the page does reaches beyond that.
bool isMeasuredOnPage(const Done& done, const IDrawStretchData& data) {
  constexpr std::int64_t rounding = 3;
  // Both boxes may differ by 3 units from rounding. If the objects are seen 1002 wide and measured
  // 1000, members for the page will do; at 1040 they won't.
  const Rect seen = boxOf(done.before, done.objects),
             measured = data.ground.wholeBoxOf(done.before, done.objects);
  return isOnPage(done, data.ground) && seen.width() - measured.width() <= rounding &&
         seen.height() - measured.height() <= rounding;
}

/// Others may lie another way before they, or their copies, come to lie as these.
std::string angleText(const VBARecord& macro, const Done& done) {
  const auto& data = done.as<IDrawRotateData>();
  const NodeId first = done.objects.front();
  const double angle = toDegrees(data.angle), wanted = toDegrees(data.wanted.value_or(0)),
               before = document::turnOf(done.before.find(first)->transformation);
  // If the first object stands at 30 and should come to 90 by a turn of 60, the macro says 90
  // minus its angle, so another object ends at 90, too. The remainder lets full turns pass: from
  // 350 to 10 by 20 is the same as well. Otherwise the bare angle is written.
  const bool isSame = std::abs(std::remainder(wanted - before - angle, 360)) < 1e-3;
  return data.wanted && isSame
             ? joined(numberText(wanted), " - ", macro.GetShapePath(first), ".RotationAngle")
             : numberText(angle);
}

std::string flipText(VBARecord& macro, double x, double y) {
  // One bit for each axis: 1 across, 2 upwards, 3 for both.
  const int axes = (x < 0 ? 1 : 0) + (y < 0 ? 2 : 0);
  return "Flip " + macro.Constant("kvtFlipAxes", axes);
}
bool isFlip(const IDrawStretchData& data) {
  // Factors of 1 and 1 pass, too, so whoever asks still has to look at the signs. Only the centre
  // will do, because the flip is written without a reference point.
  return std::abs(data.x) == 1 && std::abs(data.y) == 1 && data.referencePoint == centreOfBox;
}

}  // namespace

// Throws if one of the objects has something that uprightIn finds on this plane. On the page
// itself nothing is asked, and where no plane is in use the flat one is taken.
void needNoLabels(const Done& done, const document::MeasuringGround& ground) {
  if (ground.plane().IsIdentity()) return;
  const document::DrawnPlane plane{done.before.data().drawingProfile,
                                   ground.inUse().value_or(EDrawingPlane::flat)};
  if (std::ranges::any_of(done.objects,
                          [&](NodeId id) { return !uprightIn(done.before, id, plane).empty(); }))
    throw Unrecordable();
}

// With a fixed place the four numbers and that place say all, as the shift follows from them: a
// half turn about 10, 0 is -1, 0, 0, -1 and the place. A mere move has none and goes out as a full
// matrix.
void transformBy(VBARecord& macro, const Objects& objects, const Matrix& m) {
  const auto fixed = m.isTranslation() ? std::nullopt : fixedPlaceOf(m);
  if (!fixed) return callWithMatrix(macro, objects, "TransformMatrix", m);
  const std::string text = macro.RecordSelectionChange(objects, VBARecord::noRange).text;
  macro.WriteLine(text, ".TransformAroundPoint ", numberText(m.a), ", ", numberText(m.b), ", ",
                  numberText(m.d), ", ", numberText(m.e), ", ", macro.X(fixed->x), ", ",
                  macro.Y(fixed->y));
}

// The place of the change is told as a distance from the middle of the objects, so it goes along
// when the macro finds them elsewhere. A shift that this can't hold follows as a move.
void transformInPlace(VBARecord& macro, const Done& done, const Objects& objects, const Matrix& m) {
  const RealPoint middle(referencePoint(boxOf(done.before, done.objects), centreOfBox));
  // Without a fixed place the middle itself is taken, and the distance is zero.
  const RealPoint aside = fixedPlaceOf(m).value_or(middle) - middle;
  macro.Need(objects);
  // PositionX and PositionY below must mean the middle, from which `aside` was measured.
  macro.RecordReferencePoint(centreOfBox);
  const VBARecord::Named named = macro.RecordSelectionChange(objects);
  // A range and other names have different members for this, with the same arguments.
  const char* const member =
      named.kind == VBARecord::Named::range ? ".ApplyMatrix " : ".TransformAroundPoint ";
  const auto place = [&](const char* position, const std::string& way) {
    return joined(", ", named.text, position, " + ", way);
  };
  macro.WriteLine(named.text, member, numberText(m.a), ", ", numberText(m.b), ", ", numberText(m.d),
                  ", ", numberText(m.e), place(".PositionX", macro.Width(aside.x)),
                  place(".PositionY", macro.Height(aside.y)));
  // What the matrix still moves the chosen place by. With a fixed place this is nothing or a
  // rounding; for a matrix that only moves up by 5 it is 0, 5, and the move is written.
  const Point way = rounded(m.map(middle + aside) - (middle + aside));
  if (way != Point())
    macro.WriteLine(named.text, ".Move ", macro.Width(way.x), ", ", macro.Height(way.y));
}

void writeMove(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawMoveData>();
  // Comes before the test for a move by nothing, so copies left in place are still written.
  const Objects objects = copied(macro, done, data.copies);
  if (data.offset == Point()) return;
  const auto move = [&](Point way) {
    macro.RecordSelectionCall(objects,
                              joined("Move ", macro.Width(way.x), ", ", macro.Height(way.y)));
  };
  // "Move" keeps to the plane in use but for ways along an axis, and when the macro runs that may
  // be another one.
  const bool staysOnPlane = planeOfMove(done.before, data.offset).has_value();
  // Here the user's move kept to no plane, though its direction fits one. As a matrix it stays
  // what it was, whichever plane the macro meets.
  if (!data.plane && staysOnPlane) {
    // This was laid onto another part.
    return transformBy(macro, objects, Matrix::translation(data.offset.x, data.offset.y));
  }
  if (data.plane) {
    // Askew over a floor can look like straight up, too.
    const RealPoint flat = data.plane->inverted().mapVector(RealPoint(data.offset));
    // The part along the first axis of the plane, as it looks on the page. Two moves, each along
    // one axis, come out alike on any plane in use.
    const Point across = rounded(data.plane->mapVector({flat.x, 0}));
    constexpr double rounding = 3;
    if (std::min(std::abs(flat.x), std::abs(flat.y)) > rounding) {
      move(across);
      // The second way is the rest of the offset, not a rounded part of its own, so both add up
      // exactly: 100, 80 with a first part of 100, 58 leaves 0, 22.
      return move({data.offset.x - across.x, data.offset.y - across.y});
    }
  }
  move(data.offset);
}

void writePlace(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawMoveData>();
  const Objects objects = copied(macro, done, data.copies);
  // Where they were meant to go: connectors to what stays there stay behind.
  const Point from = referencePoint(boxOf(done.before, done.objects), data.referencePoint);
  macro.Need(objects);
  // The position that is written is that of this point, so the macro has to use the same one as
  // the box above.
  macro.RecordReferencePoint(data.referencePoint);
  const auto& zero = macro.units().origin;
  // Positions count from the origin of the macro's units: an object at 500 moved by 100 with the
  // origin at 200 is set to 400.
  const std::string x = macro.Typed(from.x + data.offset.x - zero[0], 0),
                    y = macro.Typed(from.y + data.offset.y - zero[1], 1);
  // Where only one direction has changed, only that one is set, and other objects keep their place
  // in the other.
  macro.RecordSelectionCall(objects, data.offset.y == 0   ? "PositionX = " + x
                                     : data.offset.x == 0 ? "PositionY = " + y
                                                          : joined("SetPosition ", x, ", ", y));
}

void writeRotation(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawRotateData>();
  if (!isOnPage(done, data.ground)) {
    // The centre is taken onto the plane, since the box it is compared with is measured there as
    // well.
    const RealPoint centre = data.ground.plane().GetInverseMatrix().map(RealPoint(data.centre));
    constexpr double rounding = 10;
    const Rect own = data.ground.wholeBoxOf(done.before, done.objects);
    // Within 10 units it counts as the middle of the objects, and a plain turn that names no place
    // will do.
    if (length(centre - own.centre()) <= rounding) {
      const Objects objects = copied(macro, done, data.copies);
      return (void)macro.RecordSelectionCall(
          objects,
          joined("Rotate ", numberText(toDegrees(data.angle)), onPlaneText(done, data.ground)));
    }
    // A corner or another place of the objects goes along with them.
    return writeOnPlane(macro, done, data, Matrix::rotation(toDegrees(data.angle), centre),
                        !own.grown(rounding).contains(rounded(centre)));
  }
  // The short "Rotate" names no centre, so it will do only if the turn was about the middle of the
  // box and no object has a centre of its own. Otherwise RotateEx tells the place.
  const bool isOwnCentre =
      data.centre == referencePoint(boxOf(done.before, done.objects), centreOfBox) &&
      std::ranges::none_of(done.objects, [&](NodeId id) {
        return ownCentreOf(done.before, *done.before.find(id)).has_value();
      });
  const Objects objects = copied(macro, done, data.copies);
  // Copies have been written by now; a turn by nothing adds no line.
  if (data.angle == 0) return;
  const std::string angle = angleText(macro, done);
  macro.RecordSelectionCall(objects, isOwnCentre
                                         ? joined("Rotate ", angle)
                                         : joined("RotateEx ", angle, ", ", macro.X(data.centre.x),
                                                  ", ", macro.Y(data.centre.y)));
}

void writeSkew(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawSkewData>();
  const bool isOnPlane = !isOnPage(done, data.ground);
  const Objects objects = copied(macro, done, data.copies);
  if (data.x == 0 && data.y == 0) return;
  macro.Need(objects);
  // Skew takes no place as an argument, so the reference point has to be set before it.
  macro.RecordReferencePoint(data.referencePoint);
  macro.RecordSelectionCall(
      objects, joined("Skew ", numberText(toDegrees(data.x)), ", ", numberText(toDegrees(data.y)),
                      isOnPlane ? onPlaneText(done, data.ground) : ""));
}

void writeStretch(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawStretchData>();
  // Asks for more than writeSkew: the box that is seen must also agree with the measured one, as a
  // stretch depends on sizes.
  const bool isOnPlane = !isMeasuredOnPage(done, data);
  const Objects objects = copied(macro, done, data.copies);
  macro.Need(objects);
  if (isFlip(data) && !isOnPlane) {
    // With both factors 1 nothing is flipped, and the copies alone are written.
    if (data.x < 0 || data.y < 0)
      macro.RecordSelectionCall(objects, flipText(macro, data.x, data.y));
    return;
  }
  macro.RecordReferencePoint(data.referencePoint);
  std::string text = "Stretch " + numberText(data.x);
  // A second factor is left out if it equals the first, but its place must stay when the text
  // argument follows: "Stretch 2", "Stretch 2, 3", "Stretch 2, , True" and "Stretch 2, 3, True".
  if (data.y != data.x) text += ", " + numberText(data.y);
  if (data.stretchesText) text += data.y == data.x ? ", , True" : ", True";
  if (isOnPlane) text += onPlaneText(done, data.ground);
  macro.RecordSelectionCall(objects, text);
}

void writeSize(VBARecord& macro, const Done& done, const char* text) {
  const auto& data = done.as<IDrawStretchData>();
  const bool isOnPlane = !isOnPage(done, data.ground);
  // A mirrored object is as large as before.
  if (isFlip(data) || data.x < 0 || data.y < 0) return writeStretch(macro, done, text);
  // No size can be had from what has none, and of a tiny one too little is left in whole units.
  constexpr double tiny = unitsPerMillimetre / 10;
  const Rect seen = boxOf(done.before, done.objects);
  const RealPoint from = isOnPlane ? data.ground.sizeOf(done.before, done.objects)
                                   : RealPoint{double(seen.width()), double(seen.height())};
  // A factor of exactly 1 means that this side was left alone. Only sides that change need a size
  // to start from.
  const bool isAcross = data.x != 1, isUp = data.y != 1;
  if ((isAcross && from.x < tiny) || (isUp && from.y < tiny))
    return writeStretch(macro, done, text);
  const Objects objects = copied(macro, done, data.copies);
  macro.Need(objects);
  macro.RecordReferencePoint(data.referencePoint);
  const std::string width = macro.Typed(from.x * data.x, 0),
                    height = macro.Typed(from.y * data.y, 1);
  // Others may have other proportions: they keep those, and the side that was left alone.
  if (!isOnPlane && !(isAcross && isUp))
    return (void)macro.RecordSelectionCall(
        objects, isUp ? "SizeHeight = " + height : "SizeWidth = " + width);
  // On a plane one changed side gives "SetSize 80" or "SetSize Height:=50", followed by
  // KeepAspect:=False. Equal factors give the width alone without that, so the height follows;
  // different ones give both sides.
  const std::string size = !isAcross          ? "Height:=" + height
                           : data.x == data.y ? width
                           : isUp             ? joined(width, ", ", height)
                                              : width;
  macro.RecordSelectionCall(
      objects, joined("SetSize ", size, isOnPlane ? onPlaneText(done, data.ground) : "",
                      isAcross && isUp ? "" : ", KeepAspect:=False"));
}

void writeMatrix(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawMatrixData>();
  const Objects objects = copied(macro, done, data.copies);
  // Only a relative change by the plain matrix does nothing. A matrix that is set replaces the one
  // that is there, so even the plain one is written.
  if (data.isRelative && data.matrix == Matrix()) return;
  data.isRelative ? transformBy(macro, objects, data.matrix)
                  : callWithMatrix(macro, objects, "SetMatrix", data.matrix);
}

void writeRotationCentre(VBARecord& macro, const Done& done, const char*) {
  macro.Need(done.objects);
  const auto& data = done.as<IDrawMoveCentreData>();
  for (const NodeId id : done.objects) {
    // Without a centre of the user's, each object gets the middle of its own box as it was before,
    // so the lines differ from object to object.
    const Point centre =
        data.centre.value_or(referencePoint(done.before.box(*done.before.find(id)), centreOfBox));
    const std::string path = macro.GetShapePath(id);
    macro.WriteLine(path, ".RotationCenterX = ", macro.X(centre.x));
    macro.WriteLine(path, ".RotationCenterY = ", macro.Y(centre.y));
  }
}

void writeAlignment(VBARecord& macro, const Done& done, const char*) {
  using Data = IDrawAlignDistributeData;
  using Target = Data::Target;
  const auto& data = done.as<Data>();
  // Joins the constants of both directions by " + " and leaves out a direction that is 0. If both
  // are, a bare "0" stands as the argument.
  const auto typeText = [&](const char* enumeration, int across, int upright) {
    const std::string first = across ? macro.Constant(enumeration, across) : "";
    const std::string second = upright ? macro.Constant(enumeration, upright) : "";
    if (first.empty() && second.empty()) return std::string("0");
    return joined(first, first.empty() || second.empty() ? "" : " + ", second);
  };
  if (data.isDistributing) {
    // The choice is the index, so it has to lie between 0 and 4, with 0 for a direction left
    // alone. New choices need a new entry in both lists.
    constexpr int across[] = {0, 2, 1, 3, 4}, upright[] = {0, 8, 16, 24, 32};
    const std::string text = macro.RecordSelectionChange(done.objects, VBARecord::ordered).text;
    macro.WriteLine(
        text, ".Distribute ",
        typeText("kvtDistributeType", across[int(data.horizontal)], upright[int(data.vertical)]),
        ", ", boolText(data.overPage));
    return;
  }
  if (!data.plane.isIdentity()) {
    // Macros know the grid of the page alone.
    macro.Need(done.objects);
    for (const NodeId id : done.objects) {
      // The alignment itself is not told here, only how far each object went, from its boxes
      // before and after.
      const Rect from = done.before.box(*done.before.find(id)),
                 to = done.after.box(*done.after.find(id));
      macro.WriteLine(macro.GetShapePath(id), ".Move ", macro.Width(to.left - from.left), ", ",
                      macro.Height(to.bottom - from.bottom));
    }
    return;
  }
  // The last two choices share one value in each direction, as this member makes no difference
  // between them.
  constexpr int across[] = {0, 2, 1, 3, 3}, upright[] = {0, 4, 8, 12, 12};
  const std::string type =
      typeText("kvtAlignType", data.isHorizontal ? across[int(data.horizontal)] : 0,
               data.isVertical ? upright[int(data.vertical)] : 0);
  const std::string origin = macro.Constant("kvtTextAlignOrigin", int(data.textOrigin));
  macro.Need(done.objects);
  const NodeId leader = done.objects.front();
  const auto [text, kind, order] =
      macro.RecordSelectionChange(withShapes(done, done.objects), VBARecord::ordered);
  // If the leader is the first of the range, it is written as text(1), so the macro also aligns
  // other objects to their own first one. Otherwise the leader is named by its path.
  const bool isFirst = kind == VBARecord::Named::range && order.front() == leader;
  switch (data.target) {
    case Target::object:
      return macro.WriteLine(text, ".AlignToShape ", type, ", ",
                             isFirst ? text + "(1)" : macro.GetShapePath(leader), ", ", origin);
    case Target::page:
      return macro.WriteLine(text, ".AlignToPage ", type, ", ", origin);
    case Target::pageCentre:
      return macro.WriteLine(text, ".AlignToPageCenter ", type, ", ", origin);
    case Target::grid:
      return macro.WriteLine(text, ".AlignToGrid ", type, ", ", origin);
    case Target::point:
      return macro.WriteLine(text, ".AlignToPoint ", type, ", ", macro.X(data.point.x), ", ",
                             macro.Y(data.point.y), ", ", origin);
  }
}

void writeCorners(VBARecord& macro, const Done& done, const char*) {
  using Data = IDrawFilletScallopChamferData;
  const auto& data = done.as<Data>();
  // Macros tell lengths on the page.
  const CDrawingProfile& profile = done.before.data().drawingProfile;
  // An object that has no plane of its own counts as lying on the one in use. If one of them is
  // not flat to the page, its lengths would mean something else there, so nothing is recorded.
  if (data.planeInUse && std::ranges::any_of(done.objects, [&](NodeId id) {
        return !ownPlaneOf(*done.before.find(id), profile)
                    .value_or(profile.matrixOf(*data.planeInUse))
                    .isIdentity();
      }))
    throw Unrecordable();
  const std::string option = ", " + boolText(data.crossesSmooth);
  std::string member;
  switch (data.kind) {
    case Data::Kind::fillet:
      member = joined("Fillet ", macro.Width(data.radius), option);
      break;
    case Data::Kind::scallop:
      member = joined("Scallop ", macro.Width(data.radius), option);
      break;
    case Data::Kind::chamfer:
      member = joined("Chamfer ", macro.Width(data.distance1), ", ", macro.Width(data.distance2),
                      option);
      break;
  }
  if (!data.isNodeEdit) {
    macro.RecordSelectionCall(done.objects, member);
    return;
  }
  macro.NeedContent(done.objects);
  // All objects are checked before the first line for nodes is written, so an object without them
  // can't leave half of the change in the macro.
  for (const NodeId id : done.objects) {
    const Node& object = *done.before.find(id);
    const bool hasNodes = object.pathType == document::PathType::curve ||
                          object.pathType == document::PathType::bitmap;
    if (!hasNodes || !object.path) throw Unrecordable();
  }
  for (const NodeId id : done.objects) {
    // Nodes are counted from 1, wherever their subpaths begin.
    std::vector<int> chosen;
    int count = 0;
    for (const geometry::NodeType type : done.before.find(id)->path->types) {
      // Control points stand in the same list and must not count. In node, control, control, node,
      // node with the last one chosen, the line names .Nodes(3).
      if (!type.isNode()) continue;
      ++count;
      if (type.isEnabled()) chosen.push_back(count);
    }
    // All, one or several nodes each have their own wording. "All" also holds for objects with
    // another number of nodes.
    const std::string nodes = int(chosen.size()) == count ? ".Nodes.All"
                              : chosen.size() == 1
                                  ? joined(".Nodes(", std::to_string(chosen.front()), ")")
                                  : joined(".Nodes.Range(", arrayText(chosen), ")");
    // The nodes of a bitmap are those of the outline that crops it, which the macro reaches by
    // another path.
    const bool isBitmap = done.before.find(id)->pathType == document::PathType::bitmap;
    macro.WriteLine(macro.GetShapePath(id), isBitmap ? ".Bitmap.CropEnvelope" : ".Curve", nodes,
                    ".", member);
  }
}
