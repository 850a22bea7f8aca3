/*
 * Turns single paint calls into fewer, larger objects for a port. A fill without an outline or a
 * piece of text waits in `fill_` or `text_`, one of them at most, until the next call adds to it
 * or flushes it. Layers and groups are only noted in `levels_` and begun once an object is seen in
 * them; inside them `prepare` opens groups for the clip and the effect and keeps them while
 * objects need the same. What waits has to be flushed before any group ends, and `finish` has to
 * come last.
 */
#include "filters/foreign/Composer.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "filters/foreign/Mapping.h"
#include "filters/foreign/ReadingOrder.h"
#include "filters/foreign/Stops.h"
#include "geometry/Subpaths.h"

namespace foreign {

using geometry::Box;

void Clip::cut(const geometry::Path& path, geometry::FillRule rule) {
  const Box upright = uprightBox(path);
  if (!upright.isEmpty()) {
    // An upright rectangle only narrows the box and needs no group of its own: 0 to 100 cut by 50
    // to 150 leaves 50 to 100.
    box = {std::max(box.left, upright.left), std::max(box.bottom, upright.bottom),
           std::min(box.right, upright.right), std::min(box.top, upright.top)};
    return;
  }
  // More of them hide nothing but that the file was made to fill the memory.
  constexpr std::size_t mostParts = 50;
  if (parts.size() == mostParts) parts.erase(parts.begin());
  parts.push_back({std::make_shared<geometry::Path>(path), rule});
}

Group groupOf(const Effect& effect) {
  Group group = effect.mask ? *effect.mask : Group();
  group.mergeMode = effect.mergeMode;
  return group;
}

void Composer::beginLayer(const Layer& layer) {
  flush();
  endClips();
  const bool isWithin =
      std::ranges::any_of(levels_, [](const Level& level) { return level.isLayer; });
  Level level;
  // Layers lie side by side; those within others are groups, unless only they are hidden.
  level.isLayer = !isWithin || !layer.isVisible;
  // A hidden layer within another interrupts it: the outer one ends here and is begun anew by the
  // next object that follows in it.
  if (level.isLayer) endLevels();
  level.layer = layer;
  level.group.name = layer.name;
  levels_.push_back(std::move(level));
}

void Composer::beginGroup(const Group& group) {
  flush();
  endClips();
  Level level;
  level.group = group;
  levels_.push_back(std::move(level));
}

void Composer::end() {
  flush();
  endClips();
  if (levels_.empty()) return;
  if (levels_.back().isLayer) endLevels();
  if (levels_.back().isBegun) port_.endGroup();
  levels_.pop_back();
}

void Composer::endLevels() {
  bool isInLayer = false;
  for (Level& level : levels_) {
    if (!std::exchange(level.isBegun, false)) continue;
    isInLayer = isInLayer || level.isLayer;
    if (!level.isLayer) port_.endGroup();
  }
  // The layer was begun before its groups, so it ends after them. No more than one is begun at a
  // time, since each new one ends the levels before it.
  if (isInLayer) port_.endLayer();
}

void Composer::finish() {
  while (!levels_.empty()) end();
  flush();
  endClips();
}

void Composer::endClips() {
  // Has to match what `prepare` began: two parts, a box and an effect make 4.
  const std::size_t groups = clips_.size() + hasClipBox_ + (effect_ != Effect());
  for (std::size_t i = 0; i < groups; ++i) port_.endGroup();
  clips_.clear();
  hasClipBox_ = false;
  effect_ = {};
}

bool Composer::isPrepared(const Box& area, const Clip& clip, const Effect& effect) const {
  const bool isBoxSame = isInside(clip.box, clipBox_) && isInside(clipBox_, clip.box);
  // With a group for the box open, the object must want the same box; without one, it must lie
  // inside its own box and so need none.
  return clips_ == clip.parts && effect_ == effect &&
         (hasClipBox_ ? isBoxSame : isInside(area, clip.box));
}

bool Composer::prepare(const Box& area, const Clip& clip, const Effect& effect) {
  if (!area.touches(clip.box)) return false;
  // A layer holds the groups, even those that the file has around it.
  const auto layer = std::find_if(levels_.rbegin(), levels_.rend(), std::mem_fn(&Level::isLayer));
  if (layer != levels_.rend() && !std::exchange(layer->isBegun, true))
    port_.beginLayer(layer->layer);
  for (Level& level : levels_) {
    if (!level.isLayer && !std::exchange(level.isBegun, true)) port_.beginGroup(level.group);
  }
  // Each object is put through its effect alone.
  const bool needsEffect = effect != Effect();
  if (!needsEffect && isPrepared(area, clip, effect)) return true;
  endClips();
  const auto begin = [&](const Clip::Part& part) {
    Group group;
    group.clip = part.path;
    group.clipRule = part.rule;
    if (part.letters) group.letters = *part.letters;
    port_.beginGroup(group);
  };
  const bool needsBox = !isInside(area, clip.box);
  if (needsBox)
    begin({std::make_shared<geometry::Path>(pathOf(clip.box)), geometry::FillRule::evenOdd});
  for (const Clip::Part& part : clip.parts) begin(part);
  if (needsEffect) port_.beginGroup(groupOf(effect));
  clips_ = clip.parts;
  clipBox_ = clip.box;
  hasClipBox_ = needsBox;
  effect_ = effect;
  return true;
}

void Composer::flush() {
  if (const auto fill = std::move(fill_)) port_.shape(*fill);
  if (const auto text = std::move(text_)) {
    if (order_ == LetterOrder::fromLeftToRight) putInReadingOrder(*text);
    port_.text(*text);
  }
}

/// Null for a shape that keeps its mask.
static std::shared_ptr<const Gradient> fadedGradient(const Shape& shape, const Effect& effect) {
  if (!shape.fill.gradient || !effect.mask || !effect.mask->fading || !shape.line.isNone())
    return nullptr;
  const auto& clip = effect.mask->clip;
  // The mask may go only when its clip cuts nothing off: it is the same path, or a rectangle
  // around all points of the shape.
  if (clip && *clip != *shape.path && !isInside(shape.path->pointBox(), uprightBox(*clip)))
    return nullptr;
  return faded(*shape.fill.gradient, *effect.mask->fading);
}

/// What cuts out as a rectangle may begin at another corner.
static bool isSame(const geometry::Path& area, const geometry::Path& line) {
  return area.points == line.points ||
         (!uprightBox(area).isEmpty() && !uprightBox(line).isEmpty() &&
          area.pointBox() == line.pointBox() && !geometry::hasOpenSubpath(line));
}

void Composer::shape(const Shape& shape, const Clip& clip, const Effect& effect) {
  // Many programs cut out by a path what they then fill the same path with.
  const auto isItself = [&](const Clip::Part& part) {
    return !part.letters && *part.path == *shape.path;
  };
  if (shape.line.isNone() && shape.matrix.isIdentity() &&
      std::ranges::any_of(clip.parts, isItself)) {
    // The cut by the shape's own path is dropped, so that a plain fill needs no group. An even-odd
    // rule is taken over from it, as that may leave holes which the shape's own rule would fill.
    Shape alone = shape;
    for (const Clip::Part& part : clip.parts) {
      // This rule leaves no more than the other.
      if (isItself(part) && part.rule == geometry::FillRule::evenOdd) alone.rule = part.rule;
    }
    Clip others = clip;
    std::erase_if(others.parts, isItself);
    return this->shape(alone, others, effect);
  }
  if (const auto faded = fadedGradient(shape, effect)) {
    Shape single = shape;
    single.fill.gradient = faded;
    // The gradient has the fading in it now, so the mask goes and only the merge mode stays.
    // Without a mask this branch isn't taken again.
    return this->shape(single, clip, {nullptr, effect.mergeMode});
  }
  Box area(shape.path->pointBox());
  // Grown before it is mapped, so that the reach of the pen is scaled with the shape.
  if (!shape.line.isNone()) area = area.grown(shape.line.pen.reach());
  if (!shape.matrix.isIdentity()) area = mapped(area, shape.matrix);
  // Most programs fill first and then draw the same path as an outline.
  if (fill_ && shape.fill.isNone() && isSame(*fill_->path, *shape.path) && effect == Effect() &&
      isPrepared(area, clip, effect)) {
    fill_->path = shape.path;
    fill_->line = shape.line;
    return flush();
  }
  flush();
  if (!prepare(area, clip, effect)) return;
  // Only a plain fill waits for an outline. One with an effect goes out at once, since its group
  // is for it alone.
  if (shape.line.isNone() && effect == Effect()) {
    fill_ = std::make_unique<Shape>(shape);
  } else {
    port_.shape(shape);
  }
}

void Composer::made(const Box& area, const std::function<void(Port&)>& draw) {
  flush();
  if (prepare(area, {}, {})) draw(port_);
}

void Composer::picture(const Picture& picture, const Clip& clip, const Effect& effect) {
  flush();
  if (prepare(mapped({0, 0, 1, 1}, picture.matrix), clip, effect)) port_.picture(picture);
}

/// Between pieces that are told one by one.
constexpr double narrowestBetweenWords = 0.1;

double widestBetweenWords(double size, double blank, std::size_t blanks) {
  // At size 10 with blanks of 2.5, one blank allows 15, and eight allow 30.
  return 1.5 * std::max(size, double(blanks) * blank);
}

void addBlanks(Text& text, double until, std::size_t count) {
  // The width must still be that of the text before the new piece; the caller sets the new one
  // afterwards.
  text.blanks.push_back({text.width, until});
  text.characters.append(count, ' ');
}

std::size_t blanksIn(double gap, double blank, double letterSpace) {
  constexpr double most = 100;
  // One blank may be wide, but several are as wide as their font has them.
  constexpr double nearly = 0.2;
  // Around n blanks there are n + 1 letter spaces, so one is taken off and the rest divided by a
  // blank with its space. With blanks of 2.5 and no letter space, a gap of 4.6 gives 1.84 + 0.2
  // and so 2 blanks, while a gap of 4 gives 1.
  return static_cast<std::size_t>(std::clamp(
      std::floor(nearly + (gap - letterSpace) / std::max(blank + letterSpace, 1e-9)), 1.0, most));
}

static bool looksSame(const Line& a, const Line& b) {
  return a.isNone() ? b.isNone() : a.colour == b.colour && a.pen == b.pen && a.opacity == b.opacity;
}

void Composer::text(const Text& text, const Clip& clip, const Effect& effect, double blank,
                    std::size_t blanksBefore) {
  // Without a known width, half the type size is taken for each character: 6 of them at size 10
  // make 30.
  const double width = text.width > 0 ? text.width : text.size * double(text.characters.size()) / 2;
  const double left = -width * int(text.anchor) / 2;
  const Box box = mapped({left, -0.2 * text.size, left + width, 0.8 * text.size}, text.matrix);
  const bool mayGoOn = text_ && isPrepared(box, clip, effect);
  if (mayGoOn && text.fill.isNone() && text_->line.isNone() &&
      text.characters == text_->characters && text.matrix == text_->matrix) {
    // The same letters come once more, only as an outline. The text goes on waiting, as further
    // pieces may follow.
    text_->line = text.line;
    return;
  }
  const auto hasKnownEnds = [](const Text& each) {
    return each.anchor == Text::Anchor::start && each.width > 0;
  };
  if (mayGoOn && hasKnownEnds(*text_) && hasKnownEnds(text) &&
      text_->isUnderlined == text.isUnderlined && text_->address == text.address &&
      text_->family == text.family && text_->style == text.style &&
      std::abs(text_->size - text.size) < 0.01 * text.size &&
      text_->fill.colour == text.fill.colour && text_->fill.gradient == text.fill.gradient &&
      text_->fill.opacity == text.fill.opacity && looksSame(text_->line, text.line)) {
    // Where the piece begins, seen from the beginning of the text.
    const Matrix& m = text_->matrix;
    const RealPoint start =
        m.isInvertible() ? m.inverted().map(RealPoint{text.matrix.c, text.matrix.f}) : RealPoint{};
    const double gap = start.x - text_->width;
    const bool isParallel = std::abs(m.a - text.matrix.a) + std::abs(m.d - text.matrix.d) < 0.01;
    const bool isOnLine = isParallel && std::abs(start.y) < 0.05 * text.size;
    // A blank that stands there may be stretched.
    const double widest =
        blanksBefore > 0 ? widestBetweenWords(text.size, blank, blanksBefore) : 0.8 * text.size;
    const auto isBeside = [&](double room) {
      // At size 10 and with no blank before the piece, the room must lie between -3, where letters
      // overlap a little, and 8.
      return isOnLine && room > -0.3 * text.size && room < widest;
    };
    // Letters that run left may come as they are read, each on the left of the one before.
    const double gapBefore = -start.x - text.width;
    if (order_ == LetterOrder::fromLeftToRight && start.x < 0 && isBeside(gapBefore) &&
        (hasLettersThatRunLeft(text.characters) || hasLettersThatRunLeft(text_->characters))) {
      // The new piece becomes the beginning: its matrix stays, and the width runs to the old end.
      // At size 10, a piece that starts at -30 and is 28 wide leaves room of 2, enough for a
      // blank, and a text of 50 becomes one of 80.
      Text whole = text;
      if (gapBefore > narrowestBlank * text.size)
        whole.characters.append(blanksIn(gapBefore, blank, 0), ' ');
      whole.characters += text_->characters;
      whole.width = text_->width - start.x;
      whole.blanks.clear();
      *text_ = std::move(whole);
      return;
    }
    // One text would read what stands there in another order.
    const bool mayChangePlaces =
        order_ == LetterOrder::asRead &&
        (hasLettersThatRunLeft(text.characters) || hasLettersThatRunLeft(text_->characters));
    if (isBeside(gap) && !mayChangePlaces) {
      // Letters may stand apart, but words that do are two.
      const bool areWords = text_->characters.size() > 1 && text.characters.size() > 1;
      // At size 10, a gap of 1.2 puts a blank between "ab" and "cd", but between "a" and "b" it is
      // only letter spacing.
      if (gap > (areWords ? narrowestBetweenWords : narrowestBlank) * text.size) {
        const std::size_t blanks = blanksIn(gap, blank, letterSpace_);
        // Justified lines have wide ones.
        addBlanks(*text_, start.x, blanksBefore > 0 ? std::min(blanks, blanksBefore) : blanks);
      } else {
        letterSpace_ = std::max(gap, 0.0);
      }
      // The blanks of the piece are measured from its own beginning, so they are moved to where it
      // starts in the whole.
      for (const Text::Blank& each : text.blanks) {
        text_->blanks.push_back({start.x + each.from, start.x + each.to});
      }
      text_->characters += text.characters;
      text_->width = start.x + text.width;
      text_->lastLetter = text.lastLetter > 0 ? start.x + text.lastLetter : 0;
      return;
    }
  }
  flush();
  // The spacing was measured in the text that has just gone out.
  letterSpace_ = 0;
  if (prepare(box, clip, effect)) text_ = std::make_unique<Text>(text);
}

}  // namespace foreign
