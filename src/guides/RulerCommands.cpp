#include "module/guides/GuideCommands.h"
#include "module/guides/WRulerGridDlg.h"
#include "names/commands.h"

namespace {

template <WRulerGridDlg::Page page>
void setUp(WVGView& view) {
  WRulerGridDlg(view, page).DoModal();
}

}  // namespace

void addRulerCommands(ViewCommands& map) {
  map.command(cmd::rulerOptions, &setUp<WRulerGridDlg::rulers>)
      .command(cmd::gridOptions, &setUp<WRulerGridDlg::grid>);
}
