// Somebody goes on with drawings of other programs: whatever he does with their parts, and in
// whatever order, the dimensions that came with them and his own are true, and neighbours stay.
#include <numbers>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Pick.h"
#include "document/operations/Arranging.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Boundary.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "document/snapping/ObjectPoints.h"
#include "effects/extrusion/Extrusion.h"
#include "fills/Alike.h"
#include "fills/Fill.h"
#include "module/display/RulerUnits.h"
#include "module/filters/Importing.h"
#include "src/technical/BuildingHand.h"

namespace {

using document::NodeId;

/// Places and sizes are told in millimetres on the paper, with up upwards.
class ResumedWalk : public BuildingHand {
 protected:
  /// A plate with a hole, and maybe with a round corner.
  struct Part {
    // All three are in millimetres as the file tells them, before `place` is applied, and they
    // stay so when the part is moved, turned or stretched. Only lengthen() changes one of them,
    // `high`.
    RealPoint low, high, hole;
    // The rounded corner is the upper right one; a `round` of 0 leaves it sharp.
    double radius = 0, round = 0;
    /// What lies right on the layers.
    std::vector<NodeId> objects{};
    /// From the file to where it lies now.
    Matrix place{};
    /// Those with the same are one by now.
    int body = 0;
    /// Whether its outline is one closed line.
    bool isClosed = true;
    /// By a filled hole, or by a second outline. As a body that would stand on it.
    bool isCovered = false;

    // The places one can measure from. With a round corner, `high` is not on the outline and is
    // left out, so three corners remain instead of four.
    std::vector<RealPoint> corners() const {
      std::vector<RealPoint> all{{low.x, high.y}, low, {high.x, low.y}};
      if (round == 0) all.push_back(high);
      return all;
    }
    // Points whose bounding box is that of the drawn plate, wherever it lies now. The 65 steps run
    // from 0 to 64 * pi / 128, a quarter turn, because after a turn by 30 degrees some place on
    // the arc can be the outermost one. With `round` 0 they all fall on `high`.
    std::vector<RealPoint> outline() const {
      std::vector<RealPoint> all = corners();
      const RealPoint middle = high - RealPoint{round, round};
      for (int i = 0; i <= 64; ++i) {
        const double turn = i * std::numbers::pi / 128;
        all.push_back(middle + RealPoint{std::cos(turn), std::sin(turn)} * round);
      }
      for (RealPoint& each : all) each = place.map(each);
      return all;
    }
  };
  // A place told by its part and in the file's millimetres. A change of the part's `place`
  // therefore carries its spots along without touching them.
  struct Spot {
    std::size_t part;
    RealPoint inFile;
  };
  struct Measured {
    NodeId dimension;
    std::string what;
    Spot from, to;
    /// Along which it measures, as it lies now; none from place to place.
    std::optional<RealPoint> way;
    // Millimetres for each unit that the figure is told in: 25.4 for files in inches, 1 otherwise.
    // Dimensions drawn by hand keep the 1 in either case.
    double perUnit = 1;
    /// It lies in the block of its part.
    bool isInside = false;
  };

  RealPoint placeOf(const Spot& spot) const { return parts_[spot.part].place.map(spot.inFile); }
  // From millimetres on the sheet to the page: the middle of the sheet goes to the origin,
  // millimetres become the document's units, and only then the plane's matrix lays it all on the
  // drawing plane. It needs `middle_` and `plane_` to be set, as build() does before it looks for
  // objects.
  Matrix toPage() const {
    return then(then(Matrix::translation(-middle_.x, -middle_.y), Matrix::scaling(mm, mm)),
                plane_.GetMatrix());
  }
  RealPoint onPage(RealPoint place) const { return toPage().map(place); }
  // The figure that the dimension has to show. With `way` only the share along it counts, whatever
  // its sign. Two places 30 mm apart at 1:50 give 30 * 50 = 1500, or 1500 / 25.4 = 59.06 in a file
  // in inches.
  double sizeOf(const Measured& each) const {
    const RealPoint all = placeOf(each.to) - placeOf(each.from);
    return (each.way ? std::abs(dot(all, *each.way)) : length(all)) * scale_ / each.perUnit;
  }

  // Sets the plates side by side on one base line at 500. `form_` has to be chosen before, since
  // it decides whether outlines are closed and how near the plates may stand.
  void choosePlates() {
    parts_.clear();
    double left = 125;
    for (int i = hand.between(2, 3); i > 0; --i) {
      const double width = hand.between(24, 45), height = hand.between(24, 50);
      Part part{.low = {left, 500}, .high = {left + width, 500 + height}};
      part.radius = hand.between(4, 10) / 2.0;
      // Keeps the hole within the plate: with the largest radius of 5 it ends at least 3 mm from
      // the left and lower sides, 7 mm from the right and 5 mm from the top. outline() and
      // lengthen() count on that room.
      const double across = hand.between(8, int(width) - 12),
                   up = hand.between(8, int(height) - 10);
      part.hole = part.low + RealPoint{across, up};
      part.round = hand.oneOf(std::vector{0, 0, 4, 6});
      part.body = int(parts_.size());
      part.isClosed = form_ != lines;
      parts_.push_back(part);
      // Closed plates may touch, which weld() needs. Plates of single lines keep at least 5 mm,
      // because findObjects() sorts by the extent across, and an upright line on a shared edge
      // would fit both neighbours.
      left += width + (part.isClosed ? hand.oneOf(std::vector{0, 7, 15}) : hand.between(5, 15));
    }
  }

  // --- the file

