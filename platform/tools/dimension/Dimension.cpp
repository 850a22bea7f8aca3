#include "tools/dimension/Dimension.h"

#include "document/Bends.h"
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
#include "text/Sizes.h"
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
constexpr std::int32_t textSize = text::fromPoints(14);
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
                                           const std::string& words, const Matrix& toPage) {
  text::CharacterFormat character =
      version.data().styles->defaultOf(styles::Kind::artisticText)->GetProperties().character;
  // On a projected plane too the bar tells the usual size.
  const std::int32_t size = TXTCC_DistortPointSize(toPage, textSize, false);
  for (text::Type& type : character.types) type.size = size;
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

const DimensionRecipe* recipeBefore(const Draft& draft, const Node& dimension) {
  const Node* before = draft.before().find(dimension.id);
  return before ? dimensionOf(*before) : nullptr;
}

std::optional<RealPoint> placeOf(const document::Version& version, const document::Link& tie) {
  const Node* object = version.find(tie.node);
  return object ? objectPoint(version, *object, tie.point) : std::nullopt;
}

/// What has moved, turned and stretched an object, whatever bends it.
Matrix wholeTransformation(const Node& object) {
  Matrix whole;
  if (object.details && object.details->bends) {
    for (const document::Bend& bend : object.details->bends->all) whole = then(whole, bend.before);
  }
  return then(whole, object.transformation);
}

Point& tiedPoint(DimensionRecipe& recipe, LinkRole role) {
  return role == LinkRole::start ? recipe.start
         : role == LinkRole::end ? recipe.end
                                 : recipe.vertex;
}

/// How the place of a tied end has moved since the last step. One that is tied to no point of its
/// object, but lies on an edge or a face, goes with the whole.
std::optional<Matrix> moveOf(const Draft& draft, const document::Link& tie) {
  const Node* was = draft.before().find(tie.node);
  const Node* object = draft.find(tie.node);
  if (!was || !object) return std::nullopt;
  if (tie.point != document::snapIndex::none) {
    const auto before = objectPoint(draft.before(), *was, tie.point);
    const auto now = objectPoint(draft.version(), *object, tie.point);
    if (!before || !now) return std::nullopt;
    return Matrix::translation(now->x - before->x, now->y - before->y);
  }
  const Matrix past = wholeTransformation(*was);
  if (!past.isInvertible()) return std::nullopt;
  return then(past.inverted(), wholeTransformation(*object));
}

/// Where the tied ends lie now.
void followTies(const Draft& draft, const Node& dimension, DimensionRecipe& recipe) {
  const DimensionRecipe* found = recipeBefore(draft, dimension);
  std::optional<DimensionRecipe> before = found ? std::optional(*found) : std::nullopt;
  for (const document::Link& tie : dimension.details->links.to) {
    Point& point = tiedPoint(recipe, tie.role);
    if (const auto place = placeOf(draft.version(), tie)) {
      point = rounded(*place);
    } else if (before && tie.point == document::snapIndex::none) {
      const Point last = tiedPoint(*before, tie.role);
      const bool isPulled = point != last && recipe.text == before->text;
      const auto move = isPulled ? std::nullopt : moveOf(draft, tie);
      if (move) point = rounded(move->map(RealPoint(last)));
    }
  }
  if (recipe.kind == DimensionRecipe::Kind::leader) recipe.end = recipe.start;
}

/// How the text moves with what is measured: with the whole, or else along the line alone, so that
/// it keeps its place between the ends.
RealPoint moveOfText(const Draft& draft, const Node& dimension, DimensionRecipe before) {
  using Kind = DimensionRecipe::Kind;
  std::vector<RealPoint> ways;
  for (const document::Link& tie : dimension.details->links.to) {
    const auto move = moveOf(draft, tie);
    if (!move) return {};
    const RealPoint last(tiedPoint(before, tie.role));
    ways.push_back(move->map(last) - last);
  }
  if (ways.empty() || before.kind == Kind::leader) return {};
  const bool isWhole =
      ways.size() == (before.kind == Kind::angular ? 3 : 2) &&
      std::ranges::all_of(ways, [&](RealPoint way) { return length(way - ways.front()) <= 2; });
  if (isWhole) return ways.front();
  if (before.kind == Kind::angular) return {};

  const Matrix toFlat = before.plane.inverted();
  const RealPoint along = before.kind == Kind::horizontal ? RealPoint{1, 0}
                          : before.kind == Kind::vertical
                              ? RealPoint{0, 1}
                              : toFlat.mapVector(RealPoint(before.end) - RealPoint(before.start));
  RealPoint mean{};
  for (const RealPoint way : ways) mean = mean + toFlat.mapVector(way) * 0.5;
  const double size = dot(along, along);
  return size > 0 ? before.plane.mapVector(along * (dot(mean, along) / size)) : RealPoint();
}

/// The text stays where the user moves it himself.
void moveText(const Draft& draft, const Node& dimension, DimensionRecipe& recipe) {
  const DimensionRecipe* before = recipeBefore(draft, dimension);
  if (!before || before->text != recipe.text) return;
  recipe.text = rounded(RealPoint(recipe.text) + moveOfText(draft, dimension, *before));
}

}  // namespace

const DimensionRecipe* dimensionOf(const Node& node) {
  return node.details && node.details->recipe ? node.details->recipe->as<DimensionRecipe>()
                                              : nullptr;
}

NodeId textObjectOf(const document::Version& version, NodeId dimension) {
  return membersOf(version, *version.find(dimension)).text;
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
  moveText(draft, dimension, recipe);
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
  const NodeId text = addText(draft, storyOf(draft.version(), words, lines.text), {}, lines.text,
                              document::Spot::frontOf(id));
  draft.change(text, [](Node& node) {
    node.fill = std::make_shared<const fills::Fill>(colour::Colour::black());
  });
  if (!ties.empty()) draft.link(id, std::move(ties));
  rebuildDimension(draft, id);
  return id;
}

}  // namespace tools
