// Things that come onto another drawing plane, page or drawing keep their true size, and what shows
// a body keeps its look, whichever plane is in use.
#include <numbers>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "effects/extrusion/Extrusion.h"
#include "geometry/Shapes.h"
#include "harness/User.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/transfer/ClipboardFormats.h"
#include "module/filters/ImportPlacing.h"
#include "module/technical/PlaneTransforms.h"
#include "module/technical/Profiles.h"
#include "raster/Builder.h"
#include "src/technical/MeasuringHand.h"
#include "windows/transfer/COleDataSource.h"

namespace {

using document::NodeId;
using document::PathType;
using Places = std::vector<RealPoint>;

// Random rounds over things drawn, projected, changed, copied and imported. A round chooses a
// projection and then either imports a drawn file or builds a Thing, which passes through
// project(), change() and copyAndPaste() in that order. Each step takes the places of all nodes
// before it acts, works out by matrices where they should be afterwards, and compares the two
// without regard to where the whole lies. Each step has to leave the Thing as its fields describe
// it, since the next one starts from them. told_ gathers the planes and steps so that a failure
// can be followed.
class MovedWalk : public MeasuringHand {
 protected:
  // use() takes the command at the number of the plane, so the order here has to follow the values
  // of EDrawingPlane.
  static constexpr UINT planeCommands[] = {cmd::flatPlane, cmd::planeXY, cmd::planeZY,
                                           cmd::planeXZ};

  // What build() made, together with what the later steps need to foretell its look. Its fields
  // steer the checks, so a new kind of thing has to set them truthfully.
  struct Thing {
    std::string kind;
    document::Nodes objects;
    // For a single flat thing, change() undoes the matrix of this plane, applies the change and
    // puts the matrix back. Bodies made of several faces are compared on the page instead.
    EDrawingPlane lies = EDrawingPlane::flat;
    /// On its plane, in millimetres.
    double width = 0, height = 0;
    /// It lies on several planes.
    bool isBody = false;
    /// Made from a face on a plane.
    bool isExtruded = false;
    /// Of free lines nobody knows on which plane they lie, but who works on it.
    bool tells = true;
    // Stays noNode unless measuring succeeded; expectFigure() then has nothing to check and
    // passes.
    NodeId dimension = document::noNode;
    /// Who draws flat fits it to the page, as he does with whole pictures.
    bool isMixed = false;
  };

  // Sets one of four named profiles first. A hand that knows all projections then chooses once
  // more, and the name is read back from the drawing, so that projection_ names the one really in
  // use.
  void useProjection() {
    const std::vector<std::string> names{"Isometric", "Dimetric", "Trimetric", "Cabinet"};
    projection_ = hand.oneOf(names);
    for (const technical::KnownProfile& each : technical::knownProfiles())
      if (each.profile.name == projection_) (void)technical::useProfile(drawing(), each.profile);
    if (!hand.knowsAllProjections) return;
    hand.chooseAnyProjection();
    projection_ = drawing().version().data().drawingProfile.GetName();
  }
  Matrix matrixOf(EDrawingPlane plane) { return planeOf(plane).GetMatrix(); }
  void use(EDrawingPlane plane) {
    EXPECT_TRUE(program->command(planeCommands[int(plane)]));
    told_ += " " + std::to_string(int(plane));
  }

