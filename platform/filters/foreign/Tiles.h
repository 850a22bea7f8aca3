// Fills that repeat a small drawing, as the drawings that they are.
#pragma once

#include <functional>
#include <variant>
#include <vector>

#include "filters/foreign/Recording.h"
#include "geometry/Segment.h"

namespace foreign {

/// The tiles that an area needs: `draw` is called for each with the way from it to the page. The
/// first tile is the box from (0, 0) to its size. False, and nothing drawn, where there would be
/// too many.
bool forEachTile(const geometry::Box& area, RealPoint size, const Matrix& toPage,
                 const std::function<void(const Matrix& tileToPage)>& draw);

/// Of a line along the edge of a tile, only the half within it is seen.
class EdgeLines : public Passing {
 public:
  /// On the page.
  EdgeLines(Port& to, RealPoint corner, RealPoint across, RealPoint up)
      : Passing(to), toPage_{across.x, up.x, corner.x, across.y, up.y, corner.y} {}

  void shape(const Shape& shape) override;

 private:
  /// From the square between (0, 0) and (1, 1).
  Matrix toPage_;
};

/// Whether a box fills a tile as a whole; `toTile` leads to the square between (0, 0) and (1, 1).
bool fillsTile(const geometry::Path& path, const Matrix& toTile);

/// Finds the colour that fills a tile as a whole. Painted behind all of them at once, it keeps
/// hairs of what lies below from showing between them.
class TileGround : public Port {
 public:
  /// On the page.
  TileGround(RealPoint corner, RealPoint across, RealPoint up)
      : toTile_(Matrix{across.x, up.x, corner.x, across.y, up.y, corner.y}.inverted()) {}

  void beginGroup(const Group& group) override;
  void endGroup() override { areWhole_.pop_back(); }
  void shape(const Shape& shape) override;
  void picture(const Picture&) override {}
  void text(const Text&) override {}

  /// None for tiles that let something through.
  const colour::Colour& colour() const { return colour_; }

 private:
  /// To the square between (0, 0) and (1, 1).
  Matrix toTile_;
  /// Of the groups around what is drawn: whether all that fills the tile within them is seen.
  std::vector<bool> areWhole_{true};
  colour::Colour colour_;
};

/// The lines of a tile, as a hatch that runs on over all tiles: for areas that need too many.
class TileLines : public Port {
 public:
  /// The ways on the page from a tile to the next ones.
  TileLines(RealPoint across, RealPoint up) : across_(across), up_(up) {}

  void shape(const Shape& shape) override;
  void picture(const Picture&) override { isHatch_ = false; }
  void text(const Text&) override { isHatch_ = false; }

  /// No paint where the tile holds anything but straight lines, and a colour behind them.
  Paint paint(double opacity) const;

 private:
  struct Stroke {
    /// They run on until the same place of another tile.
    HatchLines lines;
    double length = 0;
    double period = 0;
  };
  void add(RealPoint from, RealPoint to, const Line& line);
  bool lieOnEachOther(const Stroke& a, const Stroke& b) const;

  RealPoint across_;
  RealPoint up_;
  colour::Colour behind_;
  std::vector<Stroke> strokes_;
  bool isHatch_ = true;
};

/// What a tile holds, for areas that need too many tiles to draw each for itself.
class TileParts : public Port {
 public:
  using Part = std::variant<Shape, Picture>;

  /// On the page.
  TileParts(RealPoint corner, RealPoint across, RealPoint up)
      : across_(across),
        up_(up),
        toTile_(Matrix{across.x, up.x, corner.x, across.y, up.y, corner.y}.inverted()) {}

  void beginGroup(const Group& group) override;
  void shape(const Shape& shape) override;
  void endGroup() override { opacities_.pop_back(); }
  void picture(const Picture& picture) override;
  void text(const Text&) override { isPlain_ = false; }

  /// One shape for each row of tiles, and one picture for all; tints where tiles are too fine to be
  /// seen. Nothing for tiles that hold anything else. What it takes comes out of `room`.
  std::vector<Part> over(const geometry::Box& area, double& room) const;

  /// So many points may all areas of a file get, or ten times as many pixels.
  static constexpr double roomOfFile = 5'000'000;

 private:
  /// Tiles are counted from the first one.
  void addRows(const Shape& shape, const geometry::Box& tiles, std::vector<Part>& all) const;
  void addTints(const Shape& shape, const geometry::Box& area, std::vector<Part>& all) const;
  bool addMosaic(const Picture& picture, const geometry::Box& tiles, double& room,
                 std::vector<Part>& all) const;

  RealPoint across_;
  RealPoint up_;
  /// To the square between (0, 0) and (1, 1).
  Matrix toTile_;
  std::vector<Part> parts_;
  /// Of the groups around what is drawn, each with those around it.
  std::vector<double> opacities_{1};
  bool isPlain_ = true;
};

}  // namespace foreign
