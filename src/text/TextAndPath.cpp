#include "module/text/TextAndPath.h"

#include "document/KeyFrames.h"
#include "document/TextFrames.h"
#include "module/docview/WVGDoc.h"
#include "tools/text/TextTargets.h"

std::optional<TextAndPath> selectedTextAndPath(const WVGDoc& document) {
  const auto ids = document::selectedNow(document);
  if (ids.size() != 2) return std::nullopt;
  const document::Version& version = document.version();
  for (const int text : {0, 1}) {
    if (document::isText(*version.find(ids[text])) &&
        tools::canRunAlong(document.handle(ids[text]), document.handle(ids[1 - text]))) {
      return TextAndPath{document.handle(ids[text]), document.handle(ids[1 - text])};
    }
  }
  return std::nullopt;
}