  document::Nodes selected() { return drawing().TreeMgr()->selectedNodes(); }
  // The new object is found through the selection, so this relies on creation leaving it selected.
  // The recipe stays unprojected and the plane comes in through the place.
  NodeId drawShape(PathType type, const document::Recipe& recipe, const Matrix& place) {
    EXPECT_TRUE(tools::create(program->view(), tools::shapeOf(type, recipe, place)));
    return drawing().selection().first();
  }
  // The shift comes before the plane, so it is measured in millimetres along the axes of the
  // plane, not of the page.
  NodeId drawBox(double width, double height, const Matrix& plane, RealPoint at = {}) {
    const document::RectangleRecipe box{toUnit(width * mm), toUnit(height * mm)};
    return drawShape(PathType::rectangle, document::Recipe(box),
                     then(Matrix::translation(at.x * mm, at.y * mm), plane));
  }
  // The plane is worked into the points before the curve is made, and they are rounded to whole
  // units. Unlike a box from drawBox(), the curve is therefore handed no matrix that would tell
  // its plane.
  NodeId drawLines(const Places& corners, const Matrix& plane) {
    geometry::Path path;
    path.moveTo(rounded(plane.map(corners.front() * mm)));
    for (const RealPoint each : std::span(corners).subspan(1))
      path.lineTo(rounded(plane.map(each * mm)));
    path.close();
    EXPECT_TRUE(tools::createCurve(program->view(), std::move(path)));
    return drawing().selection().first();
  }
  /// With corners cut off, a bracket, a gusset, or a nut.
  Places outline(double width, double height) {
    // Stays below the smallest height and width that the callers draw, 12 and 30, so the cut
    // corners don't meet.
    const double cut = hand.between(3, 8);
    // Where the depth runs like two corners that are cut off, these look like a body.
    const RealPoint depth = profile().wayToViewer();
    // Both cuts of the first shape run along (-1, 1). A depth of (-0.5, 0.5) has the sum 0 and
    // runs along them, so the choice then starts at 1 and leaves that shape out. The others have
    // at most one such cut or stand for themselves.
    const bool looksFlat = std::abs(depth.x + depth.y) > 1e-3;
    switch (looksFlat ? hand.number(5) : hand.between(1, 4)) {
      case 0:
        return {{cut, 0},    {width, 0}, {width, height - cut}, {width - cut, height},
                {0, height}, {0, cut}};
      case 1:
        return {{0, 0}, {width, 0}, {width, height - cut}, {width - cut, height}, {0, height}};
      case 2:
        return {{0, 0}, {width, 0}, {width, cut}, {cut, cut}, {cut, height}, {0, height}};
      case 3:
        return {{0, 0}, {width, 0}, {0, height}};
      default: {
        Places nut;
        // The nut stands on a corner or on a side: the angles go 0, 60 up to 300, or 30, 90 up to
        // 330. Its centre is the origin and its radius half the height, so 20 mm of height puts
        // each corner 10 mm away; the width plays no part.
        const int turn = hand.number(2) * 30;
        for (int angle = turn; angle < 360 + turn; angle += 60)
          nut.push_back(RealPoint{std::cos(angle * std::numbers::pi / 180),
                                  std::sin(angle * std::numbers::pi / 180)} *
                        (height / 2));
        return nut;
      }
    }
  }
  /// The front, the top and the right side of a block, or its lower and its left side where those
  /// are seen.
  std::vector<Places> faces(double width, double height, double depth) {
    // All four are ways on the page in millimetres, already projected, so whoever draws the faces
    // must not apply a plane again. The way back is the way to the viewer, reversed and as long as
    // the depth asks.
    const RealPoint across = matrixOf(EDrawingPlane::xy).mapVector(RealPoint{width, 0}),
                    up = matrixOf(EDrawingPlane::xy).mapVector(RealPoint{0, height}),
                    near = profile().wayToViewer(), back = near * -depth;
    // With a way to the viewer of (-0.5, -0.5) and a depth of 20, back is (10, 10): the second
    // face then starts at the upper edge and the third at the right one. A positive y or x moves
    // the start to the lower or the left edge, because that side of the block is the one seen.
    const RealPoint top = near.y > 0 ? RealPoint() : up, side = near.x > 0 ? RealPoint() : across;
    // The order of corners matters to build(): in the second face corner 0 lies in front and
    // corner 3 behind it, in the third corner 0 lies in front and corner 1 behind it.
    return {{{}, across, across + up, up},
            {top, top + across, top + across + back, top + back},
            {side, side + back, side + back + up, side + up}};
  }

