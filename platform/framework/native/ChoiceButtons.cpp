#include "framework/native/ChoiceButtons.h"

#include <QHBoxLayout>

#include "framework/native/IconView.h"
#include "windows/native/Window.h"

namespace framework {

ChoiceButtons::ChoiceButtons(const ChoiceField& field, const std::function<void()>& leave)
    : field_(field), choices_(field.choices()) {
  auto* const row = new QHBoxLayout(this);
  row->setContentsMargins(0, 0, 0, 0);
  row->setSpacing(0);
  for (std::size_t place = 0; place < choices_.size(); ++place) {
    auto* const button = new QToolButton;
    button->setIcon(iconOf(choices_[place]));
    button->setIconSize({16, 16});
    button->setToolTip(native::toQt(choices_[place].text));
    button->setAccessibleName(native::toQt(choices_[place].text));
    button->setCheckable(true);
    button->setFocusPolicy(Qt::TabFocus);
    connect(button, &QToolButton::clicked, this, [this, place, leave] {
      leave();
      field_.choose(place);
      refresh();
    });
    row->addWidget(button);
    buttons_.push_back(button);
  }
  row->addStretch();
}

void ChoiceButtons::refresh() {
  const Choice shown = field_.shown();
  for (std::size_t place = 0; place < choices_.size(); ++place) {
    buttons_[place]->setChecked(choices_[place].text == shown.text);
  }
}

}  // namespace framework
