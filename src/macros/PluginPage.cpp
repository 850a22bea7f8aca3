// Which plug-ins the program starts with.

#include "names/dialogs/PluginPage.h"
#include "base/Strings.h"
#include "module/frame/OptionPages.h"
#include "module/macros/OptionsPage.h"
#include "module/macros/Plugins.h"
#include "names/texts/options.h"
#include "plugins/ImagePlugins.h"
#include "windows/controls/CListBox.h"

namespace fs = std::filesystem;

namespace {

std::vector<fs::path> allPlugins() {
  std::vector<fs::path> all = CVBAPluginManager::files();
  std::ranges::move(plugins::libraries(), std::back_inserter(all));
  return all;
}

class CPluginPage : public CPropertyPage {
 public:
  CPluginPage() : CPropertyPage(dialogs::pluginPage), all_(allPlugins()) {}

 protected:
  bool OnInitDialog() override {
    CListBox& list = *GetDlgItem<CListBox>(dialogs::PluginPage::plugins);
    for (const fs::path& each : all_) {
      list.SetCheck(list.AddString(each.stem().string() + " (" + each.parent_path().string() + ")"),
                    CVBAPluginManager::isOn(each));
    }
    return CPropertyPage::OnInitDialog();
  }

  void OnOK() override {
    const CListBox& list = *GetDlgItem<CListBox>(dialogs::PluginPage::plugins);
    std::vector<fs::path> off;
    for (std::size_t i = 0; i < all_.size(); ++i) {
      if (!list.GetCheck(int(i))) off.push_back(all_[i]);
    }
    CVBAPluginManager::leaveOut(off);
    CPropertyPage::OnOK();
  }

 private:
  std::vector<fs::path> all_;
};

}  // namespace

void registerPluginPage() {
  registerOptionPage({.number = 11,
                      .parent = optionsOf::workspace,
                      .caption = texts::pluginPage,
                      .make = [] { return std::make_unique<CPluginPage>(); },
                      .isOffered = [] { return !allPlugins().empty(); }});
}
