// What Qt doesn't tell of X screens.
#pragma once

#include <QGuiApplication>
#include <QLibrary>

/// Null on other desktops.
inline Display* x11Screen() {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  return x11 ? x11->display() : nullptr;
}

/// Qt has loaded the library where it is needed; the program must also start without it.
template <class Function>
Function* inX11(const char* name) {
  static QLibrary library("X11", 6);
  return reinterpret_cast<Function*>(library.resolve(name));
}

constexpr unsigned coreKeyboard = 0x100;
