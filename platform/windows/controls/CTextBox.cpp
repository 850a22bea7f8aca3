/*
 * Makes a plain text field with centred lines and without scroll bars.
 */
#include "windows/controls/CTextBox.h"

#include <QPlainTextEdit>

#include "windows/native/Control.h"

std::unique_ptr<native::Window> CTextBox::makeNative(const CREATESTRUCT& create) {
  auto made = native::makeControl("QPlainTextEdit", this, native::widgetOf(create.parent));
  auto& text = dynamic_cast<QPlainTextEdit&>(made->widget());
  text.setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  text.setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  // This is a copy, so it must be given back to the document below. As the default it also holds
  // for lines added later.
  QTextOption option = text.document()->defaultTextOption();
  option.setAlignment(Qt::AlignHCenter);
  text.document()->setDefaultTextOption(option);
  return made;
}
