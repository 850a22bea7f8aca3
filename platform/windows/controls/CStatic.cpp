/*
 * Shows a label and puts a given picture or a named theme icon on it. Both are set as the label's
 * one pixmap, so the later call replaces the earlier.
 */
#include "windows/controls/CStatic.h"

#include <QLabel>

#include "windows/native/Control.h"
#include "windows/native/ThemeIcon.h"

std::unique_ptr<native::Window> CStatic::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QLabel", this, native::widgetOf(create.parent));
}

void CStatic::SetBitmap(const CBitmap& picture) {
  auto* label = qobject_cast<QLabel*>(native::widgetOf(this));
  if (label) label->setPixmap(native::toPixmap(picture));
}

void CStatic::SetIcon(const std::string& name, int size) {
  auto* label = qobject_cast<QLabel*>(native::widgetOf(this));
  if (label) label->setPixmap(native::themeIcon(name).pixmap(size));
}
