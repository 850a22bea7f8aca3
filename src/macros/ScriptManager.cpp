#include "module/macros/ScriptManager.h"

#include "application/OtherPrograms.h"
#include "base/Strings.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/Scripts.h"
#include "names/dialogs/ScriptManager.h"
#include "names/texts/macros.h"
#include "tools/base/Creation.h"
#include "windows/controls/CRowsCtrl.h"

namespace fs = std::filesystem;

/// Folders and scripts below the scripts folder. A row is the place of its path.
class ScriptTree : public RowModel {
 public:
  void read() {
    entries_.clear();
    add(ResolveScriptPath(), topRow, 0);
  }
  bool isEmpty() const { return entries_.empty(); }
  /// Empty for a folder.
  fs::path scriptAt(RowId row) const {
    return row < entries_.size() && !entries_[row].isFolder ? entries_[row].path : fs::path();
  }

  std::vector<RowId> rowsIn(RowId parent) const override {
    std::vector<RowId> rows;
    for (RowId row = 0; row < entries_.size(); ++row) {
      if (entries_[row].parent == parent) rows.push_back(row);
    }
    return rows;
  }
  RowCell cell(RowId row, int) const override {
    const Entry& entry = entries_[row];
    return entry.isFolder ? RowCell{entry.path.filename().string(), "folder"}
                          : RowCell{entry.path.stem().string(), "text-x-script"};
  }
  bool hasRows(RowId row) const override { return entries_[row].isFolder; }
  RowId parentOf(RowId row) const override { return entries_[row].parent; }

 private:
  struct Entry {
    fs::path path;
    RowId parent;
    bool isFolder;
  };
  static constexpr int deepest = 8;
  static constexpr std::size_t most = 10'000;

  void add(const fs::path& folder, RowId parent, int depth) {
    std::vector<fs::directory_entry> found;
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(folder, none)) found.push_back(entry);
    std::ranges::sort(found);
    for (const auto& entry : found) {
      const bool isFolder = entry.is_directory(none) && !entry.is_symlink(none);
      if (entries_.size() == most || (!isFolder && !IsScriptFile(entry.path()))) continue;
      const RowId row = entries_.size();
      entries_.push_back({entry.path(), parent, isFolder});
      if (isFolder && depth < deepest) add(entry.path(), row, depth + 1);
    }
  }

  std::vector<Entry> entries_;
};

using enum dialogs::ScriptManager::Control;

CScriptManager2::CScriptManager2()
    : WDrawDockPPage(dialogs::scriptManager), tree_(std::make_shared<ScriptTree>()) {}

const MessageMap& CScriptManager2::GetMessageMap() const {
  using Panel = CScriptManager2;
  static const auto map =
      MessageMapOf<Panel>(WDrawDockPPage::GetMessageMap())
          .notify(RWN_SELCHANGED, scripts, &Panel::showDescription)
          .notify(RWN_ACTIVATED, scripts, &Panel::run)
          .command(dialogs::ScriptManager::run, &Panel::run)
          .command(openFolder, [](Panel&) {
            tools::report(
                start({.name = "", .command = {"xdg-open", ResolveScriptPath().string()}}));
          });
  return map;
}

bool CScriptManager2::OnInitDialog() {
  scripts_ = GetDlgItem<CRowsCtrl>(scripts);
  scripts_->SetColumns({{"", 0}});
  scripts_->SetModel(tree_);
  return WDrawDockPPage::OnInitDialog();
}

void CScriptManager2::Refresh() {
  tree_->read();
  scripts_->Refresh();
  showDescription();
}

void CScriptManager2::showDescription() {
  const fs::path script = tree_->scriptAt(scripts_->currentRow());
  SetDlgItemText(description, tree_->isEmpty() ? loadString(texts::scriptFolderIsEmpty)
                              : script.empty() ? std::string()
                                               : ReadScriptDescription(script));
  enableItem(dialogs::ScriptManager::run, !script.empty() && GetActiveVGDocIfIdle());
}

void CScriptManager2::run() {
  const fs::path script = tree_->scriptAt(scripts_->currentRow());
  if (!script.empty()) StartScriptRun(script, true);
}
