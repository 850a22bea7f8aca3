#include "filters/foreign/pdf/Content.h"

#include <charconv>
#include <cmath>

namespace foreign::pdf {

std::string numberText(double value) {
  if (!std::isfinite(value)) value = 0;
  char text[400];
  // Exponents are not allowed. What is far below 1 needs its first digits all the same.
  const int decimals =
      value == 0 ? 0 : std::clamp(8 - static_cast<int>(std::log10(std::abs(value))), 0, 14);
  char* end =
      std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, decimals).ptr;
  if (decimals > 0) {
    while (end[-1] == '0') --end;
    if (end[-1] == '.') --end;
  }
  const std::string_view shortest(text, static_cast<std::size_t>(end - text));
  return std::string(shortest == "-0" ? "0" : shortest);
}

Content& Content::operator<<(double value) {
  bytes_ += numberText(value);
  bytes_ += ' ';
  return *this;
}

Content& Content::operator<<(std::int32_t value) {
  char text[16];
  char* end = std::to_chars(text, text + sizeof text, value).ptr;
  *end++ = ' ';
  bytes_.append(text, end);
  return *this;
}

Content& Content::operator<<(const Matrix& m) {
  return *this << m.a << m.d << m.b << m.e << m.c << m.f;
}

void Content::path(const geometry::Path& path, const Matrix& matrix) {
  const bool isPlain = matrix.isIdentity();
  const auto point = [&](std::size_t i) {
    *this << (isPlain ? path.points[i] : matrix.map(path.points[i]));
  };
  std::size_t start = 0;
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    const geometry::NodeType type = path.types[i];
    const bool closes = type.isClosed() && !type.isStart();
    switch (type.kind()) {
      case geometry::PointKind::start:
        start = i;
        point(i);
        *this << "m\n";
        break;
      case geometry::PointKind::line:
        // Closing draws this line by itself.
        if (closes && path.points[i] == path.points[start]) break;
        point(i);
        *this << "l\n";
        break;
      case geometry::PointKind::control:
        point(i);
        break;
      case geometry::PointKind::curve:
        point(i);
        *this << "c\n";
        break;
    }
    if (closes) *this << "h\n";
  }
}

}  // namespace foreign::pdf
