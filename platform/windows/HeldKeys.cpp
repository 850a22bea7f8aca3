/*
 * Reads keys and lock lights straight from the X server, through functions that are looked up by
 * name at run time.
 */
#include "windows/HeldKeys.h"

#include "windows/Keys.h"
#include "windows/native/X11.h"

bool isFunctionKeyHeld(int key) {
  Display* const display = x11Screen();
  if (!display) return isKeyDown(key);

  const auto codeOf = inX11<unsigned char(Display*, unsigned long)>("XKeysymToKeycode");
  const auto query = inX11<int(Display*, char*)>("XQueryKeymap");
  if (!codeOf || !query) return false;
  constexpr unsigned long symbolOfF1 = 0xFFBE;
  const unsigned code = codeOf(display, symbolOfF1 + (key - VK_F1));
  char held[32] = {};
  query(display, held);
  // One bit stands for each key code: code 67 is bit 3 of byte 8.
  return held[code / 8] >> code % 8 & 1;
}

bool isOn(KeyLock lock) {
  Display* const display = x11Screen();
  const auto ask =
      display ? inX11<int(Display*, unsigned, unsigned*)>("XkbGetIndicatorState") : nullptr;
  unsigned lights = 0;
  // Zero from the call means success.
  return ask && ask(display, coreKeyboard, &lights) == 0 && (lights >> int(lock) & 1) != 0;
}
