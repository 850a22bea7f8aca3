#include "module/docview/files/CodePages.h"

#include "base/Strings.h"
#include "windows/controls/CComboBox.h"

namespace {

constexpr int codePages[] = {0,    1252, 1250, 1257, 1251, 1253, 1254,
                             1255, 1256, 932,  936,  950,  949,  850};

}  // namespace

void fillCodePages(CComboBox& list, const std::string& first) {
  for (const int number : codePages) {
    const bool isNamed = number == 0 && !first.empty();
    list.AddString(isNamed ? first : loadString("code-page." + std::to_string(number)));
  }
  list.SetCurSel(0);
}

int codePageIn(const CComboBox& list) {
  return codePages[list.GetCurSel()];
}
