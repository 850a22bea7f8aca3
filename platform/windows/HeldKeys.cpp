#include "windows/HeldKeys.h"

#include <QGuiApplication>
#include <QLibrary>

#include "windows/Keys.h"

bool isFunctionKeyHeld(int key) {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  if (!x11 || !x11->display()) return isKeyDown(key);

  // Qt has loaded the library where it is needed; the program must also start without it.
  QLibrary library("X11", 6);
  const auto codeOf = reinterpret_cast<unsigned char (*)(Display*, unsigned long)>(
      library.resolve("XKeysymToKeycode"));
  const auto query = reinterpret_cast<int (*)(Display*, char*)>(library.resolve("XQueryKeymap"));
  if (!codeOf || !query) return false;
  constexpr unsigned long symbolOfF1 = 0xFFBE;
  const unsigned code = codeOf(x11->display(), symbolOfF1 + (key - VK_F1));
  char held[32] = {};
  query(x11->display(), held);
  return held[code / 8] >> code % 8 & 1;
}