  static std::string pair(int code, double value) {
    // DXF tells everything in pairs of lines, first a group code and then its value.
    return std::to_string(code) + "\n" + std::to_string(value) + "\n";
  }
  // In DXF the code of y is that of x plus 10, so 10 goes with 20 and 13 with 23.
  static std::string place(int code, RealPoint at) {
    return pair(code, at.x) + pair(code + 10, at.y);
  }
  static std::string entity(const char* type, const char* layer) {
    return std::string("0\n") + type + "\n8\n" + layer + "\n";
  }

  /// As `toFile` puts it there.
  std::string outlineOf(const Part& part, const Matrix& toFile) const {
    // Takes the scale from `toFile.a` alone, so `toFile` may move and scale evenly but not turn or
    // mirror.
    const double size = toFile.a, round = part.round * size;
    const RealPoint low = toFile.map(part.low), high = toFile.map(part.high),
                    hole = toFile.map(part.hole);
    // Goes round counterclockwise from the lower left. Index 2 is where the round corner begins,
    // and index 3 where it ends; without one, index 2 is the sharp corner itself. The loops below
    // depend on this order.
    std::vector<RealPoint> ends{low, {high.x, low.y}, {high.x, high.y - round}};
    if (round > 0) ends.push_back({high.x - round, high.y});
    ends.push_back({low.x, high.y});
    std::string text;
    const std::string circle =
        entity("CIRCLE", "Holes") + place(10, hole) + pair(40, part.radius * size);
    if (part.isClosed) {
      text += entity("LWPOLYLINE", "Plates") + "90\n" + std::to_string(ends.size()) + "\n70\n1\n";
      // Code 42 is the bulge of the segment that starts at this vertex, the tangent of a quarter
      // of its angle. For a quarter circle that is tan(22.5°) = sqrt(2) - 1, about 0.414, and a
      // positive one runs counterclockwise.
      for (std::size_t i = 0; i < ends.size(); ++i)
        text += place(10, ends[i]) + (round > 0 && i == 2 ? pair(42, std::sqrt(2) - 1) : "");
      return text + circle;
    }
    // With a round corner the segment from index 2 to 3 is left out, as the arc below takes its
    // place. The remainder closes the outline from the last end to the first.
    for (std::size_t i = 0; i < ends.size(); ++i)
      if (round == 0 || i != 2)
        text +=
            entity("LINE", "Plates") + place(10, ends[i]) + place(11, ends[(i + 1) % ends.size()]);
    if (round > 0)
      text += entity("ARC", "Plates") + place(10, high - RealPoint{round, round}) +
              pair(40, round) + pair(50, 0) + pair(51, 90);
    return text + circle;
  }

  // Gives the definition points in the file's units. Sizes outside of blocks get a layer of their
  // own, so that closeLayer() can close it and the plates remain editable.
  std::string dimensionOf(const Measured& each, const Matrix& toFile) const {
    const char* const layer = each.isInside ? "Plates" : "Sizes";
    const RealPoint from = toFile.map(each.from.inFile), to = toFile.map(each.to.inFile);
    if (each.what == "diameter")
      return entity("DIMENSION", layer) + "70\n3\n" + place(10, from) + place(15, to);
    // Where the dimension line runs. For a width only the height of 490 matters, 10 mm below the
    // plates; for a height only the 8 mm to the left. A slanted one passes 4 mm above its first
    // point.
    const RealPoint line = toFile.map(each.way ? RealPoint{each.from.inFile.x - 8, 490.0}
                                               : each.from.inFile + RealPoint{0, 4});
    return entity("DIMENSION", layer) + (each.way ? "70\n0\n" : "70\n1\n") + place(10, line) +
           place(13, from) + place(14, to) + (each.way ? pair(50, each.way->x ? 0 : 90) : "");
  }

  // The frame is as large as the sheet and surrounds all plates, so the middle of the imported
  // drawing is the middle of the sheet, as `middle_` takes it to be. Its box fits no part, and
  // findObjects() leaves it alone.
  std::string dxf(const Matrix& toFile) const {
    std::string blocks, entities = entity("LWPOLYLINE", "Frame") + "90\n4\n70\n1\n";
    for (const RealPoint corner : {RealPoint{}, {sheet.x, 0}, sheet, {0, sheet.y}})
      entities += place(10, toFile.map(corner));
    const auto block = [&](const std::string& name, const std::string& content) {
      blocks += "0\nBLOCK\n2\n" + name + "\n10\n0\n20\n0\n" + content + "0\nENDBLK\n";
    };
    const auto insert = [&](const std::string& name, RealPoint at, double size) {
      return entity("INSERT", "Plates") + "2\n" + name + "\n" + place(10, at) + pair(41, size) +
             pair(42, size) + pair(43, size);
    };
    for (std::size_t i = 0; i < parts_.size(); ++i) {
      const Part& part = parts_[i];
      if (form_ < asBlocks) {
        entities += outlineOf(part, toFile);
        continue;
      }
      // About its lower left corner. What has no sizes is half as large there.
      std::string name = "Plate" + std::to_string(i), sizes;
      const auto isOwn = [&](const Measured& each) { return each.isInside && each.from.part == i; };
      const double larger = std::ranges::any_of(measured_, &Measured::isInside) ? 1 : 2;
      // The block's content is smaller by `larger`, and the insert enlarges it by the same factor,
      // so the plate comes out in its true size at `part.low`.
      const Matrix toBlock = then(Matrix::translation(-part.low.x, -part.low.y),
                                  Matrix::scaling(toFile.a / larger, toFile.a / larger));
      for (const Measured& each : measured_)
        if (isOwn(each)) sizes += dimensionOf(each, toBlock);
      block(name, outlineOf(part, toBlock) + sizes);
      // One more block around the first. A plate 30 wide is drawn 15 wide in its own block, 7.5
      // after the inner insert of 0.5, and 30 again after the outer one of 4. Sizes lie in blocks
      // only with `asBlocks`, so `larger` is 2 here.
      if (form_ == nested) {
        block("Unit" + std::to_string(i), insert(name, {}, 0.5));
        name = "Unit" + std::to_string(i);
      }
      entities += insert(name, toFile.map(part.low), form_ == nested ? 4 : larger);
    }
    // After all plates and in the order of `measured_`. findObjects() tells the dimensions apart
    // by nothing but their order, so it may not change here.
    for (const Measured& each : measured_)
      if (!each.isInside) entities += dimensionOf(each, toFile);
    // The value of $INSUNITS is 1 for inches and 4 for millimetres.
    const std::string unit = isInInches_ ? "1" : "4";
    return "0\nSECTION\n2\nHEADER\n9\n$INSUNITS\n70\n" + unit +
           "\n0\nENDSEC\n0\nSECTION\n2\nBLOCKS\n" + blocks +
           "0\nENDSEC\n0\nSECTION\n2\nENTITIES\n" + entities + "0\nENDSEC\n0\nEOF\n";
  }

