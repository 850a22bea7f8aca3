/*
 * Works out how each element looks, from its parent's style, its attributes, the style sheets and
 * its own style attribute. The sheets are read once into rules, filed by the key of their
 * selectors, and into a table of named values. For an element the fitting rules are then gathered,
 * sorted by weight and applied property by property, so that later settings replace earlier ones.
 * Names are replaced by their meanings just before a value is used. Rules hold views into the
 * sheets' text, which therefore has to stay where it is.
 */
#include "filters/foreign/svg/Style.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/Text.h"
#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

// The result keeps its #: url("#a") gives "#a". Values without an address, such as "none", give an
// empty view, by which clips, masks and markers are taken away again.
std::string_view referenceIn(std::string_view value) {
  if (!value.starts_with("url(")) return {};
  value = value.substr(4, value.find(')') - 4);
  while (!value.empty() && (value.front() == '"' || value.front() == '\'')) value.remove_prefix(1);
  while (!value.empty() && (value.back() == '"' || value.back() == '\'')) value.remove_suffix(1);
  // Drawings that were saved from a page name it, too: url(https://page#name).
  return value.substr(std::min(value.find('#'), value.size()));
}

namespace {

// Several names may share one entry, as "background" and "background-color" do, so that they
// replace each other in the order in which they are told.
enum class Property {
  alignment,
  background,
  baseline,
  baselineShift,
  clip,
  clipRule,
  colour,
  dashes,
  dashOffset,
  decoration,
  direction,
  display,
  endMarker,
  family,
  fill,
  fillOpacity,
  fillRule,
  filter,
  font,
  fontSize,
  fontStyle,
  fontWeight,
  imageRendering,
  letterCase,
  letterSpace,
  lineCap,
  lineHeight,
  lineJoin,
  marker,
  mask,
  mergeMode,
  middleMarker,
  mitreLimit,
  opacity,
  origin,
  originBox,
  overflow,
  paintOrder,
  startMarker,
  stopColour,
  stopOpacity,
  stroke,
  strokeOpacity,
  strokeWidth,
  textAnchor,
  transform,
  vectorEffect,
  visibility,
  whiteSpace,
  wordSpace,
  writingMode
};

// Built at the first call and kept. A property that isn't listed here is ignored by set, so a new
// one needs an entry here as well as a case there.
const std::unordered_map<std::string_view, Property>& properties() {
  static const std::unordered_map<std::string_view, Property> names = {
      {"alignment-baseline", Property::baseline},
      {"background", Property::background},
      {"background-color", Property::background},
      {"baseline-shift", Property::baselineShift},
      {"clip-path", Property::clip},
      {"clip-rule", Property::clipRule},
      {"color", Property::colour},
      {"direction", Property::direction},
      {"display", Property::display},
      {"dominant-baseline", Property::baseline},
      {"fill", Property::fill},
      {"fill-opacity", Property::fillOpacity},
      {"fill-rule", Property::fillRule},
      {"filter", Property::filter},
      {"font", Property::font},
      {"font-family", Property::family},
      {"font-size", Property::fontSize},
      {"font-style", Property::fontStyle},
      {"font-weight", Property::fontWeight},
      {"image-rendering", Property::imageRendering},
      {"letter-spacing", Property::letterSpace},
      {"line-height", Property::lineHeight},
      {"marker", Property::marker},
      {"marker-end", Property::endMarker},
      {"marker-mid", Property::middleMarker},
      {"marker-start", Property::startMarker},
      {"mask", Property::mask},
      {"mix-blend-mode", Property::mergeMode},
      {"opacity", Property::opacity},
      {"overflow", Property::overflow},
      {"paint-order", Property::paintOrder},
      {"stop-color", Property::stopColour},
      {"stop-opacity", Property::stopOpacity},
      {"stroke", Property::stroke},
      {"stroke-dasharray", Property::dashes},
      {"stroke-dashoffset", Property::dashOffset},
      {"stroke-linecap", Property::lineCap},
      {"stroke-linejoin", Property::lineJoin},
      {"stroke-miterlimit", Property::mitreLimit},
      {"stroke-opacity", Property::strokeOpacity},
      {"stroke-width", Property::strokeWidth},
      {"text-align", Property::alignment},
      {"text-anchor", Property::textAnchor},
      {"text-decoration", Property::decoration},
      {"text-decoration-line", Property::decoration},
      {"text-transform", Property::letterCase},
      {"transform", Property::transform},
      {"transform-box", Property::originBox},
      {"transform-origin", Property::origin},
      {"vector-effect", Property::vectorEffect},
      {"visibility", Property::visibility},
      {"white-space", Property::whiteSpace},
      {"word-spacing", Property::wordSpace},
      {"writing-mode", Property::writingMode},
      {"xml:space", Property::whiteSpace}};
  return names;
}

// The order must be that of fills::MergeMode, since the place of a name in this list is cast to
// the mode.
constexpr std::array<std::string_view, 16> blendNames = {
    "normal",      "multiply",   "screen",     "overlay",    "darken",     "lighten",
    "color-dodge", "color-burn", "hard-light", "soft-light", "difference", "exclusion",
    "hue",         "saturation", "color",      "luminosity"};

// Gives a share from 0 to 1: "50%" is 0.5, "1.7" is cut to 1, and what doesn't begin with a number
// is the usual value.
double ratio(std::string_view value, double usual) {
  Scanner scanner(value);
  const auto number = scanner.number();
  if (!number) return usual;
  return std::clamp(scanner.peek() == '%' ? *number / 100 : *number, 0.0, 1.0);
}

void setPaint(PaintSource& paint, std::string_view value, const Style& style) {
  if (const std::string_view name = referenceIn(value); !name.empty()) {
    // A colour may follow the address for when it leads nowhere: "url(#a) red" keeps both the name
    // and red.
    const std::string_view behind = trimmed(value.substr(value.find(')') + 1));
    paint = {colour(behind).value_or(colour::Colour()), name};
  } else if (value == "currentColor") {
    // Takes the current colour as it is at this moment, so "color" has to be settled before any
    // paint; styleOf sees to that with its rounds.
    paint = {style.current, {}};
  } else if (value.starts_with("context-")) {
    paint = value == "context-fill" ? style.contextFill : style.contextStroke;
  } else if (const auto known = colour(value)) {
    paint = {*known, {}, opacityOf(value)};
  }
}

bool has(std::string_view value, std::string_view word) {
  return value.find(word) != value.npos;
}

// Comments have to go before the sheet is cut up, as a brace or semicolon within one would be
// counted. One that is never closed takes the rest of the sheet with it.
std::string withoutComments(std::string_view sheet) {
  std::string text;
  for (std::size_t begin; (begin = sheet.find("/*")) != sheet.npos;) {
    text += sheet.substr(0, begin);
    const std::size_t end = sheet.find("*/", begin + 2);
    sheet = end == sheet.npos ? "" : sheet.substr(end + 2);
  }
  return text.append(sheet);
}

/// Where the bracket is closed that opens here.
std::size_t endOfBlock(std::string_view sheet, std::size_t open, char opening = '{',
                       char closing = '}') {
  // The text at open must be the opening sign, or the depth is 0 at once. If open is npos the loop
  // doesn't run and npos comes back, which add counts on when it finds no brace.
  int depth = 0;
  for (std::size_t i = open; i < sheet.size(); ++i) {
    depth += sheet[i] == opening ? 1 : sheet[i] == closing ? -1 : 0;
    if (depth == 0) return i;
  }
  return sheet.npos;
}

/// Whether the rules of a block hold, such as "@media screen", whatever the screen is like.
bool holdsForScreens(std::string_view block) {
  // Looks for words and doesn't work out conditions: "@media screen" and "(prefers-color-scheme:
  // light)" hold, while "@media print" and "screen and (max-width: 600px)" don't, the latter
  // because of its bracket.
  const bool isAnyScreen = has(block, "screen") || has(block, "all") || has(block, "light");
  return has(block, "@layer") || (has(block, "@supports") && !has(block, "not")) ||
         (has(block, "@media") && isAnyScreen && (has(block, "light") || !has(block, "(")));
}

/// What a style may say of the shape itself.
bool isOfShape(std::string_view property) {
  // These are gathered in Style::ofShape, where told looks for them when a shape is drawn.
  constexpr std::array<std::string_view, 10> properties = {"cx", "cy", "d",     "height", "r",
                                                           "rx", "ry", "width", "x",      "y"};
  return std::ranges::find(properties, property) != properties.end();
}

/// Sizes with names; 0 for others.
double fontSizeOf(std::string_view name, double around) {
  // The last two names go by the type size around: in 12, "smaller" is 10, and in 10, "larger" is
  // 12. The 0 for unknown names makes the caller keep the size it has.
  constexpr std::pair<std::string_view, double> sizes[] = {
      {"xx-small", 9}, {"x-small", 10}, {"small", 13},   {"medium", 16},
      {"large", 18},   {"x-large", 24}, {"xx-large", 32}};
  const auto found = std::ranges::find(sizes, name, &std::pair<std::string_view, double>::first);
  return found != std::end(sizes) ? found->second
         : name == "smaller"      ? around / 1.2
         : name == "larger"       ? around * 1.2
                                  : 0;
}

// Calls see with name, value and importance for each declaration, in the order of the text: "fill:
// red !important" gives "fill", "red" and true. Pieces without a colon are passed over. The views
// passed on point into the text.
template <class See>
void forEachDeclaration(std::string_view text, See&& see) {
  while (!text.empty()) {
    // An address may hold semicolons within its quotes or brackets.
    std::size_t end = 0;
    // In "fill:url(data:a;b);r:1" the first semicolon is at depth 1 and doesn't count, so the
    // declaration runs up to the second.
    for (int depth = 0; end < text.size() && (text[end] != ';' || depth > 0); ++end) {
      depth += text[end] == '(' ? 1 : text[end] == ')' ? -1 : 0;
    }
    const std::string_view declaration = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    // Only the first colon divides, so that addresses in the value keep theirs.
    const std::size_t colon = declaration.find(':');
    if (colon == std::string_view::npos) continue;
    std::string_view value = trimmed(declaration.substr(colon + 1));
    const std::size_t mark = value.find('!');
    const bool isImportant = mark != std::string_view::npos;
    if (isImportant) value = trimmed(value.substr(0, mark));
    see(trimmed(declaration.substr(0, colon)), value, isImportant);
  }
}

}  // namespace

