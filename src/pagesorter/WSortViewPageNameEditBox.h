// The field in which the name of a page is typed, where the page sorter shows it. Enter and a click
// elsewhere keep the name, Escape leaves it as it was.
#pragma once

#include "document/WNodeHandle.h"
#include "windows/controls/CTextBox.h"

class WSortViewPageNameEditBox : public CTextBox {
 public:
  static constexpr int id = 1000;
  static constexpr int longestName = 32;

  explicit WSortViewPageNameEditBox(WNodeHandle page) : page_(page) {}

  const WNodeHandle& page() const { return page_; }
  /// What the user wants the page to be called; nothing when he has not changed it.
  std::optional<std::string> newName() const;

  bool PreTranslateMessage(MSG& message) override;

 private:
  WNodeHandle page_;
  bool isCancelled_ = false;
};
