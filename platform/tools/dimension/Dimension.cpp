#include "tools/dimension/Dimension.h"

#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/preferences/WPrefsDoc.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Arrowhead.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "geometry/Shapes.h"
#include "styles/WStyleList.h"
#include "text/Layout.h"
#include "tools/dimension/DimensionLines.h"

namespace tools {

namespace {

using document::DimensionRecipe;
using document::Draft;
using document::LinkRole;
using document::Node;
using document::NodeId;

constexpr std::int32_t lineWidth = 1800;
/// Capitals take about seven tenths of the type size.
constexpr double capitalHeight = 0.7;
constexpr std::int32_t textSize = std::int32_t(usualTextHeight / capitalHeight);
/// Between a text and the line that makes way for it.
constexpr double besidesText = 2 * unitsPerMillimetre;

/// Slim ones, three millimetres long on thin lines.
std::shared_ptr<const fills::Arrowhead> arrowhead() {
  static const auto shared = [] {
    constexpr std::int32_t size = 12 * unitsPerMillimetre;
    geometry::Path shape;
    shape.moveTo({0, 0});
    shape.lineTo({-size, size / 6});
    shape.lineTo({-size, -size / 6});
    shape.close();
    return fills::Arrowhead::fromShape(shape);
  }();
  return shared;
}

std::shared_ptr<const fills::Arrowhead> dot() {
  static const auto shared = [] {
    constexpr std::int32_t radius = 2 * unitsPerMillimetre;
    return fills::Arrowhead::fromShape(geometry::ellipse({-radius, radius, radius, -radius}));
  }();
  return shared;
}

std::shared_ptr<const text::Story> storyOf(const document::Version& version,
                                           const std::string& words) {
  text::CharacterFormat character =
      version.data().styles->defaultOf(styles::Kind::artisticText)->GetProperties().character;
  for (text::Type& type : character.types) type.size = textSize;
  text::ParagraphFormat paragraph;
  paragraph.alignment = text::Alignment::centre;
  return text::Story::of(words, character, paragraph);
}

struct Members {
  NodeId extensions = document::noNode;
  NodeId line = document::noNode;
  NodeId text = document::noNode;
};

Members membersOf(const document::Version& version, const Node& dimension) {
  Members members;
  dimension.children.fromBack([&](NodeId id) {
    const Node& member = *version.find(id);
    NodeId& place = member.details && member.details->layout ? members.text
                    : members.extensions == document::noNode ? members.extensions
                                                             : members.line;
    place = id;
  });
  return members;
}

void setPath(Draft& draft, NodeId id, const geometry::Path& path) {
  const Node* node = draft.find(id);
  if (!node || (node->path && *node->path == path && node->transformation.isIdentity())) return;
  draft.change(id, [&](Node& line) {
    line.path = std::make_shared<const geometry::Path>(path);
    line.transformation = {};
  });
}

void setWords(Draft& draft, NodeId text, const std::string& words) {
  const text::Story& story = *draft.find(text)->details->story;
  if (story.text() == words) return;
  setStory(draft, text, text::Story::of(words, *story.typingFormat(0), *story.paragraph(0).format));
}

/// The user chooses the arrowhead at the end; the other one is like it.
void setArrows(Draft& draft, NodeId id, bool atStart, bool atEnd) {
  const Node* line = draft.find(id);
  if (!line || !line->outline) return;
  fills::Outline outline = *line->outline;
  if (!atEnd) outline.endArrow = nullptr;
  outline.startArrow = atStart ? outline.endArrow : nullptr;
  if (outline == *line->outline) return;
  draft.change(id, [&](Node& node) {
    node.outline = std::make_shared<const fills::Outline>(std::move(outline));
  });
}

/// Where the tied points lie now.
void followTies(const Draft& draft, const Node& dimension, DimensionRecipe& recipe) {
  for (const document::Link& tie : dimension.details->links.to) {
    const Node* object = draft.find(tie.node);
    const auto place = object ? objectPoint(draft.version(), *object, tie.point) : std::nullopt;
    if (!place) continue;
    Point& point = tie.role == LinkRole::start ? recipe.start
                   : tie.role == LinkRole::end ? recipe.end
                                               : recipe.vertex;
    point = rounded(*place);
  }
}

}  // namespace

const DimensionRecipe* dimensionOf(const Node& node) {
  return node.details && node.details->recipe ? node.details->recipe->as<DimensionRecipe>()
                                              : nullptr;
}

std::string measuredText(const document::Version& version, const DimensionRecipe& recipe) {
  return textOf(recipe, linesOf(recipe, 0).value, version.preferences().GetWorldScale());
}

std::string wordsOf(const document::Version& version, const Node& dimension) {
  const Node* text = version.find(membersOf(version, dimension).text);
  return text ? text->details->story->text() : std::string();
}

void changeDimension(Draft& draft, NodeId id, const DimensionRecipe& recipe,
                     const std::optional<std::string>& words) {
  const NodeId text = membersOf(draft.version(), *draft.find(id)).text;
  if (words && text != document::noNode) setWords(draft, text, *words);
  draft.changeDetails(id, [&](document::Details& details) {
    details.recipe = std::make_shared<const document::Recipe>(recipe);
  });
}

void rebuildDimension(Draft& draft, NodeId id) {
  const Node& dimension = *draft.find(id);
  const DimensionRecipe* before = dimensionOf(dimension);
  if (!before) return;
  DimensionRecipe recipe = *before;
  followTies(draft, dimension, recipe);
  const Members members = membersOf(draft.version(), dimension);
  if (recipe != *before) {
    draft.changeDetails(id, [&](document::Details& details) {
      details.recipe = std::make_shared<const document::Recipe>(recipe);
    });
  }

  const Node* text = draft.find(members.text);
  if (text && recipe.isDynamic && recipe.kind != DimensionRecipe::Kind::leader) {
    setWords(draft, members.text, measuredText(draft.version(), recipe));
    text = draft.find(members.text);
  }
  const double width =
      text ? double(text->details->layout->inkBox(text->details->frame).width()) + besidesText : 0;
  const DimensionLines lines =
      linesOf(recipe, width,
              text ? text->details->story->typingFormat(0)->types[0].size * capitalHeight
                   : usualTextHeight);
  setPath(draft, members.extensions, lines.extensions);
  setPath(draft, members.line, lines.line);
  setArrows(draft, members.extensions, false, false);
  setArrows(draft, members.line, lines.hasStartArrow, true);
  text = draft.find(members.text);
  if (text && text->transformation != lines.text) {
    draft.change(members.text, [&](Node& node) { node.transformation = lines.text; });
  }
}

NodeId addDimension(Draft& draft, const DimensionRecipe& recipe, const std::string& words,
                    std::vector<document::Link> ties, const document::Spot& spot) {
  Node group;
  group.treeNodeType = document::TreeNodeType::linkGroup;
  group.pathType = document::PathType::dimension;
  auto details = std::make_shared<document::Details>();
  details->recipe = std::make_shared<const document::Recipe>(recipe);
  group.details = std::move(details);
  const NodeId id = draft.add(std::move(group), spot);

  const DimensionLines lines = linesOf(recipe, 0);
  for (const geometry::Path* path : {&lines.extensions, &lines.line}) {
    Node line;
    line.pathType = document::PathType::curve;
    line.path = std::make_shared<const geometry::Path>(*path);
    fills::Outline outline(lineWidth);
    outline.endArrow = recipe.kind == DimensionRecipe::Kind::leader ? dot() : arrowhead();
    line.outline = std::make_shared<const fills::Outline>(std::move(outline));
    draft.add(std::move(line), document::Spot::frontOf(id));
  }
  const NodeId text =
      addText(draft, storyOf(draft.version(), words), {}, lines.text, document::Spot::frontOf(id));
  draft.change(text, [](Node& node) {
    node.fill = std::make_shared<const fills::Fill>(colour::Colour::black());
  });
  if (!ties.empty()) draft.link(id, std::move(ties));
  rebuildDimension(draft, id);
  return id;
}

}  // namespace tools
