// What is saved can be opened, and is the same. Walks ask it after each of their steps.
#pragma once

#include <string>

#include "document/Draft.h"

class Reopening {
 public:
  /// What becomes of a drawing that is saved and opened again; empty when it stays what it is. That
  /// takes longer than most steps, so that only some are tried.
  std::string fault(const document::Drawing& drawing);

 private:
  int steps_ = 0;
};
