// Operations that move and reshape objects as a whole.
//
// Reference points are those of the box around all the objects: 1 top right, 2 top middle, 3 top
// left, 4 middle left, 5 bottom left, 6 bottom middle, 7 bottom right, 8 middle right, 9 its
// centre.
//
// In a drawing plane objects are changed as if it were seen flat. Reference points are those of
// their box there.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/MeasuringGround.h"
#include "document/Operation.h"

namespace document {

constexpr int upperLeftOfBox = 3, lowerLeftOfBox = 5, centreOfBox = 9;

Point referencePoint(const Rect& box, int number);

/// The plane on which the user moves things so far with keys, fields and commands: that in use
/// holds all ways but those along an axis, which may lead out of it. None where that isn't known.
std::optional<Matrix> planeOfMove(const Version& version, Point way);

}  // namespace document

struct IDrawMoveData {
  static constexpr IID iid = "{FB1BC641-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::move,
                                                       document::Operation::moveTo};
  Point offset{};
  bool leavesOriginals = false;
  document::Nodes copies{};
  /// The slanting one on which the user moves them.
  std::optional<Matrix> plane{};
  /// The point of their box for which a place was told.
  int referencePoint = document::centreOfBox;
};

struct IDrawStretchData {
  static constexpr IID iid = "{FB1BC642-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::stretch,
                                                       document::Operation::stretchTo};
  /// -1 mirrors.
  double x = 1;
  double y = 1;
  int referencePoint = document::centreOfBox;
  /// Paragraph text becomes larger or smaller itself, not only its frame.
  bool stretchesText = false;
  bool leavesOriginals = false;
  document::Nodes copies{};
  document::MeasuringGround ground{};
  /// Given back. Done again, it asks the other objects for their ground if the first ones were
  /// asked.
  bool wasDone = false;
};

struct IDrawRotateData {
  static constexpr IID iid = "{FB1BC643-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::rotate};
  /// On the page.
  Point centre{};
  /// Counter-clockwise.
  Angle angle = 0;
  bool leavesOriginals = false;
  document::Nodes copies{};
  document::MeasuringGround ground{};
  /// Given back, as with a stretch.
  bool wasDone = false;
  /// Given back: the centre was that of the objects.
  bool isAboutMiddle = false;
  /// How they are to lie then, where the user has said that and not how far to turn them.
  std::optional<Angle> wanted{};
};

struct IDrawSkewData {
  static constexpr IID iid = "{FB1BC644-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::skew};
  Angle x = 0;
  Angle y = 0;
  int referencePoint = document::centreOfBox;
  bool leavesOriginals = false;
  document::Nodes copies{};
  document::MeasuringGround ground{};
  /// Given back, as with a stretch.
  bool wasDone = false;
};

struct IDrawMatrixData {
  static constexpr IID iid = "{FB1BC645-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::transform};
  Matrix matrix{};
  /// It comes on top of the objects' own transformation; else it takes that one's place.
  bool isRelative = true;
  bool leavesOriginals = false;
  document::Nodes copies{};
};

/// The figure of a dimension, too, as far as that lets it.
Result LogDistortMove(const document::Subject& objects, Point offset, bool leavesOriginals = false);
/// For who knows more about the plane on which they are moved than `planeOfMove`.
Result LogDistortMove(const document::Subject& objects, Point offset, bool leavesOriginals,
                      std::optional<Matrix> plane);
/// The same, told by the place where the objects come to lie.
Result LogDistortMoveAbsolute(const document::Subject& objects, Point offset,
                              bool leavesOriginals = false,
                              int referencePoint = document::centreOfBox);
Result LogDistortStretch(const document::Subject& objects, double x, double y,
                         int referencePoint = document::centreOfBox, bool leavesOriginals = false);
/// The same, told by the size that the objects come to have.
Result LogDistortStretchAbsolute(const document::Subject& objects, double x, double y,
                                 int referencePoint = document::centreOfBox,
                                 bool leavesOriginals = false,
                                 const document::MeasuringGround& ground = {});
Result LogDistortRotate(const document::Subject& objects, Angle angle, Point centre,
                        bool leavesOriginals = false);
Result LogDistortSkew(const document::Subject& objects, Angle x, Angle y,
                      int referencePoint = document::centreOfBox, bool leavesOriginals = false);

/// The same three on the ground of the objects, or on a drawing plane.
Result LogDistortProjectedStretch(const document::Subject& objects,
                                  const document::MeasuringGround& ground, double x, double y,
                                  int referencePoint = document::centreOfBox,
                                  bool leavesOriginals = false);
Result LogDistortProjectedRotate(const document::Subject& objects,
                                 const document::MeasuringGround& ground, Angle angle, Point centre,
                                 bool leavesOriginals = false, std::optional<Angle> wanted = {});
Result LogDistortProjectedSkew(const document::Subject& objects,
                               const document::MeasuringGround& ground, Angle x, Angle y,
                               int referencePoint = document::centreOfBox,
                               bool leavesOriginals = false);
/// The box around the outlines of objects as they lie in the plane, seen flat.
Rect boxOnPlane(const document::Subject& objects, const CDrawingPlane& plane);

Result LogDistortMatrix(const document::Subject& objects, const Matrix& matrix,
                        bool isRelative = true);
/// Takes back all turns, stretches and skews; the objects stay at their places.
Result LogDistortResetTransfo(const document::Subject& objects);

namespace document {
struct Work;
}
namespace document::operations {

/// Changes an object where it lies. Labels beside it come along upright.
void changeOnGround(Draft& draft, NodeId id, const MeasuringGround& ground, const Matrix& flat);
/// Tells the draft where objects are changed next, if their bodies go on standing there.
void workOn(Work& work, const std::vector<NodeId>& nodes, const MeasuringGround& ground);
/// Turns or mirrors several. What stands on a body that was pulled up stays there.
void changeTogether(Draft& draft, const std::vector<NodeId>& nodes, const MeasuringGround& ground,
                    const Matrix& flat);

Result move(Work& work, IDrawMoveData& data);
Result stretch(Work& work, IDrawStretchData& data);
Result rotate(Work& work, IDrawRotateData& data);
Result skew(Work& work, IDrawSkewData& data);
Result applyMatrix(Work& work, IDrawMatrixData& data);
Result clearTransformations(Work& work);

}  // namespace document::operations
