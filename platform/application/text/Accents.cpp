/*
 * Finds the pairs of letters for a typed accent sign and looks up in them what a letter becomes.
 */
#include "application/text/Accents.h"

namespace {

struct SignedAccent {
  char32_t sign;
  Accent accent;
};

constexpr SignedAccent accents[] = {
    {U'`', U"AÀEÈIÌOÒUÙaàeèiìoòuù"},
    {U'~', U"AÃOÕNÑaãoõnñ"},
    {U'\'', U"AÁEÉIÍOÓUÚYÝaáeéiíoóuúyý"},
    {U'^', U"AÂEÊIÎOÔUÛaâeêiîoôuû"},
    {U':', U"AÄEËIÏOÖUÜYŸaäeëiïoöuüyÿ"},
    {U',', U"CÇcç"},
    {U'@', U"AÅaå"},
};

}  // namespace

Accent accentOfSign(char32_t sign) {
  for (const SignedAccent& each : accents) {
    if (each.sign == sign) return each.accent;
  }
  return {};
}

char32_t accented(Accent accent, char32_t letter) {
  // Steps from pair to pair; an empty accent has none, so the letter comes back unchanged.
  for (std::size_t i = 0; i + 1 < accent.size(); i += 2) {
    if (accent[i] == letter) return accent[i + 1];
  }
  return letter;
}
