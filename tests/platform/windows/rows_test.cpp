// Trees and tables over a model: what is asked for, and what stays when the rows change.
#include <QAbstractItemView>
#include <thread>

#include "platform/windows/OpenDialogs.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/native/Window.h"

namespace {

using testing::UnorderedElementsAre;

/// Row 0 holds 1 to `many`, the last of which holds some more.
struct Parts : RowModel {
  static constexpr RowId many = 100000;

  std::map<RowId, std::vector<RowId>> rows{{topRow, {0, many + 1}}, {many, {many + 2, many + 3}}};
  mutable int cells = 0;

  Parts() {
    for (RowId row = 1; row <= many; ++row) rows[0].push_back(row);
  }
  std::vector<RowId> rowsIn(RowId parent) const override {
    const auto found = rows.find(parent);
    return found == rows.end() ? std::vector<RowId>() : found->second;
  }
  bool hasRows(RowId row) const override { return rows.contains(row); }
  RowId parentOf(RowId row) const override {
    for (const auto& [parent, all] : rows) {
      if (std::ranges::find(all, row) != all.end()) return parent;
    }
    return topRow;
  }
  RowCell cell(RowId row, int) const override {
    ++cells;
    return {.text = std::to_string(row)};
  }
};

class RowsTest : public OpenDialogs {
 protected:
  void SetUp() override {
    OpenDialogs::SetUp();
    tree.Create(nullptr, {0, 0, 300, 400});
    tree.SetModel(parts);
    tree.ShowWindow(SW_SHOW);
    settle();
  }
  void TearDown() override {
    tree.DestroyWindow();
    OpenDialogs::TearDown();
  }

  std::shared_ptr<Parts> parts = std::make_shared<Parts>();
  CRowsCtrl tree;
};

}  // namespace

TEST_F(RowsTest, AsksOnlyForWhatIsInSight) {
  tree.Expand(0);
  settle();
  // A real screen shows it in its own time.
  for (int wait = 0; wait < 300 && parts->cells <= 10; ++wait) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    settle();
  }
  EXPECT_LT(parts->cells, 1000);
  EXPECT_GT(parts->cells, 10);
}

/// As when the user comes back to a drawing: nothing has been painted yet.
TEST_F(RowsTest, RowsOfBranchesThatHaveJustBeenOpenedCanBeChosen) {
  tree.SetModel(std::make_shared<Parts>());
  tree.SetExpandedRows({0, Parts::many});
  tree.SelectRows({Parts::many + 3});
  EXPECT_THAT(tree.selectedRows(), UnorderedElementsAre(Parts::many + 3));
}

TEST_F(RowsTest, WhatIsOpenAndChosenStaysWhenRowsComeGoAndMove) {
  const RowId last = Parts::many;
  tree.SelectRows({last + 3, 2}, true);
  EXPECT_TRUE(tree.IsExpanded(0) && tree.IsExpanded(last));
  EXPECT_THAT(tree.selectedRows(), UnorderedElementsAre(2, last + 3));

  auto& rows = parts->rows[0];
  rows.erase(rows.begin(), rows.begin() + 1);
  rows.insert(rows.begin(), last + 9);
  tree.Refresh();
  EXPECT_THAT(tree.selectedRows(), UnorderedElementsAre(2, last + 3));
  EXPECT_TRUE(tree.IsExpanded(last));

  // Into another row, and then away.
  rows.pop_back();
  parts->rows[last + 1] = {last};
  tree.Refresh();
  tree.Expand(last + 1);
  tree.Refresh();
  EXPECT_TRUE(tree.IsExpanded(last));
  parts->rows.erase(last);
  parts->rows[last + 1].clear();
  tree.Refresh();
  EXPECT_THAT(tree.selectedRows(), UnorderedElementsAre(2));
}

/// Qt deletes the widget later; until then its timers look at the rows.
TEST_F(RowsTest, NothingIsAskedForWhenTheWindowHasEnded) {
  const auto& view = dynamic_cast<QAbstractItemView&>(*native::widgetOf(&tree));
  tree.DestroyWindow();
  const int cells = parts->cells;
  EXPECT_FALSE(view.model()->data(view.model()->index(1, 0)).isValid());
  EXPECT_EQ(parts->cells, cells);
}
