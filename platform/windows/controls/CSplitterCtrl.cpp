/*
 * Makes a native splitter and passes the share of its first part to it and back. Only that widget
 * keeps the number: without it, a share that is set is dropped and GetShare answers 0.
 */
#include "windows/controls/CSplitterCtrl.h"

#include "windows/native/Splitter.h"

namespace {

native::Splitter* splitterOf(const CWnd* window) {
  return dynamic_cast<native::Splitter*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CSplitterCtrl::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<native::Splitter>(this, native::widgetOf(create.parent));
}

void CSplitterCtrl::SetShare(int share) {
  if (native::Splitter* splitter = splitterOf(this)) splitter->setShare(share);
}

int CSplitterCtrl::GetShare() const {
  const native::Splitter* splitter = splitterOf(this);
  return splitter ? splitter->share() : 0;
}
