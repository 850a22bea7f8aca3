// The operators that draw a page, as they stand in the file.
#pragma once

#include <string>
#include <string_view>

#include "geometry/Path.h"

namespace foreign::pdf {

/// Pages count in hundredths of a millimetre. That keeps every place exact with two digits, and
/// some programs take much finer grids for pages without extent.
constexpr int unitsPerStep = 100;

/// Leads to the page as it stands in the file.
inline Matrix inSteps(const Matrix& toPage) {
  return then(toPage, Matrix::scaling(1.0 / unitsPerStep, 1.0 / unitsPerStep));
}

class Content {
 public:
  const std::string& bytes() const { return bytes_; }

  /// A number and the blank behind it.
  Content& operator<<(double value);
  Content& operator<<(std::int32_t value);
  /// A place in the drawing.
  Content& operator<<(Point p) {
    place(p.x);
    place(p.y);
    return *this;
  }
  Content& operator<<(const Matrix& matrix);
  Content& operator<<(char character) {
    bytes_ += character;
    return *this;
  }
  Content& operator<<(std::string_view operators) {
    bytes_ += operators;
    return *this;
  }

  /// The path without an operator that paints it.
  void path(const geometry::Path& path, const Matrix& matrix);

 private:
  void place(std::int32_t units);

  std::string bytes_;
};

/// With so many digits as make a difference.
std::string numberText(double value);

}  // namespace foreign::pdf