  // Draws one of the kinds and fills in the Thing. The kinds gather ids in parts, which become
  // handles at the end, when grouping and projecting are over.
  Thing build() {
    Thing thing;
    thing.lies = EDrawingPlane(hand.number(4));
    thing.width = hand.between(30, 60);
    thing.height = hand.between(12, 28);
    const double depth = hand.between(10, 40);
    const Matrix plane = matrixOf(thing.lies);
    std::vector<NodeId> parts;
    const int kind = hand.number(14);
    const auto plate = [&] { parts.push_back(drawBox(thing.width, thing.height, plane)); };
    // Replaces the ids by that of the group, so what follows acts on the group as one object.
    const auto group = [&] {
      parts = {LogGroup({drawing(), drawing().handles(parts)})->GetStaticID()};
    };
    // For things that are made flat first. What was drawn with the matrix of the plane must not go
    // through here as well, or it would be projected twice.
    const auto lay = [&] {
      EXPECT_TRUE(
          LogDistortProject({drawing(), drawing().handles(parts)}, planeOf(thing.lies), {}));
    };
    switch (kind) {
      case 0:
        thing.kind = "plate";
        plate();
        break;
      case 1: {
        thing.kind = "plate with a hole, grouped";
        plate();
        const document::EllipseRecipe hole{8 * mm, 8 * mm};
        parts.push_back(drawShape(PathType::ellipse, document::Recipe(hole),
                                  then(Matrix::translation(2 * mm, 2 * mm), plane)));
        group();
        break;
      }
      case 2:
        thing.kind = "outline";
        thing.tells = false;
        parts.push_back(drawLines(outline(thing.width, thing.height), plane));
        break;
      case 3:
        thing.kind = "plate with words and a bracket";
        thing.isMixed = true;
        parts.push_back(createArtisticText(drawing(), {}, "Top").GetStaticID());
        // Comes before the plate and the bracket are added, because those are drawn on the plane
        // already and the words alone still lie flat.
        lay();
        plate();
        parts.push_back(drawLines(outline(thing.width, thing.height), plane));
        if (hand.number(2)) group();
        break;
      case 4:
        thing.kind = "words";
        use(thing.lies);
        parts.push_back(createArtisticText(drawing(), {}, "Oil it").GetStaticID());
        lay();
        break;
      case 5: {
        thing.kind = "plate with a dimension";
        plate();
        see(node(parts.front()));
        use(thing.lies);
        const auto at = [&](double x, double y) { return plane.map(RealPoint{x, y} * mm); };
        thing.dimension = measure(cmd::slantedDimensionTool, {at(0, 0), at(thing.width, 0)},
                                  at(thing.width / 2, -12));
        if (thing.dimension) parts.push_back(thing.dimension);
        // Without a dimension this is a plain plate, and change() may then try its width field
        // too.
        thing.isMixed = thing.dimension;
        break;
      }
      case 6: {
        thing.kind = "clone";
        plate();
        // The clone is what goes through the walk; its master stays on the page, outside the
        // parts.
        const auto clones = LogClone({drawing(), drawing().handles(parts)}, {90 * mm, 0});
        EXPECT_TRUE(clones);
        parts = {clones->front().GetStaticID()};
        break;
      }
      case 7:
        thing.kind = "symbol";
        // Drawn with no plane, from a rectangle or from free lines, so that the symbol holds flat
        // contents and the projection falls on the symbol object.
        parts = {
            hand.number(2)
                ? drawBox(thing.width, thing.height, {})
                : drawLines(
                      {{0, 0}, {thing.width, 0}, {thing.width, thing.height}, {0, thing.height}},
                      {})};
        EXPECT_TRUE(LogSymbolCreate({drawing(), drawing().handles(parts)}, "Part"));
        // The id of the new symbol object is found as the last of the editable objects, so nothing
        // may be drawn between creating it and this line.
        parts = {document::editableObjects(drawing().version()).back()->id};
        lay();
        break;
      case 8: {
        thing.kind = "picture";
        auto details = std::make_shared<document::Details>();
        details->image = raster::Builder::make(raster::Kind::rgb, {30, 15})->finish();
        details->imageBox = Rect::between({}, at(thing.width, thing.height));
        document::Node picture;
        picture.pathType = PathType::bitmap;
        // Path and image box are the same unprojected rectangle, and the plane sits in the
        // transformation alone. placesOf() thus sees the corners of the picture as it is shown.
        picture.path = std::make_shared<geometry::Path>(geometry::rectangle(details->imageBox));
        picture.details = details;
        picture.transformation = plane;
        EXPECT_TRUE(tools::create(program->view(), std::move(picture)));
        parts = {drawing().selection().first()};
        break;
      }
      case 9:
      case 10: {
        thing.kind = "extruded block";
        thing.isBody = thing.isExtruded = true;
        thing.lies = EDrawingPlane::xy;
        parts = {drawBox(thing.width, thing.height, matrixOf(thing.lies))};
        // The point leads from the front to the back, so it is the way to the viewer, reversed.
        // depthOf() reads the same vector back to see whether a change kept it.
        const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                      .point = rounded(profile().wayToViewer() * (-depth * mm))};
        EXPECT_TRUE(LogExtrude({drawing(), drawing().handles(parts)},
                               Each<effects::Extrusion>::alike(body)));
        if (kind == 10) break;
        thing.kind = "extruded block with a lid";
        // With the lid there are two objects on different planes, so change() compares them on the
        // page like any other body, and depthOf() gives zero.
        thing.isExtruded = false;
        parts.push_back(
            drawBox(thing.width, depth,
                    then(matrixOf(EDrawingPlane::xz), Matrix::translation(0, 30 * mm))));
        break;
      }
      case 11:
        thing.kind = "framed words";
        parts.push_back(
            createFramedText(drawing(), Rect::between({}, at(thing.width, thing.height)))
                .GetStaticID());
        EXPECT_TRUE(setWords(drawing().handle(parts.front()), "Oil it"));
        lay();
        break;
      case 12: {
        thing.kind = "block of three faces";
        thing.isBody = true;
        const auto corners = faces(thing.width, thing.height, depth);
        const auto face = [&](EDrawingPlane lies, double width, double height, RealPoint corner) {
          parts.push_back(
              drawBox(width, height,
                      then(matrixOf(lies), Matrix::translation(corner.x * mm, corner.y * mm))));
        };
        face(EDrawingPlane::xy, thing.width, thing.height, {});
        // Those run to the front.
        const RealPoint near = profile().wayToViewer();
        // A box grows from its start towards larger y on this plane and larger x on the next, so
        // each face starts at its lower or left edge. With near.y above 0 the back edge is the
        // lower one, hence corner 3, otherwise the front edge with corner 0. The side picks corner
        // 1 or 0 by near.x in the same way.
        face(EDrawingPlane::xz, thing.width, depth, corners[1][near.y > 0 ? 3 : 0]);
        face(EDrawingPlane::zy, depth, thing.height, corners[2][near.x > 0 ? 1 : 0]);
        if (hand.number(2)) group();
        break;
      }
      default:
        thing.kind = "block of free lines";
        thing.isBody = true;
        for (const Places& face : faces(thing.width, thing.height, depth))
          parts.push_back(drawLines(face, {}));
        if (hand.number(2)) {
          thing.kind = "block of free lines behind a plate";
          // Takes the place of the front face in the parts and covers the same spot, but as a
          // rectangle with the matrix of its plane among faces that are free lines.
          parts.front() = drawBox(thing.width, thing.height, matrixOf(EDrawingPlane::xy));
        }
        if (hand.number(2)) group();
    }
    thing.objects = drawing().handles(parts);
    program->settle();
    // Starts the story anew, which also drops the planes that some kinds put in use while being
    // built.
    told_ = projection_ + ", " + thing.kind + " on " + std::to_string(int(thing.lies)) + ":";
    return thing;
  }

