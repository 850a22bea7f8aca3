// A file that a web page shows by itself, such as a film, or an applet that runs there.
#pragma once

#include "document/WNodeHandle.h"
#include "module/web/AttributeGrid.h"
#include "module/web/WebLayer.h"

namespace web {

/// The numbers stand in drawings.
enum class ActiveKind { applet = 0, file = 1, picture = 2 };

struct ActiveObject {
  ActiveKind kind = ActiveKind::file;
  /// A path on this machine, or an address.
  std::string file;

  // Of an applet.
  std::string code;
  std::string codeFolder;
  std::string alternative;
  Attributes parameters;

  friend bool operator==(const ActiveObject&, const ActiveObject&) = default;
};

/// Nothing for other objects.
std::optional<ActiveObject> activeObjectOf(const document::Node& node);

/// A box without width or height gets an inch there. A mere place gets a square that is larger on
/// larger paper.
Result placeActiveObject(WVGDoc& document, const ActiveObject& object, Rect box);
/// A picture that can be read is shown, and the width follows it.
Result changeActiveObject(WVGDoc& document, const WNodeHandle& handle, ActiveObject object);

/// Whether browsers show such files. Others have no business in a published folder.
bool isForBrowsers(const std::string& file);
/// Whether there is something that the page could show.
bool hasSource(const ActiveObject& object);
/// `address` leads from the page to the file; empty for none.
std::string markupOf(const ActiveObject& object, const std::string& address, PixelSize size);

}  // namespace web
