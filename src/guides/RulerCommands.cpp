#include "module/guides/GuideCommands.h"
#include "module/guides/WRulerGridDlg.h"

namespace {

template <WRulerGridDlg::Page page>
void setUp(WVGView& view) {
  WRulerGridDlg(view, page).DoModal();
}

}  // namespace

void addRulerCommands(ViewCommands& map) {
  map.command(33571, &setUp<WRulerGridDlg::rulers>).command(36906, &setUp<WRulerGridDlg::grid>);
}
