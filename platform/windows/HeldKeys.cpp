#include "windows/HeldKeys.h"

#include <QGuiApplication>
#include <QLibrary>

#include "windows/Keys.h"

namespace {

Display* screen() {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  return x11 ? x11->display() : nullptr;
}

/// Qt has loaded it where it is needed; the program must also start without it.
QLibrary& x11Library() {
  static QLibrary library("X11", 6);
  return library;
}

}  // namespace

bool isFunctionKeyHeld(int key) {
  Display* const display = screen();
  if (!display) return isKeyDown(key);

  QLibrary& library = x11Library();
  const auto codeOf = reinterpret_cast<unsigned char (*)(Display*, unsigned long)>(
      library.resolve("XKeysymToKeycode"));
  const auto query = reinterpret_cast<int (*)(Display*, char*)>(library.resolve("XQueryKeymap"));
  if (!codeOf || !query) return false;
  constexpr unsigned long symbolOfF1 = 0xFFBE;
  const unsigned code = codeOf(display, symbolOfF1 + (key - VK_F1));
  char held[32] = {};
  query(display, held);
  return held[code / 8] >> code % 8 & 1;
}

bool isOn(KeyLock lock) {
  Display* const display = screen();
  const auto ask = reinterpret_cast<int (*)(Display*, unsigned, unsigned*)>(
      display ? x11Library().resolve("XkbGetIndicatorState") : nullptr);
  constexpr unsigned coreKeyboard = 0x100;
  unsigned lights = 0;
  return ask && ask(display, coreKeyboard, &lights) == 0 && (lights >> int(lock) & 1) != 0;
}
