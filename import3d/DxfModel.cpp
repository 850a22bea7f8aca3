// The faces and meshes of DXF files.
#include <BRep_Builder.hxx>
#include <TopoDS_Compound.hxx>
#include <algorithm>
#include <gp_Ax3.hxx>
#include <gp_GTrsf.hxx>
#include <gp_Trsf.hxx>
#include <numbers>
#include <optional>
#include <span>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/dxf/Entities.h"
#include "filters/foreign/dxf/Units.h"
#include "import3d/Facets.h"
#include "import3d/Model.h"

namespace import3d {

namespace {

using foreign::dxf::Entity;
using foreign::dxf::Pair;

// 2^30 bytes, the limit that readDxf hands to readFile.
constexpr std::uint64_t largestFile = std::uint64_t(1) << 30;
/// Blocks can hold each other, so that a small file could go on without end.
constexpr int deepest = 24;
// Counted over the whole reading, so a block of 1,000 entities that is put in 50 times counts as
// 50,000. The depth alone would not bound the work, since each level can multiply the one below.
constexpr long mostEntities = 3'000'000;

// A DXF point is spread over three group codes, ten apart: code 11 takes x from 11, y from 21 and
// z from 31.
gp_Pnt placeOf(const Entity& entity, int code) {
  return {entity.number(code), entity.number(code + 10), entity.number(code + 20)};
}

// Walks the entities, going into blocks as it meets them, and gathers facets that add() turns into
// parts of the model. It keeps a reference to the file, which has to outlive it, and gives its
// model away, so one reader is for one call of read().
class Reader {
 public:
  Reader(const foreign::dxf::File& file, double millimetres) : file_(file), unit_(millimetres) {}

  Model read() {
    readAll(file_.entities, {}, 0);
    // Faces that never closed into a body are still waiting here, by layer; without this step they
    // would be lost.
    for (const auto& [layer, faces] : loose_) add(layer, faces);
    return std::move(model_);
  }

 private:
  /// How a block is put into the model.
  struct Placing {
    gp_GTrsf toModel;
    /// On which it lies, with all that has the layer 0 in it.
    std::string_view layer = "0";
  };

  void readAll(std::span<const Entity> entities, const Placing& placing, int depth) {
    for (std::size_t i = 0; i < entities.size() && ++entities_ <= mostEntities; ++i) {
      const Entity& entity = entities[i];
      // The corners of a polyline follow it as entities of their own. The loop comes to them again
      // afterwards, where no branch takes them.
      std::size_t end = i + 1;
      while (end < entities.size() && entities[end].type == "VERTEX") ++end;
      const auto vertices = entities.subspan(i + 1, end - i - 1);
      const std::string_view layer =
          entity.has(8) && entity.text(8) != "0" ? entity.text(8) : placing.layer;
      if (isHidden(entity, layer)) continue;
      const gp_GTrsf& toModel = placing.toModel;
      if (entity.type == "3DFACE") {
        Facets& loose = loose_[std::string(layer)];
        // Without a fourth corner the third is given twice. Facets::add drops the repeated one,
        // which leaves a triangle.
        addFace(loose, toModel,
                {placeOf(entity, 10), placeOf(entity, 11), placeOf(entity, 12),
                 entity.has(13) ? placeOf(entity, 13) : placeOf(entity, 12)});
        // Single faces don't tell which body they belong to, so a body ends when no edge is left
        // open. Four triangles of a tetrahedron leave 3, 4, 3 and then 0 open edges; the next face
        // on this layer begins afresh.
        if (loose.areClosed()) add(layer, std::exchange(loose, {}));
      } else if (entity.type == "POLYLINE") {
        readPolyline(entity, vertices, toModel, layer);
      } else if (entity.type == "MESH") {
        readMesh(entity, toModel, layer);
      } else if (entity.type == "INSERT" && depth < deepest) {
        readBlock(entity, {toModel, layer}, depth);
      }
    }
  }

  /// On a layer that is frozen, or off: then a block shows what it has on others.
  bool isHidden(const Entity& entity, std::string_view on) const {
    const Entity& layer = entryOf(file_.layers, on);
    // The lowest bit of 70 means frozen, and a colour below 0 means off. A frozen layer hides a
    // block with all that is in it, while one that is merely off still lets the block be read.
    const bool isFrozen = layer.whole(70) & 1, isOff = layer.whole(62) < 0;
    return isFrozen || (isOff && entity.type != "INSERT");
  }

  // The order matters: block placings are in the units of the file, so they come before the
  // scaling to millimetres, and start_ is in millimetres. The first corner at x = 5000 becomes 0,
  // and one at 5010 becomes 10.
  void addFace(Facets& facets, const gp_GTrsf& toModel, std::vector<gp_Pnt> corners) {
    for (gp_Pnt& corner : corners) {
      toModel.Transforms(corner.ChangeCoord());
      corner.ChangeCoord() *= unit_;
      if (!start_) start_ = corner.XYZ();
      corner.ChangeCoord() -= *start_;
    }
    facets.add(corners);
  }

