// Numbers, lengths, colours, transformations and path data as SVG files write them.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "colour/Colour.h"
#include "geometry/Segment.h"

namespace foreign::svg {

/// Takes values from a text one after the other, past blanks and commas.
class Scanner {
 public:
  explicit Scanner(std::string_view text) : rest_(text) {}

  std::string_view rest() const { return rest_; }
  bool atEnd();
  char peek() { return atEnd() ? '\0' : rest_.front(); }
  char take();
  std::optional<double> number();
  /// 0 or 1, which may stand without a blank before the next number.
  std::optional<bool> flag();
  /// Letters and hyphens.
  std::string_view word();

 private:
  std::string_view rest_;
};

/// Up to the first comma that stands in no brackets.
std::string_view firstArgument(std::string_view arguments);

std::vector<double> numbers(std::string_view text);

/// What lengths may be told in parts of.
struct Measures {
  double whole = 0;  ///< of a percentage
  double fontSize = 16;
};
/// In user units; empty for what is no length.
std::optional<double> length(std::string_view text, const Measures& measures);

/// Empty for what is no colour; Colour() for none.
std::optional<colour::Colour> colour(std::string_view text);

/// Of a colour: 1 unless it has a fourth number for that.
double opacityOf(std::string_view colour);

/// From the coordinates inside to those outside. Identity for what cannot be read.
Matrix transformation(std::string_view text);

/// How a view box lies in an area.
Matrix fitted(const geometry::Box& viewBox, const geometry::Box& area,
              std::string_view aspectRatio);
std::optional<geometry::Box> viewBox(std::string_view text);

/// An attribute that tells scripts or screen readers something, and who draws nothing.
bool isForOthers(std::string_view attribute);

/// Up to the first error, as all programs do. Through the matrix.
geometry::Path pathData(std::string_view text, const Matrix& matrix);

/// Draws an ellipse's arc from an end to another.
void appendArc(geometry::Path& path, const Matrix& matrix, RealPoint from, RealPoint radii,
               double rotationDegrees, bool isLarge, bool isClockwise, RealPoint to);

}  // namespace foreign::svg
