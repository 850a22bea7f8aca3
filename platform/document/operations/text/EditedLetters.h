// While a text is edited on the screen, outlines go to its selected letters instead of the object,
// or to what is typed next.
#pragma once

#include <functional>

#include "document/TransactionTable.h"
#include "fills/Outline.h"

namespace document {

/// `next` makes the new one of what a letter has now. False when the operation does not concern
/// such letters, and nothing was done.
bool changeEditedOutlines(Work& work,
                          const std::function<fills::OutlinePtr(const fills::OutlinePtr&)>& next);

}  // namespace document