  /// As a group each, half as large about its lower left corner.
  std::string svg() const {
    const auto numbers = [](std::initializer_list<double> all) {
      std::string text;
      for (const double each : all) text += std::to_string(each) + " ";
      return text;
    };
    // The viewBox stays in millimetres, while width and height are told in the unit. A width of
    // 501 / 25.4 = 19.72 inches for 501 units makes each unit one millimetre again.
    const double perUnit = isInInches_ ? 25.4 : 1;
    const std::string unit = isInInches_ ? "in" : "mm", size = numbers({sheet.x, sheet.y});
    std::string text = "<svg xmlns='http://www.w3.org/2000/svg' width='" +
                       std::to_string(sheet.x / perUnit) + unit + "' height='" +
                       std::to_string(sheet.y / perUnit) + unit + "' viewBox='0 0 " + size +
                       "' fill='none' stroke='black' stroke-width='0.2'><path d='M0 0H" +
                       numbers({sheet.x}) + "V" + numbers({sheet.y}) + "H0z'/>";
    for (const Part& part : parts_) {
      const RealPoint high = (part.high - part.low) * 0.5, hole = (part.hole - part.low) * 0.5;
      const double round = part.round / 2;
      // SVG counts downwards, so the lower left corner at a height of 500 goes to 1001 - 500 =
      // 501, and the scale of -2 turns the group upright while doubling its halved content.
      text += "<g transform='translate(" + numbers({part.low.x, sheet.y - part.low.y}) +
              ") scale(2 -2)'><path d='M0 0H" + numbers({high.x}) + "V" + numbers({high.y - round});
      if (round > 0)
        text += "A" + numbers({round, round}) + "0 0 1 " + numbers({high.x - round, high.y});
      text += "H0z'/><circle cx='" + numbers({hole.x}) + "' cy='" + numbers({hole.y}) + "' r='" +
              numbers({part.radius / 2}) + "'/></g>";
    }
    return text + "</svg>";
  }

  /// What the draughtsman of the file has measured.
  void chooseDimensions() {
    // Runs for SVG files too, although build() then drops what it has chosen: `hasBodies_` of the
    // round before is reset here.
    measured_.clear();
    hasBodies_ = false;
    const RealPoint across{1, 0}, up{0, 1};
    const double perUnit = isInInches_ ? 25.4 : 1;
    const bool areSizesInside = form_ == asBlocks && hand.number(2);
    if (areSizesInside) steps_ += " with sizes";
    // Adds about two of three candidates, and none with both ends where another plate lies too.
    // Only those within one part can go into its block; those between neighbours stay outside.
    const auto add = [&](const char* what, Spot from, Spot to, std::optional<RealPoint> way) {
      const bool isClear = !isShared(from) || !isShared(to);
      if (isClear && hand.number(3))
        measured_.push_back({document::noNode, what, from, to, way, perUnit,
                             areSizesInside && from.part == to.part});
    };
    for (std::size_t i = 0; i < parts_.size(); ++i) {
      const Part& part = parts_[i];
      const RealPoint right{part.high.x, part.low.y}, top{part.low.x, part.high.y};
      add("width", {i, part.low}, {i, right}, across);
      add("height", {i, part.low}, {i, top}, up);
      add("hole across", {i, part.low}, {i, part.hole}, across);
      // Starts at the right corner and not at the one nearest to the hole. As it measures upwards
      // only, the distance across must not count.
      add("hole up", {i, right}, {i, part.hole}, up);
      add("diagonal", {i, right}, {i, top}, std::nullopt);
      const RealPoint radius{part.radius, 0};
      add("diameter", {i, part.hole - radius}, {i, part.hole + radius}, std::nullopt);
      if (i == 0) continue;
      const Part& last = parts_[i - 1];
      add("holes", {i - 1, last.hole}, {i, part.hole}, across);
      add("over both", {i - 1, last.low}, {i, right}, across);
      // Touching plates have no gap to measure.
      if (part.low.x > last.high.x)
        add("gap", {i - 1, {last.high.x, last.low.y}}, {i, part.low}, across);
    }
    // Sizes in blocks come first when the page is walked, as the plates are written before the
    // loose sizes. The order among themselves has to stay, so the partition must be a stable one.
    std::ranges::stable_partition(measured_, &Measured::isInside);
  }

