#include "module/frame/SwitchRows.h"

#include <numeric>

#include "base/Strings.h"
#include "module/app/WVGApp.h"

std::shared_ptr<SwitchRows> SwitchRows::show(CRowsCtrl& list, TextId caption,
                                             std::span<const Switch> switches) {
  const auto rows = std::make_shared<SwitchRows>();
  rows->switches_ = switches;
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  for (const Switch& each : switches) rows->on_.push_back((preferences.*each.get)());
  list.SetColumns({{loadString(caption), 0}});
  list.SetModel(rows);
  return rows;
}

void SwitchRows::store() const {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  for (std::size_t i = 0; i < switches_.size(); ++i) (preferences.*switches_[i].set)(on_[i]);
}

std::vector<RowId> SwitchRows::rowsIn(RowId) const {
  std::vector<RowId> rows(switches_.size());
  std::iota(rows.begin(), rows.end(), RowId{});
  return rows;
}

RowCell SwitchRows::cell(RowId row, int) const {
  return {.text = loadString(switches_[row].name), .tick = on_[row]};
}

void SwitchRows::tick(RowId row, int, bool on) {
  on_[row] = on;
}
