// Operations on the outline of each object by itself.
#pragma once

#include <memory>

#include "com/Guid.h"
#include "document/CDrawingProfile.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "geometry/Path.h"

struct IDrawFilletScallopChamferData {
  static constexpr IID iid = "{A5D54408-FB91-480E-946C-48BCFBB1E68F}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::cutCorners};

  enum class Kind { fillet, scallop, chamfer };

  Kind kind = Kind::fillet;
  /// Lengths on the page: that of fillets and scallops, those of chamfers.
  std::int32_t radius = 0;
  std::int32_t distance1 = 0;
  std::int32_t distance2 = 0;
  /// Only the corners that are chosen for node editing.
  bool isNodeEdit = false;
  /// Cuts may go on along segments that continue those of their corner smoothly.
  bool crossesSmooth = true;
  /// Lengths are those on the planes on which the objects were drawn; this one counts for what
  /// doesn't tell. Without it they are those on the page.
  std::optional<EDrawingPlane> planeInUse{};
};

struct IDrawOutlineToObjectData {
  static constexpr IID iid = "{ACC729D1-E616-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::outlineToObject};

  /// Given back: what was made of each node's outline; null where it had none.
  document::Nodes newObjects;
};

struct IDrawCurveEditData {
  static constexpr IID iid = "{2C1F6E0B-4D3A-4F0E-9B57-6A8D1E9C7F42}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::editCurve};

  std::shared_ptr<const geometry::Path> path;
  /// It is what envelopes and their like bend, and they stay; otherwise it takes the place of what
  /// they have made.
  bool isSource = false;
  /// Something was taken from it: its nodes are others, however many there are.
  bool isCut = false;
  /// The slanting one on which the user moves nodes by hand.
  std::optional<Matrix> plane{};
};

/// Rectangles, ellipses, polygons and texts become plain curves.
Outcome<document::Nodes> LogConvertToCurves(const document::Subject& objects);
/// What is drawn by the outlines becomes objects of their own. They are selected afterwards.
Result LogOutlineToObject(const document::Subject& objects);

/// Lengths are those on the page, or on the planes of the objects: see above. With `isNodeEdit`
/// only corners that are chosen for node editing are cut.
Result LogFillet(const document::Subject& objects, std::int32_t radius, bool isNodeEdit = false,
                 bool crossesSmooth = true, std::optional<EDrawingPlane> planeInUse = {});
Result LogScallop(const document::Subject& objects, std::int32_t radius, bool isNodeEdit = false,
                  bool crossesSmooth = true, std::optional<EDrawingPlane> planeInUse = {});
Result LogChamfer(const document::Subject& objects, std::int32_t distance1, std::int32_t distance2,
                  bool isNodeEdit = false, bool crossesSmooth = true,
                  std::optional<EDrawingPlane> planeInUse = {});

/// Replaces the path of one object, told in its own coordinates. An empty path deletes it.
Result LogCurveEdit(WNodeHandle object, geometry::Path path, bool isSource = false,
                    std::optional<Matrix> plane = {});
/// The same for one from which something was taken.
Result LogCurveCut(WNodeHandle object, geometry::Path path);
Result LogCurveClose(const document::Subject& objects);
Result LogCurveOpenClose(const document::Subject& objects);

namespace document {
struct Work;
}
namespace document::operations {

Result convertToCurves(Work& work);
Result outlineToObject(Work& work, IDrawOutlineToObjectData& data);
Result cutCorners(Work& work, IDrawFilletScallopChamferData& data);
Result editCurve(Work& work, IDrawCurveEditData& data);
Result closeCurves(Work& work);
Result openCurves(Work& work);

}  // namespace document::operations
