/*
 * Plays the page once more into a port that records what lies below a magnifying lens, moved and
 * enlarged, in a display list. `seenThrough` works out the matrix from the page to the lens, and
 * `Below` applies it to the groups, paths, images and texts that it lets through. A depth counts
 * the objects that are left out, and a flag that stays cleared once it is cleared makes the whole
 * result nothing.
 */
#include "filters/exchange/ThroughLens.h"

#include <algorithm>

#include "fills/Relaying.h"
#include "raster/Image.h"

namespace filters {
namespace {

using document::Node;

/// Fills that lie over their object grow with it; tiles and hatches don't.
bool growsWithObject(const fills::FillPtr& fill) {
  using fills::FillKind;
  constexpr FillKind all[] = {FillKind::none, FillKind::uniform, FillKind::fountain,
                              FillKind::mesh};
  return !fill || std::ranges::count(all, fill->kind()) > 0;
}

class Below : public display::Port {
 public:
  Below(const document::Version& version, const Node& lens, const Matrix& through, bool isOpaque)
      : version_(version),
        lens_(lens.id),
        seen_(through.inverted().mapBox(version.box(lens))),
        through_(through),
        isOpaque_(isOpaque) {}

  void beginObject(const Node& object) override {
    // Never reset, so the lens and what begins after it are left out. A group that holds the lens
    // has begun before and goes on.
    isInFront_ = isInFront_ || object.id == lens_;
    const Rect box = version_.paintedBox(object).intersected(seen_);
    // Within an object that is left out, those inside count too, so that each `endObject` takes
    // back its own step: two nested ones go 1, 2, 1, 0.
    if (leftOut_ > 0 || isInFront_ || box.isEmpty()) ++leftOut_;
  }
  void endObject() override {
    if (leftOut_ > 0) --leftOut_;
  }
  void beginGroup(const display::DrawnGroup& group) override {
    if (leftOut_ > 0) return;
    canBeDrawn = canBeDrawn && !(isOpaque_ && group.transparency);
    display::DrawnGroup larger = group;
    larger.clipMatrix = then(group.clipMatrix, through_);
    larger.box = through_.mapBox(group.box);
    larger.frame.toPage = then(group.frame.toPage, through_);
    list.beginGroup(larger);
  }
  void endGroup() override {
    if (leftOut_ == 0) list.endGroup();
  }
  void path(const display::DrawnPath& path) override {
    if (leftOut_ > 0) return;
    look(path.fill);
    display::DrawnPath larger = path;
    larger.matrix = then(path.matrix, through_);
    larger.outline = enlarged(path.outline);
    list.path(larger);
  }
  void image(const display::DrawnImage& image) override {
    if (leftOut_ > 0) return;
    canBeDrawn = canBeDrawn && !(isOpaque_ && image.image->alpha());
    display::DrawnImage larger = image;
    larger.matrix = then(image.matrix, through_);
    list.image(larger);
  }
  void text(const display::DrawnText& text) override {
    if (leftOut_ > 0) return;
    look(text.fill);
    for (const text::PlacedGlyph& glyph : text.glyphs) {
      if (!glyph.format) continue;
      look(glyph.format->fill);
      // Only the outline of the whole text is enlarged below; one in the format of a glyph would
      // keep its width.
      canBeDrawn = canBeDrawn && !glyph.format->outline;
    }
    display::DrawnText larger = text;
    larger.matrix = then(text.matrix, through_);
    larger.outline = enlarged(text.outline);
    list.text(larger);
  }
  void lens(const display::DrawnLens&) override { canBeDrawn = canBeDrawn && leftOut_ > 0; }

  display::DisplayList list;
  bool canBeDrawn = true;

 private:
  void look(const fills::FillPtr& fill) { canBeDrawn = canBeDrawn && growsWithObject(fill); }

  fills::OutlinePtr enlarged(const fills::OutlinePtr& outline) const {
    if (!outline || outline->isNone() || outline->scalesWithObject) return outline;
    // Others may share the outline, so a copy is enlarged. One that scales with its object grows
    // by the matrix already.
    auto larger = std::make_shared<fills::Outline>(*outline);
    fills::enlarge(*larger, through_.meanScale());
    return larger;
  }

  const document::Version& version_;
  const document::NodeId lens_;
  /// What of the page the lens shows.
  const Rect seen_;
  const Matrix through_;
  const bool isOpaque_;
  bool isInFront_ = false;
  /// How many objects around are left out.
  int leftOut_ = 0;
};

}  // namespace

std::optional<display::DisplayList> seenThrough(const document::Version& version,
                                                const display::Extract& extract, const Node& object,
                                                const fills::Lens& lens, bool isOpaque) {
  const Node* const page = version.pageOf(object);
  if (lens.kind != fills::LensKind::magnify || !page) return std::nullopt;
  const RealPoint centre = version.box(object).centre();
  const RealPoint seen = lens.viewPoint ? RealPoint(*lens.viewPoint) : centre;
  // `Below` inverts the matrix, so a rate of 0 must not reach it.
  const double factor = std::clamp(lens.rate, 0.1, 100.0);
  // What the lens looks at is first moved to its centre, then all is scaled about that. With the
  // centre at (100, 100), the view point at (40, 100) and a factor of 2, the point (50, 100) goes
  // to (110, 100) and on to (120, 100).
  Below below(version, object,
              then(Matrix::translation(centre.x - seen.x, centre.y - seen.y),
                   Matrix::scaling(factor, factor, centre)),
              isOpaque);
  display::Extract same = extract;
  same.pages = {page->id};
  // The lens shows the page as a whole, even when only some of its objects are asked for.
  same.hiddenLayers.clear();
  same.only.clear();
  display::play(version, same, below);
  return below.canBeDrawn ? std::optional(std::move(below.list)) : std::nullopt;
}

}  // namespace filters
