#include "tools/base/NewText.h"

namespace tools {

namespace {

bool (*writer)(WNodeHandle) = nullptr;

}  // namespace

bool writeNewText(WNodeHandle text) {
  return writer && writer(text);
}

void setNewTextWriter(bool (*write)(WNodeHandle text)) {
  writer = write;
}

}  // namespace tools
