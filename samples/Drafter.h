// What the samples and templates are drawn with. Lengths are millimetres.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string_view>

#include "document/Draft.h"
#include "document/preferences/WPrefsDoc.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "geometry/Path.h"
#include "styles/WStyle.h"
#include "text/Story.h"

namespace samples {

// Widths of lines.
constexpr double contour = 0.70;
constexpr double usual = 0.50;
constexpr double edge = 0.35;
constexpr double thin = 0.18;

/// Black as such shows on the dark screens of other programs, too.
constexpr std::uint32_t ink = 0;
constexpr std::uint32_t faintInk = 0x68707a;

colour::Colour rgb(std::uint32_t hex);
fills::FillPtr plain(std::uint32_t hex);
geometry::Path line(RealPoint from, RealPoint to);

struct Lettering {
  double size = 3.6;  // of capitals
  bool isBold = false;
  text::Alignment alignment = text::Alignment::centre;
  std::uint32_t colour = ink;
  /// The name of a style that looks so, which the text follows.
  const char* style = nullptr;
};

class Drafter {
 public:
  /// Rulers begin at the lower left corner of the page.
  Drafter(double width, double height, WPrefsDoc preferences = {});

  double width() const { return width_; }
  double height() const { return height_; }
  document::Draft& draft() { return draft_; }
  /// A place on the page, from its upper left corner, as the drawing's coordinates.
  RealPoint onPage(double x, double y) const;

  /// What is drawn next has numbers from here on.
  void numberFrom(document::NodeId first) { drawing_.lastId = first; }
  /// Goes on with a new layer in front of those before.
  void layer(const char* name, std::uint32_t colour, document::NodeFlags flags = {});
  /// What the user draws on the layer follows a style of lines.
  void layerStyle(const std::string& style);
  /// Goes on with the layer that the drawing has begun with, and on which the user will draw.
  void firstLayer(const char* name);
  /// A style for texts of that kind, unless there is one.
  void textStyle(styles::Kind kind, const Lettering& look);
  /// Whatever `draw` adds becomes a group.
  document::NodeId group(const std::string& name, const std::function<void()>& draw);
  /// Where the next object goes.
  document::Spot front() const { return document::Spot::frontOf(parent_); }

  fills::OutlinePtr pen(double width);
  void add(geometry::Path path, fills::FillPtr fill, fills::OutlinePtr outline);
  void rule(double x0, double y0, double x1, double y1, double width = thin);
  void box(double left, double top, double right, double bottom, double width);
  /// Text around a place, or beginning there.
  void letter(double x, double y, std::string_view text, const Lettering& look = {});

  document::Drawing finish();

 private:
  double width_;
  double height_;
  document::Drawing drawing_;
  document::Draft draft_{drawing_.version, drawing_.lastId};
  document::NodeId parent_ = document::noNode;
  std::map<double, fills::OutlinePtr> pens_;
};

}  // namespace samples
