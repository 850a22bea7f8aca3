#include "filters/foreign/pdf/Content.h"

#include <charconv>
#include <cmath>

namespace foreign::pdf {

std::string numberText(double value) {
  if (!std::isfinite(value)) value = 0;
  char text[400];
  // Exponents are not allowed. What is far below 1 needs its first digits all the same.
  const int decimals =
      value == 0 ? 0 : std::clamp(10 - static_cast<int>(std::log10(std::abs(value))), 0, 16);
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

void Content::place(std::int32_t units) {
  char text[16];
  char* end = text;
  if (units < 0) *end++ = '-';
  const std::uint32_t size =
      units < 0 ? 0u - static_cast<std::uint32_t>(units) : static_cast<std::uint32_t>(units);
  end = std::to_chars(end, text + sizeof text, size / unitsPerStep).ptr;
  if (const std::uint32_t rest = size % unitsPerStep; rest != 0) {
    *end++ = '.';
    *end++ = static_cast<char>('0' + rest / 10);
    if (rest % 10 != 0) *end++ = static_cast<char>('0' + rest % 10);
  }
  *end++ = ' ';
  bytes_.append(text, end);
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
