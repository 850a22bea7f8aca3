// Preferences in a list that can be ticked, where there are too many for boxes of their own.
#pragma once

#include <span>
#include <vector>

#include "base/TextId.h"
#include "document/preferences/WPrefsApp.h"
#include "windows/controls/CRowsCtrl.h"

class SwitchRows : public RowModel {
 public:
  struct Switch {
    TextId name;
    bool (WPrefsApp::*get)() const;
    bool (WPrefsApp::*set)(const bool&);
  };

  /// Fills a list, which shares the rows.
  static std::shared_ptr<SwitchRows> show(CRowsCtrl& list, TextId caption,
                                          std::span<const Switch> switches);
  void store() const;

  std::vector<RowId> rowsIn(RowId) const override;
  RowCell cell(RowId row, int column) const override;
  void tick(RowId row, int column, bool on) override;

 private:
  std::span<const Switch> switches_;
  std::vector<bool> on_;
};