  /// Leaves, cables and the like would be thousands of parts: what is no body stays together.
  void add(std::string_view layer, const Facets& facets) {
    // Undoes the shift that addFace made. Since start_ is set once for the whole reading, parts
    // from different layers and blocks keep their places towards each other.
    gp_Trsf back;
    if (start_) back.SetTranslation(*start_);
    const auto addPart = [&](const TopoDS_Shape& shape) {
      model_.push_back({std::string(layer), shape.Moved(back)});
    };
    TopoDS_Compound open;
    BRep_Builder().MakeCompound(open);
    for (const Solid& piece : solidsOf(facets.shape())) {
      if (piece.shape.ShapeType() == TopAbs_SOLID)
        addPart(piece.shape);
      else
        BRep_Builder().Add(open, piece.shape);
    }
    if (open.NbChildren() > 0) addPart(open);
  }

  void readPolyline(const Entity& entity, std::span<const Entity> vertices, const gp_GTrsf& toModel,
                    std::string_view layer) {
    // Bits of code 70. A polyline with neither isBody nor isGrid has no faces and is passed over.
    constexpr int closedAlong = 1, isGrid = 16, closedAcross = 32, isBody = 64;
    const int flags = entity.whole(70);
    Facets facets;
    const auto place = [&](std::size_t i) { return placeOf(vertices[i], 10); };
    if (flags & isBody) {
      for (const Entity& face : vertices) {
        std::vector<gp_Pnt> corners;
        // Corner numbers count from 1 and 0 means none, so -3 is the corner at index 2. The wider
        // type lets even the smallest int lose its sign without overflow. Records that yield fewer
        // than three corners are dropped by Facets::add.
        for (int code = 71; code <= 74; ++code) {
          // Those below 0 begin an edge that is not shown.
          const auto corner = static_cast<std::size_t>(std::abs(std::int64_t(face.whole(code))));
          if (corner > 0 && corner <= vertices.size()) corners.push_back(place(corner - 1));
        }
        addFace(facets, toModel, std::move(corners));
      }
    } else if (flags & isGrid) {
      const auto rows = static_cast<std::size_t>(std::max(entity.whole(71), 0));
      const auto columns = static_cast<std::size_t>(std::max(entity.whole(72), 0));
      // Dividing instead of multiplying keeps huge counts from overflowing. A grid of 3 by 4 with
      // 11 vertices gives 11 / 3 = 3, less than 4, and is left out.
      if (rows < 2 || columns < 2 || columns > vertices.size() / rows) return;
      for (std::size_t i = 0; i + (flags & closedAlong ? 0 : 1) < rows; ++i) {
        for (std::size_t k = 0; k + (flags & closedAcross ? 0 : 1) < columns; ++k) {
          // The remainders lead from the last row or column back to the first, which happens only
          // in a closed grid. With 3 rows of 4, row 2 has below = 3 % 3 * 4 = 0.
          const std::size_t below = (i + 1) % rows * columns, right = (k + 1) % columns;
          addFace(facets, toModel,
                  {place(i * columns + k), place(i * columns + right), place(below + right),
                   place(below + k)});
        }
      }
    } else {
      return;
    }
    add(layer, facets);
  }

  /// Its corners follow their number; the faces are a row of counts, each with that many corners.
  void readMesh(const Entity& entity, const gp_GTrsf& toModel, std::string_view layer) {
    constexpr int count = 92, faceList = 93, edgeList = 94, item = 90;
    std::vector<gp_Pnt> corners;
    std::vector<int> faces;
    int part = 0;
    for (const Pair& pair : entity.pairs) {
      // Code 90 serves several lists, so its meaning depends on which count came last. Items after
      // the edge count are thereby kept out of the faces.
      if (pair.code == count || pair.code == faceList || pair.code == edgeList) part = pair.code;
      if (part == count && pair.code == 10) corners.emplace_back(pair.number(), 0, 0);
      if (part == count && pair.code == 20 && !corners.empty()) corners.back().SetY(pair.number());
      if (part == count && pair.code == 30 && !corners.empty()) corners.back().SetZ(pair.number());
      if (part == faceList && pair.code == item) faces.push_back(pair.whole());
    }
    Facets facets;
    // The row 3 0 1 2 4 0 2 3 4 is a triangle and then a quadrilateral: end is 4 for the first and
    // 9 for the second. A count below 0 is taken as 0, so that each round still moves on, and a
    // row that breaks off ends the last polygon early.
    for (std::size_t i = 0; i < faces.size();) {
      std::vector<gp_Pnt> polygon;
      const std::size_t end = i + 1 + static_cast<std::size_t>(std::max(faces[i], 0));
      for (++i; i < end && i < faces.size(); ++i) {
        // A number below 0 becomes a huge one here and fails the comparison that follows, like any
        // other that has no corner.
        const auto corner = static_cast<std::size_t>(faces[i]);
        if (corner < corners.size()) polygon.push_back(corners[corner]);
      }
      addFace(facets, toModel, std::move(polygon));
    }
    add(layer, facets);
  }

