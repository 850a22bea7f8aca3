/*
 * Passes the writing of new text on to one function set at run time.
 */
#include "tools/base/NewText.h"

#include <utility>

namespace tools {

namespace {

using Begun = std::shared_ptr<document::BegunText>;
bool (*writer)(WNodeHandle, Begun) = nullptr;

}  // namespace

bool writeNewText(WNodeHandle text, Begun begun) {
  // Until a writer is set, this yields false.
  return writer && writer(text, std::move(begun));
}

void setNewTextWriter(bool (*write)(WNodeHandle text, Begun begun)) {
  writer = write;
}

}  // namespace tools
