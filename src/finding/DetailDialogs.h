// What a search says of a single kind or effect, each in a dialog of its own.
#pragma once

#include "module/finding/CFindInfo.h"

namespace finding {

/// Whether there is more to say than that it is meant.
bool canEdit(Kind kind);
bool canEdit(Effect effect);
/// Nothing changes unless the user accepts it.
void editDetails(CFindInfo& info, Kind kind);
void editDetails(CFindInfo& info, Effect effect);

/// A dialog for one test: it works on a copy.
template <class Dialog, class Test, class... More>
void editIn(Test& test, const More&... more) {
  Dialog dialog(test, more...);
  if (dialog.DoModal() == IDOK) test = dialog.test;
}

}  // namespace finding
