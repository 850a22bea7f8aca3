#include "module/selection/text/OtherWords.h"

#include "application/text/OnscreenText.h"
#include "document/Clones.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/operations/Objects.h"
#include "document/operations/text/TextLog.h"

using document::Node;

Result logOtherWords(WNodeHandle text, const std::shared_ptr<const text::Story>& story) {
  ZAdadTransDoc& drawing = *text.GetDocument();
  const Node& node = *drawing.version().find(text.GetStaticID());
  const OnscreenText* const edited = OnscreenText::of(drawing);
  const bool isEdited = edited && &edited->stream() == textOf(text);
  // A symbol would be left without anything to show.
  const bool isInSymbol = !isFree(drawing.version(), node, {document::Bar::noPage});
  if (node.pathType == document::PathType::artisticText && !isEdited && !isInSymbol &&
      story->text().empty()) {
    document::Nodes gone = drawing.handles(clonesOf(drawing.version(), node));
    gone.push_back(text);
    return LogObjectDelete({drawing, gone});
  }
  return LogTextEdit(text, story);
}
