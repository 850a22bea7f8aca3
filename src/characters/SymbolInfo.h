// The characters that the user chooses from. They stay as they are while the panel is closed.
#pragma once

#include <memory>
#include <string>

#include "fonts/Face.h"

struct SYMBOLINFO {
  std::string family;
  /// Null before the first look.
  std::shared_ptr<const fonts::Face> face;
  /// 0 for all that the font has.
  int codePage = 0;
  /// Without those that stand on every keyboard.
  bool isExtendedOnly = false;
  std::u32string characters;
  /// Its place among them; -1 for none.
  int chosen = -1;
  bool isTiled = false;

  /// 0 for none.
  char32_t character() const;
};

SYMBOLINFO& symbolInfo();
/// Reads the characters of the font again. The chosen one stays chosen if it is still there.
void LoadInsertCharFont(SYMBOLINFO& info);