  /// Where all nodes of it are seen.
  Places placesOf(const document::Nodes& objects) {
    const document::Version& version = drawing().version();
    std::vector<NodeId> ids;
    for (const WNodeHandle& each : objects) ids.push_back(each.GetStaticID());
    // expectSame() compares place by place, and a selection may list the same objects in another
    // order. Stacking order gives both lists the same sequence.
    ids = inStackingOrder(version, ids);
    Places places;
    for (const document::Node* const piece : document::piecesOf(version, ids, {})) {
      const document::Node* const around = version.parent(*piece);
      // Lines and words of a dimension are left out; expectFigure() checks dimensions by the
      // figure they show.
      if (around && tools::dimensionOf(*around)) continue;
      // Words and pieces without a path give the origin and 10 mm along each axis. Three such
      // points pin down turning, scaling and slant, so the transformation is compared without
      // needing outlines.
      if (!piece->path || isText(*piece))
        for (const Point each : {Point{0, 0}, Point{10 * mm, 0}, Point{0, 10 * mm}})
          places.push_back(piece->transformation.map(RealPoint(each)));
      else
        for (const Point each : piece->path->points)
          places.push_back(piece->transformation.map(RealPoint(each)));
    }
    return places;
  }
  static Places mapped(Places places, const Matrix& matrix) {
    for (RealPoint& each : places) each = matrix.map(each);
    return places;
  }

