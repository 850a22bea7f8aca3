// The program's rows as Qt asks for them.
#pragma once

#include <QAbstractItemModel>
#include <functional>
#include <unordered_map>

#include "windows/controls/RowModel.h"

namespace native {

class Rows : public QAbstractItemModel {
 public:
  explicit Rows(QObject* parent);
  ~Rows() override;

  void setSource(std::shared_ptr<RowModel> source);
  /// Asks for nothing any more. The source itself may be at work: it lives as long as this does.
  void letGo() { past_ = std::move(source_); }
  void setTitles(std::vector<std::string> titles);
  /// False where refresh() would find everything as it was.
  bool mayHaveChanged(RowId row) const;
  /// Looks again at the rows in a row; at those below them too, as far as they are known.
  void refresh(RowId row, bool withBranches);

  void refreshCells() { asked_.reset(); }

  const RowCell& cellAt(const QModelIndex& index) const;
  bool mayEdit(const QModelIndex& index) const;
  bool mayChoose(const QModelIndex& index) const;
  std::string tipOf(const QModelIndex& index) const {
    return source_ ? source_->tip(idOf(index)) : std::string();
  }
  bool isSearchable() const { return source_ && source_->isSearchable(); }
  std::optional<int> typedColumn() const { return source_ ? source_->typedColumn() : std::nullopt; }
  void setDraggable(bool on) { isDraggable_ = on; }
  /// Hears that the user has ticked or edited a cell.
  std::function<void()> onSet;
  static RowId idOf(const QModelIndex& index);
  /// Invalid for a row that has gone, and for one in a branch that nobody has opened yet, unless
  /// `opens` looks there too.
  QModelIndex indexOf(RowId row, bool opens = false) const;

  QModelIndex index(int place, int column, const QModelIndex& parent = {}) const override;
  QModelIndex parent(const QModelIndex& index) const override;
  int rowCount(const QModelIndex& parent = {}) const override;
  int columnCount(const QModelIndex& = {}) const override;
  bool hasChildren(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  bool setData(const QModelIndex& index, const QVariant& value, int role) override;
  /// How Qt finds what the user types.
  QModelIndexList match(const QModelIndex& start, int role, const QVariant& value, int hits,
                        Qt::MatchFlags flags) const override;
  QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
  Qt::ItemFlags flags(const QModelIndex& index) const override;

 private:
  /// The rows in a row. An index points to the branch that it stands in.
  struct Branch;

  Branch* branchOf(const QModelIndex& parent) const;
  QModelIndex indexOf(const Branch& branch) const;
  void remove(Branch& branch, int first, int end);
  void insert(Branch& branch, const std::vector<RowId>& now, int first, int end);

  std::shared_ptr<RowModel> source_, past_;
  std::vector<std::string> titles_{""};
  bool isDraggable_ = false;
  mutable std::unordered_map<RowId, std::unique_ptr<Branch>> branches_;
  /// The cell that was asked for last: Qt asks for each part of it by itself.
  struct Asked {
    RowId row;
    int column;
    RowCell cell;
  };
  mutable std::optional<Asked> asked_;
  /// Of the rows that were asked for: whether the sign that opens them stands beside them.
  mutable std::unordered_map<RowId, bool> signs_;
};

}  // namespace native
