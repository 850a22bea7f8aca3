#include "module/selection/text/GrowingFrames.h"

#include "application/text/TextPreferences.h"
#include "document/TUSR.h"

void growWithText(const document::Nodes& texts) {
  if (!textPreferences().GetExpandShrinkTxtFrame()) return;
  for (const WNodeHandle& text : texts) {
    const WNodeHandle last = lastFrameOf(text);
    if (!last.GetLocked()) fitFrameToText(last);
  }
}
