#include "fonts/Characters.h"

#include <hb.h>

#include <memory>

namespace fonts {

std::u32string charactersOf(const Face& face) {
  const std::unique_ptr<hb_set_t, decltype(&hb_set_destroy)> codes(hb_set_create(),
                                                                   &hb_set_destroy);
  hb_face_collect_unicodes(hb_font_get_face(face.shaper()), codes.get());
  std::u32string characters;
  characters.reserve(hb_set_get_population(codes.get()));
  for (hb_codepoint_t code = HB_SET_VALUE_INVALID; hb_set_next(codes.get(), &code);) {
    const bool isControl = code < 0x20 || (code >= 0x7F && code < 0xA0) || code > 0x10FFFF;
    if (!isControl) characters += char32_t(code);
  }
  return characters;
}

}  // namespace fonts
