/*
 * Finds the words and icons for the rows of the drawing's tree, from the name, kind and flags of a
 * node. wordsOf gives the plain text and labelOf builds on it for display. hasRemark and
 * remarkText share one numbering of the extra rows under an object, so they have to be changed
 * together.
 */
#include "module/objectmanager/TreeLabels.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/Bends.h"
#include "document/NumberedProperties.h"
#include "document/PageTree.h"
#include "module/selection/ObjectKinds.h"
#include "names/texts/objectmanager.h"
#include "names/texts/start.h"
#include "names/texts/status.h"

using document::Node;
using document::TreeNodeType;
using document::Version;

namespace {

std::string pageLabel(const Version& version, const Node& page) {
  if (page.id == document::masterPage) return loadString(texts::objectsMasterPage);
  const auto pages = version.pages();
  // Counted from one: the third page is at offset 2 and gives "3". The search compares addresses,
  // so the page must be a node of this very version.
  const auto number = std::to_string(std::ranges::find(pages, &page) - pages.begin() + 1);
  return page.name().empty() ? loadString(texts::pageWord) + number : number + ": " + page.name();
}

}  // namespace

std::string wordsOf(const Version& version, const Node& node) {
  if (node.treeNodeType == TreeNodeType::page) return pageLabel(version, node);
  // A structural node without a name gives an empty text, as no kind is put in its place.
  if (!node.name().empty() || isStructural(node.treeNodeType)) return node.name();
  return linkedKindText(version, node);
}

std::string labelOf(const Version& version, const Node& node) {
  const std::string words = wordsOf(version, node);
  // Only the text for a kind gets a capital; names stay as the user wrote them.
  const bool isKind = node.name().empty() && !isStructural(node.treeNodeType);
  return isKind ? withCapital(words) : words;
}

const char* treeIcon(const Node& node) {
  if (node.treeNodeType == TreeNodeType::page) return "page-setup";
  if (node.treeNodeType == TreeNodeType::layer) return "layer";
  // The lock takes the place of the kind's icon. Layers have returned before this, so a locked one
  // keeps its own.
  return node.flags.isLockedItself || node.flags.isLockedByProgram ? "locked" : kindIcon(node);
}

bool hasRemark(const Node& node, int remark) {
  using enum document::EffectKind;
  constexpr document::EffectKind bends[] = {envelope, perspective, distortion};
  if (remark == 0) return node.details && node.details->lens;
  if (remark == remarkCount - 1)
    return document::findProperty<std::string>(node, document::svgAttributesProperty);
  // Remarks 1 to 3 are the bends, so remark 2 reads entry 1, the perspective. A number outside 0
  // to 4 would reach past the array.
  return lastBend(node, bends[remark - 1]) != nullptr;
}

std::string remarkText(int remark) {
  constexpr TextId words[remarkCount] = {texts::lensPart, texts::envelopePart,
                                         texts::perspectivePart, texts::distortionPart,
                                         texts::svgPart};
  return withCapital(loadString(words[remark]));
}