  /// Wherever it lies.
  bool expectSame(const Places& is, const Places& wanted, const std::string& when) {
    // Lists of different length count as infinitely far apart, which skips the loop and fails the
    // check. Otherwise this is the largest deviation in millimetres.
    double farthest = is.size() == wanted.size() ? 0 : HUGE_VAL;
    // Places are taken relative to the first one, so a mere shift doesn't count: (5, 5), (15, 5)
    // and (0, 0), (10, 0) agree, as both go (10, 0) from their start. A turn, a slant or another
    // size shows up.
    for (std::size_t i = 0; i < is.size() && farthest < HUGE_VAL; ++i)
      farthest = std::max(farthest, length((is[i] - is[0]) - (wanted[i] - wanted[0])) / mm);
    EXPECT_LT(farthest, 0.01) << when << "; " << told_;
    return farthest < 0.01;
  }

  /// The way from the front of an extruded body to its back, on the page.
  RealPoint depthOf(const Thing& thing) {
    if (!thing.isExtruded) return {};
    const document::Node& face = node(thing.objects.front().GetStaticID());
    return RealPoint(effects::extrusionOf(drawing().version(), face)->point) * (1.0 / mm);
  }

  // Free lines that form no body could belong to whichever plane is in use, so for them it has to
  // be their own; the rest may be handled from a foreign plane.
  EDrawingPlane anyPlane(const Thing& thing) {
    const auto any = EDrawingPlane(hand.number(4));
    return thing.tells || thing.isBody ? any : thing.lies;
  }

  /// On the same page, on another one or in a drawing with another projection.
  bool copyAndPaste(Thing& thing) {
    told_ += "\n copied with plane";
    const EDrawingPlane inUse = anyPlane(thing);
    use(inUse);
    selection::choose(drawing(), thing.objects);
    const Places before = placesOf(thing.objects);
    const Matrix from = matrixOf(thing.lies);
    // A flat thing copied while its own plane is in use moves over to the plane in use when
    // pasted; everything else keeps its look. Matrices are compared and not planes, as two planes
    // may look alike.
    const bool goesAlong = !thing.isBody && matrixOf(inUse) == from;
    EXPECT_TRUE(program->command(cmd::copy));
    // 0 and 1 paste on the same page, 2 on a new page, 3 into a new drawing.
    const int where = hand.number(4);
    if (where == 2) EXPECT_TRUE(program->command(cmd::insertPageAfter));
    if (where == 3) {
      EXPECT_TRUE(program->command(cmd::newDrawing));
      useProjection();
      told_ += " into " + projection_;
    }
    told_ += " pasted with plane";
    const auto onto = EDrawingPlane(hand.number(4));
    use(onto);
    EXPECT_TRUE(program->command(cmd::paste));
    program->settle();
    const document::Nodes pasted = selected();
    // Here the matrix is that of the drawing pasted into, while from was taken before the switch.
    // A plate copied from xy and pasted with xz in use is taken off the old xy and laid on the new
    // xz.
    const Matrix to = goesAlong ? then(from.inverted(), matrixOf(onto)) : Matrix();
    const bool isSame =
        expectSame(placesOf(pasted), mapped(before, to), "pasted") && expectFigure(thing, pasted);
    // The comparison has to be over by now, because the pasted objects go with their drawing.
    // Clearing the flag leaves no unsaved changes to close over.
    if (where == 3) {
      drawing().SetModifiedFlag(false);
      drawing().OnCloseDocument();
      program->settle();
    }
    return isSame;
  }

