#include "document/operations/ColourStyles.h"

#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/TransactionTable.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/PagePaths.h"
#include "styles/WStyleList.h"

using document::Subject;

namespace {

template <class Data>
Result logColourStyles(const Subject& document, int type, document::ColourStylesData styles) {
  Data data;
  static_cast<document::ColourStylesData&>(data) = std::move(styles);
  return document::log(document, type, data);
}

}  // namespace

Result LogColorStylesAutoCreate(const Subject& document, document::ColourStylesData styles) {
  return logColourStyles<IDrawColorStylesAutoCreateData>(document, 234, std::move(styles));
}

Result LogColorStylesMove(const Subject& document, document::ColourStylesData styles) {
  return logColourStyles<IDrawColorStylesMoveData>(document, 236, std::move(styles));
}

Result LogColorStylesDelete(const Subject& document, document::ColourStylesData styles) {
  return logColourStyles<IDrawColorStylesDeleteData>(document, 237, std::move(styles));
}

Result LogColorStylesUpdate(const Subject& document, document::ColourStylesData styles) {
  return logColourStyles<IDrawColorStylesUpdateData>(document, 238, std::move(styles));
}

namespace document::operations {

Result setColourStyles(Work& work, ColourStylesData& data) {
  work.draft.data().colourStyles = data.styles;
  const std::vector<NodeId> all = objectsBelow(work.version(), {pagesRoot, masterRoot, symbolRoot});
  if (!data.places.empty()) {
    ColourFollowing beginning(*data.styles, data.places);
    const std::vector<NodeId> meant =
        work.nodes.empty() ? all : objectsIn(work.version(), work.nodes);
    for (const NodeId id : meant) beginning.run(work.draft, id);
  }
  ColourFollowing following(*data.styles);
  for (const NodeId id : all) following.run(work.draft, id);
  // Named styles have colours too.
  auto named = std::make_shared<WStyleList>(*work.version().data().styles);
  for (const WStylePtr& style : work.version().data().styles->GetArrayOfNamedStyles()) {
    TXT_Attributes own = style->parts().own;
    const auto fill = following.now(own.character.fill);
    const auto outline = following.now(own.character.outline);
    if (fill == own.character.fill && outline == own.character.outline) continue;
    own.character.fill = fill;
    own.character.outline = outline;
    (void)named->update(style->GetName(), own);
  }
  work.draft.data().styles = std::move(named);
  return {};
}

}  // namespace document::operations
