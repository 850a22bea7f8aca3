#include "tools/dimension/Dimension.h"

#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/Masters.h"
#include "document/NumberedProperties.h"
#include "document/TextFrames.h"
#include "document/preferences/WPrefsDoc.h"
#include "document/snapping/Rims.h"
#include "document/snapping/SnapPoint.h"
#include "fills/Fill.h"
#include "fills/NoteArrows.h"
#include "fills/Outline.h"
#include "fills/Relaying.h"
#include "text/Layout.h"
#include "text/Sizes.h"
#include "tools/base/Ties.h"
#include "tools/dimension/DimensionEnds.h"
#include "tools/dimension/DimensionLines.h"
#include "tools/dimension/FollowedParts.h"

namespace tools {

namespace {

using document::DimensionRecipe;
using document::Draft;
using document::LinkRole;
using document::Node;
using document::NodeId;
using Kind = DimensionRecipe::Kind;

constexpr std::int32_t lineWidth = 1800;
/// Capitals take about seven tenths of the type size.
constexpr double capitalHeight = 0.7;
constexpr std::int32_t textSize = text::fromPoints(14);
/// Between a text and the line that makes way for it.
constexpr double besidesText = 2 * unitsPerMillimetre;
/// At least, between the lower ends of letters and the line below them.
constexpr double belowLetters = 0.25 * unitsPerMillimetre;

NoteLine noteOf(const DimensionRecipe& recipe) {
  return recipe.kind == Kind::leader ? NoteLine::callout : NoteLine::dimension;
}

/// The lines of a callout begin or end where the line does that leads to them.
text::Alignment alignmentOf(const DimensionRecipe& recipe) {
  if (recipe.kind != Kind::leader || recipe.hasBalloon) return text::Alignment::centre;
  return linesOf(recipe, 1).text.c < recipe.text.x ? text::Alignment::right : text::Alignment::left;
}

std::shared_ptr<const text::Story> storyOf(const document::Version& version,
                                           const std::string& words, const DimensionRecipe& recipe,
                                           const Matrix& toPage) {
  const WStyleList& styles = *version.data().styles;
  text::CharacterFormat character =
      styles.defaultOf(styles::Kind::artisticText)->GetProperties().character;
  const auto& chosen = styles.lettersOfNew(noteOf(recipe));
  if (chosen) character.types = chosen->types;
  // On a projected plane too the bar tells the usual size.
  for (text::Type& type : character.types)
    type.size = sizeUnder(toPage, chosen ? type.size : textSize, false);
  text::ParagraphFormat paragraph;
  paragraph.alignment = alignmentOf(recipe);
  return text::Story::of(words, character, paragraph);
}

/// Those of this program, where no other one has left some.
DimensionGaps gapsOf(const Node& dimension) {
  DimensionGaps gaps;
  const auto take = [&](document::PropertyNumber number, double& gap) {
    const auto* const own = document::findProperty<double>(dimension, number);
    if (!own) return;
    gap = *own;
    gaps.areOfOthers = true;
  };
  take(document::extensionGapProperty, gaps.extension);
  take(document::overshootProperty, gaps.overshoot);
  take(document::wordsGapProperty, gaps.words);
  take(document::outsideStartProperty, gaps.outside[0]);
  take(document::outsideEndProperty, gaps.outside[1]);
  return gaps;
}

/// From the place of the words to their middle. A style, or the user, may have their lines begin or
/// end there.
double middleOf(const text::Layout& words, const DimensionGaps& gaps) {
  const std::vector<text::Line> lines = words.lines(0);
  if (lines.empty()) return 0;
  double left = lines[0].start.x, right = lines[0].end.x;
  for (const text::Line& line : lines) {
    left = std::min(left, line.start.x);
    right = std::max(right, line.end.x);
  }
  // What only computing has added does not count.
  const double middle = std::round((left + right) / 2);
  // Other programs centre words without the room behind their last letter.
  const bool isTight = gaps.areOfOthers && lines.size() == 1;
  return isTight ? middle - (right - words.inkBox(0).right) / 2 : middle;
}

/// How far words reach below their first line, where all make way for a line together. A callout
/// without a circle leads to its first line.
double depthOf(const text::Layout& words, const DimensionRecipe& recipe,
               const DimensionGaps& gaps) {
  const bool isFree = recipe.kind == Kind::leader && !recipe.hasBalloon;
  const std::vector<text::Line> lines = words.lines(0);
  if (isFree || gaps.areOfOthers || lines.empty()) return 0;
  const double last = lines.back().start.y, depth = lines.front().start.y - last;
  if (recipe.kind == Kind::leader || recipe.textPlace == DimensionRecipe::TextPlace::within)
    return depth;
  // Letters such as p would run into the line from which figures keep clear.
  return depth + std::max(0.0, last - words.inkBox(0).bottom + belowLetters - gaps.words);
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

/// `grows`: the line was scaled or turned as a part of the picture, and its pen goes along. One
/// that was only moved stays so: its clones tell by that how far from it they lie.
void setPath(Draft& draft, NodeId id, geometry::Path path, bool grows) {
  const Node* node = draft.find(id);
  if (!node) return;
  const Matrix place = node->transformation.isTranslation() ? node->transformation : Matrix();
  path.transform(place.inverted());
  if (node->path && *node->path == path && node->transformation == place) return;
  draft.change(id, [&](Node& line) {
    line.path = std::make_shared<const geometry::Path>(std::move(path));
    if (grows) line.outline = fills::penOnPage(line.outline, line.transformation);
    line.transformation = place;
  });
}

/// What stays of the words keeps its look, such as a small tolerance behind the measure.
void setWords(Draft& draft, NodeId text, const std::string& words) {
  const text::Story& story = *draft.find(text)->details->story;
  const std::u32string before = toUtf32(story.text()), now = toUtf32(words);
  if (before == now) return;
  const auto begin = std::ranges::mismatch(before, now).in1 - before.begin();
  const auto last = std::min(before.size(), now.size()) - std::size_t(begin);
  std::size_t alike = 0;
  while (alike < last && before[before.size() - alike - 1] == now[now.size() - alike - 1]) ++alike;
  const text::Range changed{int(begin), int(before.size() - alike)};
  setStory(draft, text,
           story
               .replace(changed, toUtf8(now.substr(std::size_t(begin),
                                                   now.size() - alike - std::size_t(begin))))
               .story);
}

/// Lines that began at the line of their callout still do on its other side.
void alignWords(Draft& draft, NodeId text, const DimensionRecipe& before,
                const DimensionRecipe& now) {
  const text::Alignment was = alignmentOf(before), is = alignmentOf(now);
  if (was == is) return;
  const text::Story& story = *draft.find(text)->details->story;
  const text::Range all{0, story.length()};
  const TXT_Attributes current = story.attributes(all);
  if (!current.set.has(text::Field::alignment) || current.paragraph.alignment != was) return;
  TXT_Attributes change;
  change.paragraph.alignment = is;
  change.set.add(text::Field::alignment);
  setStory(draft, text, story.apply(all, change).story);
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

/// How much larger a text is drawn than its letters are; none where it was stretched to one side.
std::optional<double> scaleOf(const Node& text, const DimensionRecipe& recipe) {
  constexpr double tolerance = 1e-6;
  const bool isFlat = recipe.kind == Kind::leader;
  const Matrix way =
      isFlat ? text.transformation : then(text.transformation, recipe.plane.inverted());
  const RealPoint across = way.mapVector({1, 0}), up = way.mapVector({0, 1});
  const double size = length(across);
  const bool isAlike = std::abs(length(up) - size) <= tolerance * size &&
                       std::abs(dot(across, up)) <= tolerance * size * size;
  if (!isAlike || size < tolerance) return std::nullopt;
  // The same again when it is read from what was made of it.
  return std::round(size / tolerance) * tolerance;
}

/// With the key frames of its objects it says the same in all of them, whichever the user has
/// changed.
void shareWords(Draft& draft, NodeId id) {
  const Node* const before = draft.before().find(id);
  const std::vector<NodeId> keyFrames = sequenceOf(draft.version(), *draft.find(id));
  if (!before || keyFrames.empty() || !isTiedLine(*draft.find(id))) return;
  const std::string words = wordsOf(draft.version(), *draft.find(id));
  if (words == wordsOf(draft.before(), *before)) return;
  for (const NodeId each : keyFrames) {
    const NodeId text = membersOf(draft.version(), *draft.find(each)).text;
    if (text != document::noNode) setWords(draft, text, words);
  }
}

/// Where a place on the rim of a part truly lies. The curve of a quarter strays from its circle by
/// 0.03 percent: a radius of 30 mm would read 30.01. What lies beside the curve is no place on it:
/// a side was there before its corner became round.
Point onTrueArc(const Node& part, Point place) {
  const auto rim = document::rimAt(part, RealPoint(place), 0.001 * unitsPerMillimetre);
  return rim ? rounded(rim->towards(RealPoint(place) - rim->middle)) : place;
}

/// Where the number of a dimension has its decimal sign, if it has one.
std::size_t placeOfSign(const std::string& words, const DimensionRecipe& recipe) {
  const std::size_t place = words.find_first_of(".,", recipe.prefix.size());
  // Units may end in a point.
  const bool isSign = place < words.size() - std::min(words.size(), recipe.suffix.size()) &&
                      std::isdigit(static_cast<unsigned char>(words[place + 1]));
  return isSign ? place : words.npos;
}

/// What it says when its text follows the measure. All of a drawing have the decimal sign of the
/// first one, in whichever country they are changed.
std::string wordsToShow(Draft& draft, const Node& dimension, const DimensionRecipe& recipe) {
  const bool hasAllDecimals = dimension.details->properties.contains(document::allDecimalsProperty);
  std::string words =
      measuredText(draft.version(), recipe, dimension.details->links.to, hasAllDecimals);
  const std::size_t place = placeOfSign(words, recipe);
  if (place == words.npos) return words;
  const auto signOf = [](const Node& node) {
    return document::propertyOf<std::string>(node, document::decimalSignProperty);
  };
  std::string sign = signOf(dimension);
  if (sign.empty()) sign = signOf(draft.version().masterPage());
  if (sign.empty()) {
    const std::string before = wordsOf(draft.version(), dimension);
    const std::size_t last = placeOfSign(before, recipe);
    sign = last == before.npos ? words[place] : before[last];
    draft.changeDetails(document::masterPage, [&](document::Details& details) {
      setTextProperty(details, document::decimalSignProperty, sign);
    });
  }
  return words.replace(place, 1, sign);
}

}  // namespace

fills::OutlinePtr lineOfNew(const document::Version& version, NoteLine kind) {
  if (const auto& chosen = version.data().styles->lineOfNew(kind)) return chosen;
  const auto usual = [](const std::shared_ptr<const fills::Arrowhead>& end) {
    fills::Outline line(lineWidth);
    line.endArrow = end;
    return std::make_shared<const fills::Outline>(std::move(line));
  };
  static const fills::OutlinePtr ofDimensions = usual(fills::dimensionArrow()),
                                 ofCallouts = usual(fills::calloutDot());
  return kind == NoteLine::callout ? ofCallouts : ofDimensions;
}

const DimensionRecipe* dimensionOf(const Node& node) {
  return node.details && node.details->recipe ? node.details->recipe->as<DimensionRecipe>()
                                              : nullptr;
}

NodeId textObjectOf(const document::Version& version, NodeId dimension) {
  return membersOf(version, *version.find(dimension)).text;
}

std::string measuredText(const document::Version& version, DimensionRecipe recipe,
                         const std::vector<document::Link>& ties, bool hasAllDecimals) {
  for (const document::Link& tie : ties) {
    const Node* const part = version.find(tie.node);
    Point& end = tiedPoint(recipe, tie.role);
    if (part && tie.point == document::snapIndex::none) end = onTrueArc(*part, end);
  }
  const WPrefsDoc& rulers = version.preferences();
  return textOf(recipe, linesOf(recipe, 0).value, rulers.GetWorldScale(),
                Resolution::perKilometre(rulers.GetHPixelResolution()), hasAllDecimals);
}

std::string wordsOf(const document::Version& version, const Node& dimension) {
  const Node* text = version.find(membersOf(version, dimension).text);
  return text ? text->details->story->text() : std::string();
}

void changeDimension(Draft& draft, NodeId id, const DimensionRecipe& recipe,
                     const std::optional<std::string>& words) {
  const NodeId text = membersOf(draft.version(), *draft.find(id)).text;
  if (words && text != document::noNode) setWords(draft, text, *words);
  if (recipe != *dimensionOf(*draft.find(id))) setMeasures(draft, id, recipe);
}

void rebuildDimension(Draft& draft, NodeId id) {
  if (!dimensionOf(*draft.find(id))) return;
  const auto [recipe, staysBehind] = followParts(draft, id);
  const Node& dimension = *draft.find(id);
  const DimensionRecipe* const before = dimensionOf(dimension);
  const DimensionRecipe* const last = recipeBefore(draft, dimension);
  const Members members = membersOf(draft.version(), dimension);
  // It is as large as its text was made. What is stretched to one side keeps its letters.
  const Node* text = draft.find(members.text);
  const auto ownScale = text ? scaleOf(*text, *before) : std::nullopt;
  const bool grows = ownScale && !staysBehind;
  double scale = grows ? *ownScale : 1;
  if (last && !grows) {
    const Node* const lastText = draft.before().find(members.text);
    if (lastText) scale = scaleOf(*lastText, *last).value_or(1);
  }
  if (recipe != *before) {
    draft.changeDetails(id, [&](document::Details& details) {
      details.recipe = std::make_shared<const document::Recipe>(recipe);
    });
  }

  text = draft.find(members.text);
  if (text && recipe.isDynamic && recipe.kind != DimensionRecipe::Kind::leader) {
    setWords(draft, members.text, wordsToShow(draft, *draft.find(id), recipe));
    text = draft.find(members.text);
  } else {
    shareWords(draft, id);
  }
  if (text && last) {
    alignWords(draft, members.text, *last, recipe);
    text = draft.find(members.text);
  }
  const bool hasWords = text && text->details->story->length() > 0;
  const double width =
      hasWords ? double(text->details->layout->inkBox(text->details->frame).width()) + besidesText
               : 0;
  const double height =
      text ? text->details->story->typingFormat(0)->types[0].size * capitalHeight : usualTextHeight;
  const Node* const line = draft.find(members.line);
  const bool hasGrowingPen = line && line->outline && line->outline->scalesWithObject;
  const DimensionGaps gaps = gapsOf(*draft.find(id));
  const double depth = text ? depthOf(*text->details->layout, recipe, gaps) : 0;
  DimensionLines lines = linesOf(recipe, width * scale, (height + depth) * scale, gaps,
                                 {.text = scale, .arrows = hasGrowingPen ? scale : 1});
  lines.text = then(Matrix::translation(0, depth), lines.text);
  if (text)
    lines.text = then(Matrix::translation(-middleOf(*text->details->layout, gaps), 0), lines.text);
  setPath(draft, members.extensions, lines.extensions, grows);
  setPath(draft, members.line, lines.line, grows);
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
    line.outline = lineOfNew(draft.version(), noteOf(recipe));
    draft.add(std::move(line), document::Spot::frontOf(id));
  }
  const NodeId text = addText(draft, storyOf(draft.version(), words, recipe, lines.text), {},
                              lines.text, document::Spot::frontOf(id));
  draft.change(text, [](Node& node) {
    node.fill = std::make_shared<const fills::Fill>(colour::Colour::black());
  });
  if (!ties.empty()) draft.link(id, std::move(ties));
  rebuildDimension(draft, id);
  return id;
}

}  // namespace tools