  bool expectFigure(const Thing& thing, const document::Nodes& objects) {
    // The largest figure among the objects is taken, so the dimension needn't be found by its id,
    // which differs for a pasted copy.
    if (!thing.dimension) return true;
    double figure = 0;
    for (const WNodeHandle& each : objects) figure = std::max(figure, figureOf(each.GetStaticID()));
    EXPECT_NEAR(figure, thing.width, 0.011) << "dimension; " << told_;
    return std::abs(figure - thing.width) < 0.011;
  }

  framework::NumberField field(UINT command) {
    return std::get<framework::NumberField>(frame().fieldsOf(command)[0]);
  }

  /// With the commands and fields of the bar, and with the panel.
  bool change(Thing& thing) {
    told_ += "\n changed with plane";
    const EDrawingPlane inUse = anyPlane(thing);
    use(inUse);
    selection::choose(drawing(), thing.objects);
    program->settle();
    const Places before = placesOf(thing.objects);
    const bool isPicture = thing.isMixed && inUse == EDrawingPlane::flat;
    // Such things change along the axes of the page; others change within the plane they lie on,
    // even when another one is in use.
    const bool isOnPage = (thing.isBody && !thing.isExtruded) || isPicture;
    const Matrix plane = isOnPage ? Matrix() : matrixOf(thing.lies);
    const RealPoint depth = depthOf(thing);
    // Reads the current selection, so it has to come after choosing the objects and settling.
    const auto ground = document::MeasuringGround::byHand(drawing().version(),
                                                          document::selectedNow(drawing()), inUse);
    const auto expect = [&](const Matrix& change, const char* what) {
      program->settle();
      // Takes the thing off its plane, changes it there and lays it back. Mirroring thus turns
      // (10, 5) on the plane into (-10, 5), whatever that looks like on the page.
      const Matrix onPage = then(then(plane.inverted(), change), plane);
      // What is turned or mirrored as a picture takes its depth along; else that keeps its axis.
      const bool isTurnedFlat = plane.isIdentity() && inUse == EDrawingPlane::flat;
      // For an extruded block the plane is the identity just where its front is seen undistorted.
      // Mirroring left to right then turns a depth of (7, 7) into (-7, 7). Things without
      // extrusion have zero on both sides.
      const RealPoint wanted = isTurnedFlat ? change.mapVector(depth) : depth, is = depthOf(thing);
      EXPECT_LT(length(is - wanted), 0.01) << "depth " << what << "; " << told_;
      return expectSame(placesOf(thing.objects), mapped(before, onPage), what);
    };
    const int angle = hand.oneOf(std::vector{10, 30, 45, 90, 180});
    bool isSame = true;
    switch (hand.number(6)) {
      case 0: {
        // The panel is tried with a projected plane in use; on the flat one this step passes with
        // nothing changed.
        if (inUse == EDrawingPlane::flat) return true;
        EXPECT_TRUE(technical::rotateExactly(drawing(), ground, toAngle(angle), {}, false, 0));
        isSame = expect(Matrix::rotation(angle), "turned in the panel");
        break;
      }
      case 1:
        if (inUse == EDrawingPlane::flat) return true;
        EXPECT_TRUE(technical::flipExactly(drawing(), ground, true, document::centreOfBox, 0));
        isSame = expect(Matrix::scaling(-1, 1), "flipped in the panel");
        break;
      case 2:
        EXPECT_TRUE(program->command(cmd::mirrorLeftToRight));
        isSame = expect(Matrix::scaling(-1, 1), "flipped horizontally");
        break;
      case 3:
        EXPECT_TRUE(program->command(cmd::mirrorTopToBottom));
        isSame = expect(Matrix::scaling(1, -1), "flipped vertically");
        break;
      case 4: {
        const auto turn = field(cmd::rotationAngle);
        // The field holds the whole angle, so the turn is added to it: from 30, a turn of 45 types
        // 75, and the places must turn by 45. An empty field counts as 0.
        turn.change(turn.value().value_or(0) + angle);
        isSame = expect(Matrix::rotation(angle), "turned");
        break;
      }
      default: {
        // Bodies, mixtures, free lines and words have no single width on the plane to compare
        // with. The kind is matched by its ending here, so renaming a kind can change what is
        // tested.
        if (thing.isBody || thing.isMixed || !thing.tells || thing.kind.ends_with("words"))
          return true;
        const auto width = field(cmd::objectSize);
        EXPECT_NEAR(width.value().value_or(0) / mm, thing.width, 0.011) << "width; " << told_;
        // Typing 80 for a plate 40 wide must stretch it along the first axis of its plane and
        // leave the height alone.
        width.change(thing.width * 2 * mm);
        isSame = expect(Matrix::scaling(2, 1), "typed width");
      }
    }
    return isSame && expectFigure(thing, thing.objects) && takeBack(thing, before);
  }

