// Handles and edges of a text, dragged.

#include <algorithm>
#include <cmath>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/text/TextMarks.h"
#include "application/text/TextPreferences.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "geometry/Shapes.h"
#include "tools/base/RubberBand.h"
#include "tools/text/TextDrag.h"

namespace tools {

namespace {

using document::Node;
using text::Spread;

// Least factor by which stretching and spacing scale. It keeps them off zero, which would leave
// text without a size and a matrix that cannot be inverted.
constexpr double leastFactor = 0.01;
/// Of longer texts only the box follows the pointer.
constexpr int mostOutlined = 300;

// Shows what a drag would do as an outline and leaves the document alone until drop(). Subclasses
// supply both outline() and drop(), measured from the same start and the same copy of the node, so
// that what is shown is also what is made.
class OutlinedDrag : public TextDrag {
 public:
  // The frame must exist in the document's current version, since what find() returns is
  // dereferenced at once.
  OutlinedDrag(CZozivorView& view, WNodeHandle frame, Point from)
      : view_(view),
        frame_(frame),
        node_(*view.GetDocument()->version().find(frame.GetStaticID())),
        from_(from) {}
  // The manager was handed this very band in move(), so it has to let go of it before the member
  // is destroyed.
  ~OutlinedDrag() override { view_.GetTransientObjectMgr().RemoveObject(band_); }

  bool move(const Pointer& to) final {
    band_.show(outline(to));
    view_.GetTransientObjectMgr().AddObject(band_);
    return true;
  }

 protected:
  /// On the page.
  virtual geometry::Path outline(const Pointer& to) const = 0;

  RealPoint way(const Pointer& to) const { return RealPoint(to.place) - RealPoint(from_); }
  bool hasFrame() const { return frameOf(node_).kind == text::Frame::Kind::box; }

  /// The text's box, with its letters if they go along, after a change in its own coordinates.
  geometry::Path changed(const Matrix& own, bool withLetters) const {
    geometry::Path path = geometry::rectangle(boxOfText(node_));
    if (withLetters) path.append(lettersOf(*node_.details->layout, node_.details->frame));
    // The change comes first and the way to the page second; the other way round, a turned text
    // would be stretched along the axes of the page instead of its own.
    path.transform(then(own, node_.transformation));
    return path;
  }

  /// Makes a step of what `change` does to the frame or its text.
  template <class Change>
  Result edit(Change&& change) const {
    // The text may have gone since the drag began; then there is no step.
    if (!textOf(frame_)) return {};
    return LogTextEdit(
        frame_, [&](TEXT&, document::Draft& draft) { return change(draft, frame_.GetStaticID()); });
  }

  CZozivorView& view_;
  const WNodeHandle frame_;
  /// As it was when the drag began.
  const Node node_;

 private:
  Point from_;
  RubberBand band_;
};

class EdgeDrag : public OutlinedDrag {
 public:
  EdgeDrag(CZozivorView& view, WNodeHandle frame, document::TextEdge edge, Point from)
      : OutlinedDrag(view, frame, from), edge_(edge) {}

  Result drop(const Pointer& to) override {
    // Uses the same rounded way as outline(), so the edge lands where the band showed it.
    return edit([&](document::Draft& draft, document::NodeId text) {
      return dragTextEdge(draft, text, edge_, rounded(way(to)));
    });
  }

 private:
  geometry::Path outline(const Pointer& to) const override {
    return document::draggedFrame(frame_, edge_, rounded(way(to)));
  }

  document::TextEdge edge_;
};

class MoveDrag : public OutlinedDrag {
 public:
  using OutlinedDrag::OutlinedDrag;

  Result drop(const Pointer& to) override {
    return LogDistortMove({*view_.GetDocument(), {frame_}}, offset(to));
  }

 private:
  Point offset(const Pointer& to) const {
    // When held to an axis, the way is turned into the coordinates of the plane, loses its smaller
    // part and is turned back: (30, -8) becomes (30, 0) there.
    if (!to.constrains()) return rounded(way(to));
    // Along an axis of the plane that is drawn on.
    RealPoint by = to.plane.inverted().mapVector(way(to));
    (std::abs(by.x) > std::abs(by.y) ? by.y : by.x) = 0;
    return rounded(to.plane.mapVector(by));
  }
  geometry::Path outline(const Pointer& to) const override {
    geometry::Path path = changed({}, true);
    // The offset is measured on the page, so it is applied after changed() has brought the path
    // there.
    path.transform(Matrix::translation(offset(to).x, offset(to).y));
    return path;
  }
};

/// Some edges of the box follow the pointer.
class SizeDrag : public OutlinedDrag {
 public:
  SizeDrag(CZozivorView& view, const TextHandle& handle, Point from)
      : OutlinedDrag(view, handle.frame, from), side_(handle.side), box_(boxOfText(node_)) {}

