#include "filters/Kinds.h"

#include "document/EffectGroups.h"
#include "document/TextFrames.h"
#include "document/Within.h"
#include "fills/Fill.h"
#include "fills/Outline.h"

namespace filters {

namespace {

using document::Draft;
using document::Node;
using document::NodeId;

void blacken(std::shared_ptr<const fills::Fill>& fill) {
  if (!fill || fill->isNone()) return;
  auto black = std::make_shared<fills::Fill>(colour::Colour::black());
  black->overprints = fill->overprints;
  fill = std::move(black);
}
void blacken(std::shared_ptr<const fills::Outline>& outline) {
  if (!outline || outline->isNone()) return;
  auto black = std::make_shared<fills::Outline>(*outline);
  black->colour = colour::Colour::black();
  outline = std::move(black);
}

void blackenText(Draft& draft, NodeId id) {
  const std::shared_ptr<const text::Story> story = draft.find(id)->details->story;
  if (story) {
    const auto change = [](text::CharacterFormat& format) {
      blacken(format.fill);
      blacken(format.outline);
    };
    if (auto black = story->reformat({0, story->length()}, change).story; !(*black == *story))
      setStory(draft, id, std::move(black));
  }
  draft.change(id, [](Node& text) {
    blacken(text.fill);
    blacken(text.outline);
  });
}

}  // namespace

void keepKinds(Draft& draft, const Kinds& kinds) {
  if (kinds.areAll()) return;
  const document::Version version = draft.version();
  const auto isWanted = [&](const Node& node) {
    const bool isPicture = node.details && node.details->image;
    return document::isText(node) ? kinds.texts : isPicture ? kinds.pictures : kinds.lines;
  };
  // Shadows and contours of words say these, too.
  const auto isOfUnwanted = [&](const Node& node) {
    if (!isEffectGroup(node)) return false;
    bool isAnyWanted = false;
    for (const NodeId control : controlsOf(node)) {
      forEachWithin(version, *version.find(control), [&](const Node& each) {
        isAnyWanted |= each.treeNodeType == document::TreeNodeType::object && isWanted(each);
      });
    }
    return !isAnyWanted;
  };
  std::vector<NodeId> unwanted;
  std::vector<NodeId> effects;
  std::vector<NodeId> texts;
  document::forEachOnPages(version, [&](const Node& node) {
    if (isStructural(node.treeNodeType)) return true;
    if (isOfUnwanted(node)) {
      effects.push_back(node.id);
      return false;
    }
    if (!isWanted(node)) {
      unwanted.push_back(node.id);
    } else if (document::isText(node)) {
      texts.push_back(node.id);
    }
    return true;
  });
  for (const NodeId id : effects)
    draft.change(id, [](Node& node) { node.flags.isVisibleItself = false; });
  for (const NodeId id : unwanted) {
    draft.change(id, [](Node& node) {
      // What lies in it may be wanted.
      if (node.children.isEmpty()) {
        node.flags.isVisibleItself = false;
      } else {
        node.fill = nullptr;
        node.outline = nullptr;
      }
    });
  }
  if (kinds.blackTexts)
    for (const NodeId id : texts) blackenText(draft, id);
}

}  // namespace filters
