// A question about one of many files, whose answer may hold for all of them.
#pragma once

#include <string>

#include "windows/dialogs/CDialog.h"

namespace albums {

/// Masks of them say which buttons there are.
enum Answer : unsigned {
  goOn = 0x001,
  yes = 0x002,
  retry = 0x004,
  yesToAll = 0x008,
  ok = 0x010,
  ignoreAll = 0x020,
  no = 0x040,
  noToAll = 0x080,
  /// Also when the user closes the dialog.
  stop = 0x100,
};

class CConfirmDialog : public CDialog {
 public:
  /// `usual` is what Enter answers. Where that is none of the buttons nobody is asked: the answer
  /// is the first that lets the work go on.
  static Answer Ask(unsigned buttons, Answer usual, const std::string& title,
                    const std::string& text);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;

 private:
  CConfirmDialog(unsigned buttons, Answer usual, std::string title, std::string text);

  unsigned buttons_;
  Answer usual_;
  std::string title_;
  std::string text_;
};

}  // namespace albums
