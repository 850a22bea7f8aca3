// Lets the program decide whether an entry of a list or tree is renamed, and shows its picture in
// true colours.
#pragma once

#include <QPixmap>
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

 protected:
  void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
    QStyledItemDelegate::initStyleOption(option, index);
    // Qt would tint the picture of a chosen row.
    const QVariant picture = index.data(Qt::DecorationRole);
    if (picture.typeId() == QMetaType::QPixmap)
      option->icon.addPixmap(picture.value<QPixmap>(), QIcon::Selected);
  }

 private:
  MayEdit mayEdit_;
  Accepts accepts_;
};

}  // namespace native
