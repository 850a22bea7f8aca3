/*
 * Opens a popup line over a numeric box and hands its text back on closing. The popup deletes
 * itself when closed, so open() keeps no pointer to it.
 */
#include "windows/native/FullEditor.h"

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>

#include "windows/native/NumericBox.h"

namespace native {

void FullEditor::open(NumericBox& box) {
  auto* const editor = new FullEditor(box);
  const QRect own(box.mapToGlobal(QPoint()), box.size());
  const QRect around = box.window()->frameGeometry();
  QRect place = own.translated(0, own.height() + 1);
  place.setWidth(own.width() * 2);
  // At the right border the right edges are aligned instead: a box 60 wide gets a field of 120
  // that reaches 60 further left.
  if (place.right() > around.right()) place.moveRight(own.right());
  if (place.left() < around.left()) place.moveLeft(around.left() + 4);
  if (place.bottom() > around.bottom()) place.moveBottom(own.top() - 1);
  editor->setGeometry(place);
  editor->show();
  editor->field_->setFocus();
}

FullEditor::FullEditor(NumericBox& box)
    : QFrame(&box, Qt::Popup), box_(box), field_(new QLineEdit(box.text())) {
  setAttribute(Qt::WA_DeleteOnClose);
  auto* const row = new QHBoxLayout(this);
  row->setContentsMargins(0, 0, 0, 0);
  row->addWidget(field_);
  field_->setMaxLength(box.textLimit());
  field_->selectAll();
}

void FullEditor::keyPressEvent(QKeyEvent* event) {
  switch (event->key()) {
    case Qt::Key_Escape:
      // Must be cleared before close(), because closeEvent() reads it to decide whether the box
      // gets the text. Any other way of closing leaves it true.
      isTaken_ = false;
      [[fallthrough]];
    case Qt::Key_Return:
    case Qt::Key_Enter:
      close();
      break;
    default:
      QFrame::keyPressEvent(event);
  }
}

void FullEditor::closeEvent(QCloseEvent* event) {
  QFrame::closeEvent(event);
  if (isTaken_) box_.enter(field_->text());
  box_.setFocus();
}

}  // namespace native
