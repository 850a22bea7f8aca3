/*
 * Turns drawing calls into things that are kept once and places that point to them. Shapes,
 * pictures and closed groups are moved to an origin of their own, a key is built from what then
 * remains, and keep() finds the thing with that key or adds it. The place goes to the innermost
 * entry of open_, whose first entry is the page, so beginPage must come before anything is drawn.
 * Closing a group folds its entry into the one below, and endPage hands the rest to a frame or to
 * the looks of the current button.
 */
#include <cstring>

#include "filters/foreign/Letters.h"
#include "filters/foreign/Mapping.h"
#include "filters/foreign/movie/Movie.h"
#include "geometry/Stroke.h"

namespace foreign::movie {

namespace {

/// Collects what makes two things the same.
class Key {
 public:
  explicit Key(char kind) { text_ += kind; }

  // Takes the bytes as they are, so a pointer counts by its address. Gradients have an overload of
  // their own and count by their contents.
  template <class Value>
  requires std::is_arithmetic_v<Value> || std::is_enum_v<Value> || std::is_pointer_v<Value> Key&
  add(Value value) {
    char bytes[sizeof value];
    std::memcpy(bytes, &value, sizeof value);
    text_.append(bytes, sizeof value);
    return *this;
  }
  Key& add(const std::string& text) {
    // With the length in front, "ab" and "c" can't give the same key as "a" and "bc".
    add(text.size());
    text_ += text;
    return *this;
  }
  Key& add(const colour::Colour& colour, const colour::Conversion& colours) {
    const colour::Rgb c = colours.rgb(colour);
    // Having no colour is told apart from a colour that merely converts to the same red, green and
    // blue.
    return add(colour.isNone()).add(c.red).add(c.green).add(c.blue);
  }
  /// What has moved is the same, although the last digits differ.
  Key& add(const Matrix& m) {
    // The rounding to float drops such last digits, and the shift counts in whole units: 9.8 and
    // 10.3 both give 10.
    for (const double part : {m.a, m.b, m.d, m.e}) add(float(part));
    return add(std::lround(m.c)).add(std::lround(m.f));
  }
  Key& add(const geometry::Path& path) {
    add(path.points.size());
    for (const Point p : path.points) add(p.x).add(p.y);
    for (const geometry::NodeType type : path.types) add(int(type.kind())).add(type.isClosed());
    return *this;
  }
  Key& add(const Gradient* gradient) {
    add(gradient != nullptr);
    if (!gradient) return *this;
    add(gradient->isRadial).add(gradient->toPage).add(gradient->light.x).add(gradient->light.y);
    for (const Stop& stop : gradient->stops) {
      add(stop.place).add(stop.opacity).add(stop.colour, *colour::Conversion::plain());
    }
    return *this;
  }

  std::string take() { return std::move(text_); }