  // Ends with an undo, so the thing is back as it was built and its width and plane still hold for
  // copyAndPaste(). It also expects a change to be a single step to undo.
  bool takeBack(const Thing& thing, const Places& before) {
    const Places after = placesOf(thing.objects);
    const auto does = [&](UINT command, const Places& wanted, const char* what) {
      EXPECT_TRUE(program->command(command));
      program->settle();
      return expectSame(placesOf(thing.objects), wanted, what);
    };
    return does(cmd::undo, before, "taken back") && does(cmd::redo, after, "done again") &&
           does(cmd::undo, before, "taken back again");
  }

  /// Onto a plane and off it.
  bool project(Thing& thing) {
    // Just what lies flat can be put onto a plane here; other things pass untouched.
    if (thing.isBody || thing.lies != EDrawingPlane::flat) return true;
    told_ += "\n projected with plane";
    use(anyPlane(thing));
    selection::choose(drawing(), thing.objects);
    const Places before = placesOf(thing.objects);
    // Starts at 1 to leave out the flat plane.
    const auto onto = EDrawingPlane(hand.between(1, 3));
    told_ += " onto " + std::to_string(int(onto));
    EXPECT_TRUE(technical::projectExactly(drawing(), planeOf(onto), {}, false, 0));
    program->settle();
    bool isSame =
        expectSame(placesOf(thing.objects), mapped(before, matrixOf(onto)), "projected") &&
        expectFigure(thing, thing.objects);
    // The same call with true takes the projection off again. The thing must end up flat, because
    // the next steps still rely on its lies.
    EXPECT_TRUE(technical::projectExactly(drawing(), planeOf(onto), {}, true, 0));
    program->settle();
    return isSame && expectSame(placesOf(thing.objects), before, "unprojected") &&
           expectFigure(thing, thing.objects);
  }