  // Makes one drawing, writes it as a file, imports it and matches the objects found with what was
  // meant. The order counts: form and unit before the plates, the plane before toPage() is used,
  // and the ids before a layer can be closed.
  void build() {
    form_ = Form(hand.number(5));
    isInInches_ = hand.number(4) == 0;
    steps_ = std::vector{"lines", "outlines", "blocks", "blocks in blocks", "SVG groups"}[form_];
    if (isInInches_) steps_ += " in inches";
    choosePlates();
    chooseDimensions();
    if (form_ == asSvg) measured_.clear();
    if (hand.knowsAllProjections) hand.chooseAnyProjection();
    // Anything from -4 to 0 ends as the flat plane, which therefore comes up more often than the
    // other three. The number picks the command, the `EDrawingPlane` and the words for `steps_`,
    // so all of them have to be in the same order.
    const int plane = std::max(0, hand.between(-4, 3));
    constexpr UINT planes[] = {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ};
    ASSERT_TRUE(program->command(planes[plane]));
    lies_ = EDrawingPlane(plane);
    plane_ = planeOf(lies_);
    steps_ += std::vector{"", " on the front", " on the side", " on the top"}[plane] +
              (", " + profile().GetName());
    // DXF files are drawn in real size. A plate 30 mm wide on the paper is 1500 in the file at
    // 1:50, or 59.06 in inches, and the import has to bring it back to 30 mm. The SVG file is told
    // in paper size instead.
    const double inFile = scale_ / (isInInches_ ? 25.4 : 1);
    const std::string path = program->home() / (form_ == asSvg ? "drawing.svg" : "drawing.dxf");
    ASSERT_TRUE(replaceFile(path, form_ == asSvg ? svg() : dxf(Matrix::scaling(inFile, inFile))));
    const auto imported =
        ImportFileIntoDocument(&drawing(), path, {.asksForPages = false}, Point());
    ASSERT_TRUE(imported) << imported.reason();
    middle_ = sheet * 0.5;
    // If all came in as a single group, it is opened so that each plate can be taken by itself.
    if (imported->objects.size() == 1) EXPECT_TRUE(LogUngroup({drawing(), imported->objects}));
    program->settle();
    findObjects();
    closed_ = document::noNode;
    if (hand.number(3) == 0) closeLayer();
  }

  /// Nobody can take hold of the sizes there, and maybe not see them. They follow all the same.
  void closeLayer() {
    // The layer is found through the first size outside of a block. With none there is no layer to
    // close, and `closed_` stays empty.
    const auto size = std::ranges::find(measured_, false, &Measured::isInside);
    if (size == measured_.end()) return;
    closed_ = drawing().version().layerOf(node(size->dimension))->id;
    EXPECT_TRUE(LogLayerEditable(drawing(), drawing().handle(closed_), false));
    if (hand.number(2)) EXPECT_TRUE(LogLayerVisible(drawing(), drawing().handle(closed_), false));
    steps_ += " on a closed layer";
  }
  void openLayer() {
    if (!closed_) return;
    // Done before the page is cleared. Nothing remembers whether the layer had been hidden too, so
    // the outcome of showing it is not checked.
    EXPECT_TRUE(LogLayerEditable(drawing(), drawing().handle(closed_), true));
    (void)LogLayerVisible(drawing(), drawing().handle(closed_), true);
  }

  /// All of the page, the hindmost first; of a dimension itself alone.
  std::vector<const document::Node*> nodes() {
    std::vector<const document::Node*> all;
    const document::Version& version = drawing().version();
    // The lambda gets itself as an argument to call itself for children. It puts a node before its
    // children and does not go below a dimension, whose own parts would otherwise be listed as
    // objects.
    const auto add = [&](const auto& self, const document::Node& node) -> void {
      all.push_back(&node);
      if (!tools::dimensionOf(node))
        version.forEachChild(node, [&](const document::Node& each) { self(self, each); });
    };
    add(add, *version.find(version.data().activePage));
    return all;
  }
  std::vector<NodeId> dimensions() {
    std::vector<NodeId> all;
    for (const document::Node* const each : nodes())
      if (tools::dimensionOf(*each)) all.push_back(each->id);
    return all;
  }
  // Matches by order, not by figure: the first dimension on the page is the first of `measured_`.
  // The counts are compared before, since one missing would shift all that follow.
  void findObjects() {
    const std::vector<NodeId> dimensions = this->dimensions();
    ASSERT_EQ(dimensions.size(), measured_.size());
    for (std::size_t i = 0; i < dimensions.size(); ++i) measured_[i].dimension = dimensions[i];
    for (const document::Node* const each : document::editableObjects(drawing().version())) {
      if (tools::dimensionOf(*each)) continue;
      const geometry::Box box = boxOf(linesOf({each->id}));
      // The plates stand in a row, so the extent across is enough to tell whose an object is. The
      // 0.1 mm allows for rounding.
      const auto part = std::ranges::find_if(parts_, [&](const Part& part) {
        return box.left > part.low.x - 0.1 && box.right < part.high.x + 0.1;
      });
      if (part != parts_.end()) part->objects.push_back(each->id);
    }
  }

  /// What is drawn of them, without sizes and the sides of bodies.
  std::vector<NodeId> linesOf(const std::vector<NodeId>& objects) {
    std::vector<NodeId> all;
    const document::Version& version = drawing().version();
    // `objects` holds outermost nodes. Lines deep inside groups and blocks are found from their
    // own side, by asking each for its outermost node.
    for (const document::Node* const each : hand.objects())
      if (std::ranges::count(objects, document::outermost(version, *each).id) &&
          !document::isPartOfDimension(version, *each) &&
          !document::isEffectGroup(tools::wholeOf(version, *each)))
        all.push_back(each->id);
    return all;
  }
  geometry::Box boxOf(const std::vector<NodeId>& objects) {
    return document::boxIn(toPage().inverted(), drawing().version(), objects);
  }

