// Formatted text as a control: it tells its dialog of clicked links.
#pragma once

#include "windows/controls/CHypertext.h"
#include "windows/native/Control.h"
#include "windows/native/Hypertext.h"

namespace native {

class HypertextControl : public Control<Hypertext, CHypertext> {
 public:
  HypertextControl(CWnd* object, QWidget* parent) : Control(object, parent) {
    setOpenLinks(false);
    connect(this, &QTextBrowser::anchorClicked, this, [this](const QUrl& link) {
      clicked = document()->baseUrl().resolved(link).toString().toStdString();
      tell(HTN_LINK);
    });
  }

  std::string clicked;
};

}  // namespace native
