/*
 * Asks in a popup menu what to do with dropped data, and answers the effect together with a format
 * where one is needed. Objects in the program's own format can be copied and perhaps moved; other
 * data get one item for each distinct caption. Choices and menu items are added in step, so the
 * number of an item leads back to its choice.
 */
#include "module/docservices/DropMenu.h"

#include <algorithm>
#include <any>
#include <set>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/Reach.h"
#include "module/docview/transfer/ZAdadSrvrItem.h"
#include "names/texts/docservices.h"
#include "windows/menus/CMenu.h"

namespace {

std::string captionOf(const PasteFormat& format) {
  using enum PasteFormat::Kind;
  switch (format.kind) {
    case files:
      return loadString(texts::dropImport);
    case embeddedFiles:
      return loadString(texts::dropEmbed);
    case fileIcons:
      return loadString(texts::dropEmbedAsIcon);
    case linkedFiles:
      return loadString(texts::dropLink);
    default:
      return filled(loadString(texts::dropPasteAs), {loadString(format.name)});
  }
}

/// Others have decided before the user is asked whether they remove what was dragged, and what is
/// locked stays where it is.
bool canLeaveItsPlace(const COleDataObject& data) {
  // Kept in a variable because item points into it. The cast gives null if no such item is
  // attached, and then no move is offered.
  const std::any attached = data.attached();
  const auto* const item = std::any_cast<std::shared_ptr<const ZAdadSrvrItem>>(&attached);
  return item && std::ranges::all_of((*item)->objects(), [&](document::NodeId id) {
           const document::Version& version = (*item)->version();
           return isFree(version, *version.find(id), document::toChange);
         });
}

}  // namespace

DropChoice askAboutDrop(CWnd& window, const COleDataObject& data, unsigned allowed, PixelPoint at) {
  CMenu menu;
  std::vector<DropChoice> choices;
  const auto offer = [&](std::string caption, DropChoice choice) {
    // Added before the number is taken, so items count from 1 and 0 is left for no choice.
    choices.push_back(choice);
    menu.AppendMenu(UINT(choices.size()), std::move(caption));
  };
  if (data.IsDataAvailable(formats::drawing)) {
    if (allowed & DROPEFFECT_MOVE && canLeaveItsPlace(data))
      offer(loadString(texts::dropMove), {DROPEFFECT_MOVE});
    offer(loadString(texts::dropCopy), {DROPEFFECT_COPY});
  } else {
    std::set<std::string> captions;
    for (const PasteFormat* format : pasteFormatsOf(data)) {
      const bool isLink = format->kind == PasteFormat::Kind::linkedFiles;
      // Of several formats with the same caption, the first is offered.
      if (std::string caption = captionOf(*format); captions.insert(caption).second)
        offer(std::move(caption), {isLink ? DROPEFFECT_LINK : DROPEFFECT_COPY, format});
    }
  }
  menu.AppendSeparator();
  menu.AppendMenu(UINT(choices.size() + 1), loadString(texts::dropCancel));
  const UINT chosen = menu.choose(window, window.ClientToScreen(at));
  // With move, copy and cancel as 1, 2 and 3, choosing 2 gives choices[1]; 3 lies beyond the two
  // choices and gives an empty DropChoice, as 0 does.
  return chosen > 0 && chosen <= choices.size() ? choices[chosen - 1] : DropChoice();
}
