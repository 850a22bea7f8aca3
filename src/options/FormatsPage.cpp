// Which formats the dialogs for files offer.

#include "names/dialogs/FormatsPage.h"
#include "filters/WFilterManager.h"
#include "module/docview/files/FormatTypes.h"
#include "module/options/Pages.h"
#include "windows/controls/CListBox.h"

namespace {

class WFFormats : public CPropertyPage {
 public:
  WFFormats() : CPropertyPage(dialogs::formatsPage) {}

 protected:
  bool OnInitDialog() override {
    CListBox& list = *GetDlgItem<CListBox>(dialogs::FormatsPage::formats);
    for (const auto& filter : WFilterManager::instance().filters()) {
      const filters::Format& format = filter->format();
      // Skipped formats make the row numbers differ from the places in the filter list. That is
      // why each row carries the format's id as its data, and OnOK goes by that id and not by the
      // row.
      if (format.nature == filters::Format::Nature::native) continue;
      const CFileDialog::Type type = typeOf(format);
      const int place = list.AddString(type.name + " (" + type.patterns + ")");
      list.SetItemData(place, format.id);
      list.SetCheck(place, isOffered(format));
    }
    return CPropertyPage::OnInitDialog();
  }

  void OnOK() override {
    const CListBox& list = *GetDlgItem<CListBox>(dialogs::FormatsPage::formats);
    // Collects the ids of the rows without a check mark. leaveOut gets all of them at once, not
    // only those that have changed, and an empty list if every format is checked.
    std::vector<int> left;
    for (int i = 0; i < list.GetCount(); ++i) {
      if (!list.GetCheck(i)) left.push_back(int(list.GetItemData(i).number()));
    }
    leaveOut(left);
    CPropertyPage::OnOK();
  }
};

}  // namespace

options::Page options::makeFormatsPage() {
  return std::make_unique<WFFormats>();
}