  void readBlock(const Entity& entity, const Placing& placing, int depth) {
    const auto block = file_.blocks.find(entity.text(2));
    if (block == file_.blocks.end()) return;
    // The three scales may differ, which a gp_Trsf cannot hold; hence the general transformation.
    gp_GTrsf stretch;
    stretch.SetValue(1, 1, entity.number(41, 1));
    stretch.SetValue(2, 2, entity.number(42, 1));
    stretch.SetValue(3, 3, entity.number(43, 1));
    gp_Trsf base, turn, shift;
    base.SetTranslation(
        gp_Vec(-block->second.base.x, -block->second.base.y, -block->second.baseHeight));
    turn.SetRotation(gp::OZ(), entity.number(50) * std::numbers::pi / 180);
    shift.SetTranslation(gp_Vec(placeOf(entity, 10).XYZ()));
    // The limits keep the product at 1,000,000 or less, well within an int, and a count of 0 still
    // gives one copy.
    const int columns = std::clamp(entity.whole(70, 1), 1, 1000),
              rows = std::clamp(entity.whole(71, 1), 1, 1000);
    for (int i = 0; i < columns * rows && entities_ <= mostEntities; ++i) {
      gp_Trsf step;
      // Columns run fastest: with 3 columns, copy 4 stands in column 1 of row 1.
      step.SetTranslation(
          gp_Vec(i % columns * entity.number(44), i / columns * entity.number(45), 0));
      gp_GTrsf place = placing.toModel;
      // Multiply puts each one on the right, so the last in the list acts first on a point: base
      // to the origin, stretch, step, turn, shift, plane, then the placing around it. The step
      // comes after the stretch and before the turn, so distances in the grid are not scaled but
      // do turn with the block.
      for (const gp_GTrsf& each : {gp_GTrsf(planeOf(entity)), gp_GTrsf(shift), gp_GTrsf(turn),
                                   gp_GTrsf(step), stretch, gp_GTrsf(base)})
        place.Multiply(each);
      readAll(block->second.entities, {place, placing.layer}, depth + 1);
    }
  }

  /// A block lies in a plane of its own, told only by the direction that it faces.
  static gp_Trsf planeOf(const Entity& entity) {
    const gp_XYZ z(entity.number(210), entity.number(220), entity.number(230, 1));
    // A direction without length cannot be made into a gp_Dir; the block then stays in the usual
    // plane.
    if (z.Modulus() < 1e-9) return {};
    constexpr double nearlyUp = 1 / 64.;
    const gp_Dir up(z);
    // Close to the z axis a product with it would nearly vanish, so y is taken instead. Facing (0,
    // 0, 1) gives the x axis (1, 0, 0) and changes nothing; facing (1, 0, 0) gives (0, 1, 0).
    const bool isUp = std::abs(up.X()) < nearlyUp && std::abs(up.Y()) < nearlyUp;
    gp_Trsf turn;
    turn.SetTransformation(gp_Ax3(gp::Origin(), up, (isUp ? gp::DY() : gp::DZ()).Crossed(up)),
                           gp_Ax3());
    return turn;
  }

  const foreign::dxf::File& file_;
  const double unit_;
  // By layer, the faces of the body not yet closed. They are shared by all blocks.
  std::map<std::string, Facets> loose_;
  Model model_;
  long entities_ = 0;
  /// The first corner. Faces are made around it: far off, as in the grid of a country, their edges
  /// would not meet.
  std::optional<gp_XYZ> start_;
};

}  // namespace

Outcome<Model> readDxf(const std::filesystem::path& path, Unit unit) {
  const auto bytes = readFile(path, largestFile);
  if (!bytes) return bytes.result();
  const auto file = foreign::dxf::File::read(*bytes);
  const double stored = foreign::dxf::unitOf(file) / unitsPerMillimetre;
  // Millimetres to one unit of the file. A choice other than asStored overrides what the file
  // says.
  const double millimetres = unit == Unit::asStored ? stored : unit == Unit::inches ? 25.4 : 1;
  Model model = Reader(file, millimetres).read();
  // A file that yields no part is a failure, and the message tells a file without faces from one
  // that is not whole.
  if (!model.empty()) return model;
  return Result::failure(filled(loadString(file.isWhole ? "model.no-faces" : "model.damaged"),
                                {path.filename().string()}));
}

}  // namespace import3d
