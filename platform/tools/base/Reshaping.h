// What pulling at a handle of the box does to the selected objects.
#pragma once

#include <optional>

#include "base/Result.h"
#include "tools/base/DragTool.h"
#include "tools/base/HandleBox.h"

class CZozivorDoc;

namespace tools {

class Reshaping {
 public:
  Reshaping(const HandleBox& box, Handle handle, const Pointer& from, const Pointer& to);

  /// What it looks like.
  const Matrix& matrix() const { return matrix_; }
  /// How far things are turned or skewed; nothing when they are stretched.
  std::optional<double> degrees() const {
    return kind_ == Kind::stretch ? std::nullopt
                                  : std::optional(toDegrees(across_ ? across_ : up_));
  }
  /// Changes the selected objects, or copies of them, as one undoable step.
  Result log(CZozivorDoc& document, bool leavesOriginals) const;

 private:
  enum class Kind { stretch, turn, skew };

  void stretch(const HandleBox& box, Handle handle, const Pointer& to);
  void turn(const HandleBox& box, const Pointer& from, const Pointer& to);
  void skew(const HandleBox& box, Handle handle, const Pointer& from, const Pointer& to);

  Kind kind_ = Kind::stretch;
  Matrix matrix_;
  RealPoint factors_{1, 1};
  Point centre_;
  Angle across_ = 0;
  Angle up_ = 0;
  int reference_ = 0;
};

}  // namespace tools
