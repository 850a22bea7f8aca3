#include "application/text/Accents.h"

#include "windows/Keys.h"

namespace {

struct AccentKey {
  int key;
  bool shift;
  Accent accent;
};

constexpr AccentKey accents[] = {
    {VK_OEM_3, false, U"AÀEÈIÌOÒUÙaàeèiìoòuù"},
    {VK_OEM_3, true, U"AÃOÕNÑaãoõnñ"},
    {VK_OEM_7, false, U"AÁEÉIÍOÓUÚYÝaáeéiíoóuúyý"},
    {'6', true, U"AÂEÊIÎOÔUÛaâeêiîoôuû"},
    {VK_OEM_1, true, U"AÄEËIÏOÖUÜYŸaäeëiïoöuüyÿ"},
    {VK_OEM_COMMA, false, U"CÇcç"},
    {'2', true, U"AÅaå"},
};

}  // namespace

Accent accentOfKey(int key, bool shift) {
  for (const AccentKey& each : accents) {
    if (each.key == key && each.shift == shift) return each.accent;
  }
  return {};
}

char32_t accented(Accent accent, char32_t letter) {
  for (std::size_t i = 0; i + 1 < accent.size(); i += 2) {
    if (accent[i] == letter) return accent[i + 1];
  }
  return letter;
}
