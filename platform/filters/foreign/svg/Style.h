// How an element of an SVG file looks: its attributes, its style and the file's style sheets.
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "filters/foreign/Port.h"
#include "filters/foreign/svg/Selector.h"
#include "filters/foreign/svg/Tree.h"

namespace foreign::svg {

/// A colour, or the name of a gradient or a pattern with a colour in case that it is missing.
struct PaintSource {
  colour::Colour colour;
  std::string_view reference;
  /// Which the colour has of itself.
  double opacity = 1;
};

struct Style {
  // These hold for everything inside an element.
  PaintSource fill{colour::Colour::rgb(0, 0, 0), {}};
  PaintSource stroke;
  /// Within a marker: those of the shape that it sits on.
  PaintSource contextFill;
  PaintSource contextStroke;
  bool isStrokeBehind = false;
  colour::Colour current = colour::Colour::rgb(0, 0, 0);
  double fillOpacity = 1;
  double strokeOpacity = 1;
  geometry::FillRule fillRule = geometry::FillRule::nonZero;
  geometry::FillRule clipRule = geometry::FillRule::nonZero;
  double strokeWidth = 1;
  geometry::Cap cap = geometry::Cap::flat;
  geometry::Join join = geometry::Join::mitred;
  double mitreLimit = 4;
  std::vector<double> dashes;
  double dashOffset = 0;
  /// As they are written, the best first.
  std::string_view families = "sans-serif";
  double fontSize = 16;
  fonts::Style font;
  Text::Anchor anchor = Text::Anchor::start;
  /// Then lines begin at their right end.
  bool runsLeft = false;
  bool keepsBlanks = false;
  /// Whatever the file writes.
  enum class Case { asWritten, capital, small } letterCase = Case::asWritten;
  // Of words that a web page lays on the drawing.
  Text::Anchor alignment = Text::Anchor::start;
  bool breaksLines = true;
  /// Lines of text run down.
  bool isVertical = false;
  bool isUnderlined = false;
  bool isStruckOut = false;
  /// Of words: where a click on them leads.
  std::string_view address;
  double letterSpace = 0;
  double wordSpace = 0;
  /// From line to line where lines are broken, in parts of the type size.
  double lineHeight = 1.25;
  /// How far the letters lie above their place; and below it, in parts of the type size.
  double rise = 0;
  double drop = 0;
  bool isVisible = true;
  /// The pixels of enlarged pictures are seen.
  bool hasSharpPictures = false;
  std::string_view startMarker;
  std::string_view middleMarker;
  std::string_view endMarker;

  // These hold for the element itself.
  double opacity = 1;
  bool isShown = true;
  bool scalesStroke = true;
  /// As it is written.
  std::string_view transform;
  /// About which it turns, as it is written; empty for the zero point.
  std::string_view origin;
  /// The origin is told in parts of the element's own box.
  bool isOriginInBox = false;
  /// What lies outside of its area is seen, too.
  bool overflows = false;
  std::string_view clip;
  std::string_view mask;
  std::string_view filter;
  fills::MergeMode mergeMode = fills::MergeMode::normal;
  PaintSource stopColour{colour::Colour::rgb(0, 0, 0), {}};
  double stopOpacity = 1;
  PaintSource background;
  /// Names and values of sizes and places, the last of each holds; attributes yield to them.
  std::vector<std::pair<std::string_view, std::string_view>> ofShape;
};

/// The name in url(#name); empty for anything else.
std::string_view referenceIn(std::string_view value);

/// What an element says of itself; empty for nothing.
std::string_view declared(const Element& element, std::string_view property);

class StyleSheet {
 public:
  /// `diagonal` is what widths are told in parts of.
  StyleSheet(const Tree& tree, double diagonal);

  Style styleOf(const Element& element, const Style& parent) const;

 private:
  using Declaration = std::pair<std::string_view, std::string_view>;
  struct Rule {
    Selector selector;
    std::vector<Declaration> declarations;
    /// It also counts more than what elements say themselves.
    bool isImportant = false;
  };

  void add(std::string_view sheet, int depth = 0);
  void keepNamed(const Declaration& declaration);
  /// What a value means that is told by a name, or that differs for dark screens.
  std::string_view meaningOf(std::string_view value, int depth = 0) const;
  /// Where names stand within it, such as rgb(var(--red), 0, 0).
  std::string_view withMeanings(std::string_view value, int depth) const;
  /// The weakest first.
  std::vector<const Rule*> rulesFor(const Element& element) const;
  void set(Style& style, const Style& parent, std::string_view property,
           std::string_view value) const;
  void setFont(Style& style, const Style& parent, std::string_view value) const;

  double diagonal_;
  /// The texts of the sheets without their comments.
  std::deque<std::string> sheets_;
  std::vector<Rule> rules_;
  /// By names that begin with two dashes.
  std::unordered_map<std::string_view, std::string_view> values_;
  /// Of values that have been asked for.
  mutable std::unordered_map<std::string_view, std::string> meanings_;
  /// By the id, first class or tag that an element must have.
  std::unordered_multimap<std::string_view, std::size_t> places_;
};

}  // namespace foreign::svg
