/*
 * Registers a docker for each usable panel of a component and fills its list from that component.
 * A page finds its owner only through ownersOfPanels, looked up by the panel's GUID at each use:
 * registerPanels adds the entry, and withdrawPanels cuts the tie while the page may live on.
 * Refresh fetches the rows, and OnRow passes back the index of an activated one.
 */
#include "module/components/ComponentPanels.h"

#include <map>

#include "com/PluginLibrary.h"
#include "framework/Commands.h"
#include "framework/WDrawDockPPage.h"
#include "module/components/Deeds.h"
#include "names/commands.h"
#include "names/dialogs/ComponentPanel.h"
#include "windows/controls/CRowsCtrl.h"

namespace components {

namespace {

using Panel = IComponentPanels::Panel;

/// By the panel, as long as they are there.
std::map<GUID, INubixCmn_Component*>& ownersOfPanels() {
  static std::map<GUID, INubixCmn_Component*> all;
  return all;
}

class Rows : public RowModel {
 public:
  std::vector<RowId> rowsIn(RowId parent) const override {
    std::vector<RowId> all;
    // Row ids are indices into rows, and only topRow has children, so the list is flat.
    for (std::size_t i = 0; parent == topRow && i < rows.size(); ++i) all.push_back(i);
    return all;
  }
  RowCell cell(RowId row, int column) const override {
    if (row >= rows.size()) return {};
    const auto& texts = rows[std::size_t(row)];
    // A row may have fewer texts than there are columns; the remaining cells are blank.
    return {.text = std::size_t(column) < texts.size() ? texts[std::size_t(column)] : ""};
  }

  std::vector<std::vector<std::string>> rows;
};

class ComponentPanel : public WDrawDockPPage {
 public:
  explicit ComponentPanel(Panel panel)
      : WDrawDockPPage(dialogs::componentPanel), panel_(std::move(panel)) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<ComponentPanel>(WDrawDockPPage::GetMessageMap())
            .notify(RWN_ACTIVATED, dialogs::ComponentPanel::list, &ComponentPanel::OnRow);
    return map;
  }

  bool OnInitDialog() override {
    list_ = GetDlgItem<CRowsCtrl>(dialogs::ComponentPanel::list);
    std::vector<RowColumn> columns;
    for (const std::string& title : panel_.columns) columns.push_back({title});
    // A panel that names no columns still gets one, without a title, to hold the first text of
    // each row.
    if (columns.empty()) columns.emplace_back();
    list_->SetColumns(columns);
    list_->SetModel(rows_);
    return WDrawDockPPage::OnInitDialog();
  }

  void Refresh() override {
    // Cleared before the owner is looked up, so a page without one ends up empty. The list was
    // given this same Rows object as its model and only has to be refreshed afterwards.
    rows_->rows.clear();
    if (INubixCmn_Component* const owner = this->owner()) {
      com::callPlugin([&] {
        return rows_->rows = interfaceOf<IComponentPanels>(*owner)->GetRows(panel_.id), S_OK;
      });
    }
    list_->Refresh();
  }

 private:
  INubixCmn_Component* owner() const {
    const auto found = ownersOfPanels().find(panel_.panel);
    return found == ownersOfPanels().end() ? nullptr : found->second;
  }
  void OnRow(const NMROWS& told) {
    INubixCmn_Component* const owner = this->owner();
    // The index refers to the rows of the last Refresh; one beyond them is ignored.
    if (!owner || told.row >= rows_->rows.size()) return;
    letDo(*owner, [&] {
      return interfaceOf<IComponentPanels>(*owner)->OnRow(panel_.id, std::size_t(told.row)), S_OK;
    });
  }

  Panel panel_;
  CRowsCtrl* list_ = nullptr;
  const std::shared_ptr<Rows> rows_ = std::make_shared<Rows>();
};

}  // namespace

void registerPanels(INubixCmn_Component& component, WCmnUI_FrameWrkMgr& frame) {
  auto* const owner = interfaceOf<IComponentPanels>(component);
  std::vector<Panel> panels;
  if (owner) com::callPlugin([&] { return panels = owner->GetPanels(), S_OK; });
  for (const Panel& panel : panels) {
    // The id must lie in the component range and already be known to Commands, so the commands of
    // a component have to be registered before its panels.
    const bool isOwn = panel.id >= cmd::firstComponentCommand &&
                       panel.id <= cmd::lastComponentCommand &&
                       framework::Commands::all().find(panel.id);
    if (!isOwn) continue;
    ownersOfPanels()[panel.panel] = &component;
    frame.registerDocker({.id = panel.panel,
                          .make = [panel](CWnd& place) -> std::unique_ptr<CWnd> {
                            auto page = std::make_unique<ComponentPanel>(panel);
                            if (!page->Create(page->templateId(), &place)) return nullptr;
                            return page;
                          },
                          .command = panel.id});
  }
}

// Has to run before the component is destroyed, since the map holds plain pointers. The docker
// itself stays registered; its pages then find no owner.
void withdrawPanels(INubixCmn_Component& component) {
  std::erase_if(ownersOfPanels(), [&](const auto& each) { return each.second == &component; });
}

}  // namespace components