 private:
  std::string text_;
};

// Works on a copy, as the gradient is shared with whoever drew it.
std::shared_ptr<const Gradient> moved(const std::shared_ptr<const Gradient>& gradient,
                                      RealPoint by) {
  if (!gradient) return nullptr;
  auto result = std::make_shared<Gradient>(*gradient);
  result->toPage.c += by.x;
  result->toPage.f += by.y;
  return result;
}

std::shared_ptr<const geometry::Path> moved(const geometry::Path& path, Point by) {
  auto result = std::make_shared<geometry::Path>(path);
  for (Point& p : result->points) p = {p.x + by.x, p.y + by.y};
  return result;
}

}  // namespace

void Recorder::beginButton(MovieButton button) {
  // Entries of a std::map stay where they are when others are added, so this pointer holds until
  // endButton.
  button_ = &movie_.buttons[button.button];
  // Assigns the base part alone, which leaves looks as they are.
  static_cast<MovieButton&>(*button_) = std::move(button);
}

void Recorder::beginPage(const Page& page) {
  if (!button_ && movie_.frames.empty()) movie_.page = page.area;
  // The entry at the bottom stands for the page itself and gathers what is in no group.
  open_.assign(1, {});
}

void Recorder::endPage() {
  std::vector<Placed> placed = std::move(open_.front().inside);
  open_.clear();
  if (button_) {
    button_->looks.push_back(std::move(placed));
    return;
  }
  // The exchange empties next_, so a frame that no nextFrame precedes doesn't inherit the settings
  // of the last one.
  movie_.frames.push_back({std::exchange(next_, {}), std::move(placed)});
}

void Recorder::beginGroup(const Group& drawn) {
  Group group = drawn;
  // No movie leads to places of its own.
  group.bookmark.clear();
  if (group.address.starts_with('#')) group.address.clear();
  // A button has its looks already.
  const bool isPlain = !group.clip && !group.isTransparent() && group.address.empty() &&
                       group.name.empty() && (button_ || group.button == 0);
  // Hidden layers open groups too, which keeps open_ in step with endGroup.
  open_.push_back({group, {}, isPlain});
  if (button_) open_.back().look.button = 0;
}

void Recorder::endGroup() {
  Open group = std::move(open_.back());
  open_.pop_back();
  if (group.isPlain) {
    // Places in an open group are still those on the page, so they can go to the outer one
    // unchanged.
    std::ranges::move(group.inside, std::back_inserter(open_.back().inside));
    return;
  }
  // An empty group is dropped unless it is a button, which is kept at the origin of the page.
  if (group.inside.empty() && group.look.button == 0) return;
  // The first thing inside gives the origin. Things at (100, 50) and (130, 50) become (0, 0) and
  // (30, 0) in a cluster at (100, 50); moved as a whole by the next frame, they give the same key
  // again.
  const Point origin = group.inside.empty() ? Point() : group.inside.front().place;
  const Point back{-origin.x, -origin.y};
  for (Placed& each : group.inside) each.place = {each.place.x + back.x, each.place.y + back.y};
  Group look = std::move(group.look);
  // The name belongs to the place, not to the thing, so equal groups with different names share
  // one cluster.
  const std::string name = std::exchange(look.name, {});
  if (look.clip) look.clip = moved(*look.clip, back);
  look.fading = moved(look.fading, back);

  Key key('g');
  key.add(look.opacity).add(look.mergeMode).add(look.address).add(look.button);
  key.add(look.fading.get()).add(look.clip != nullptr).add(look.clipRule);
  if (look.clip) key.add(*look.clip);
  for (const Placed& each : group.inside)
    key.add(each.thing).add(each.place.x).add(each.place.y).add(each.name);
  keep(
      key.take(), origin,
      [&] {
        return Cluster{std::move(look), std::move(group.inside)};
      },
      name);
}

void Recorder::shape(const Shape& drawn) {
  if (isHidden_ || !drawn.path || drawn.path->isEmpty()) return;
  geometry::Path path = *drawn.path;
  path.transform(drawn.matrix);
  Shape shape = drawn;
  shape.matrix = {};
  if (!shape.line.isNone() && !shape.line.pen.dashes.empty()) {
    // No player draws dashes: they are lines of their own.
    if (!shape.fill.isNone()) {
      // The fill goes first and so lies behind the dashes. It has no line any more, which ends the
      // recursion after one step.
      Shape filled = drawn;
      filled.line = {};
      this->shape(filled);
      shape.fill = {};
    }
    path = geometry::dashed(path, shape.line.pen.dashes, shape.line.pen.dashOffset);
    shape.line.pen.dashes.clear();
    if (path.isEmpty()) return;
  }
  const Point origin = path.points.front();
  for (Point& p : path.points) p = {p.x - origin.x, p.y - origin.y};
  // The gradient must follow the path to the new origin, or equal shapes in two places would have
  // different keys.
  shape.fill.gradient = moved(shape.fill.gradient, {-double(origin.x), -double(origin.y)});

  Key key('s');
  const colour::Conversion& colours = *colour::Conversion::plain();
  const geometry::Pen& pen = shape.line.pen;
  key.add(path).add(shape.rule).add(shape.fill.colour, colours).add(shape.fill.opacity);
  key.add(shape.fill.gradient.get()).add(shape.line.colour, colours).add(shape.line.opacity);
  // The pen counts only where a line is drawn, so shapes without one are the same whatever their
  // pens.
  if (!shape.line.isNone()) key.add(pen.width).add(pen.cap).add(pen.join).add(pen.sharpestMitre);
  keep(key.take(), origin, [&] {
    shape.path = std::make_shared<geometry::Path>(std::move(path));
    return shape;
  });
}

void Recorder::picture(const Picture& picture) {
  if (isHidden_ || !picture.image) return;
  Matrix matrix = picture.matrix;
  // The corner becomes the place, in whole units, and the matrix keeps only scale and slant.
  const Point origin = rounded(RealPoint{matrix.c, matrix.f});
  matrix.c = matrix.f = 0;
  // The things keep the images, so that no other one can get the place of one in the memory.
  keep(Key('p').add(picture.image.get()).add(matrix).take(), origin, [&] {
    return Picture{picture.image, matrix};
  });
}

void Recorder::text(const Text& text) {
  if (isHidden_) return;
  // Without an address this group is plain, and the letters end up directly in what surrounds the
  // text.
  beginGroup({.address = text.address});
  drawLetters(withLetters(text), *this);
  endGroup();
}

void Recorder::keep(std::string key, Point origin, const std::function<Thing()>& make,
                    std::string name) {
  // The number is the index the new thing is about to get: with 5 things, a new key maps to 5.
  // Things are only ever appended, so indices in places stay valid. For a known key make isn't
  // called, and nothing is moved out of the caller's variables.
  const auto [found, isNew] = known_.try_emplace(std::move(key), movie_.things.size());
  if (isNew) movie_.things.push_back(make());
  open_.back().inside.push_back({found->second, origin, std::move(name)});
}

}  // namespace foreign::movie