  // --- what is done with it

  std::vector<std::size_t> bodyOf(std::size_t part) const {
    // All parts with the same number, itself included. After grouping or combining, one of them
    // holds the objects for all, so whoever wants the objects of a body has to go through all its
    // parts.
    std::vector<std::size_t> all;
    for (std::size_t i = 0; i < parts_.size(); ++i)
      if (parts_[i].body == parts_[part].body) all.push_back(i);
    return all;
  }
  // A dimension counts as chosen only if both its ends are. With one end elsewhere it keeps its
  // direction while its figure changes.
  bool isChosen(std::size_t part) const { return std::ranges::count(chosen_, part) > 0; }
  bool isChosen(const Measured& each) const {
    return isChosen(each.from.part) && isChosen(each.to.part);
  }
  // First the objects, then on request the dimensions that can be taken by themselves. Those in
  // blocks go with their block, and with a closed layer none is taken. Without them the sizes have
  // to follow on their own.
  document::Subject chosen(bool withDimensions = false) {
    std::vector<NodeId> all;
    for (const std::size_t part : chosen_)
      all.insert(all.end(), parts_[part].objects.begin(), parts_[part].objects.end());
    for (const Measured& each : measured_)
      if (withDimensions && isChosen(each) && !each.isInside && !closed_)
        all.push_back(each.dimension);
    return {drawing(), drawing().handles(all)};
  }
  // The box is measured along the axes of the plane, as the turning and stretching with ground()
  // do it, and its middle is brought back to millimetres. It must be asked before the objects
  // change.
  RealPoint centreOfChosen() {
    std::vector<NodeId> all;
    for (const std::size_t part : chosen_)
      std::ranges::copy(parts_[part].objects, std::back_inserter(all));
    const geometry::Box box = ground().boxOf(drawing().version(), all);
    const RealPoint centre{(box.left + box.right) / 2, (box.bottom + box.top) / 2};
    return toPage().inverted().map(plane_.GetMatrix().map(centre));
  }
  // Does to the model what was done to the drawing. `way` is made one unit long again, since only
  // its direction may change: stretched by 1.25 across, (1, 0) becomes (1.25, 0) and then (1, 0),
  // and the longer size comes from the places alone.
  void follow(const Matrix& change) {
    for (const std::size_t part : chosen_) parts_[part].place = then(parts_[part].place, change);
    for (Measured& each : measured_)
      if (each.way && isChosen(each)) {
        const RealPoint way = change.mapVector(*each.way);
        each.way = way * (1 / length(way));
      }
  }
  // Moves `centre` to the origin, changes, and moves it back, so that `centre` itself stays where
  // it is.
  static Matrix about(RealPoint centre, const Matrix& change) {
    return then(then(Matrix::translation(-centre.x, -centre.y), change),
                Matrix::translation(centre.x, centre.y));
  }
  void stretch(double across, double up) {
    const RealPoint centre = centreOfChosen();
    EXPECT_TRUE(LogDistortProjectedStretch(chosen(), ground(), across, up));
    follow(about(centre, Matrix::scaling(across, up)));
  }
  document::MeasuringGround ground() const { return document::MeasuringGround(plane_); }
  /// So that stretching leaves all angles right.
  bool isSquare() const {
    // A part lies square if it is turned by a multiple of 90 degrees, where either `a` or `b` of
    // its matrix is zero. After a turn by 30 degrees neither is, and stretching would skew its
    // corners.
    return std::ranges::all_of(chosen_, [&](std::size_t part) {
      const Matrix& place = parts_[part].place;
      return std::min(std::abs(place.a), std::abs(place.b)) < 1e-9;
    });
  }

  // Chooses one whole body, and in one of four cases a second one, then does something with them.
  // Parts that share a body are never chosen singly, as their objects can be had only together.
  // Some actions return without doing anything if the parts do not suit them.
  void act() {
    chosen_ = bodyOf(std::size_t(hand.number(int(parts_.size()))));
    if (hand.number(4) == 0)
      for (const std::size_t part : bodyOf(std::size_t(hand.number(int(parts_.size())))))
        if (!isChosen(part)) chosen_.push_back(part);
    std::string names;
    for (const std::size_t part : chosen_) names += " " + std::to_string(part);
    const bool withDimensions = hand.number(3) == 0;
    const auto tell = [&](const std::string& what) { steps_ += "\n  " + what + names; };
    // Moving, turning, stretching and lengthening have two numbers each and come up twice as
    // often. The last number, 16, is the default.
    switch (hand.number(17)) {
      case 0:
      case 1: {
        // As far across as up looks on some planes as if it had been pulled out of them.
        const RealPoint way{1.0 * hand.between(-9, 9), 3.5};
        tell(withDimensions ? "moved with sizes" : "moved");
        EXPECT_TRUE(LogDistortMove(chosen(withDimensions),
                                   rounded(plane_.GetMatrix().mapVector(way * mm))));
        return follow(Matrix::translation(way.x, way.y));
      }
      case 2:
      case 3: {
        const int angle = hand.oneOf(std::vector{90, 90, 180, 30});
        const RealPoint centre = centreOfChosen();
        tell((withDimensions ? "turned with sizes " : "turned ") + std::to_string(angle));
        EXPECT_TRUE(LogDistortProjectedRotate(chosen(withDimensions), ground(),
                                              angle * angleUnitsPerDegree,
                                              rounded(onPage(centre))));
        return follow(about(centre, Matrix::rotation(angle, RealPoint())));
      }
      case 4:
        // A body would reach into its neighbours.
        if (hasBodies_) return;
        tell("grown");
        return stretch(1.5, 1.5);
      case 5:
      case 6: {
        // A group with bodies becomes as large as a whole.
        if (!isSquare() || hasBodies_) return;
        tell("stretched");
        // Stretched one way only, a circle becomes an ellipse and has no single diameter any more.
        // Growing by 1.5 both ways keeps them.
        std::erase_if(measured_, [&](const Measured& each) {
          return each.what == "diameter" && isChosen(each);
        });
        const bool isAcross = hand.number(2);
        return isAcross ? stretch(1.25, 1) : stretch(1, 1.25);
      }
      case 7:
        tell("mirrored");
        return stretch(-1, 1);
      case 8:
        tell("copied");
        return copy();
      case 9:
        tell("outlined");
        return outline();
      case 10:
        tell("combined");
        return combine();
      case 11:
        tell("extruded");
        return extrude();
      case 12:
      case 13:
        tell("lengthened");
        return lengthen();
      case 14:
        tell("welded");
        return weld();
      case 15:
        if (hasBodies_) return;
        tell("filled");
        for (const std::size_t part : chosen_) parts_[part].isCovered = true;
        EXPECT_TRUE(LogLook(chosen(), fills::alike(fills::Fill(colour::Colour::white()))));
        return;
      default:
        tell("grouped");
        return group();
    }
  }

