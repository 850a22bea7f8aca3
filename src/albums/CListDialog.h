// The files with which something went wrong, and why.
#pragma once

#include <string>
#include <vector>

#include "windows/dialogs/CDialog.h"

namespace albums {

struct Problem {
  std::string file;
  std::string reason;
};

class CListDialog : public CDialog {
 public:
  CListDialog(std::vector<Problem> problems, std::string message, std::string title);

 protected:
  bool OnInitDialog() override;

 private:
  std::vector<Problem> problems_;
  std::string message_;
  std::string title_;
};

}  // namespace albums
