// Which files a double click on the desktop opens with this program.

#include "base/Strings.h"
#include "module/options/FileAssociations.h"
#include "module/options/Pages.h"
#include "names/dialogs/FormatsPage.h"
#include "names/texts/options.h"
#include "tools/base/Creation.h"
#include "windows/controls/CListBox.h"

namespace {

struct Kind {
  const char* name;
  TextId caption;
};
/// As the desktop has been told that the program can open them.
constexpr Kind kinds[] = {{"application/x-pelitrex", texts::openOwnDrawings},
                          {"image/svg+xml", texts::openSvgDrawings},
                          {"image/vnd.dxf", texts::openDxfDrawings}};

class CAssociatePage : public CPropertyPage {
 public:
  CAssociatePage() : CPropertyPage(dialogs::formatsPage) {}

 protected:
  bool OnInitDialog() override {
    SetDlgItemText(dialogs::FormatsPage::hint, loadString(texts::associationsHint));
    CListBox& list = *GetDlgItem<CListBox>(dialogs::FormatsPage::formats);
    // The rows are added in the order of kinds, and OnOK takes a row's number as the index into
    // that array. A sorted list or an extra row would tie a check mark to the wrong kind.
    for (const Kind& kind : kinds) {
      list.SetCheck(list.AddString(loadString(kind.caption)), options::isOpenedByUs(kind.name));
    }
    return CPropertyPage::OnInitDialog();
  }

  void OnOK() override {
    const CListBox& list = *GetDlgItem<CListBox>(dialogs::FormatsPage::formats);
    Result kept;
    // Stops at the first kind that can't be stored. The kinds before it keep their new setting,
    // and the page still goes on to the base class's OnOK after the report. A kind whose check
    // mark was not changed costs no writing, because openByUs returns early for it.
    for (std::size_t i = 0; i < std::size(kinds) && kept; ++i) {
      kept = options::openByUs(kinds[i].name, list.GetCheck(int(i)));
    }
    tools::report(kept);
    CPropertyPage::OnOK();
  }
};

}  // namespace

options::Page options::makeAssociationsPage() {
  return std::make_unique<CAssociatePage>();
}
