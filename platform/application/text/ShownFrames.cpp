#include "application/text/ShownFrames.h"

#include "document/DocumentData.h"
#include "document/TUSR.h"
#include "document/ZAdadTransDoc.h"

std::vector<WNodeHandle> shownFrames(WNodeHandle text) {
  std::vector<WNodeHandle> frames;
  const ZAdadTransDoc* const document = text.GetDocument();
  if (!document) return frames;
  const document::Version& version = document->version();
  for (WNodeHandle each = TUSRGetFirstTextFrame(text); each; each = TUSRGetNextTextFrame(each)) {
    const document::Node* const page = version.pageOf(*version.find(each.GetStaticID()));
    if (page && page->id == version.data().activePage) frames.push_back(each);
  }
  return frames;
}