// The last declaration of the property wins, and the result is empty where there is none. It looks
// at the style attribute alone, not at sheets, and leaves names in the value as they are.
std::string_view declared(const Element& element, std::string_view property) {
  std::string_view told;
  forEachDeclaration(element.attribute("style"), [&](auto name, auto value, bool) {
    if (name == property) told = value;
  });
  return told;
}

StyleSheet::StyleSheet(const Tree& tree, double diagonal) : diagonal_(diagonal) {
  // Named values of the root come first, so the sheets may replace them.
  forEachDeclaration(tree.root().attribute("style"), [this](auto name, auto value, bool) {
    keepNamed({name, value});
  });
  for (const Element* sheet : tree.styleSheets()) {
    // Each text is stored before it is read, because the selectors of its rules point into it. The
    // container must therefore not move its strings when more are added.
    for (const Element* text : sheet->children)
      add(sheets_.emplace_back(withoutComments(text->text)));
  }
}

// Follows a value that is a name as a whole until something plain is left: for "var(--a, red)"
// that is what --a means, or red if it is unknown. Of light-dark() the first, light one is taken.
// Values with names somewhere inside go to withMeanings.
std::string_view StyleSheet::meaningOf(std::string_view value, int depth) const {
  // Names may mean each other.
  for (int round = 0; round < 10; ++round) {
    const bool isNamed = value.starts_with("var(");
    if ((!isNamed && !value.starts_with("light-dark(")) || !value.ends_with(')'))
      return value.find("var(") == value.npos ? value : withMeanings(value, depth);
    value.remove_suffix(1);
    value.remove_prefix(value.find('(') + 1);
    const std::string_view first = trimmed(firstArgument(value));
    // What is left behind the first argument begins with its comma, which substr(1) drops below.
    const std::string_view rest = value.substr(firstArgument(value).size());
    const auto known = values_.find(first);
    value = !isNamed                 ? first
            : known != values_.end() ? known->second
            : !rest.empty()          ? trimmed(rest.substr(1))
                                     : std::string_view();
  }
  // Names that lead in a circle end up here, and set passes over the empty value.
  return {};
}