 protected:
  /// From the middle of the box to the edges that follow.
  RealPoint arm() const {
    // A zero in side_ gives a zero arm, by which factors() knows to leave that axis alone. With a
    // box 200 wide and side_.x at 1, the arm is 100 long.
    return {side_.x * double(box_.width()) / 2, side_.y * double(box_.height()) / 2};
  }
  // The point that scaling leaves in its place: the middle, or the edge or corner opposite the
  // dragged one, an arm's length to the other side.
  RealPoint anchor(bool isMiddle) const { return isMiddle ? box_.centre() : box_.centre() - arm(); }
  RealPoint factors(const Pointer& to, bool fromMiddle) const {
    // The dragged edge is one arm away from a fixed middle but two from a fixed opposite edge.
    // With an arm of 100, a way of 50 gives 1 + 50 / 200 = 1.25, or 1.5 from the middle.
    const RealPoint before = arm() * (fromMiddle ? 1 : 2);
    // Measured along the text's own sides, so that a turned text follows the pointer too.
    const RealPoint by = node_.transformation.inverted().mapVector(way(to));
    // The test for zero also covers a box without width or height, which would otherwise be
    // divided by.
    return {before.x != 0 ? 1 + by.x / before.x : 1, before.y != 0 ? 1 + by.y / before.y : 1};
  }

  const RealPoint side_;
  const Rect box_;
};

/// The keys mean what they do at the handles of the pick tool: one keeps the middle in its place,
/// the other the size to whole multiples. A frame's letters stay as they are unless Alt is held.
class StretchDrag : public SizeDrag {
 public:
  using SizeDrag::SizeDrag;

  Result drop(const Pointer& to) override {
    const Matrix own = scaling(to);
    if (own.isIdentity()) return {};
    if (!withLetters(to))
      return edit([&](document::Draft& draft, document::NodeId text) {
        return stretchFrame(draft, text, own);
      });
    const Matrix& toPage = node_.transformation;
    // The scaling is meant in the text's coordinates but the distortion works on the page, so it
    // goes from page to text, scales, and goes back.
    return LogDistortMatrix({*view_.GetDocument(), {frame_}},
                            then(then(toPage.inverted(), own), toPage));
  }

 private:
  bool withLetters(const Pointer& to) const { return !hasFrame() || to.alt; }

  Matrix scaling(const Pointer& to) const {
    // With letters a negative factor mirrors the text, so the sign is kept: -2.3 becomes -2 in
    // whole multiples. A frame alone is not mirrored: -2.3 is raised to 0 first and ends at 0.01,
    // or at 1 in whole multiples.
    const auto kept = [&](double factor) {
      if (!withLetters(to)) factor = std::max(factor, 0.0);
      const double size = std::abs(factor);
      return std::copysign(
          to.constrains() ? std::max(1.0, std::round(size)) : std::max(size, leastFactor), factor);
    };
    const RealPoint wanted = factors(to, to.centres());
    RealPoint by{kept(wanted.x), kept(wanted.y)};
    if (side_.x != 0 && side_.y != 0) {
      // At a corner both axes take the smaller size and keep their own signs, so the proportions
      // hold: 1.5 and -1.2 become 1.2 and -1.2.
      const double both = std::min(std::abs(by.x), std::abs(by.y));
      by = {std::copysign(both, by.x), std::copysign(both, by.y)};
    }
    return Matrix::scaling(by.x, by.y, anchor(to.centres()));
  }
  geometry::Path outline(const Pointer& to) const override {
    return changed(scaling(to), withLetters(to));
  }
};

/// A frame's story with its lines or letters apart, only in the paragraphs that it shows.
std::shared_ptr<const text::Story> spreadIn(const Node& frame, Spread what, double factor) {
  std::shared_ptr<const text::Story> changed = frame.details->story;
  // The whole story is spread here, but only the spacing of the shown paragraphs is copied from
  // it. The loop relies on both stories having the same paragraphs at the same positions.
  const std::shared_ptr<const text::Story> whole = text::spread(*changed, what, factor).story;
  const text::Range shown = rangeOfFrame(frame);
  for (int i = changed->place(shown.begin).paragraph; i < whole->paragraphCount(); ++i) {
    const int start = whole->position({i, 0});
    // The second test lets the first paragraph through even if the frame shows nothing, when begin
    // and end are equal.
    if (start >= shown.end && start > shown.begin) break;
    changed = changed
                  ->reformatParagraphs({start, start},
                                       [&](text::ParagraphFormat& format) {
                                         format.spacing = whole->paragraph(i).format->spacing;
                                       })
                  .story;
  }
  return changed;
}

/// Moves lines or letters apart, and lets a frame grow with them.
class SpacingDrag : public SizeDrag {
 public:
  SpacingDrag(CZozivorView& view, const TextHandle& handle, Point from)
      : SizeDrag(view, handle, from), isOfLines_(handle.kind == TextHandle::Kind::lineSpacing) {}

