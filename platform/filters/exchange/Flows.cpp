/*
 * Turns foreign paragraphs and runs into a story and back, and fills pages with such a story.
 * storyOf and flowOf mirror each other: what one scales or moves between neighbouring paragraphs,
 * the other takes back in the same units. On the way to a drawing, tables are first narrowed to
 * the room of the page; the story and the edges of the cells are then both taken from that
 * narrowed flow, and addStory chains one frame per page. Another page size therefore means
 * beginning again from the flow, as flowOnto does where it still has one.
 */
#include "filters/exchange/Flows.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/NewTexts.h"
#include "document/PageTree.h"
#include "document/TextFrames.h"
#include "fills/Fill.h"
#include "filters/exchange/Fitting.h"
#include "filters/foreign/TextReader.h"
#include "text/Breaks.h"
#include "text/Layout.h"
#include "text/Plain.h"
#include "text/Shaping.h"

namespace filters {
namespace {

using foreign::Flow;

/// What lies between paragraphs.
struct Gap {
  double before = 0;
  double after = 0;
  /// What each line has more than its font needs.
  double surplus = 0;
};

// Lines of single height or less have no surplus, nor have negative ones, which stand for a fixed
// height. At 1.5 lines and a font height of 12 the surplus is 6.
Gap gapOf(const Flow::Paragraph& paragraph, const text::Height& height) {
  return {paragraph.before, paragraph.after, std::max(paragraph.lines - 1, 0.0) * height.line};
}

/// Lines that are so many times as high have what is more above them here, and below them in text
/// processors.
enum class Surplus : std::int8_t { comesAbove = 1, goesBelow = -1 };

// Neighbours are settled by the difference of their surpluses. With comesAbove, a paragraph with a
// surplus of 6 and 10 before it, after one without any, keeps 4, since its first line brings the
// other 6 along. The first space before and the last space after stay as they are. The opposite
// sign takes the move back, except where a space had to stop at 0.
void moveSurplus(std::vector<Gap>& gaps, Surplus where) {
  for (std::size_t i = 1; i < gaps.size(); ++i) {
    Gap &last = gaps[i - 1], &gap = gaps[i];
    const double before = gap.before + int(where) * (last.surplus - gap.surplus);
    // What the space before cannot give is taken from the space after the previous paragraph: with
    // 4 before, 10 after and 12 to take, 0 and 2 remain.
    last.after = std::max(last.after + std::min(before, 0.0), 0.0);
    gap.before = std::max(before, 0.0);
  }
}

/// That of the tallest letters.
text::Height heightOf(const text::Paragraph& paragraph, text::Faces& faces) {
  text::Height height;
  for (const text::Run& run : paragraph.runs)
    height.include(faces.of(run.format, text::ScriptGroup::latin).height);
  // formatOf divides by this height, so a paragraph without runs still gets 1.
  height.line = std::max(height.line, 1.0);
  return height;
}

// Takes the gap as moveSurplus left it, not the paragraph's own spaces. Negative lines mean a
// fixed height, others a multiple of the font's line height; the line and both spaces share one
// unit, so that choice holds for all three.
std::shared_ptr<const text::ParagraphFormat> formatOf(const Flow::Paragraph& paragraph,
                                                      const Gap& gap, const text::Height& height,
                                                      bool runsLeft) {
  using Alignment = Flow::Paragraph::Alignment;
  auto format = std::make_shared<text::ParagraphFormat>();
  format->isRightToLeft = runsLeft;
  // Text that runs left and names no other alignment gets none, which flowOf reads as right when
  // it comes with that direction.
  format->alignment = paragraph.alignment == Alignment::centre  ? text::Alignment::centre
                      : paragraph.alignment == Alignment::right ? text::Alignment::right
                      : paragraph.alignment == Alignment::full  ? text::Alignment::full
                      : runsLeft                                ? text::Alignment::none
                                                                : text::Alignment::left;
  text::Spacing& spacing = format->spacing;
  if (paragraph.lines < 0) {
    const auto length = [](double space) {
      return std::clamp(toUnit(space), 0, text::largestSize);
    };
    spacing.unit = text::SpacingUnit::length;
    spacing.line = length(-paragraph.lines * paragraph.runs.front().size);
    spacing.before = length(gap.before);
    spacing.after = length(gap.after);
  } else {
    const auto ratio = [&](double lines) {
      return static_cast<text::Millionths>(std::clamp(lines, 0.0, 100.0) * text::whole);
    };
    spacing.line = ratio(paragraph.lines);
    // The space before counts the line itself, so a whole stands for no space: 6 before lines of
    // height 12 gives one and a half. The space after counts from nothing.
    spacing.before = text::whole + ratio(gap.before / height.line);
    spacing.after = ratio(gap.after / height.line);
  }
  format->indents.left = std::max(0, toUnit(paragraph.left));
  format->indents.right = std::max(0, toUnit(paragraph.right));
  // The foreign indent of the first line counts from the left indent, this one from the edge of
  // the frame. With 10 left and -4 first it is 6; a line that would hang out over the edge begins
  // at it.
  format->indents.first = std::max(0, toUnit(paragraph.left + paragraph.first));
  // Alignments are cast by their numbers, here and back in flowOf, so both enumerations have to
  // keep the same order. All stops share one leading character: the last tab that names one
  // decides.
  for (const Flow::Tab& tab : paragraph.tabs) {
    format->tabs.stops.push_back({std::max(1, toUnit(tab.place)),
                                  static_cast<text::TabAlignment>(tab.alignment), tab.leader != 0});
    if (tab.leader != 0) format->tabs.leader = char32_t(tab.leader);
  }
  // Sorted before the cut, so that the stops farthest along the line are the ones to go.
  std::ranges::sort(format->tabs.stops, {}, &text::TabStop::position);
  if (format->tabs.stops.size() > text::Tabs::mostStops)
    format->tabs.stops.resize(text::Tabs::mostStops);
  return format;
}

// All scripts get the same type. A format without a fill stands for black, and flowOf counts on
// that.
std::shared_ptr<const text::CharacterFormat> formatOf(const Flow::Run& run) {
  auto format = std::make_shared<text::CharacterFormat>();
  // Many files name a kind of font alone.
  const std::string family = fontFor({.family = run.family, .style = run.style}).family;
  for (text::Type& type : format->types) {
    type.family = family;
    type.size = std::clamp(toUnit(run.size), text::smallestSize, text::largestSize);
    type.style = run.style;
    type.underline = run.isUnderlined ? text::LineKind::thin : text::LineKind::none;
    type.strikeout = run.isStruckOut ? text::LineKind::thin : text::LineKind::none;
    if (run.isInSmallCapitals) type.capitals = text::Capitals::small;
    type.elevation = run.elevation > 0   ? text::Elevation::superscript
                     : run.elevation < 0 ? text::Elevation::subscript
                                         : text::Elevation::none;
  }
  // The shift is kept in proportion to the size: a rise of 3 at size 12 is a quarter. Without a
  // size there is nothing to relate it to.
  const double rise = run.size > 0 ? run.rise / run.size : 0;
  format->verticalShift =
      static_cast<text::Millionths>(std::clamp(rise, -10.0, 10.0) * text::whole);
  if (run.colour != colour::Colour::black()) {
    format->fill = std::make_shared<fills::Fill>(run.colour);
  }
  return format;
}

// Copies a stretch of text with its formats. Runs know only where they end, so the first that ends
// after the beginning is the one that covers it. With runs that end at 4 and 9, the range from 3
// to 7 comes as 3 to 4 and 4 to 7, each with a run of its own. The range has to lie within the
// runs of `from`.
void append(text::Paragraph& to, const text::Paragraph& from, text::Range range) {
  while (!range.isEmpty()) {
    const auto run = std::ranges::upper_bound(from.runs, range.begin, {}, &text::Run::end);
    const int end = std::min(run->end, range.end);
    to.characters.append(from.characters, std::size_t(range.begin), std::size_t(end - range.begin));
    to.runs.push_back({to.length(), run->format});
    range.begin = end;
  }
}

/// As a cell of this width breaks them, without the blanks at their ends. Long words and numbers
/// stay whole.
std::vector<text::Range> linesOfCell(const text::Paragraph& row, text::Range cell, double width) {
  if (cell.isEmpty()) return {};
  text::Paragraph words{.format = std::make_shared<text::ParagraphFormat>()};
  append(words, row, cell);
  const std::vector<std::uint8_t> breaks =
      text::breaksOf(words.characters, 0, words.length(), {}, nullptr);
  const auto story = text::Story::of({words});
  constexpr double widest = 50'000 * unitsPerMillimetre;
  text::Frame frame{.kind = text::Frame::Kind::box, .height = int(widest)};
  // Each try is a tenth wider: 20 mm goes on to 22 and 24.2. The least width matters, as the
  // margin may leave a narrow cell nothing, and a width of 0 would never grow.
  for (width = std::max(width, 1.0 * unitsPerMillimetre); width < widest; width *= 1.1) {
    frame.width = toUnit(width);
    const std::vector<text::Line> lines = text::Layout::of(story, {frame})->lines(0);
    // A line that begins where none may begin has cut a word. The beginning of the text is no cut,
    // and a line at its very end has no character to ask about.
    const auto isInWord = [&](const text::Line& line) {
      const int begin = line.range.begin;
      return begin > 0 && begin < words.length() &&
             !(breaks[std::size_t(begin)] & text::beginsLine);
    };
    if (std::ranges::any_of(lines, isInWord)) continue;
    std::vector<text::Range> ranges;
    for (const text::Line& line : lines) {
      // The layout counts from the beginning of the cell, the result from that of the row.
      text::Range range{cell.begin + line.range.begin, cell.begin + line.range.end};
      while (!range.isEmpty() && row.characters[std::size_t(range.end - 1)] == U' ') --range.end;
      ranges.push_back(range);
    }
    return ranges;
  }
  // No width was enough, so the cell stays one line.
  return {cell};
}

/// Tabs lead from cell to cell. Where one has several lines, so has its row: its words would run on
/// over the next cells, and go on below the first.
void breakCells(text::Paragraph& row, const Flow::Paragraph& told) {
  std::vector<text::Range> cells{{}};
  for (const char32_t character : row.characters) {
    // The new range ends one before its beginning until the step below counts the tab, which makes
    // it empty. In a, tab, b the cells are 0 to 1 and 2 to 3, without the tab.
    if (character == U'\t') cells.push_back({cells.back().end + 1, cells.back().end});
    ++cells.back().end;
  }
  // One leads to the first cell, too, unless that begins at the left.
  const bool isLed = cells.size() == told.cells.size();
  // There is one edge more than columns. With 4 edges, 3 tabs make 4 ranges, the first of which
  // lies before the table and goes if it is empty; 2 tabs make 3 ranges, one for each column. Rows
  // with any other number stay as they are.
  if (isLed && cells.front().isEmpty()) cells.erase(cells.begin());
  if (cells.size() + 1 != told.cells.size()) return;
  // One alone may go on over the empty ones.
  if (std::ranges::count(cells, false, &text::Range::isEmpty) < 2) return;
  // The distance of the text from the edge of its cell, which makes each width below smaller.
  const double margin = told.left - told.cells.front();
  std::vector<std::vector<text::Range>> lines;
  std::size_t most = 0;
  for (std::size_t i = 0; i < cells.size(); ++i) {
    lines.push_back(linesOfCell(row, cells[i], told.cells[i + 1] - told.cells[i] - margin));
    most = std::max(most, lines.back().size());
  }
  if (most < 2) return;
  // Goes line by line across the cells: two lines in the first cell and one in the second become
  // first line, tab, second cell, line break, second line, tab. Tabs are copied from the row and
  // so bring their formats again. The paragraph format is not set yet; storyOf does that
  // afterwards.
  text::Paragraph broken;
  for (std::size_t line = 0; line < most; ++line) {
    if (line > 0) {
      broken.characters += text::lineBreak;
      // The break joins the last run, which would otherwise end before it. There is one, since at
      // least two cells hold text and the first line has put it in.
      broken.runs.back().end = broken.length();
    }
    for (std::size_t i = 0; i < cells.size(); ++i) {
      if (i > 0 || isLed) append(broken, row, {cells[i].begin - 1, cells[i].begin});
      if (line < lines[i].size()) append(broken, row, lines[i][line]);
    }
  }
  row = std::move(broken);
}

}  // namespace

// Two passes, because the spaces of a paragraph depend on the surplus of its neighbour: the first
// gathers texts, heights and gaps, the second makes formats from the gaps that moveSurplus has
// settled. All three lists go by the index of the flow's paragraphs.
std::shared_ptr<const text::Story> storyOf(const Flow& flow) {
  std::vector<text::Paragraph> paragraphs;
  std::vector<text::Height> heights;
  std::vector<Gap> gaps;
  text::Faces faces(fonts::Library::installed());
  for (const Flow::Paragraph& from : flow.paragraphs) {
    text::Paragraph to;
    for (const Flow::Run& run : from.runs) {
      to.characters += text::cleaned(run.characters, true).front();
      // An empty run gets its format, too, and so gives an empty paragraph the height of its font.
      to.runs.push_back({to.length(), formatOf(run)});
    }
    if (!from.cells.empty()) breakCells(to, from);
    heights.push_back(heightOf(to, faces));
    gaps.push_back(gapOf(from, heights.back()));
    paragraphs.push_back(std::move(to));
  }
  moveSurplus(gaps, Surplus::comesAbove);
  for (std::size_t i = 0; i < paragraphs.size(); ++i) {
    // Plain texts don't tell, nor do many others.
    const bool runsLeft = flow.paragraphs[i].runsLeft ||
                          text::firstRunsLeft(paragraphs[i].characters).value_or(false);
    paragraphs[i].format = formatOf(flow.paragraphs[i], gaps[i], heights[i], runsLeft);
  }
  return paragraphs.empty() ? text::Story::of("") : text::Story::of(std::move(paragraphs));
}

// Only a look equal to the default leaves everything. One that keeps formats loses family and
// size; without formats a paragraph keeps its direction and its characters alone, so that rows of
// a table lose their edges and count as rows no longer.
Flow with(KeptLook look, Flow flow) {
  if (look == KeptLook()) return flow;
  for (Flow::Paragraph& paragraph : flow.paragraphs) {
    if (!look.formats)
      paragraph = {.runsLeft = paragraph.runsLeft, .runs = std::move(paragraph.runs)};
    for (Flow::Run& run : paragraph.runs) {
      // The characters move out of the run here, so both ways below have to put them back.
      const Flow::Run plain = foreign::plainRun(std::move(run.characters));
      if (!look.formats) {
        run = plain;
        continue;
      }
      run.characters = plain.characters;
      run.family = plain.family;
      run.size = plain.size;
    }
  }
  return flow;
}

Flow flowOf(const text::Story& story) {
  Flow flow;
  std::vector<Gap> gaps;
  text::Faces faces(fonts::Library::installed());
  for (int i = 0; i < story.paragraphCount(); ++i) {
    const text::Paragraph& from = story.paragraph(i);
    const text::ParagraphFormat& format = *from.format;
    Flow::Paragraph& to = flow.paragraphs.emplace_back();
    using Alignment = Flow::Paragraph::Alignment;
    // Kinds from full onwards all count as full, so the order of that enumeration matters.
    to.alignment = format.alignment == text::Alignment::centre  ? Alignment::centre
                   : format.alignment == text::Alignment::right ? Alignment::right
                   : format.alignment >= text::Alignment::full  ? Alignment::full
                   : format.alignment == text::Alignment::none && format.isRightToLeft
                       ? Alignment::right
                       : Alignment::left;
    to.runsLeft = format.isRightToLeft;
    to.left = format.indents.left;
    to.right = format.indents.right;
    to.first = format.indents.first - format.indents.left;
    for (const text::TabStop& stop : format.tabs.stops) {
      const char32_t leader = format.tabs.leader;
      // Hyphens and underscores go out as they are, every other leader as a dot.
      to.tabs.push_back({double(stop.position), static_cast<Flow::Tab::Alignment>(stop.alignment),
                         !stop.hasLeader                    ? '\0'
                         : leader == U'-' || leader == U'_' ? char(leader)
                                                            : '.'});
    }
    if (!from.runs.empty()) {
      const std::int32_t size = from.runs.front().format->type(text::ScriptGroup::latin).size;
      const text::Height height = heightOf(from, faces);
      const text::Spacing& spacing = format.spacing;
      const bool isLength = spacing.unit == text::SpacingUnit::length;
      const bool isOfFont = spacing.unit == text::SpacingUnit::characterHeight;
      // What one step of the spacing is worth: itself for lengths, otherwise its share of the line
      // height or of the type size.
      const double unit = isLength ? 1 : (isOfFont ? height.line : height.size) / text::whole;
      // Fixed heights go out below 0: lines of 14 on a first run of size 10 give -1.4, and
      // formatOf multiplies by the size of that same run again.
      to.lines = isOfFont ? double(spacing.line) / text::whole
                          : -spacing.line * unit / std::max(size, text::smallestSize);
      // Takes off the whole that formatOf adds: one and a half at a line height of 12 gives 6.
      // Less than a whole gives 0.
      to.before = std::max(spacing.before - (isLength ? 0 : text::whole), 0) * unit;
      to.after = spacing.after * unit;
      // Paragraphs without runs are passed over, so the list is filled up with empty gaps to stay
      // in step with the paragraphs.
      gaps.resize(flow.paragraphs.size());
      gaps.back() = gapOf(to, height);
    }
    int begin = 0;
    for (const text::Run& part : from.runs) {
      const text::Type& type = part.format->type(text::ScriptGroup::latin);
      Flow::Run run;
      text::appendPlain(run.characters, std::u32string_view(from.characters)
                                            .substr(static_cast<std::size_t>(begin),
                                                    static_cast<std::size_t>(part.end - begin)));
      // The letters themselves change, so that on the way back they can't be told from typed
      // capitals.
      if (type.capitals == text::Capitals::all) run.characters = toUpper(run.characters);
      run.family = type.family.empty() ? fonts::Library::installed().defaultFamily() : type.family;
      run.style = type.style;
      run.size = type.size;
      // Any fill but a uniform one becomes black, like none at all.
      const auto* fill = part.format->fill ? part.format->fill->as<fills::Uniform>() : nullptr;
      run.colour = fill ? fill->colour : colour::Colour::black();
      run.isUnderlined = type.underline != text::LineKind::none;
      run.isStruckOut = type.strikeout != text::LineKind::none;
      run.isInSmallCapitals = type.capitals == text::Capitals::small;
      run.elevation = type.elevation == text::Elevation::superscript ? 1
                      : type.elevation == text::Elevation::subscript ? -1
                                                                     : 0;
      run.rise = double(part.format->verticalShift) / text::whole * type.size;
      begin = part.end;
      to.runs.push_back(std::move(run));
    }
  }
  gaps.resize(flow.paragraphs.size());
  // Has to wait until all gaps are known, as each pair of neighbours is settled together.
  moveSurplus(gaps, Surplus::goesBelow);
  for (std::size_t i = 0; i < gaps.size(); ++i) {
    flow.paragraphs[i].before = gaps[i].before;
    flow.paragraphs[i].after = gaps[i].after;
  }
  return flow;
}

namespace {

/// `edges` are those of the cells in paragraphs that are rows of a table.
std::vector<Table> addStory(document::Drawing& drawing, document::NodeId firstPage,
                            const Rect& room, const std::shared_ptr<const text::Story>& story,
                            const std::vector<std::vector<double>>& edges) {
  // All changes go into a draft. If it does not settle, the drawing keeps its version and no
  // tables are returned.
  document::Draft draft(drawing.version, drawing.lastId);
  const document::PageData paper = *draft.find(firstPage)->details->page;
  text::Frame frame;
  frame.kind = text::Frame::Kind::box;
  frame.width = room.width();
  frame.height = room.height();
  auto layout = text::Layout::of(story, {frame});
  // A text that needs 5 pages is laid out in 1, 2, 4 and 8 frames and then cut to 5. At the limit
  // of pages the loop ends even if text is left over.
  while (layout->overflows() && layout->frames().size() < document::mostPages) {
    // Twice as many each time; those without text go again.
    const std::size_t count =
        std::min<std::size_t>(2 * layout->frames().size(), document::mostPages);
    layout = layout->updated(story, std::vector<text::Frame>(count, frame));
  }
  std::size_t used = layout->frames().size();
  while (used > 1 && layout->shown(static_cast<int>(used) - 1).isEmpty()) --used;
  layout = layout->updated(story, std::vector<text::Frame>(used, frame));

  const document::Node* const active = draft.find(draft.version().data().activeLayer);
  // The node on the master page stands for the layer on all pages; layerOnPage finds its
  // counterpart on each, also on those added below.
  const document::NodeId layer = active->details->layer->onMasterPage;
  std::vector<Table> tables;
  document::NodeId before = document::noNode;
  document::NodeId page = firstPage;
  for (std::size_t i = 0; i < used; ++i) {
    if (i > 0) page = document::addPage(draft, paper);
    document::Node node;
    node.pathType = document::PathType::paragraphText;
    node.fill = std::make_shared<fills::Fill>(colour::Colour::black());
    node.transformation = Matrix::translation(room.left, room.top);
    auto details = std::make_shared<document::Details>();
    // The frames share one story and one layout, and the number alone tells which part each shows.
    details->story = story;
    details->layout = layout;
    details->frame = static_cast<int>(i);
    node.details = std::move(details);
    // Has to come before the node moves into the draft, as it needs the transformation.
    for (Table& table : tablesIn(*layout, static_cast<int>(i), edges, node.transformation)) {
      table.page = page;
      tables.push_back(std::move(table));
    }
    const document::Node& here = *document::layerOnPage(draft.version(), *draft.find(page), layer);
    const document::NodeId id = draft.add(std::move(node), document::Spot::frontOf(here.id));
    if (before != document::noNode) draft.link(before, {{document::LinkRole::nextFrame, id}});
    before = id;
  }
  if (!draft.settle()) return {};
  drawing.version = draft.version();
  return tables;
}

/// Tables become no wider than the room that a page has for them.
Flow fitted(Flow flow, double room) {
  const auto isRow = [](const Flow::Paragraph& each) { return !each.cells.empty(); };
  for (auto row = flow.paragraphs.begin(); row != flow.paragraphs.end();) {
    // Neighbouring rows form one table and share one scale, so that their columns stay in line.
    // Rows that reach to 200 and 250 in a room of 200 shrink to 0.8; the width is never less than
    // the room, so nothing grows. For other paragraphs the stretch is empty and the last step
    // passes them over.
    const auto end = std::find_if_not(row, flow.paragraphs.end(), isRow);
    double width = room;
    for (auto each = row; each != end; ++each) width = std::max(width, each->cells.back());
    const double scale = room / width;
    for (; row != end; ++row) {
      for (double& edge : row->cells) edge *= scale;
      for (Flow::Tab& tab : row->tabs) tab.place *= scale;
      // breakCells takes the margin from this indent and the first edge, so both have to shrink
      // alike.
      row->left *= scale;
    }
    if (row != flow.paragraphs.end()) ++row;
  }
  return flow;
}

// Paragraphs that are no rows have an empty entry, so that places here are numbers of paragraphs.
std::vector<std::vector<double>> edgesIn(const Flow& flow) {
  std::vector<std::vector<double>> edges;
  for (const Flow::Paragraph& paragraph : flow.paragraphs) edges.push_back(paragraph.cells);
  return edges;
}

}  // namespace

std::vector<Table> addFlow(document::Drawing& drawing, document::NodeId firstPage,
                           const Flow& flow) {
  const document::PageData& paper = *drawing.version.find(firstPage)->details->page;
  const Rect room = document::roomForText(paper.area());
  const Flow fitting = fitted(flow, double(room.width()));
  return addStory(drawing, firstPage, room, storyOf(fitting), edgesIn(fitting));
}

Drawing drawingOf(const std::shared_ptr<const text::Story>& story, const document::TextPage& like,
                  const std::vector<std::vector<double>>& edges) {
  document::Drawing anew = document::newDrawing({});
  document::Draft draft(anew.version, anew.lastId);
  const document::NodeId page = draft.version().pages().front()->id;
  // The first page needs its paper before the text comes, because addStory copies it for the pages
  // that follow.
  draft.changeDetails(page, [&](document::Details& details) {
    details.page = std::make_shared<document::PageData>(like.paper);
  });
  if (draft.settle()) anew.version = draft.version();
  std::vector<Table> tables = addStory(anew, page, like.room, story, edges);
  return {.content = std::move(anew), .tables = std::move(tables)};
}

void flowOnto(const document::TextPage& like, Drawing& text) {
  std::shared_ptr<const text::Story> story;
  std::vector<std::vector<double>> edges;
  if (text.flow) {
    // From the flow, tables can be fitted to the new room and their cells broken anew; a mere
    // story is only laid out again.
    const Flow flow = fitted(*text.flow, double(like.room.width()));
    story = storyOf(flow);
    edges = edgesIn(flow);
  } else {
    const document::Version& before = text.content.version;
    // The first page is enough, since the frames that addStory chains share one story. If several
    // texts lie there, the last one found counts.
    before.forEachChild(*before.pages().front(), [&](const document::Node& layer) {
      before.forEachChild(layer, [&](const document::Node& node) {
        if (isText(node)) story = node.details->story;
      });
    });
  }
  if (!story) return;
  Drawing anew = drawingOf(story, like, edges);
  text.content = std::move(anew.content);
  text.tables = std::move(anew.tables);
}

}  // namespace filters
