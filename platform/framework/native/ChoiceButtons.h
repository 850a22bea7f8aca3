// A ChoiceField whose values stand beside each other, each as a button.
#pragma once

#include <QToolButton>

#include "framework/Fields.h"

namespace framework {

class ChoiceButtons : public QWidget {
 public:
  ChoiceButtons(const ChoiceField& field, const std::function<void()>& leave);

  void refresh();

 private:
  ChoiceField field_;
  std::vector<Choice> choices_;
  std::vector<QToolButton*> buttons_;
};

}  // namespace framework
