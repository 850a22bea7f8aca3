// The operators that draw a page, as they stand in the file.
#pragma once

#include <string>
#include <string_view>

#include "geometry/Path.h"

namespace foreign::pdf {

class Content {
 public:
  const std::string& bytes() const { return bytes_; }

  /// A number and the blank behind it.
  Content& operator<<(double value);
  Content& operator<<(std::int32_t value);
  Content& operator<<(Point p) { return *this << p.x << p.y; }
  Content& operator<<(const Matrix& matrix);
  Content& operator<<(std::string_view operators) {
    bytes_ += operators;
    return *this;
  }

  /// The path without an operator that paints it.
  void path(const geometry::Path& path, const Matrix& matrix);

 private:
  std::string bytes_;
};

/// With so many digits as make a difference.
std::string numberText(double value);

}  // namespace foreign::pdf
