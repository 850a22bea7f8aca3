// A panel beside the drawing. It docks at an edge, shares its place with others as tabs, or floats.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "com/Guid.h"
#include "windows/CWnd.h"

/// Sent to the window of each panel that can be seen, when the bars are brought up to date.
constexpr UINT WM_IDLEUPDATECMDUI = 0x0363;

namespace framework {

using MakeWindow = std::function<std::unique_ptr<CWnd>(CWnd& parent)>;

struct Docker {
  GUID id;
  /// Where it is empty, that of its command.
  std::string caption = {};
  /// Makes the panel's window in `parent` when it is first shown; null when that fails. Closing the
  /// panel ends it.
  MakeWindow make = {};
  /// Where it opens until the user moves it: panels on structure above, settings below, and wide
  /// ones under the drawing.
  enum class Stack { structure, settings, underDrawing } stack = Stack::settings;
  bool isOpenAtFirst = false;
  /// Brings it to the front and closes it, and has a tick while it is open; 0 for none.
  UINT command = 0;
};

}  // namespace framework