  Result drop(const Pointer& to) override {
    constexpr double leastChange = 0.005;
    // A factor from about 0.995 to 1.005 counts as no change, so that a mere click on the handle
    // makes no step.
    if (std::abs(factor(to) - 1) <= leastChange) return {};
    return edit([&](document::Draft& draft, document::NodeId text) {
      // Frame and story change within one edit and so become a single step.
      if (hasFrame()) stretchFrame(draft, text, scaling(to));
      setStory(draft, text, spreadIn(node_, spread(to), factor(to)));
      return true;
    });
  }

 private:
  Spread spread(const Pointer& to) const {
    if (isOfLines_) {
      // Control is asked first and wins when Shift is held as well.
      return to.control ? Spread::paragraphs
             : to.shift ? Spread::linesAndParagraphs
                        : Spread::lines;
    }
    // Both keys together mean the same as neither.
    if (to.shift == to.control) return Spread::letters;
    return to.shift ? Spread::lettersAndWords : Spread::words;
  }
  double factor(const Pointer& to) const {
    const RealPoint both = factors(to, false);
    // Pulling past the opposite edge would give zero or less, hence the lower limit.
    return std::max(side_.x != 0 ? both.x : both.y, leastFactor);
  }
  Matrix scaling(const Pointer& to) const {
    return Matrix::scaling(side_.x != 0 ? factor(to) : 1, side_.y != 0 ? factor(to) : 1,
                           anchor(false));
  }
  geometry::Path outline(const Pointer& to) const override {
    geometry::Path path = changed(scaling(to), false);
    const text::Layout& layout = *node_.details->layout;
    // Framed or long text shows its box alone. Other text is laid out anew at each move, since new
    // spacing shifts every letter differently and no matrix could show that.
    if (hasFrame() || layout.story()->length() > mostOutlined) return path;
    geometry::Path letters =
        lettersOf(*layout.updated(text::spread(*layout.story(), spread(to), factor(to)).story), 0);
    letters.transform(node_.transformation);
    path.append(letters);
    return path;
  }

  bool isOfLines_;
};

}  // namespace

// Outlines are in the text's own coordinates; the caller still has to bring them to the page. The
// path is empty when the frame shows more than 300 characters or the user's preference turns such
// outlines off.
geometry::Path lettersOf(const text::Layout& layout, int frame) {
  geometry::Path all;
  if (layout.shown(frame).length() > mostOutlined ||
      !textPreferences().GetShowObjectsWhenMoving()) {
    return all;
  }
  for (const text::PlacedGlyph& glyph : layout.contents(frame).glyphs) {
    geometry::Path letter = glyph.face->outline(glyph.glyph).path;
    letter.transform(glyph.matrix);
    all.append(letter);
  }
  return all;
}

// Callers must expect null, which means that this handle cannot be dragged to a new size.
std::unique_ptr<TextDrag> dragOfHandle(CZozivorView& view, const TextHandle& handle, Point from) {
  switch (handle.kind) {
    case TextHandle::Kind::move:
      return std::make_unique<MoveDrag>(view, handle.frame, from);
    case TextHandle::Kind::lineSpacing:
    case TextHandle::Kind::letterSpacing:
      return std::make_unique<SpacingDrag>(view, handle, from);
    default:
      // A frame that another object gives its shape has no size of its own.
      if (handle.links() && frameOfText(handle.frame)->kind != text::Frame::Kind::box) {
        return nullptr;
      }
      return std::make_unique<StretchDrag>(view, handle, from);
  }
}

std::unique_ptr<TextDrag> dragOfEdge(CZozivorView& view, WNodeHandle frame, document::TextEdge edge,
                                     Point from) {
  return std::make_unique<EdgeDrag>(view, frame, edge, from);
}

}  // namespace tools
