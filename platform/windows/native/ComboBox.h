// The box behind CComboBox.
#pragma once

#include <QComboBox>

#include "windows/controls/CComboBox.h"
#include "windows/native/Control.h"

namespace native {

class ComboBox : public Control<QComboBox, CComboBox> {
 public:
  ComboBox(CWnd* object, QWidget* parent);

  bool hasList = true;

  void showPopup() override;
  void hidePopup() override;

 protected:
  void wheelEvent(QWheelEvent* event) override;

 private:
  bool isOpen_ = false;
  bool otherChosen_ = false;
};

}  // namespace native
