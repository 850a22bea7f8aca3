#include "module/macros/ScriptManager.h"

#include "application/OtherPrograms.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/Scripts.h"
#include "names/dialogs/ScriptManager.h"
#include "names/texts/macros.h"
#include "tools/base/Creation.h"
#include "windows/controls/CRowsCtrl.h"

namespace fs = std::filesystem;

/// Folders and scripts below the scripts folder. Each keeps its row, whatever comes beside it: what
/// the user has chosen is what he runs.
class ScriptTree : public RowModel {
 public:
  /// Nothing is read again while all folders are as they were.
  void read() {
    const fs::path top = ResolveScriptPath();
    const auto isSame = [](const auto& folder) { return timeOf(folder.first) == folder.second; };
    if (!folders_.empty() && folders_.front().first == top && std::ranges::all_of(folders_, isSame))
      return;
    for (Entry& entry : entries_) entry.isThere = false;
    order_.clear();
    folders_.clear();
    add(top, topRow, 0);
  }
  /// topRow when it is not here.
  RowId folderAt(const fs::path& path) const {
    const auto found = rows_.find(path);
    return found == rows_.end() || !isThere(found->second) ? topRow : found->second;
  }
  fs::path folderOf(RowId row) const {
    if (!isThere(row)) return {};
    return entries_[row].isFolder ? entries_[row].path : entries_[row].path.parent_path();
  }
  bool isEmpty() const { return order_.empty(); }
  /// Empty for a folder.
  fs::path scriptAt(RowId row) const {
    return isThere(row) && !entries_[row].isFolder ? entries_[row].path : fs::path();
  }

  std::vector<RowId> rowsIn(RowId parent) const override {
    std::vector<RowId> rows;
    std::ranges::copy_if(order_, std::back_inserter(rows),
                         [&](RowId row) { return entries_[row].parent == parent; });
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
    bool isThere = true;
  };
  static constexpr int deepest = 8;
  static constexpr std::size_t most = 10'000;

  bool isThere(RowId row) const { return row < entries_.size() && entries_[row].isThere; }

  static fs::file_time_type timeOf(const fs::path& folder) {
    std::error_code none;
    return fs::last_write_time(folder, none);
  }

  void add(const fs::path& folder, RowId parent, int depth) {
    folders_.emplace_back(folder, timeOf(folder));
    std::vector<fs::directory_entry> found;
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(folder, none)) found.push_back(entry);
    std::ranges::sort(found);
    for (const auto& entry : found) {
      const bool isFolder = entry.is_directory(none) && !entry.is_symlink(none);
      if (order_.size() == most || (!isFolder && !IsScriptFile(entry.path()))) continue;
      const RowId row = rows_.emplace(entry.path(), entries_.size()).first->second;
      if (row == entries_.size()) entries_.emplace_back();
      entries_[row] = {entry.path(), parent, isFolder};
      order_.push_back(row);
      if (isFolder && depth < deepest) add(entry.path(), row, depth + 1);
    }
  }

  std::map<fs::path, RowId> rows_;
  std::vector<Entry> entries_;
  std::vector<RowId> order_;
  std::vector<std::pair<fs::path, fs::file_time_type>> folders_;
};

using enum dialogs::ScriptManager::Control;

CScriptManager2::CScriptManager2()
    : WDrawDockPPage(dialogs::scriptManager), tree_(std::make_shared<ScriptTree>()) {}

const MessageMap& CScriptManager2::GetMessageMap() const {
  using Panel = CScriptManager2;
  static const auto map =
      MessageMapOf<Panel>(WDrawDockPPage::GetMessageMap())
          .notify(RWN_SELCHANGED, scripts, &Panel::choose)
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
  tree_->read();
  scripts_->SetModel(tree_);
  // Where the user was last.
  const RowId last = tree_->folderAt(g_pVGApp->GetAppPrefs().GetScriptsLastDir());
  if (last != topRow) {
    scripts_->SelectRows({last}, true);
    scripts_->Expand(last);
  }
  return WDrawDockPPage::OnInitDialog();
}

void CScriptManager2::Refresh() {
  tree_->read();
  scripts_->Refresh();
  showDescription();
}

void CScriptManager2::choose() {
  g_pVGApp->GetAppPrefs().SetScriptsLastDir(tree_->folderOf(scripts_->currentRow()).string());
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