// Replaces each name inside a longer value and keeps the result, so the view that is returned
// points into meanings_. The same value is worked out once and looked up after that.
std::string_view StyleSheet::withMeanings(std::string_view value, int depth) const {
  constexpr int deepest = 10;
  constexpr std::size_t longest = 10'000;
  // The entry is made, still empty, before the names in it are followed. If they lead back to the
  // same value, that entry is found and ends the circle. The reference below must stay good while
  // deeper calls add entries.
  const auto [known, isNew] = meanings_.try_emplace(value);
  std::string& meaning = known->second;
  // A name that means itself means nothing.
  if (!isNew || depth > deepest) return meaning;
  std::string told;
  // The limit stops names that each stand for several others, whose text would grow many times
  // over with each level.
  while (told.size() < longest) {
    const std::size_t begin = std::min(value.find("var("), value.size());
    told += value.substr(0, begin);
    value.remove_prefix(begin);
    if (value.empty()) break;
    // For "var(--a) 2" the bracket closes at 7, so end is 8. If it never closes, the minimum makes
    // the name run to the end of the value.
    const std::size_t end =
        std::min(endOfBlock(value, value.find('('), '(', ')'), value.size() - 1) + 1;
    told += meaningOf(value.substr(0, end), depth + 1);
    value.remove_prefix(end);
  }
  return meaning = std::move(told);
}

