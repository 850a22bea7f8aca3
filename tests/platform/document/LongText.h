// The long story in its linked frames, in a document.
#pragma once

#include "document/DocumentData.h"
#include "document/TEXT.h"
#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"
#include "fills/Fill.h"
#include "harness/Unlogged.h"
#include "platform/text/LongStory.h"

namespace text {

inline TEXT& addLongText(ZAdadTransDoc& document, int charactersInParagraph) {
  const auto shapes = linkedFrames();
  std::vector<document::NodeId> frames;
  const Result result = Unlogged::edit(document, [&](document::Draft& draft) {
    const auto spot = document::Spot::frontOf(draft.version().data().activeLayer);
    for (std::size_t i = 0; i < shapes.size(); ++i) {
      const auto story =
          i == 0 ? text::longStory(charactersInParagraph) : std::make_shared<const text::Story>();
      const Matrix place = Matrix::translation(double(i % 10) * 2e6, double(i / 10) * -2e6);
      frames.push_back(addText(draft, story, shapes[i], place, spot));
      draft.change(frames.back(), [](document::Node& node) {
        node.fill = std::make_shared<const fills::Fill>(colour::Colour::black());
      });
      if (i > 0) linkFrames(draft, frames[i - 1], frames[i]);
    }
    return Result();
  });
  document.GetTransactionMgr()->Init();
  return *document.text(result ? frames.front() : document::noNode);
}

}  // namespace text
