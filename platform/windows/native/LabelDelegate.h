// Lets the program decide whether an entry of a list or tree is renamed.
#pragma once

#include <QStyledItemDelegate>
#include <functional>
#include <string>

namespace native {

class LabelDelegate : public QStyledItemDelegate {
 public:
  using MayEdit = std::function<bool(const QModelIndex&)>;
  using Accepts = std::function<bool(const QModelIndex&, const std::string& text)>;

  LabelDelegate(QObject* parent, MayEdit mayEdit, Accepts accepts)
      : QStyledItemDelegate(parent), mayEdit_(std::move(mayEdit)), accepts_(std::move(accepts)) {}

  QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option,
                        const QModelIndex& index) const override {
    return mayEdit_(index) ? QStyledItemDelegate::createEditor(parent, option, index) : nullptr;
  }

  void setModelData(QWidget* editor, QAbstractItemModel* model,
                    const QModelIndex& index) const override {
    if (accepts_(index, editor->property("text").toString().toStdString())) {
      QStyledItemDelegate::setModelData(editor, model, index);
    }
  }

 private:
  MayEdit mayEdit_;
  Accepts accepts_;
};

}  // namespace native