// A name has one meaning for the whole drawing, whatever element its rule is for, and the last one
// read counts.
void StyleSheet::keepNamed(const Declaration& declaration) {
  if (declaration.first.starts_with("--"))
    values_.insert_or_assign(declaration.first, declaration.second);
}

// Takes the sheet block by block: what stands before a brace is the selectors, what stands within
// it the declarations. Blocks that hold for screens are read as sheets of their own, at most ten
// deep. A brace that is never closed ends the reading, and the rules before it stay.
void StyleSheet::add(std::string_view sheet, int depth) {
  constexpr int deepest = 10;
  while (!sheet.empty()) {
    const std::size_t open = sheet.find('{');
    const std::size_t close = endOfBlock(sheet, open);
    if (open == std::string_view::npos || close == std::string_view::npos) return;
    // Kept apart, since important declarations are applied after the style attribute and the
    // others before it.
    std::vector<Declaration> declarations, important;
    forEachDeclaration(sheet.substr(open + 1, close - open - 1),
                       [&](std::string_view name, std::string_view value, bool isImportant) {
                         (isImportant ? important : declarations).emplace_back(name, value);
                       });
    std::string_view selectors = sheet.substr(0, open);
    // What is imported, and what holds for other media only, is passed over.
    selectors.remove_prefix(selectors.rfind(';') + 1);
    if (depth < deepest && holdsForScreens(selectors))
      add(sheet.substr(open + 1, close - open - 1), depth + 1);
    sheet.remove_prefix(close + 1);
    // In a block such as @media the declarations found here are really whole rules. The deeper
    // call has dealt with them if they hold, so neither names nor selectors are taken from it at
    // this level.
    if (!has(selectors, "@")) {
      // Important ones come last and so replace the others of the same name.
      for (const auto* told : {&declarations, &important})
        std::ranges::for_each(*told, [this](auto& each) { keepNamed(each); });
    }
    while (!selectors.empty() && !has(selectors, "@")) {
      const std::string_view first = firstArgument(selectors);
      selectors.remove_prefix(std::min(first.size() + 1, selectors.size()));
      // A selector that can't be read drops out alone; the others in the list still get the
      // declarations.
      if (const auto selector = Selector::read(first)) {
        for (const bool isImportant : {false, true}) {
          const auto& told = isImportant ? important : declarations;
          if (told.empty()) continue;
          // The size before push_back is the place of the new rule. A number is kept and not a
          // pointer, as rules_ may move while it grows.
          places_.emplace(selector->key(), rules_.size());
          rules_.push_back({*selector, told, isImportant});
        }
      }
    }
  }
}

std::vector<const StyleSheet::Rule*> StyleSheet::rulesFor(const Element& element) const {
  std::vector<const Rule*> fitting;
  if (rules_.empty()) return fitting;
  std::vector<std::string_view> keys = classesOf(element);
  // The empty key finds the rules whose selectors ask for no id, class or tag in their last step.
  keys.insert(keys.end(), {"", element.name, element.attribute("id")});
  std::ranges::sort(keys);
  // A class that is written twice, or is called like the tag, would otherwise bring the same rules
  // in twice.
  keys.erase(std::ranges::unique(keys).begin(), keys.end());
  for (const std::string_view key : keys) {
    for (auto [place, last] = places_.equal_range(key); place != last; ++place) {
      const Rule& rule = rules_[place->second];
      if (rule.selector.fits(element)) fitting.push_back(&rule);
    }
  }
  // The heaviest rule comes last and wins. Among equal weights the address decides, which is the
  // order in the sheets as long as rules_ lies in one block. The pointers hold until a rule is
  // added.
  std::ranges::sort(fitting, {},
                    [](const Rule* rule) { return std::pair(rule->selector.weight(), rule); });
  return fitting;
}