  // Joins all chosen parts into the body of `part`, which alone holds what was made. The objects
  // are cleared for all of them first, since those ids may be gone, and `part` is one of them.
  void take(std::size_t part, const document::Nodes& made) {
    for (const std::size_t each : chosen_) parts_[each].objects.clear();
    for (const std::size_t each : chosen_) parts_[each].body = parts_[part].body;
    for (const WNodeHandle& each : made) parts_[part].objects.push_back(each.GetStaticID());
  }
  void group() {
    const auto group = LogGroup(chosen());
    if (group) take(chosen_[0], {*group});
  }
  void combine() {
    if (std::ranges::any_of(measured_, &Measured::isInside)) return;
    const auto made = LogCombine(chosen());
    if (made) take(chosen_[0], *made);
  }
  /// Of a dimension in a block.
  NodeId copyWithin(NodeId dimension, const std::function<NodeId(NodeId)>& copyOf) {
    const NodeId whole = document::outermost(drawing().version(), node(dimension)).id;
    const auto within = [&](NodeId object) {
      std::vector<NodeId> all = dimensions();
      std::erase_if(all, [&](NodeId each) {
        return document::outermost(drawing().version(), node(each)).id != object;
      });
      return all;
    };
    const std::vector<NodeId> originals = within(whole);
    return within(
        copyOf(whole))[std::size_t(std::ranges::find(originals, dimension) - originals.begin())];
  }
  /// What it measures goes along, and the user goes on with either.
  void copy() {
    const document::Subject all = chosen(true);
    // 65 mm down is more than the tallest plate of 50 as it comes from the file.
    const RealPoint way{1.0 * hand.between(-9, 9), -65};
    const auto copies = LogObjectDuplicate(all, rounded(plane_.GetMatrix().mapVector(way * mm)));
    ASSERT_TRUE(copies);
    ASSERT_EQ(copies->size(), all.nodes().size());
    // The copies come in the order of the originals, so the position tells which is whose. `id`
    // has to be one of `all`.
    const auto copyOf = [&](NodeId id) {
      const auto original = std::ranges::find(all.nodes(), id, &WNodeHandle::GetStaticID);
      return (*copies)[std::size_t(original - all.nodes().begin())].GetStaticID();
    };
    const std::size_t first = parts_.size();
    for (const std::size_t part : chosen_) {
      parts_.push_back(parts_[part]);
      parts_.back().place = then(parts_[part].place, Matrix::translation(way.x, way.y));
      parts_.back().body += int(first);
      for (NodeId& each : parts_.back().objects) each = copyOf(each);
    }
    // The copied parts were appended in the order of `chosen_`. With parts 0 and 2 chosen of
    // three, a spot on part 2 goes to part 3 + 1 = 4.
    const auto copied = [&](Spot& spot) {
      spot.part = first + std::size_t(std::ranges::find(chosen_, spot.part) - chosen_.begin());
    };
    // Those in blocks are copied with them, in their order.
    for (std::size_t i = measured_.size(); i-- > 0;) {
      Measured each = measured_[i];
      // Sizes on a closed layer were not taken by chosen(), so there is no copy of them to follow.
      if (!isChosen(each) || (closed_ && !each.isInside)) continue;
      each.dimension = each.isInside ? copyWithin(each.dimension, copyOf) : copyOf(each.dimension);
      copied(each.from);
      copied(each.to);
      measured_.push_back(each);
    }
  }
  /// The area of a plate becomes one outline, in place of its lines or with them.
  void outline() {
    // The edges of a body lead across the area.
    if (hasBodies_ || bodyOf(chosen_[0]).size() > 1) return;
    chosen_.resize(1);
    Part& part = parts_[chosen_[0]];
    const bool deletes = hand.number(2), isInFront = hand.number(2);
    // One millimetre off the lower left corner is within the plate and outside of the hole, which
    // begins at least 3 mm from these sides. That corner is never the round one.
    const RealPoint inside = part.place.map(part.low + RealPoint{1, 1});
    const auto made = LogBoundary(chosen(), rounded(onPage(inside)), isInFront, deletes);
    ASSERT_TRUE(made) << made.reason() << steps_;
    if (deletes) {
      steps_ += " without lines";
      part.objects.clear();
      // Sizes in the block went with it. Those outside lose their lines but not their places, and
      // are still checked.
      std::erase_if(measured_, [&](const Measured& each) {
        return each.isInside && each.from.part == chosen_[0];
      });
    }
    part.isCovered |= !deletes;
    part.objects.push_back(made->GetStaticID());
  }
  /// The right side is moved, with all nodes there.
  void lengthen() {
    if (bodyOf(chosen_[0]).size() > 1) return;
    chosen_.resize(1);
    Part& part = parts_[chosen_[0]];
    // All that lies right of where the round corner begins moves along, so the arc keeps its
    // shape. The hole stays: on a plate 40 wide with a round of 6 it ends at 33 at most, left of
    // the limit of 33.99.
    const double by = hand.between(2, 9), old = part.high.x, from = old - part.round - 0.01;
    const Matrix fromFile = then(part.place, toPage());
    const RealPoint way = fromFile.mapVector({by, 0});
    for (const NodeId id : linesOf(part.objects)) {
      const document::Node& line = node(id);
      geometry::Path path = *line.path;
      // Each line has its own matrix. Its points are compared in the file's millimetres, where the
      // right side is upright however the part is turned, and the step is brought into the line's
      // own coordinates.
      const Matrix toFile = then(line.transformation, fromFile.inverted());
      for (Point& point : path.points)
        if (toFile.map(RealPoint(point)).x > from)
          point = rounded(RealPoint(point) + line.transformation.inverted().mapVector(way));
      if (path != *line.path) EXPECT_TRUE(LogCurveEdit(drawing().handle(id), path));
    }
    part.high.x += by;
    // Ends on the right side go along. The limit is that of the old side, so corners move by `by`,
    // while the hole and its diameter stay.
    for (Measured& each : measured_)
      for (Spot* const spot : {&each.from, &each.to})
        if (spot->part == chosen_[0] && spot->inFile.x > old - 0.01) spot->inFile.x += by;
  }
  /// Two that touch become one.
  void weld() {
    // The plate's own outline among the outermost objects, not its hole. A group or block has no
    // path itself and gives none.
    const auto outlineOf = [&](const Part& part) {
      const auto found = std::ranges::find_if(part.objects, [&](NodeId id) {
        return node(id).path && node(id).pathType != document::PathType::ellipse;
      });
      return found == part.objects.end() ? document::noNode : *found;
    };
    for (std::size_t i = 1; i < parts_.size(); ++i) {
      Part &left = parts_[i - 1], &right = parts_[i];
      const NodeId one = outlineOf(left), other = outlineOf(right);
      // Both must lie as they came from the file or have been changed alike, and must touch there.
      // The plates begin at whole millimetres, so comparing exactly is enough.
      if (!left.isClosed || left.high.x != right.low.x || left.place != right.place || !one ||
          !other || left.body == right.body || hasBodies_)
        continue;
      IDrawShapingData data{.kind = IDrawShapingData::Kind::weld};
      EXPECT_TRUE(LogWeld({drawing(), drawing().handles({one, other})}, data));
      steps_ += " " + std::to_string(i);
      // The one new outline is held by the left part, and all parts of the right body join the
      // left one. The holes stay with their parts. One pair is enough; it need not be the chosen
      // one, so its number is added to the steps.
      std::erase(left.objects, one);
      std::erase(right.objects, other);
      left.objects.push_back(data.result.GetStaticID());
      for (const std::size_t part : bodyOf(i)) parts_[part].body = left.body;
      return;
    }
  }
  void extrude() {
    if (std::ranges::any_of(chosen_, [&](std::size_t i) { return parts_[i].isCovered; })) return;
    face = lies_;
    const RealPoint way = lies_ == EDrawingPlane::flat ? RealPoint{1, 1}
                          : lies_ == EDrawingPlane::xy ? wayOut() * -1
                                                       : wayOut();
    // What is pulled towards the viewer hides its foot.
    using Type = effects::Extrusion::Type;
    const bool isPulled = lies_ == EDrawingPlane::xz || lies_ == EDrawingPlane::zy;
    const effects::Extrusion body{.type = isPulled ? Type::parallelFront : Type::parallelBack,
                                  .point = rounded(way * (10.0 * mm))};
    // Stays set until the next file, whatever becomes of the body, and rules out the actions that
    // do not go with bodies.
    hasBodies_ |= bool(LogExtrude(chosen(), Each<effects::Extrusion>::alike(body)));
  }

