// The tabs behind CTabCtrl.
#pragma once

#include <QTabBar>

#include "windows/controls/CTabCtrl.h"
#include "windows/native/Control.h"

namespace native {

class TabBar : public Control<QTabBar, CTabCtrl> {
 public:
  TabBar(CWnd* object, QWidget* parent);

  /// Runs a change of the tabs of which the dialog hears nothing.
  template <class Change>
  auto quietly(Change change) {
    quiet_ = true;
    struct Afterwards {
      TabBar& bar;
      ~Afterwards() { bar.quiet_ = false, bar.chosen_ = bar.currentIndex(); }
    } afterwards{*this};
    return change();
  }

 private:
  void choose(int now);

  int chosen_ = -1;
  bool quiet_ = false;
};

}  // namespace native