Style StyleSheet::styleOf(const Element& element, const Style& parent) const {
  // Begins with all that the parent has, then sets back what belongs to one element alone, such as
  // opacity, transform, clip and mask. A new property that isn't inherited needs a line among
  // these.
  Style style = parent;
  static const Style usual;
  style.opacity = 1;
  style.isShown = style.scalesStroke = true;
  style.transform = style.origin = style.clip = style.mask = style.filter = {};
  style.isOriginInBox = style.overflows = false;
  style.mergeMode = fills::MergeMode::normal;
  style.stopColour = usual.stopColour;
  style.stopOpacity = 1;
  style.background = {};
  style.ofShape.clear();

  const std::vector<const Rule*> rules = rulesFor(element);
  const std::string_view own = element.attribute("style");
  // Other lengths may be told in parts of the type size, and paints in the current colour.
  for (const bool isFirstRound : {true, false}) {
    const auto take = [&](std::string_view name, std::string_view value, bool = false) {
      if ((name.starts_with("font") || name == "color") == isFirstRound)
        set(style, parent, name, value);
    };
    const auto declare = [&](std::string_view name, std::string_view value, bool = false) {
      take(name, value);
      // Done in the second round alone, or each entry would be there twice. Attributes don't come
      // through here, as told reads them from the element when the style has nothing usable.
      if (!isFirstRound && isOfShape(name)) style.ofShape.emplace_back(name, meaningOf(value));
    };
    const auto takeRules = [&](bool important) {
      for (const Rule* rule : rules) {
        if (rule->isImportant != important) continue;
        for (const auto& [name, value] : rule->declarations) declare(name, value);
      }
    };
    // From the weakest to the strongest: attributes, rules, the element's own style, and then the
    // important rules.
    for (const auto& [name, value] : element.attributes) take(name, value);
    takeRules(false);
    // Spares the first round a reading of the style when neither word occurs in it.
    if (!isFirstRound || has(own, "font") || has(own, "color")) forEachDeclaration(own, declare);
    takeRules(true);
  }
  return style;
}

/// Such as: italic bold 12px/14px "Noto Sans", serif
void StyleSheet::setFont(Style& style, const Style& parent, std::string_view value) const {
  // Weight and slope that the words don't mention go back to the usual, not to those of the
  // parent.
  style.font = {};
  while (!(value = trimmed(value)).empty()) {
    const std::string_view word = value.substr(0, value.find(' '));
    value.remove_prefix(word.size());
    Scanner scanner(word);
    // A number with something behind it is the size, as in "12px", and a bare one the weight, as
    // in "700". All that follows the size is the family, so the reading ends there.
    const bool isNumber = scanner.number().has_value();
    if (isNumber && !scanner.atEnd()) {
      set(style, parent, "font-size", word);
      return set(style, parent, "font-family", value);
    }
    if (isNumber || word == "bold") set(style, parent, "font-weight", word);
    if (word == "italic" || word == "oblique") style.font.italic = true;
  }
}

