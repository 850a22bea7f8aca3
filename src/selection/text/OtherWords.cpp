#include "module/selection/text/OtherWords.h"

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "document/Clones.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/operations/Objects.h"
#include "document/operations/text/TextLog.h"

using document::Node;

bool isSaidByOther(WNodeHandle text, const document::Nodes& texts) {
  const ZAdadTransDoc& drawing = *text.GetDocument();
  const Node& node = *drawing.version().find(text.GetStaticID());
  return masterOf(node) != document::noNode && !node.details->links.own.shape &&
         std::ranges::count(texts, drawing.handle(masterOf(node))) > 0;
}

Result logOtherWords(WNodeHandle text, const std::shared_ptr<const text::Story>& story) {
  ZAdadTransDoc& drawing = *text.GetDocument();
  const Node& node = *drawing.version().find(text.GetStaticID());
  const OnscreenText* const edited = OnscreenText::of(drawing);
  const bool isEdited = edited && &edited->stream() == textOf(text);
  // A symbol would be left without anything to show.
  const bool isInSymbol = !isFree(drawing.version(), node, {document::Bar::noPage});
  if (node.pathType == document::PathType::artisticText && !isEdited && !isInSymbol &&
      story->text().empty()) {
    std::vector<document::NodeId> gone = clonesOf(drawing.version(), node);
    std::erase_if(gone, [&](document::NodeId clone) {
      return drawing.version().find(clone)->details->links.own.shape;
    });
    gone.push_back(node.id);
    return LogObjectDelete({drawing, drawing.handles(gone)});
  }
  return LogTextEdit(text, story);
}

Event<const ReplacedWords&>& wordsReplaced() {
  static Event<const ReplacedWords&> event;
  return event;
}
