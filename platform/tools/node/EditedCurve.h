// The curve whose nodes are being edited: a copy of an object's outline that remembers which nodes
// are chosen, and what lies where.
#pragma once

#include "document/WNodeHandle.h"
#include "document/ZAdadTransDoc.h"
#include "geometry/Path.h"

namespace tools {

class EditedCurve {
 public:
  /// Follows the drawing. Chosen nodes stay so as long as the outline has as many.
  void load(const ZAdadTransDoc& document);

  explicit operator bool() const { return !path_.isEmpty(); }
  WNodeHandle object() const { return object_; }
  /// Effects give the object another form: this is the outline that they are put on.
  bool isBent() const { return isBent_; }
  /// In the object's own coordinates.
  const geometry::Path& path() const { return path_; }
  geometry::Path& path() { return path_; }

  /// What the outline is made from as long as nobody has changed it freely; may be null.
  const std::shared_ptr<const document::Recipe>& recipe() const { return recipe_; }
  /// The same object with another outline.
  EditedCurve with(const geometry::Path& path,
                   std::shared_ptr<const document::Recipe> recipe = {}) const {
    EditedCurve changed = *this;
    changed.path_ = path;
    changed.recipe_ = std::move(recipe);
    return changed;
  }

  const Matrix& toPage() const { return toPage_; }
  Point onPage(std::size_t point) const { return toPage_.map(path_.points[point]); }
  Point fromPage(Point place) const { return toPage_.inverted().map(place); }
  RealPoint vectorFromPage(RealPoint way) const { return toPage_.inverted().mapVector(way); }

  /// Whether a control point is shown: those beside chosen nodes are.
  bool isShown(std::size_t control) const;
  /// The node to which a control point belongs.
  std::size_t nodeOf(std::size_t control) const;

  struct Hit {
    enum class Kind { nothing, node, control, segment };
    Kind kind = Kind::nothing;
    /// Of a segment its last point.
    std::size_t point = 0;
    /// Where on the segment.
    double t = 0;
  };
  Hit hitAt(Point place, double within) const;
  /// The place of the nearest node that is not chosen.
  std::optional<Point> fixedNodeNear(Point place, double within) const;
  /// An open end that was moved alone onto another becomes one with it. The path is the next
  /// outline.
  void joinEnd(geometry::Path& path, std::size_t end, double within) const;

  void chooseIn(const Rect& area);
  void chooseNext(bool backwards);

 private:
  WNodeHandle object_;
  geometry::Path path_;
  std::shared_ptr<const document::Recipe> recipe_;
  Matrix toPage_;
  bool isBent_ = false;
};

}  // namespace tools
