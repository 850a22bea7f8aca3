// The style of what is selected, on bars and among the properties.

#include "document/DocumentData.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/selection/StyleUse.h"
#include "module/styles/StylePreview.h"
#include "module/styles/Styles.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

using framework::Choice;

namespace {

constexpr PixelSize sampleSize{44, 18};

Choice shown() {
  const WVGDoc* const document = GetActiveVGDoc();
  const StyledObject source = document ? GetStyleSourceObject(*document) : StyledObject();
  if (!source) {
    // That of what is drawn next.
    const bool isNext = document && document->selection().isEmpty();
    return isNext ? Choice{nameForUser(WTBItemsMgr().defaultStyle()), ""} : Choice();
  }
  return {nameForUser(*source.style) + (source.isOverridden ? " *" : ""), ""};
}

std::vector<Choice> choices() {
  std::vector<Choice> choices;
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) return choices;
  for (const WStylePtr& style : stylesForSelection(*document))
    choices.push_back({nameForUser(*style), "", pictureOf(style, sampleSize)});
  return choices;
}

void choose(std::size_t place) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  const std::vector<WStylePtr> styles = stylesForSelection(*document);
  if (place < styles.size())
    tools::report(ApplyStyleToSelection(*document, styles[place]->GetName()));
}

}  // namespace

void registerStyleField(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::styleOfSelection,
                       {framework::ChoiceField{{}, 150, &choices, &shown, &choose}});
}
