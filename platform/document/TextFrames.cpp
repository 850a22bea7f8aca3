#include "document/TextFrames.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <unordered_set>

#include "document/FrameChains.h"
#include "document/Looks.h"
#include "document/TextMeasures.h"
#include "document/ZAdadTransDoc.h"
#include "geometry/Bounds.h"
#include "text/Excerpt.h"
#include "text/Layout.h"

namespace document {

namespace {

using text::Layout;
using LayoutPtr = std::shared_ptr<const Layout>;
using StoryPtr = std::shared_ptr<const text::Story>;

const Layout& layoutOf(const Node& text) {
  return *text.details->layout;
}

}  // namespace

const Node* findText(WNodeHandle object) {
  const ZAdadTransDoc* const document = object.GetDocument();
  const Node* const node = document ? document->version().find(object.GetStaticID()) : nullptr;
  return node && isText(*node) ? node : nullptr;
}

const text::Frame& frameOf(const Node& text) {
  return layoutOf(text).frames()[text.details->frame];
}

NodeId addText(Draft& draft, StoryPtr story, text::Frame frame, const Matrix& transformation,
               const Spot& spot) {
  Node node;
  node.pathType =
      frame.kind == text::Frame::Kind::free ? PathType::artisticText : PathType::paragraphText;
  node.transformation = transformation;
  auto details = std::make_shared<Details>();
  details->layout = Layout::of(story, {std::move(frame)});
  details->story = std::move(story);
  node.details = std::move(details);
  return draft.add(std::move(node), spot);
}

std::vector<NodeId> framesOf(const Version& version, const Node& text) {
  const auto before = [&](const Node& frame) -> const Node* {
    // Thousands of clones may follow it.
    if (frame.details->frame == 0) return nullptr;
    for (const NodeId id : frame.details->links.followers) {
      const Node* follower = version.find(id);
      const Details& details = *follower->details;
      if (details.layout && details.links.find(LinkRole::nextFrame) == frame.id) return follower;
    }
    return nullptr;
  };
  std::vector<NodeId> frames = {text.id};
  for (const Node* frame = before(text); frame; frame = before(*frame)) frames.push_back(frame->id);
  std::ranges::reverse(frames);
  for (const Node* frame = &text;
       (frame = version.find(frame->details->links.find(LinkRole::nextFrame)));) {
    if (!frame->details->layout) break;
    frames.push_back(frame->id);
  }
  return frames;
}

text::Range rangeOfFrame(const Node& text) {
  const Layout& layout = layoutOf(text);
  const int frame = text.details->frame;
  text::Range range = layout.shown(frame);
  if (frame == 0) range.begin = 0;
  if (frame + 1 == int(layout.frames().size())) range.end = layout.story()->length();
  return range;
}

void setStory(Draft& draft, NodeId text, StoryPtr story) {
  const Node& node = *draft.find(text);
  const auto frames = framesOf(draft.version(), node);
  show(draft, frames, layoutOf(node).updated(std::move(story)));
  settleLook(draft, text);
}

void setAnew(Draft& draft, NodeId text) {
  const Node& node = *draft.find(text);
  const Layout& layout = layoutOf(node);
  show(draft, framesOf(draft.version(), node), Layout::of(layout.story(), layout.frames()));
}

void setFrame(Draft& draft, NodeId text, text::Frame frame) {
  const Node& node = *draft.find(text);
  const auto frames = framesOf(draft.version(), node);
  auto shapes = layoutOf(node).frames();
  shapes[node.details->frame] = std::move(frame);
  show(draft, frames, layoutOf(node).updated(node.details->story, std::move(shapes)));
}

namespace {

/// How much a text has to grow for letters as large as those of another one. On planes in
/// projection they lean, and stay as they lie.
Matrix growthTo(const Matrix& other, const Matrix& own) {
  const auto isUpright = [](const Matrix& toPage) {
    constexpr double leaning = 1e-6;
    const RealPoint along = toPage.mapVector({1, 0}), up = toPage.mapVector({0, 1});
    return toPage.isInvertible() &&
           std::abs(dot(along, up)) <= leaning * length(along) * length(up);
  };
  if (!isUpright(own) || !isUpright(other)) return {};
  const double along = other.xScale() / own.xScale(), up = other.yScale() / own.yScale();
  constexpr double rounding = 1e-6;
  const bool isSame = std::abs(along - 1) < rounding && std::abs(up - 1) < rounding;
  return isSame ? Matrix() : Matrix::scaling(along, up);
}

/// The letters of some texts have grown with a group. A frame that takes over their words shows
/// them as large, and stays as large itself.
void measureLike(Draft& draft, NodeId id, const Matrix& other) {
  const Node before = *draft.find(id);
  const Matrix growth = growthTo(other, before.transformation);
  if (growth.isIdentity()) return;
  draft.change(id, [&](Node& node) { node.transformation = then(growth, node.transformation); });
  text::Frame frame = frameOf(before);
  frame.width = std::max(1, toUnit(frame.width / growth.a));
  frame.height = std::max(1, toUnit(frame.height / growth.e));
  frame.slant = toUnit(frame.slant / growth.a);
  frame.columns = measuredInText(measuredOnPage(frame.columns, before), *draft.find(id));
  setFrame(draft, id, std::move(frame));
}

}  // namespace

void linkFrames(Draft& draft, NodeId from, NodeId to) {
  auto frames = framesOf(draft.version(), *draft.find(from));
  const auto more = framesOf(draft.version(), *draft.find(to));
  if (std::ranges::find(frames, to) != frames.end()) return;
  const Node first = *draft.find(from), second = *draft.find(to);
  StoryPtr story = wordsInFrames(draft.version(), first);
  if (!second.details->story->isEmpty()) {
    const text::Range all{0, second.details->story->length()};
    const bool hasOtherSize = !growthTo(first.transformation, second.transformation).isIdentity();
    const text::Fragment words = hasOtherSize ? wordsFor(first, seenWords(second, all))
                                              : wordsInFrames(draft.version(), second)->copy(all);
    const text::Range end{story->length(), story->length()};
    if (!story->isEmpty()) story = story->replace(end, "\n").story;
    story = story->replace({story->length(), story->length()}, words).story;
  }
  for (const NodeId frame : more) measureLike(draft, frame, first.transformation);
  frames.insert(std::ranges::find(frames, from) + 1, more.begin(), more.end());
  show(draft, frames, Layout::of(wordsOf(first, *story), shapesOf(draft.version(), frames)));
  settleLook(draft, from);
}

namespace {

/// Whole paragraphs go without leaving an empty one behind.
text::Range withParagraphEnd(const text::Story& story, text::Range shown) {
  const bool isBegun = shown.begin > 0 && story.characterAt(shown.begin - 1) != U'\n';
  if (shown.isEmpty() || isBegun) return shown;
  if (shown.end < story.length() && story.characterAt(shown.end) == U'\n') {
    ++shown.end;
  } else if (shown.end == story.length() && shown.begin > 0) {
    --shown.begin;
  }
  return shown;
}

bool isWithinParagraph(const text::Story& story, int position) {
  const text::Place place = story.place(position);
  return place.offset > 0 && place.offset < story.paragraph(place.paragraph).length();
}

/// A word that goes on in the next frame keeps its hyphen where the next one is another text.
StoryPtr withHyphenOf(const Layout& layout, int frame, StoryPtr words, int end) {
  const auto lines = layout.lines(frame);
  const text::Range last = lines.empty() ? text::Range() : lines.back().range;
  const auto isLast = [last](int letter) { return letter > last.begin && letter < last.end; };
  const bool isDivided = std::ranges::any_of(text::hyphensIn(layout, frame), isLast);
  return isDivided ? words->replace({end, end}, "-").story : words;
}

/// What frames show of a story, up to the end of one of them, for them alone.
StoryPtr shareOf(const Layout& layout, text::Range shown, int lastFrame) {
  const text::Story& story = *layout.story();
  const StoryPtr share = excerpt(story, shown);
  if (shown.isEmpty() || !isWithinParagraph(story, shown.end)) return share;
  return withHyphenOf(layout, lastFrame, text::withoutEnd(*share, share->length()),
                      share->length());
}

/// What is left of a story without the words that a frame shows.
StoryPtr restOf(const text::Story& story, text::Range shown) {
  const bool beginsParagraph = story.place(shown.begin).offset == 0;
  const bool goesOn = isWithinParagraph(story, shown.end);
  const int last = story.position({story.place(shown.end).paragraph, 0});
  if (!beginsParagraph && goesOn && last > shown.begin) {
    // Two paragraphs are left, and not one that is made up of both.
    const StoryPtr rest = restOf(story, {last, shown.end});
    return restOf(*rest, {shown.begin, last - 1});
  }
  const StoryPtr rest = story.erase(withParagraphEnd(story, shown)).story;
  if (beginsParagraph && goesOn) return text::withoutBeginning(*rest, shown.begin);
  const bool isCut = !goesOn && isWithinParagraph(story, shown.begin);
  return isCut ? text::withoutEnd(*rest, shown.begin) : rest;
}

}  // namespace

void splitStory(Draft& draft, NodeId at) {
  const Node& text = *draft.find(at);
  const auto frames = framesOf(draft.version(), text);
  const int place = text.details->frame;
  if (place == 0) return;
  const LayoutPtr layout = text.details->layout;
  const text::Story& story = *layout->story();
  const int begin = layout->shown(place).begin;
  const bool hasEnd = begin > 0 && begin < story.length() && story.characterAt(begin - 1) == U'\n';
  const auto share = [&](auto first, auto last, text::Range words) {
    const std::vector<NodeId> own(first, last);
    const int lastFrame = int(last - frames.begin()) - 1;
    show(draft, own,
         Layout::of(shareOf(*layout, words, lastFrame), shapesOf(draft.version(), own)));
  };
  const auto middle = frames.begin() + place;
  share(frames.begin(), middle, {0, hasEnd ? begin - 1 : begin});
  share(middle, frames.end(), {begin, story.length()});
}

void separateFrames(Draft& draft, const std::vector<NodeId>& texts) {
  for (const NodeId id : texts) {
    const Node& text = *draft.find(id);
    auto frames = framesOf(draft.version(), text);
    if (frames.size() == 1) continue;
    const LayoutPtr layout = text.details->layout;
    const int place = text.details->frame;
    const text::Range shown = rangeOfFrame(text);

    const text::Frame shape = layout->frames()[place];
    frames.erase(frames.begin() + place);
    StoryPtr rest = restOf(*layout->story(), shown);
    if (place > 0) rest = withHyphenOf(*layout, place - 1, std::move(rest), shown.begin);
    show(draft, frames, Layout::of(rest, shapesOf(draft.version(), frames)));
    show(draft, {id}, Layout::of(shareOf(*layout, shown, place), {shape}));
  }
}

std::size_t changedTextBytes(const Node* before, const Node& text) {
  // All frames share the story.
  if (text.details->frame != 0) return 0;
  const text::Story& now = *layoutOf(text).story();
  const bool wasText = before && before->details && before->details->layout;
  static const text::Story none;
  const text::Story& old = wasText ? *layoutOf(*before).story() : none;
  // A paragraph that changes is kept whole, but its glyphs only where they are others.
  constexpr std::size_t ofGlyph = 44;
  const auto shared = now.paragraphs().sharedWith(old.paragraphs());
  std::size_t bytes = ofGlyph * std::size_t(std::abs(now.length() - old.length()));
  for (int i = shared.atStart; i < now.paragraphCount() - shared.atEnd; ++i) {
    bytes += sizeof(char32_t) * now.paragraph(i).length() + sizeof(text::Paragraph);
  }
  return bytes;
}

void mendFrames(const std::vector<Node*>& texts) {
  std::unordered_map<NodeId, const Node*> all;
  for (const Node* const text : texts) all.emplace(text->id, text);
  std::unordered_set<const Node*> whole;
  const auto belongs = [&](const Node& frame, const Layout* layout, std::size_t place) {
    const auto links =
        std::ranges::count(frame.details->links.to, LinkRole::nextFrame, &Link::role);
    return frame.details->layout.get() == layout && frame.details->frame == int(place) &&
           links == (place + 1 < layout->frames().size() ? 1 : 0) && !whole.contains(&frame);
  };
  // Copies share a layout, but are texts of their own.
  for (const Node* const first : texts) {
    const Layout* const layout = first->details->layout.get();
    std::vector<const Node*> frames;
    for (const Node* frame = first; frame && belongs(*frame, layout, frames.size());) {
      frames.push_back(frame);
      const auto next = all.find(frame->details->links.find(LinkRole::nextFrame));
      frame = next == all.end() ? nullptr : next->second;
    }
    if (frames.size() == layout->frames().size()) whole.insert(frames.begin(), frames.end());
  }
  for (Node* const text : texts) {
    if (whole.contains(text)) continue;
    const LayoutPtr layout = text->details->layout;
    auto details = std::make_shared<Details>(*text->details);
    details->layout = Layout::of(layout->story(), {layout->frames()[details->frame]});
    details->frame = 0;
    std::erase_if(details->links.to,
                  [](const Link& link) { return link.role == LinkRole::nextFrame; });
    text->details = std::move(details);
  }
}

void leaveStory(Draft& draft, NodeId text) {
  const Node& node = *draft.find(text);
  if (!node.details || !node.details->layout || layoutOf(node).frames().size() == 1) return;
  auto frames = framesOf(draft.version(), node);
  std::erase(frames, text);
  const StoryPtr story = node.details->story;
  std::vector<Link> links = node.details->links.to;
  std::erase_if(links, [](const Link& link) { return link.role == LinkRole::nextFrame; });
  draft.link(text, std::move(links));
  show(draft, frames, Layout::of(story, shapesOf(draft.version(), frames)));
}

Rect fillBoxOf(const Node& object) {
  const bool hasLetters = isText(object) && !object.details->bends;
  return hasLetters    ? object.details->layout->inkBox(object.details->frame)
         : object.path ? geometry::bounds(*object.path)
                       : Rect();
}

void settleCopiedTexts(Draft& draft, const std::vector<NodeId>& copies) {
  for (const NodeId id : copies) {
    const Node& copy = *draft.find(id);
    if (!copy.details->layout) continue;
    const LayoutPtr layout = copy.details->layout;
    const std::vector<NodeId> frames = framesOf(draft.version(), copy);
    if (frames.size() == layout->frames().size()) continue;
    const Node &first = *draft.find(frames.front()), &last = *draft.find(frames.back());
    const text::Range shown{rangeOfFrame(first).begin, rangeOfFrame(last).end};
    show(draft, frames,
         Layout::of(shareOf(*layout, shown, last.details->frame),
                    shapesOf(draft.version(), frames)));
  }
}

}  // namespace document