  // Nodes have other ids after opening. Whatever is remembered by id has to be exchanged here, or
  // later steps would ask for nodes that are not there.
  void openAgain() {
    const auto numbers = reopen();
    for (Measured& each : measured_) each.dimension = numbers.at(each.dimension);
    if (closed_) closed_ = numbers.at(closed_);
    for (Part& part : parts_)
      for (NodeId& object : part.objects) object = numbers.at(object);
    steps_ += "\n  opened again";
  }

  /// Where others lie nobody can tell which one is meant. Round corners are measured from where
  /// their sides would meet.
  bool isShared(const Spot& spot) const {
    // The place is brought into each other part's file coordinates, where that plate is upright
    // again and a plain box is enough, even if it was turned or stretched. Parts of the same body
    // count as others too.
    for (std::size_t i = 0; i < parts_.size(); ++i) {
      const Part& part = parts_[i];
      const RealPoint place = part.place.inverted().map(placeOf(spot));
      const geometry::Box box(part.low.x, part.low.y, part.high.x, part.high.y);
      if (i != spot.part && box.grown(0.1).contains(place)) return true;
    }
    return false;
  }
  /// By hand.
  void addSize() {
    if (hasBodies_) return;
    const auto someSpot = [&] {
      const std::size_t part = std::size_t(hand.number(int(parts_.size())));
      std::vector<RealPoint> all = parts_[part].corners();
      all.push_back(parts_[part].hole);
      return Spot{part, hand.oneOf(all)};
    };
    const Spot from = someSpot(), to = someSpot();
    // In the order of `tool`: 0 measures across, 1 upwards, and 2 from place to place, without a
    // `way`.
    constexpr UINT tools[] = {cmd::horizontalDimensionTool, cmd::verticalDimensionTool,
                              cmd::slantedDimensionTool};
    const int tool = hand.number(3);
    Measured made{document::noNode, "own " + std::to_string(tool), from, to, std::nullopt};
    if (tool < 2) made.way = tool == 0 ? RealPoint{1, 0} : RealPoint{0, 1};
    // Leaves out whatever would be shorter than 2 mm on the paper, which is 100 at 1:50, and with
    // it the same spot taken twice.
    if (sizeOf(made) < 2 * scale_ || isShared(from) || isShared(to)) return;
    // What the hand can catch with the pointer. It is gathered anew each time, as the lines may
    // have changed since.
    seen.clear();
    for (const document::Node* const each : hand.objects())
      if (each->path && !document::isPartOfDimension(drawing().version(), *each)) see(*each);
    // Round corners are measured from where their sides would meet.
    for (const Part& part : parts_) {
      const RealPoint corner = onPage(part.place.map(part.high));
      // The corner where the sides would meet lies on no line, so a line without length is put
      // there to be caught.
      if (part.round > 0) seen.push_back({geometry::Segment::line(corner, corner)});
    }
    const RealPoint start = onPage(placeOf(from)), end = onPage(placeOf(to));
    made.dimension =
        measure(tools[tool], {start, end}, (start + end) * 0.5 + RealPoint{3.0 * mm, 4.0 * mm});
    if (made.dimension) measured_.push_back(made);
  }

