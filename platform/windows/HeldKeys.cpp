#include "windows/HeldKeys.h"

#include <QGuiApplication>

#include "windows/native/Translate.h"

UINT heldKeys() {
  return native::heldKeys(QGuiApplication::mouseButtons(), QGuiApplication::keyboardModifiers());
}