  /// A flat outline, or the lines of a block, from another program.
  void import() {
    const bool isBody = hand.number(2);
    const double width = hand.between(30, 60), height = hand.between(12, 28),
                 depth = hand.between(10, 40);
    std::vector<Places> parts;
    if (isBody) {
      parts = faces(width, height, depth);
      // A frame of 280 by 190 mm around the block, square to the page. With it the block must
      // still keep its look.
      if (hand.number(2)) parts.push_back({{-100, -90}, {180, -90}, {180, 100}, {-100, 100}});
    } else {
      parts.push_back({{0, 0}, {width, 0}, {width, height}, {0, height}});
      parts.push_back(outline(width, height));
      const Matrix turn = Matrix::rotation(hand.number(12) * 15);
      Places& lever = parts.emplace_back();
      for (const RealPoint corner : {RealPoint{0, 0}, {width, 0}, {width, 6}, {0, 6}})
        lever.push_back(turn.map(corner));
    }
    // Each side is a line of its own, or each outline one.
    if (hand.number(2)) {
      // Four corners become four lines of two points, the last leading back to the first corner.
      // The other way repeats the first corner and gives five points. The wanted places are built
      // from this same list, so count and order agree with what is read in.
      std::vector<Places> sides;
      for (const Places& part : parts)
        for (std::size_t i = 0; i < part.size(); ++i)
          sides.push_back({part[i], part[(i + 1) % part.size()]});
      parts = sides;
    } else {
      for (Places& part : parts) part.push_back(part.front());
    }
    const bool isDxf = hand.number(2);
    std::string file = isDxf ? "0\nSECTION\n2\nENTITIES\n"
                             : "<svg xmlns='http://www.w3.org/2000/svg' width='400mm' "
                               "height='400mm' viewBox='-200 -200 400 400' fill='none' "
                               "stroke='black' stroke-width='0.2'>";
    for (const Places& part : parts) {
      file +=
          isDxf ? "0\nLWPOLYLINE\n8\n0\n90\n" + std::to_string(part.size()) + "\n" : "<path d='";
      for (const RealPoint& at : part) {
        // In SVG y runs downwards, so it is negated there; DXF has it upwards like the drawing.
        // The view box spans 400 units over 400 mm, which makes a unit one millimetre.
        const std::string x = std::to_string(at.x), y = std::to_string(isDxf ? at.y : -at.y);
        // The first corner is recognised by its address, so the loop has to go over references and
        // not copies.
        file +=
            isDxf ? "10\n" + x + "\n20\n" + y + "\n" : (&at == &part[0] ? "M" : "L") + x + " " + y;
      }
      if (!isDxf) file += "'/>";
    }
    file += isDxf ? "0\nENDSEC\n0\nEOF\n" : "</svg>";
    const std::string path = program->home() / (isDxf ? "part.dxf" : "part.svg");
    ASSERT_TRUE(replaceFile(path, file));
    told_ = projection_ + ", " + (isBody ? "block" : "outline") + " of " +
            path.substr(path.size() - 3) + " placed with plane";
    const auto inUse = EDrawingPlane(hand.number(4));
    use(inUse);
    COleDataSource source;
    switch (hand.number(3)) {
      case 0:
        placeByHand({path});
        hand.click({});
        break;
      case 1:
        source.CacheFiles({path});
        source.SetClipboard();
        EXPECT_EQ(test_input::drop(program->view(), {200, 150}), DROPEFFECT_COPY);
        break;
      default:
        // A DXF is pasted as a file, an SVG as data in its own format, so two ways of reading the
        // clipboard are covered.
        if (isDxf)
          source.CacheFiles({path});
        else
          source.CacheData(formats::svg, file);
        source.SetClipboard();
        told_ += " by the clipboard";
        EXPECT_TRUE(program->command(cmd::paste));
    }
    program->settle();
    Places wanted;
    for (const Places& part : parts)
      for (const RealPoint each : part) wanted.push_back(each * mm);
    // What came in is found as the selection. A block must look as in the file, while flat
    // outlines are laid on the plane in use.
    const Places is = placesOf(selected());
    (void)expectSame(is, mapped(wanted, isBody ? Matrix() : matrixOf(inUse)), "imported");
  }

  // The name of the projection in use and the story of the round, which the checks add to their
  // messages.
  std::string projection_, told_;
};

}  // namespace

TEST_P(MovedWalk, KeepsSizesAndPictures) {
  const User surprised(frame());
  program->app().GetAppPrefs().SetMultiThreading(false);
  // The dimension tool is pointed at exact corners, which a grid could pull elsewhere.
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  // About one round in four imports a file. In the others a failed step ends the round, since the
  // following ones would start from a thing that no longer fits its description.
  for (int round = 0; round < 40; ++round) {
    useProjection();
    if (hand.number(4) == 0) {
      import();
    } else {
      Thing thing = build();
      (void)(project(thing) && change(thing) && copyAndPaste(thing));
    }
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, MovedWalk, seeds(2));
