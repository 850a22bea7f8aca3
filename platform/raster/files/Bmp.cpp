/*
 * Puts the 14 bytes of a BMP file's head in front of a bitmap, or takes them off, and leaves the
 * bitmap itself to fromDib() and toDib(). Numbers in the head are stored lowest byte first.
 */
#include "raster/Dib.h"
#include "raster/files/Formats.h"

namespace raster::files {

namespace {

constexpr std::size_t headSize = 14;

// The caller makes sure that four bytes stand at this place.
std::uint32_t number(std::string_view bytes, std::size_t at) {
  std::uint32_t value = 0;
  for (std::size_t i = 4; i-- > 0;) value = value << 8 | std::uint8_t(bytes[at + i]);
  return value;
}

}  // namespace

Outcome<FileHeader> readBmpHeader(std::string_view bytes) {
  // Nothing is packed so tightly that reading the pixels would take long.
  const auto image = readBmp(bytes);
  if (!image) return image.result();
  const Properties& properties = (*image)->properties();
  return FileHeader{(*image)->kind(), (*image)->size(), (*image)->planes(), properties.horizontal,
                    properties.vertical};
}

Outcome<ImagePtr> readBmp(std::string_view bytes) {
  if (bytes.size() < headSize + 4) return damaged();
  const std::size_t pixelsAt = number(bytes, 10);
  // The head counts from the start of the file, fromDib() from the end of the head: 54 becomes 40.
  // An offset inside the head would wrap below zero, while 0 is passed on as it is.
  if (pixelsAt != 0 && pixelsAt <= headSize) return damaged();
  return fromDib(bytes.substr(headSize), pixelsAt == 0 ? 0 : pixelsAt - headSize);
}

Outcome<std::string> writeBmp(const Image& image) {
  const auto bitmap = toDib(image);
  if (!bitmap) return bitmap;
  const auto append = [](std::string& bytes, std::size_t value) {
    for (int i = 0; i < 4; ++i) bytes += static_cast<char>(value >> i * 8 & 255);
  };
  std::string bytes = "BM";
  append(bytes, headSize + bitmap->size());
  append(bytes, 0);
  append(bytes, headSize + dibHeaderSize(*bitmap));
  return bytes + *bitmap;
}

}  // namespace raster::files
