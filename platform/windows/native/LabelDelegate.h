// Lets the program decide whether an entry of a list or tree is renamed, and shows its picture in
// true colours.
#pragma once

#include <QCompleter>
#include <QLineEdit>
#include <QPixmap>
#include <QStyledItemDelegate>
#include <QTimer>
#include <functional>
#include <string>

namespace native {

class LabelDelegate : public QStyledItemDelegate {
 public:
  /// How many letters at the end of a name stay when another is typed.
  static constexpr int endingRole = Qt::UserRole + 1;
  /// Texts that are listed below the one that is edited.
  static constexpr int choicesRole = Qt::UserRole + 2;

  using MayEdit = std::function<bool(const QModelIndex&)>;
  using Accepts = std::function<bool(const QModelIndex&, const std::string& text)>;

  LabelDelegate(QObject* parent, MayEdit mayEdit, Accepts accepts)
      : QStyledItemDelegate(parent), mayEdit_(std::move(mayEdit)), accepts_(std::move(accepts)) {}

  QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option,
                        const QModelIndex& index) const override {
    if (!mayEdit_(index)) return nullptr;
    QWidget* const editor = QStyledItemDelegate::createEditor(parent, option, index);
    auto* const line = qobject_cast<QLineEdit*>(editor);
    const QStringList choices = index.data(choicesRole).toStringList();
    if (line && !choices.isEmpty()) {
      auto* const list = new QCompleter(choices, line);
      list->setCompletionMode(QCompleter::UnfilteredPopupCompletion);
      line->setCompleter(list);
      QTimer::singleShot(0, list, [list] { list->complete(); });
    }
    const int ending = index.data(endingRole).toInt();
    if (line && ending > 0) {
      // After the list has chosen all of it, unless the user types already.
      QTimer::singleShot(0, line, [=] {
        if (line->hasSelectedText())
          line->setSelection(0, std::max(0, int(line->text().size()) - ending));
      });
    }
    return editor;
  }

  /// Once: the list may change around the name while the user types another.
  void setEditorData(QWidget* editor, const QModelIndex& index) const override {
    constexpr const char* isFilled = "isFilled";
    if (editor->property(isFilled).toBool()) return;
    editor->setProperty(isFilled, true);
    QStyledItemDelegate::setEditorData(editor, index);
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
