#include "windows/Keyboards.h"

#include <QGuiApplication>
#include <QLibrary>
#include <algorithm>

namespace {

using Symbol = unsigned long;

bool runsLeft(Symbol symbol) {
  constexpr Symbol firstArabic = 0x5AC, lastArabic = 0x5F2, firstHebrew = 0xCE0, lastHebrew = 0xCFA;
  return (symbol >= firstArabic && symbol <= lastArabic) ||
         (symbol >= firstHebrew && symbol <= lastHebrew);
}

}  // namespace

bool hasRightToLeftKeyboard() {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  if (!x11 || !x11->display()) return false;

  // Qt has loaded the library where it is needed; the program must also start without it.
  QLibrary library("X11", 6);
  const auto symbolsOf = reinterpret_cast<Symbol* (*)(Display*, unsigned char, int, int*)>(
      library.resolve("XGetKeyboardMapping"));
  const auto release = reinterpret_cast<int (*)(void*)>(library.resolve("XFree"));
  // The keys for letters lie among these on every keyboard.
  constexpr int firstKey = 24, keys = 40;
  int perKey = 0;
  Symbol* const symbols =
      symbolsOf && release ? symbolsOf(x11->display(), firstKey, keys, &perKey) : nullptr;
  if (!symbols) return false;
  const bool isThere = std::any_of(symbols, symbols + keys * perKey, &runsLeft);
  release(symbols);
  return isThere;
}
