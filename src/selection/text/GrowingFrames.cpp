#include "module/selection/text/GrowingFrames.h"

#include "application/text/TextPreferences.h"
#include "document/Reach.h"
#include "document/TUSR.h"

void growWithText(const document::Nodes& texts) {
  if (!textPreferences().GetExpandShrinkTxtFrame()) return;
  for (const WNodeHandle& text : texts) {
    const WNodeHandle last = lastFrameOf(text);
    const document::Version& version = last.GetDocument()->version();
    if (isFree(version, *version.find(last.GetStaticID()), document::toChange))
      fitFrameToText(last);
  }
}
