#include "application/UserInputCursor.h"

#include "application/CZozivorDoc.h"
#include "windows/CView.h"

namespace {
const UserInputCursor* last = nullptr;
}

UserInputCursor::UserInputCursor(const CZozivorDoc& document, Cursor cursor)
    : document_(&document), cursor_(cursor), before_(std::exchange(last, this)) {
  for (const CView* const view : document.views()) views_.push_back(view->GetSafeHwnd());
  tellViews();
}

UserInputCursor::~UserInputCursor() {
  last = before_;
  tellViews();
}

Cursor UserInputCursor::shownIn(const CZozivorDoc* document, Cursor usual) {
  const UserInputCursor* each = last;
  while (each && each->document_ != document) each = each->before_;
  return each ? each->cursor_ : usual;
}

void UserInputCursor::tellViews() const {
  for (const HWND view : views_) ::SendMessage(view, WM_SETCURSOR);
}
