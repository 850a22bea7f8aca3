/*
 * Picks the four manual topics, for kind, fill, outline and effect, that fit a list of objects.
 * `topicsOf` looks up each id, lets `objectTopic` and `effectTopic` classify the node with the
 * help of the constant tables, and gathers the answers in one CommonProperty per topic. Where the
 * contributing objects agree, their own topic is returned, otherwise a general one. A key that its
 * table doesn't list is no error: the lookup then gives the fallback its caller passed.
 */
#include "module/selection/ObjectTopics.h"

#include "document/Bends.h"
#include "module/selection/NodeTests.h"
#include "module/selection/SelectionFacts.h"

using document::Node;
using document::PathType;
using document::TreeNodeType;

namespace {

constexpr int anyObject = 11001, anyFill = 11041, noFill = 11042, outline = 11051,
              noOutline = 11052, noEffect = 11022, severalEffects = 11021;

template <class Key>
using Topics = std::pair<Key, int>;

constexpr Topics<PathType> objectTopics[] = {
    {PathType::rectangle, 11003},    {PathType::ellipse, 11004},   {PathType::curve, 11005},
    {PathType::artisticText, 11006}, {PathType::bitmap, 11007},    {PathType::paragraphText, 11008},
    {PathType::embedded, 11009},     {PathType::polygon, 11010},   {PathType::guideline, 11015},
    {PathType::connector, 11016},    {PathType::liveShape, 11017}, {PathType::activeObject, 11066},
    {PathType::mesh, 11068},         {PathType::object3D, 11069},  {PathType::formObject, 11070}};
constexpr Topics<fills::FillKind> fillTopics[] = {
    {fills::FillKind::uniform, 11043},        {fills::FillKind::fountain, 11044},
    {fills::FillKind::printerTexture, 11045}, {fills::FillKind::dotPattern, 11046},
    {fills::FillKind::imagePattern, 11047},   {fills::FillKind::drawingPattern, 11048},
    {fills::FillKind::texture, 11049}};
constexpr Topics<PathType> effectTopics[] = {{PathType::blend, 11023},
                                             {PathType::extrude, 11024},
                                             {PathType::contour, 11026},
                                             {PathType::dropShadow, 11033}};
constexpr Topics<document::EffectKind> bendTopics[] = {{document::EffectKind::envelope, 11031},
                                                       {document::EffectKind::perspective, 11030},
                                                       {document::EffectKind::distortion, 11032}};

// Returns the topic of the first row with this key, or `otherwise` if no row has it. In
// objectTopics a mesh gives 11068, while a blend has no row there and gives 11001.
template <class Key, std::size_t size>
int topicIn(const Topics<Key> (&topics)[size], Key key, int otherwise) {
  const auto found = std::ranges::find(topics, key, &Topics<Key>::first);
  return found == std::end(topics) ? otherwise : found->second;
}

/// None for link groups: what they are is told by their effect.
std::optional<int> objectTopic(const Node& node) {
  if (node.treeNodeType == TreeNodeType::linkGroup) return std::nullopt;
  if (node.treeNodeType == TreeNodeType::group) return 11002;
  return topicIn(objectTopics, node.pathType, anyObject);
}

// Several effects may apply but one topic is returned, so the order of the tests is a ranking:
// lens, clone, the bends in the order of their table, contents, then the path type. An object with
// both an envelope and a distortion gives 11031.
std::optional<int> effectTopic(const Node& node) {
  if (const document::Details* const details = node.details.get()) {
    if (details->lens) return 11028;
    if (selection::isClone(node)) return 11027;
    for (const auto& [kind, topic] : bendTopics) {
      if (document::lastBend(node, kind)) return topic;
    }
  }
  if (node.treeNodeType == TreeNodeType::object && !node.children.isEmpty()) return 11029;
  // Zero stands for "no row" here, so no row of effectTopics may have 0 as its topic.
  const int topic = topicIn(effectTopics, node.pathType, 0);
  return topic == 0 ? std::nullopt : std::optional(topic);
}

}  // namespace

std::array<int, 4> topicsOf(const document::Version& version,
                            const std::vector<document::NodeId>& objects) {
  CommonProperty<int> object, fill, line, effect;
  for (const document::NodeId id : objects) {
    const Node* const node = version.find(id);
    if (!node) continue;
    // Must come before link groups are skipped below, as the effect is all they contribute. A lone
    // blend group without lens, clone or bend gives 11001, 11041, 11051 and 11023.
    if (const auto topic = effectTopic(*node)) effect.add(*topic);
    const auto topic = objectTopic(*node);
    if (!topic) continue;
    object.add(*topic);
    fill.add(node->fill ? topicIn(fillTopics, node->fill->kind(), noFill) : noFill);
    line.add(node->outline && !node->outline->isNone() ? outline : noOutline);
  }
  // Objects without an effect add nothing, so a lens beside a plain rectangle still gives 11028,
  // while a lens beside a blend gives 11021.
  const auto shared = [](const CommonProperty<int>& property, int none, int several) {
    return !property.isKnown ? none : property.differs ? several : property.value;
  };
  return {shared(object, anyObject, anyObject), shared(fill, anyFill, anyFill),
          shared(line, outline, outline), shared(effect, noEffect, severalEffects)};
}
