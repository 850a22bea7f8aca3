// How what is drawn meets what is there already.
#pragma once

#include <cstdint>

/// For pens and brushes. The number less one is a table of four answers, one for each pair of bits
/// of the pen and the picture. Those that only turn bits over (the exclusive-or ones) vanish when
/// they are drawn again.
enum RasterOp : std::uint8_t {
  R2_BLACK = 1,
  R2_NOTMERGEPEN,
  R2_MASKNOTPEN,
  R2_NOTCOPYPEN,
  R2_MASKPENNOT,
  R2_NOT,
  R2_XORPEN,
  R2_NOTMASKPEN,
  R2_MASKPEN,
  R2_NOTXORPEN,
  R2_NOP,
  R2_MERGENOTPEN,
  R2_COPYPEN,
  R2_MERGEPENNOT,
  R2_MERGEPEN,
  R2_WHITE,
};

/// For pictures. The number is a table of eight answers, one for each triple of bits of the brush,
/// the source and the picture.
enum BlitOp : std::uint8_t {
  BLACKNESS = 0x00,
  DSTINVERT = 0x55,
  PATINVERT = 0x5A,
  SRCINVERT = 0x66,
  SRCAND = 0x88,
  MERGEPAINT = 0xBB,
  SRCCOPY = 0xCC,
  SRCPAINT = 0xEE,
  PATCOPY = 0xF0,
  WHITENESS = 0xFF,
};
