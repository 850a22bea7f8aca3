// The box behind CComboBox. In one that can be edited, what is typed is the value; where a
// beginning is meant to be enough, as with names of fonts, the dialog gives the box the property
// "completes".
#pragma once

#include <QComboBox>

#include "windows/controls/CComboBox.h"
#include "windows/native/Control.h"

namespace native {

/// Ends a text that has no room with dots: the style would cut it in the middle of a letter.
void shortenText(QStyleOptionComboBox& option, const QComboBox& box);

class ComboBox : public Control<QComboBox, CComboBox> {
 public:
  ComboBox(CWnd* object, QWidget* parent);

  bool hasList = true;

  void showPopup() override;
  void hidePopup() override;

 protected:
  void focusInEvent(QFocusEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void wheelEvent(QWheelEvent* event) override;
  void initStyleOption(QStyleOptionComboBox* option) const override;

 private:
  bool isOpen_ = false;
  bool otherChosen_ = false;
};

}  // namespace native
