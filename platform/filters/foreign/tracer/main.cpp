// Turns a picture into a drawing of curves:
//
//   pelitrex-tracer PICTURE DRAWING [COLOURS [SMALLEST-SPOT [SMOOTHNESS [ON-PAPER]]]]
//
// The picture may be a PNG, JPEG, TIFF, GIF or BMP file; the drawing becomes an SVG file. It ends
// with 0 when that is on the disk.
#include <charconv>
#include <cstring>
#include <iostream>

#include "base/Files.h"
#include "filters/foreign/Tracing.h"
#include "raster/Files.h"

namespace {

constexpr std::uint64_t mostBytes = std::uint64_t(1) << 32;

Result trace(const char* picture, const char* drawing, const foreign::Tracing& tracing) {
  const auto bytes = readFile(picture, mostBytes);
  if (!bytes) return bytes.result();
  const auto image = raster::read(*bytes);
  if (!image) return image.result();
  const auto curves = foreign::traced(**image, tracing);
  return curves ? replaceFile(drawing, *curves) : curves.result();
}

}  // namespace

int main(int count, char** arguments) {
  foreign::Tracing tracing;
  int* const numbers[] = {&tracing.colours, &tracing.smallestSpot, &tracing.smoothness,
                          &tracing.isOnPaper};
  bool isUnderstood = count >= 3 && count <= 3 + std::ssize(numbers);
  for (int i = 3; isUnderstood && i < count; ++i) {
    const char* const end = arguments[i] + std::strlen(arguments[i]);
    isUnderstood = std::from_chars(arguments[i], end, *numbers[i - 3]).ptr == end;
  }
  if (!isUnderstood) {
    std::cerr << "usage: pelitrex-tracer PICTURE DRAWING [COLOURS [SMALLEST-SPOT [SMOOTHNESS "
                 "[ON-PAPER]]]]\n";
    return 2;
  }
  const Result done = trace(arguments[1], arguments[2], tracing);
  if (!done) std::cerr << done.reason() << '\n';
  return done ? 0 : 1;
}