  /// Each fault is told once.
  void check() {
    std::erase_if(measured_, [&](const Measured& each) {
      const double figure = figureOf(each.dimension), size = sizeOf(each);
      // Files and drawings round their places.
      if (std::abs(figure - size) < 0.0051 + 0.0015 * scale_ / each.perUnit) return false;
      const RealPoint from = placeOf(each.from), to = placeOf(each.to);
      ADD_FAILURE() << each.what << " of " << each.from.part << " " << each.to.part << ": "
                    << figure << " for " << size << "; 1:" << scale_ << " at " << from.x << ","
                    << from.y << " " << to.x << "," << to.y << " in round " << round_ << ": "
                    << steps_;
      return true;
    });
    for (std::size_t i = 0; i < parts_.size(); ++i) {
      geometry::Box is, meant;
      std::vector<NodeId> objects;
      // All parts of the body are taken together, as its objects may be held by one of them. For a
      // body of two parts the same comparison is made twice.
      for (const std::size_t part : bodyOf(i)) {
        objects.insert(objects.end(), parts_[part].objects.begin(), parts_[part].objects.end());
        for (const RealPoint each : parts_[part].outline()) meant.include(each);
      }
      is = boxOf(linesOf(objects));
      const double off =
          std::max({std::abs(is.left - meant.left), std::abs(is.right - meant.right),
                    std::abs(is.top - meant.top), std::abs(is.bottom - meant.bottom)});
      EXPECT_LT(off, 0.03) << "part " << i << " in round " << round_ << ": " << steps_;
    }
  }

  static constexpr RealPoint sheet{501, 1001};
  // dxf() draws everything before `asBlocks` without blocks, and build() names the forms by their
  // numbers, so the order matters.
  enum Form { lines, outlines, asBlocks, nested, asSvg };
  Form form_ = lines;
  std::vector<Part> parts_;
  std::vector<Measured> measured_;
  /// What is worked on.
  std::vector<std::size_t> chosen_;
  RealPoint middle_;
  EDrawingPlane lies_ = EDrawingPlane::flat;
  CDrawingPlane plane_;
  double scale_ = 1;
  bool isInInches_ = false, hasBodies_ = false;
  NodeId closed_ = document::noNode;
  std::string steps_;
  int round_ = 0;
};

}  // namespace

TEST_P(ResumedWalk, GoesOnWithDrawingsOfOthers) {
  // Otherwise places picked by hand could be drawn to the grid instead of the corner meant.
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  for (round_ = 0; round_ < 10; ++round_) {
    // The scale is set before build(), which writes the file in real size by it.
    scale_ = hand.oneOf(std::vector{1.0, 50.0, 0.5});
    ASSERT_TRUE(setDrawingScale(drawing(), scale_));
    build();
    // An assertion that fails in a helper leaves only the helper, so the test has to stop here by
    // itself.
    ASSERT_FALSE(HasFatalFailure());
    for (int i = 0; i < 2; ++i) addSize();
    check();
    // After a failure the round goes no further, so the steps told with it end with the one that
    // led there.
    for (int i = 0; i < 6 && !HasFailure(); ++i) {
      act();
      addSize();
      check();
      if (hand.number(6) == 0) openAgain();
      ASSERT_FALSE(HasFatalFailure());
      // Done again whether or not the drawing was opened anew, so sizes must also be true right
      // after opening.
      check();
    }
    openLayer();
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ResumedWalk, seeds(2));
