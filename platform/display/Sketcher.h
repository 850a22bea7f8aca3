// Makes sketches of what is played into it.
#pragma once

#include <optional>

#include "display/Ink.h"
#include "display/Port.h"
#include "display/Scene.h"
#include "display/Sketch.h"
#include "fills/Placement.h"

namespace display {

class TileStore;

/// How the drawing is sketched.
struct Sketching {
  const Look& look;
  /// From page coordinates to pixels of the drawing.
  Matrix toPixels;
  /// What lies outside need not be there, in pixels.
  PixelRect window;
  /// Pictures of tiles that fills share.
  TileStore& tiles;
  /// Draws outlines in this colour instead of the objects' own looks.
  std::optional<Pixel> wire = {};
  /// Where the object lies when it is smaller than a pixel: then nobody sees its shape.
  std::optional<geometry::Box> dot = {};
  /// A lens that gives all objects thin outlines and plain fills.
  const fills::Lens* wireframe = nullptr;
  /// Letters outside it are left out; null for none.
  const PixelRect* part = nullptr;
  /// Whoever draws the sketch draws also what lies behind a lens, where passContents() is called.
  bool seesThroughLenses = false;
  /// Nothing is made clear.
  bool isWeakenedLater = false;
};

class Sketcher : public Port {
 public:
  explicit Sketcher(const Sketching& how);
  ~Sketcher() override;

  void beginGroup(const DrawnGroup& group) override;
  void endGroup() override;
  void path(const DrawnPath& path) override;
  void image(const DrawnImage& image) override;
  void text(const DrawnText& text) override;
  void lens(const DrawnLens& lens) override;

  /// What comes next lies above the contents of the object.
  void passContents() { below_ = std::uint32_t(steps_.size()); }

  Sketch take();

 private:
  FlatShape flat(const geometry::Path& path, const Matrix& matrix) const;
  FlatShape flat(const geometry::Box& box) const;
  void add(FlatShape shape, geometry::FillRule rule, const Paint& paint, bool overprints);
  void fill(const DrawnPath& path);
  void outline(const DrawnPath& path);
  void hatch(FlatShape shape, geometry::FillRule rule, const fills::Fill& fill,
             const fills::Frame& frame);
  void draw(const geometry::Path& path, const Matrix& matrix, const geometry::Pen& pen,
            const Matrix& penToPixels, Paint paint, bool overprints);
  void wire(const geometry::Path& path, const Matrix& matrix);
  void wireOnce(const std::shared_ptr<const geometry::Path>& path, const Matrix& matrix);
  bool dot(const DrawnPath& path);
  DrawnPath thin(DrawnPath path) const;
  void weaken(const DrawnGroup& group, Step& end) const;
  void simplify(std::size_t begin);
  fills::Frame frameOf(const DrawnPath& path) const;
  Pixel pixelOf(const colour::Colour& colour) const;
  Paint paintOf(const colour::Colour& colour, const fills::Screen& screen) const;
  Paint paintOf(const fills::FillPtr& fill, const fills::Frame& frame) const;
  /// Before a halftone screen breaks them up.
  Paint tintsOf(const fills::FillPtr& fill, const fills::Frame& frame) const;
  int mostBands(const fills::Frame& frame) const;
  Pixel plainColour(const fills::Fill& fill) const;
  bool showsScreens() const { return how_.look.quality == Quality::enhanced; }
  bool showsOverprint() const {
    return how_.look.showsOverprint && how_.look.quality == Quality::enhanced;
  }

  Sketching how_;
  InkOptions ink_;
  /// Of lines that are no hairlines, in pixels.
  double thinnest_ = 1;
  geometry::Box visible_;
  std::vector<Step> steps_;
  std::uint32_t below_ = 0;
  std::uint32_t behindLens_ = 0;
  /// The last one of which the outline was drawn in place of its own look.
  std::shared_ptr<const geometry::Path> wired_;
  /// Those not yet ended, and the steps at which they began.
  std::vector<std::pair<DrawnGroup, std::size_t>> groups_;
};

}  // namespace display
