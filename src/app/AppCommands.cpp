#include "module/app/AppCommands.h"

#include <algorithm>

#include "module/display/ZAdadPreviewWindow.h"
#include "module/docview/WVGView.h"
#include "module/states/ZAdadStateMachine.h"

namespace {

constexpr int pageSorter = 121;

// Sorted.
constexpr UINT usableInPageSorter[] = {
    32773, 32779, 32786, 32805, 32854, 32855, 32856, 33210, 33218, 33219, 33264, 33265,
    33266, 33268, 33270, 33285, 33286, 33287, 33289, 33335, 33339, 33538, 33539, 33541,
    33542, 33543, 33544, 33545, 33547, 33548, 33549, 33550, 33567, 33568, 33569, 33570,
    33596, 33648, 33716, 33727, 33733, 33844, 33846, 34000, 34001, 34002, 34006, 34010,
    34011, 34012, 34015, 34017, 34018, 34032, 34177, 34178, 34183, 34199, 34234, 34235,
    34571, 34574, 34795, 35008, 35009, 35648, 35650, 35656, 35657, 35980, 35981, 39607,
    39800, 57603, 57650, 57651, 57652, 57669, 57670};
static_assert(std::ranges::is_sorted(usableInPageSorter));

}  // namespace

bool IsCommandBlockedInState121(UINT command) {
  const WVGView* view = GetActiveVGView();
  const ZAdadStateMachine* machine = view ? view->GetStateMachine() : nullptr;
  const IDrawState* bottom = machine ? machine->GetStateAt(machine->GetDepth()) : nullptr;
  return bottom && bottom->GetStateNumber() == pageSorter &&
         !std::ranges::binary_search(usableInPageSorter, command);
}

void updateCommandEnable(CCmdUI& ui, bool wanted) {
  ui.Enable(wanted && !ZAdadPreviewWindow::current() && !IsCommandBlockedInState121(ui.m_nID));
}
