// Texts and pictures that only show something.
#pragma once

#include "surface/Bitmap.h"
#include "windows/CWnd.h"

class CStatic : public CWnd {
 public:
  /// Shows a picture in place of the text.
  void SetBitmap(const CBitmap& picture);
  void SetIcon(const std::string& name, int size = 16);

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
