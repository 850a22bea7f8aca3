#include "windows/native/TabBar.h"

namespace native {

TabBar::TabBar(CWnd* object, QWidget* parent) : Control(object, parent) {
  setExpanding(false);
  connect(this, &QTabBar::currentChanged, this, &TabBar::choose);
}

void TabBar::choose(int now) {
  if (quiet_ || now == chosen_) return;
  NMTAB change{chosen_, now};
  // While the dialog decides, and may ask which tab is chosen, that is still the old one.
  quietly([&] { setCurrentIndex(change.before); });
  if (tell(TCN_SELCHANGING, change) != 0) return;
  quietly([&] { setCurrentIndex(change.now); });
  tell(TCN_SELCHANGE, change);
}

}  // namespace native
