#include "document/Dressing.h"

#include "document/DocumentData.h"
#include "styles/WStyleList.h"

namespace document {

void dress(Node& node, const Version& version) {
  const WStyle& style = *version.data().styles->defaultOf(styles::Kind::graphic);
  if (!node.outline) node.outline = style.outline().GetRefCountOutline();
  if (!node.fill && !style.fill().GetCGEFill().isNone()) node.fill = style.fill().GetRefCountFill();
}

}  // namespace document
