#include "module/selection/text/GrowingFrames.h"

#include "application/text/TextPreferences.h"
#include "document/FittingFrames.h"
#include "document/KeyFrames.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"

void growWithText(const document::Nodes& texts) {
  if (!textPreferences().GetExpandShrinkTxtFrame()) return;
  for (const WNodeHandle& text : texts) {
    const WNodeHandle last = lastFrameOf(text);
    const document::Version& version = last.GetDocument()->version();
    if (isFree(version, *version.find(last.GetStaticID()), document::toChange))
      fitFrameToText(last);
  }
}

void growWithText(document::Draft& draft, document::NodeId text) {
  if (!textPreferences().GetExpandShrinkTxtFrame()) return;
  const document::NodeId last = framesOf(draft.version(), *draft.find(text)).back();
  if (isFree(draft.version(), *draft.find(last), document::toChange)) fitFrameToText(draft, last);
}

Result growWithStep(ZAdadTransDoc& document, const std::function<Result()>& step) {
  if (!textPreferences().GetExpandShrinkTxtFrame()) return step();
  return document::allOrNothing(document, [&] {
    Result done = step();
    for (const document::NodeId id : seenNow(document.version(), document.selection().ids())) {
      const WNodeHandle text = document.handle(id);
      if (!done) break;
      if (fitsItsFrame(text)) continue;
      done = LogTextEdit(text, [&text](TEXT&, document::Draft& draft) {
        growWithText(draft, text.GetStaticID());
        return true;
      });
    }
    return done;
  });
}
