// While a macro waits for a click, the views of its drawing show the pointer that it wants.
#pragma once

#include <vector>

#include "windows/CWnd.h"

class CZozivorDoc;

class UserInputCursor {
 public:
  UserInputCursor(const CZozivorDoc& document, Cursor cursor);
  ~UserInputCursor();
  UserInputCursor(const UserInputCursor&) = delete;

  /// That of a drawing; `usual` where nobody waits.
  static Cursor shownIn(const CZozivorDoc* document, Cursor usual);

 private:
  void tellViews() const;

  const CZozivorDoc* document_;
  Cursor cursor_;
  /// The drawing may be closed meanwhile.
  std::vector<HWND> views_;
  /// One wait may begin inside another.
  const UserInputCursor* before_;
};