// Needs the parent besides the style, because sizes and shifts are told in parts of the parent's.
// So two declarations of "font-size: 2em" for one element double the size once, not twice.
void StyleSheet::set(Style& style, const Style& parent, std::string_view name,
                     std::string_view written) const {
  const auto found = properties().find(name);
  if (found == properties().end()) return;
  const std::string_view value = meaningOf(written);
  // A value that was written but comes to nothing, such as a var() with an unknown name, leaves
  // the earlier setting. One that was empty from the start goes on to its case.
  if (value == "inherit" || (value.empty() && !written.empty())) return;
  // Shares of a whole are taken of the diagonal here; cases that need another whole give their
  // own.
  const Measures measures{diagonal_, style.fontSize};
  const auto rule = [&] {
    return value == "evenodd" ? geometry::FillRule::evenOdd : geometry::FillRule::nonZero;
  };
  switch (found->second) {
    case Property::alignment:
      style.alignment = has(value, "center")                 ? Text::Anchor::middle
                        : value == "right" || value == "end" ? Text::Anchor::end
                                                             : Text::Anchor::start;
      break;
    case Property::background:
      setPaint(style.background, value, style);
      break;
    case Property::baseline:
      // Above 0 for lines high up in the letters, below 0 for those under them, and 0 for unknown
      // names. The search for "before-edge" also finds "text-before-edge".
      style.drop = value == "central"                                   ? 0.35
                   : value == "middle"                                  ? 0.27
                   : value == "hanging"                                 ? 0.72
                   : has(value, "before-edge") || value == "text-top"   ? 0.9
                   : has(value, "after-edge") || value == "text-bottom" ? -0.22
                                                                        : 0;
      break;
    case Property::baselineShift:
      // Adds to the parent's shift, so raised text within raised text goes higher still: in a
      // parent of size 20, "super" adds 8.
      style.rise =
          parent.rise + (value == "super" ? 0.4 * parent.fontSize
                         : value == "sub"
                             ? -0.2 * parent.fontSize
                             : length(value, {parent.fontSize, style.fontSize}).value_or(0));
      break;
    case Property::decoration:
      // A line of the parent stays, even where the element itself says "none".
      style.isUnderlined = parent.isUnderlined || has(value, "underline");
      style.isStruckOut = parent.isStruckOut || has(value, "line-through");
      break;
    case Property::direction:
      style.runsLeft = value == "rtl";
      break;
    case Property::font:
      setFont(style, parent, value);
      break;
    case Property::letterCase:
      style.letterCase = value == "uppercase"   ? Style::Case::capital
                         : value == "lowercase" ? Style::Case::small
                                                : Style::Case::asWritten;
      break;
    case Property::letterSpace:
      style.letterSpace = length(value, measures).value_or(0);
      break;
    case Property::lineHeight:
      // Kept as a multiple of the type size: for a size of 12, both "1.5" and "18px" give 1.5. A
      // digit at the end tells that there is no unit. An empty length is not above 0, so "normal"
      // changes nothing.
      if (const auto height = length(value, {style.fontSize, style.fontSize}); height > 0) {
        const bool isRatio = std::isdigit(static_cast<unsigned char>(value.back()));
        style.lineHeight = isRatio ? *height : *height / style.fontSize;
      }
      break;
    case Property::paintOrder:
      // A word that is missing is at npos, behind any other, so "stroke" alone puts the stroke
      // behind, and "normal" doesn't.
      style.isStrokeBehind = value.find("stroke") < value.find("fill");
      break;
    case Property::imageRendering:
      style.hasSharpPictures =
          value == "pixelated" || value == "optimizeSpeed" || value.ends_with("crisp-edges");
      break;
    case Property::vectorEffect:
      style.scalesStroke = value != "non-scaling-stroke";
      break;
    case Property::clip:
      style.clip = referenceIn(value);
      break;
    case Property::clipRule:
      style.clipRule = rule();
      break;
    case Property::colour:
      style.current = colour(value).value_or(style.current);
      break;
    case Property::dashes: {
      style.dashes.clear();
      double sum = 0;
      for (std::string_view rest = value; !(rest = trimmed(rest)).empty();) {
        const std::size_t end = std::min(rest.find_first_of(", \t\n"), rest.size());
        // Between a comma and a blank, or two commas, there is an empty piece, which is skipped.
        if (end > 0) {
          const auto dash = length(rest.substr(0, end), measures);
          if (!dash || *dash < 0) break;
          style.dashes.push_back(*dash);
          sum += *dash;
        }
        rest.remove_prefix(std::min(end + 1, rest.size()));
      }
      // Lengths that add up to 0 would never get on along the line, so it is drawn whole; "none"
      // comes to the same.
      if (sum <= 0) style.dashes.clear();
      break;
    }
    case Property::dashOffset:
      style.dashOffset = length(value, measures).value_or(0);
      break;
    case Property::display:
      // Set anew for each element, whereas visibility is inherited and a child may turn it on
      // again.
      style.isShown = value != "none";
      break;
    case Property::startMarker:
      style.startMarker = referenceIn(value);
      break;
    case Property::middleMarker:
      style.middleMarker = referenceIn(value);
      break;
    case Property::endMarker:
      style.endMarker = referenceIn(value);
      break;
    case Property::marker:
      // Sets the three at once; a "marker-end" that is applied later still replaces its own.
      style.startMarker = style.middleMarker = style.endMarker = referenceIn(value);
      break;
    case Property::family:
      if (!value.empty()) style.families = value;
      break;
    case Property::fill:
      setPaint(style.fill, value, style);
      break;
    case Property::fillOpacity:
      style.fillOpacity = ratio(value, 1);
      break;
    case Property::fillRule:
      style.fillRule = rule();
      break;
    case Property::filter:
      // Keeps the whole value, not just an address in it as for clip and mask.
      style.filter = value == "none" ? std::string_view() : value;
      break;
    case Property::fontSize:
      // Both lengths and names go by the parent's size. What isn't above 0 is passed over, so no
      // size of 0 gets from here into the division for the line height.
      if (const double size = length(value, {parent.fontSize, parent.fontSize})
                                  .value_or(fontSizeOf(value, parent.fontSize));
          size > 0) {
        style.fontSize = size;
      }
      break;
    case Property::fontStyle:
      style.font.italic = value == "italic" || value.starts_with("oblique");
      break;
    case Property::fontWeight: {
      Scanner scanner(value);
      // Rounded to whole hundreds from 100 to 900: "650" becomes 700 and "1000" becomes 900. Words
      // that begin with "bold" count as 700, others as 400.
      const double weight = scanner.number().value_or(value.starts_with("bold") ? 700 : 400);
      style.font.weight = static_cast<int>(std::clamp(std::round(weight / 100), 1.0, 9.0)) * 100;
      break;
    }
    case Property::lineCap:
      style.cap = value == "round"    ? geometry::Cap::round
                  : value == "square" ? geometry::Cap::square
                                      : geometry::Cap::flat;
      break;
    case Property::lineJoin:
      style.join = value == "round"   ? geometry::Join::round
                   : value == "bevel" ? geometry::Join::bevelled
                                      : geometry::Join::mitred;
      break;
    case Property::mask:
      style.mask = referenceIn(value);
      break;
    case Property::mergeMode: {
      const auto mode = std::ranges::find(blendNames, value);
      // An unknown name leaves the mode as it is.
      if (mode != blendNames.end()) {
        style.mergeMode = static_cast<fills::MergeMode>(mode - blendNames.begin());
      }
      break;
    }
    case Property::mitreLimit:
      // Never below 1, and 4 where the value can't be read.
      style.mitreLimit = std::max(1.0, length(value, measures).value_or(4));
      break;
    case Property::opacity:
      style.opacity = ratio(value, 1);
      break;
    case Property::stopColour:
      setPaint(style.stopColour, value, style);
      break;
    case Property::stopOpacity:
      style.stopOpacity = ratio(value, 1);
      break;
    case Property::stroke:
      setPaint(style.stroke, value, style);
      break;
    case Property::strokeOpacity:
      style.strokeOpacity = ratio(value, 1);
      break;
    case Property::strokeWidth:
      // A width that can't be read keeps the one before, and one below 0 becomes 0.
      style.strokeWidth = std::max(0.0, length(value, measures).value_or(style.strokeWidth));
      break;
    case Property::textAnchor:
      style.anchor = value == "middle" ? Text::Anchor::middle
                     : value == "end"  ? Text::Anchor::end
                                       : Text::Anchor::start;
      break;
    case Property::transform:
      style.transform = value;
      break;
    case Property::origin:
      style.origin = value;
      break;
    case Property::originBox:
      style.isOriginInBox = value == "fill-box" || value == "stroke-box";
      break;
    case Property::overflow:
      style.overflows = value == "visible" || value == "auto";
      break;
    case Property::visibility:
      style.isVisible = value == "visible";
      break;
    case Property::whiteSpace:
      // Also serves xml:space, whose "preserve" keeps blanks and still lets lines break. "pre"
      // keeps them without breaks, "nowrap" does neither.
      style.keepsBlanks = value == "preserve" || value.starts_with("pre");
      style.breaksLines = value != "nowrap" && value != "pre";
      break;
    case Property::wordSpace:
      style.wordSpace = length(value, measures).value_or(0);
      break;
    case Property::writingMode:
      // Takes the older names, such as "tb-rl", as well as "vertical-rl" and its like.
      style.isVertical = value.starts_with("tb") || value.starts_with("vertical");
      break;
  }
}

}  // namespace foreign::svg
