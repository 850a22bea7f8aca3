#include "tools/connector/AngledLine.h"

#include <array>
#include <queue>
#include <vector>

namespace tools {

namespace {

enum Way { right, up, left, down };
constexpr std::array ways = {right, up, left, down};
constexpr std::array<RealPoint, 4> steps = {{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}};

constexpr Way opposite(Way way) {
  return Way((way + 2) % 4);
}

// What is worse than a bend, in bends.
constexpr double alongAnEdge = 1.5;
constexpr double fromAnotherSide = 6;
constexpr double throughADevice = 8;

/// How far it is from a place to each side of a box.
std::array<double, 4> distances(const Rect& box, Point place) {
  return {double(box.right) - place.x, double(box.top) - place.y, double(place.x) - box.left,
          double(place.y) - box.bottom};
}

/// A busbar, say. Whoever draws a line to it can't tell its edges apart.
bool isBar(const Rect& box) {
  const std::int32_t thickness = std::min(box.width(), box.height());
  return thickness <= 2 * unitsPerMillimetre &&
         std::max(box.width(), box.height()) >= 10.0 * thickness;
}
bool leadsAcrossBar(const Rect& box, Way way) {
  return isBar(box) && (way == up || way == down) == (box.width() > box.height());
}

/// What it costs to leave an end in each direction, if it leads out of its object or into it.
std::array<double, 4> leaving(const AngledEnd& end) {
  std::array<double, 4> costs{};
  if (!end.object) return costs;
  const auto toSides = distances(*end.object, end.place);
  const double nearest = std::ranges::min(toSides);
  const double smallest = double(std::min(end.object->width(), end.object->height()));
  // From the middle it may go anywhere, and from a corner in two directions.
  const bool isOnSide = nearest < smallest / 4 || isBar(*end.object);
  const auto isNear = [&](Way way) { return toSides[way] <= nearest + smallest / 20; };
  for (const Way way : ways) {
    const bool isThin = !end.device || (!end.isText && leadsAcrossBar(*end.device, way));
    const bool isSquare = isNear(way) || (isThin && isNear(opposite(way)));
    if (isOnSide && !isSquare) costs[way] += fromAnotherSide;
    if (isThin) continue;
    const auto toEnds = distances(*end.device, end.place);
    if (toEnds[way] > toEnds[opposite(way)] * 1.1 + 1) costs[way] += throughADevice / 2;
    // What only touches it at the place is met where the line runs along its edge.
    const double first = unitsPerMillimetre, last = std::max(first, toEnds[way]);
    const RealPoint place(end.place);
    const Rect wayOut =
        Rect::between(rounded(place + steps[way] * first), rounded(place + steps[way] * last))
            .grown(unitsPerMillimetre / 2);
    if (std::ranges::any_of(end.parts, [&](const Rect& part) { return part.touches(wayOut); }))
      costs[way] += throughADevice;
  }
  return costs;
}

/// A column or a row on which the line may run.
struct Track {
  std::int32_t at;
  /// Between the devices, which looks best.
  bool isMiddle = false;
};

/// Of a device in one direction; a loose end has none.
struct Extent {
  double low;
  double high;
};

Extent across(const Rect& box) {
  return {double(box.left), double(box.right)};
}
Extent upright(const Rect& box) {
  return {double(box.bottom), double(box.top)};
}

/// Negative while they overlap.
double gapBetween(const Extent& a, const Extent& b) {
  return std::max(b.low - a.high, a.low - b.high);
}

/// How far on the way between the devices the line turns aside: halfway, but lines that leave a
/// device side by side neither meet nor cross there. `end` lies on a side that reaches along
/// `side`, and the line goes on to `other`.
double turningPlace(const Extent& side, double end, double other) {
  constexpr double spread = 0.4;
  if (side.high <= side.low || end == other) return 0.5;
  const double part = std::clamp((end - side.low) / (side.high - side.low), 0.0, 1.0);
  return 0.5 + spread * (part - 0.5) * (other < end ? 1 : -1);
}

std::vector<Track> tracksFor(Extent a, std::int32_t placeA, Extent b, std::int32_t placeB,
                             double margin, double turning) {
  std::vector<Track> tracks = {{placeA}, {placeB}};
  for (const Extent& each : {a, b}) {
    tracks.push_back({toUnit(each.low - margin)});
    tracks.push_back({toUnit(each.high + margin)});
  }
  if (const double gap = gapBetween(a, b); gap > 0)
    tracks.push_back(
        {toUnit(a.high < b.low ? a.high + gap * turning : a.low - gap * turning), true});
  std::ranges::sort(tracks, [](const Track& one, const Track& other) {
    return one.at != other.at ? one.at < other.at : one.isMiddle > other.isMiddle;
  });
  const auto doubled = std::ranges::unique(tracks, {}, &Track::at);
  tracks.erase(doubled.begin(), doubled.end());
  return tracks;
}

/// Whether a piece of the line lies on the straight way on which an end leaves its device.
bool isWayOut(const AngledEnd& end, const Rect& piece) {
  return (piece.left == end.place.x && piece.right == end.place.x) ||
         (piece.bottom == end.place.y && piece.top == end.place.y);
}

class Router {
 public:
  Router(const AngledEnd& from, const AngledEnd& to, const std::vector<Rect>& others)
      : from_(from), to_(to), others_(others) {
    const Rect a = from.device.value_or(Rect::between(from.place, from.place));
    const Rect b = to.device.value_or(Rect::between(to.place, to.place));
    margin_ = marginBeside(a, b);
    near_ = nearBetween(a, b);
    columns_ = tracksFor(across(a), from.place.x, across(b), to.place.x, margin_,
                         turningPlace(upright(a), from.place.y, to.place.y));
    rows_ = tracksFor(upright(a), from.place.y, upright(b), to.place.y, margin_,
                      turningPlace(across(a), from.place.x, to.place.x));
    std::vector<Rect> all = others;
    for (const AngledEnd* end : {&from, &to}) {
      if (end->device) all.push_back(*end->device);
    }
    for (std::size_t i = 0; i < all.size(); ++i) {
      if (i < others.size()) addTracksBeside(all[i]);
      for (std::size_t j = 0; j < i; ++j) addTracksBetween(all[i], all[j]);
    }
    bend_ = double(columns_.back().at) - columns_.front().at + rows_.back().at - rows_.front().at;
  }

  /// From crossing to crossing, the cheapest first.
  geometry::Path find() const {
    struct Visit {
      double cost;
      /// With what it takes at least from there on.
      double least;
      std::size_t state;
      bool operator<(const Visit& other) const { return least > other.least; }
    };
    constexpr std::size_t none = std::size_t(-1);
    const std::size_t count = columns_.size() * rows_.size() * 4;
    std::vector<double> best(count, std::numeric_limits<double>::infinity());
    std::vector<std::size_t> before(count, none);
    std::priority_queue<Visit> open;
    const auto reach = [&](std::size_t state, double cost, std::size_t from) {
      if (cost >= best[state]) return;
      best[state] = cost;
      before[state] = from;
      open.push({cost, cost + leastFrom(state), state});
    };
    const auto costs = leaving(from_), arriving = leaving(to_);
    for (const Way way : ways) reach(stateAt(from_.place, way), costs[way] * bend_, none);

    std::size_t last = none;
    double total = std::numeric_limits<double>::infinity();
    while (!open.empty() && open.top().least < total) {
      const auto [cost, least, state] = open.top();
      open.pop();
      if (cost > best[state]) continue;
      const Way way = Way(state % 4);
      if (placeOf(state) == to_.place) {
        const double all = cost + arriving[opposite(way)] * bend_;
        if (all < total) {
          total = all;
          last = state;
        }
        continue;
      }
      for (const Way next : ways) {
        const bool isBegin = before[state] == none;
        // An end has its own price for each direction.
        if (next == opposite(way) || (isBegin && next != way)) continue;
        if (const auto there = neighbour(state - way + next))
          reach(*there, cost + costOf(state, *there) + (next == way ? 0 : bend_), state);
      }
    }
    return lineTo(last, before);
  }

  /// Adds devices that lie in the way of a line, and says whether there are new ones.
  bool learn(const geometry::Path& line, const LookAround& obstaclesIn,
             std::vector<Rect>& known) const {
    const std::size_t before = known.size();
    for (std::size_t i = 1; i < line.points.size(); ++i) {
      const Rect piece = Rect::between(line.points[i - 1], line.points[i]);
      for (const Rect& device : obstaclesIn(piece.grown(margin_ / 5)).devices) {
        const bool isAroundAnEnd = device.contains(from_.place) || device.contains(to_.place);
        if (!isAroundAnEnd && std::ranges::count(known, device) == 0) known.push_back(device);
      }
    }
    return known.size() > before;
  }

 private:
  static double marginBeside(const Rect& a, const Rect& b) {
    constexpr double widest = 5 * unitsPerMillimetre;
    double margin = widest;
    for (const Rect& each : {a, b}) {
      const double side = double(std::min(each.width(), each.height()));
      if (!isBar(each)) margin = std::min(margin, side / 2);
    }
    return std::max(margin, 1.0);
  }
  /// Between devices that lie close together a line has less room, and none where it could be taken
  /// for their outlines.
  double nearBetween(const Rect& a, const Rect& b) const {
    double near = margin_ / 2;
    for (const double gap : {gapBetween(across(a), across(b)), gapBetween(upright(a), upright(b))})
      if (gap >= 2 * unitsPerMillimetre) near = std::min(near, gap / 4);
    return near;
  }

  static void addTrack(std::vector<Track>& tracks, double place, bool isMiddle = false) {
    const std::int32_t at = toUnit(place);
    const auto next = std::ranges::lower_bound(tracks, at, {}, &Track::at);
    if (next == tracks.end() || next->at != at) tracks.insert(next, {at, isMiddle});
  }
  void addTracksBeside(const Rect& device) {
    addTrack(columns_, device.left - margin_);
    addTrack(columns_, device.right + margin_);
    addTrack(rows_, device.bottom - margin_);
    addTrack(rows_, device.top + margin_);
  }
  /// Where there is no room for both margins.
  void addTracksBetween(const Rect& one, const Rect& other) {
    const double aside = gapBetween(across(one), across(other));
    const double above = gapBetween(upright(one), upright(other));
    const auto middle = [](const Extent& a, const Extent& b, double gap) {
      return (a.high < b.low ? a.high : b.high) + gap / 2;
    };
    if (aside > 0 && aside < 2 * margin_ && above <= 0)
      addTrack(columns_, middle(across(one), across(other), aside), true);
    if (above > 0 && above < 2 * margin_ && aside <= 0)
      addTrack(rows_, middle(upright(one), upright(other), above), true);
  }

  std::size_t stateAt(Point place, Way way) const {
    const auto column = std::ranges::find(columns_, place.x, &Track::at) - columns_.begin();
    const auto row = std::ranges::find(rows_, place.y, &Track::at) - rows_.begin();
    return (std::size_t(row) * columns_.size() + std::size_t(column)) * 4 + way;
  }
  std::size_t columnOf(std::size_t state) const { return state / 4 % columns_.size(); }
  std::size_t rowOf(std::size_t state) const { return state / 4 / columns_.size(); }
  Point placeOf(std::size_t state) const {
    return {columns_[columnOf(state)].at, rows_[rowOf(state)].at};
  }

  std::optional<std::size_t> neighbour(std::size_t state) const {
    const RealPoint step = steps[state % 4];
    const std::size_t column = columnOf(state) + std::size_t(std::int64_t(step.x));
    const std::size_t row = rowOf(state) + std::size_t(std::int64_t(step.y));
    if (column >= columns_.size() || row >= rows_.size()) return std::nullopt;
    return (row * columns_.size() + column) * 4 + state % 4;
  }

  /// What it costs at least to get to the other end.
  double leastFrom(std::size_t state) const {
    const RealPoint rest = RealPoint(to_.place) - RealPoint(placeOf(state));
    const RealPoint step = steps[state % 4];
    const double ahead = dot(rest, step), aside = std::abs(cross(rest, step));
    const int bends = ahead >= 0 ? (aside > 0 ? 1 : 0) : (aside > 0 ? 2 : 3);
    return std::abs(ahead) + aside + bends * bend_;
  }

  double costOf(std::size_t from, std::size_t to) const {
    const Rect piece = Rect::between(placeOf(from), placeOf(to));
    const bool isUpright = piece.width() == 0;
    const Track& track = isUpright ? columns_[columnOf(from)] : rows_[rowOf(from)];
    // Of two that are as good it is the one nearer to halfway, so that lines to a row of devices
    // bend side by side.
    const auto axis = isUpright ? &Point::x : &Point::y;
    const double halfway = (double(from_.place.*axis) + to_.place.*axis) / 2;
    const double aside = std::abs(track.at - halfway) / bend_;
    double cost =
        double(piece.width() + piece.height()) * (track.isMiddle ? 1 : 1.01 + aside / 1000);
    for (const AngledEnd* end : {&from_, &to_}) {
      if (end->device && !isWayOut(*end, piece)) cost += costBeside(*end->device, piece);
    }
    for (const Rect& other : others_) cost += costBeside(other, piece);
    return cost;
  }
  double costBeside(const Rect& device, const Rect& piece) const {
    if (device.touches(piece)) return throughADevice * bend_;
    const double gap = std::max(gapBetween(across(device), across(piece)),
                                gapBetween(upright(device), upright(piece)));
    if (gap > near_) return 0;
    // Between devices that lie close together it keeps to the middle.
    return alongAnEdge * bend_ * (others_.empty() ? 1 : 1 - gap / near_ / 2);
  }

  geometry::Path lineTo(std::size_t last, const std::vector<std::size_t>& before) const {
    std::vector<Point> places;
    for (std::size_t state = last; state < before.size(); state = before[state]) {
      const Point place = placeOf(state);
      const std::size_t count = places.size();
      const auto isStraight = [&](std::int32_t Point::*axis) {
        return count > 1 && places[count - 2].*axis == places[count - 1].*axis &&
               places[count - 1].*axis == place.*axis;
      };
      if (count > 0 && (place == places.back() || isStraight(&Point::x) || isStraight(&Point::y)))
        places.pop_back();
      places.push_back(place);
    }
    geometry::Path line;
    line.moveTo(from_.place);
    for (std::size_t i = places.size(); i-- > 1;) line.lineTo(places[i - 1]);
    if (line.points.size() == 1) line.lineTo(to_.place);
    return line;
  }

  const AngledEnd& from_;
  const AngledEnd& to_;
  const std::vector<Rect>& others_;
  /// How far the line keeps from the devices where there is room.
  double margin_ = 0;
  /// Nearer to one it looks like a part of its outline.
  double near_ = 0;
  std::vector<Track> columns_;
  std::vector<Track> rows_;
  /// What a bend costs: more than any way round it.
  double bend_ = 0;
};

/// Between loose ends, it leaves and arrives on the longer way of the two.
geometry::Path looseLine(Point from, Point to) {
  geometry::Path line;
  line.moveTo(from);
  if (from.x != to.x && from.y != to.y) {
    const std::int32_t x = from.x / 2 + to.x / 2, y = from.y / 2 + to.y / 2;
    const bool isWide = std::abs(double(to.x) - from.x) > std::abs(double(to.y) - from.y);
    line.lineTo(isWide ? Point{x, from.y} : Point{from.x, y});
    line.lineTo(isWide ? Point{x, to.y} : Point{to.x, y});
  }
  line.lineTo(to);
  return line;
}

/// Whether two pieces run side by side, and less than a distance apart; or one goes on where the
/// other ends, so that two corners look like a crossing.
bool areBeside(const Rect& one, const Rect& other, double apart) {
  const auto isAlong = [apart](const Extent& a, const Extent& b, const Extent& c, const Extent& d) {
    return a.low == a.high && b.low == b.high && std::abs(a.low - b.low) < apart &&
           gapBetween(c, d) < unitsPerMillimetre;
  };
  return isAlong(across(one), across(other), upright(one), upright(other)) ||
         isAlong(upright(one), upright(other), across(one), across(other));
}

/// A piece of a line between two others, which keep their directions when it is moved.
class InnerPiece {
 public:
  InnerPiece(std::vector<Point>& line, std::size_t end, const AngledEnd (&ends)[2],
             const LookAround& obstaclesIn)
      : begin_(line[end - 1]),
        end_(line[end]),
        before_(line[end - 2]),
        after_(line[end + 1]),
        isSecond_(end == 2),
        isLastButOne_(end + 2 == line.size()),
        axis_(begin_.x == end_.x ? &Point::x : &Point::y),
        ends_(ends),
        obstaclesIn_(obstaclesIn),
        around_(obstaclesIn(Rect::between(begin_, end_).grown(widest * (mostBeside + 1)))) {
    if (isSecond_) addLinesAt(Rect::between(before_, begin_));
    if (isLastButOne_) addLinesAt(Rect::between(end_, after_));
  }

  /// Close to where another line branches off, a bend would look like a jog of that.
  void joinBranch() {
    const std::int32_t now = begin_.*axis_;
    std::optional<std::int32_t> nearest;
    for (const Rect& branch : around_.branches) {
      const std::int32_t there = axis_ == &Point::x ? branch.left : branch.bottom;
      if (areBeside(branch, Rect::between(begin_, end_), widest) && isBetween(there) &&
          (!nearest || std::abs(there - now) < std::abs(*nearest - now)))
        nearest = there;
    }
    if (nearest) begin_.*axis_ = end_.*axis_ = *nearest;
  }

  /// Where it could be taken for a piece of another line, or makes the ends look so.
  void moveOffOthers() {
    const bool isInTheWay = isMistakable(begin_, end_) || isOnBorder(Rect::between(begin_, end_));
    if (!isInTheWay && !areEndsMistakable(begin_, end_)) return;
    for (const AngledEnd& each : ends_) {
      if (each.device) around_.devices.push_back(*each.device);
    }
    begin_.*axis_ = end_.*axis_ = freePlace(isInTheWay);
  }

 private:
  // As far from each other as there is room for.
  static constexpr double widest = 2.5 * unitsPerMillimetre, narrowest = widest / 4;
  static constexpr int mostBeside = 12;

  void addLinesAt(const Rect& neighbour) {
    const Obstacles there = obstaclesIn_(neighbour.grown(unitsPerMillimetre));
    around_.lines.insert(around_.lines.end(), there.lines.begin(), there.lines.end());
  }

  bool isBeside(const Rect& place, double apart) const {
    return std::ranges::any_of(around_.lines,
                               [&](const Rect& line) { return areBeside(line, place, apart); });
  }
  bool isOnBorder(const Rect& place) const {
    return std::ranges::any_of(around_.borders,
                               [&](const Rect& border) { return areMistakable(border, place); });
  }
  bool isMistakable(Point from, Point to) const {
    return isBeside(Rect::between(from, to), unitsPerMillimetre);
  }
  /// The first and the last piece of the line can become shorter.
  bool areEndsMistakable(Point newBegin, Point newEnd) const {
    return (isSecond_ && isMistakable(before_, newBegin)) ||
           (isLastButOne_ && isMistakable(newEnd, after_));
  }

  /// Whether the pieces before and after it keep their directions.
  bool isBetween(std::int32_t at) const {
    return (at > before_.*axis_) == (begin_.*axis_ > before_.*axis_) &&
           (at > after_.*axis_) == (end_.*axis_ > after_.*axis_);
  }

  bool isFree(std::int32_t at, double distance, bool clearsEnds) const {
    Point newBegin = begin_, newEnd = end_;
    newBegin.*axis_ = newEnd.*axis_ = at;
    const Rect place = Rect::between(newBegin, newEnd);
    // Nearer to a device it could be taken for its outline.
    const Rect wide = place.grown(std::max(distance / 2, double(unitsPerMillimetre)));
    const Rect passed = Rect::between(begin_, newBegin), passedToo = Rect::between(end_, newEnd);
    return !isBeside(place, distance * 0.9) && !isOnBorder(place) &&
           !(clearsEnds && areEndsMistakable(newBegin, newEnd)) &&
           std::ranges::none_of(around_.devices, [&](const Rect& device) {
             return device.touches(wide) || device.touches(passed) || device.touches(passedToo);
           });
  }

  /// With other lines, once it lies there.
  std::ptrdiff_t crossings(std::int32_t at) const {
    Point newBegin = begin_, newEnd = end_;
    newBegin.*axis_ = newEnd.*axis_ = at;
    std::ptrdiff_t count = 0;
    for (const Rect& piece : {Rect::between(before_, newBegin), Rect::between(newBegin, newEnd),
                              Rect::between(newEnd, after_)})
      count += std::ranges::count_if(around_.lines, [&](const Rect& line) {
        return (line.width() == 0) != (piece.width() == 0) && line.touches(piece);
      });
    return count;
  }

  std::optional<std::int32_t> placeNearby(bool clearsEnds) const {
    const std::int32_t now = begin_.*axis_;
    for (double distance = widest; distance >= narrowest; distance /= 2) {
      for (int beside = 0; beside * distance <= mostBeside * widest; ++beside) {
        std::optional<std::int32_t> place;
        for (const int side : {1, -1}) {
          const std::int32_t at = toUnit(now + side * beside * distance);
          if (isBetween(at) && isFree(at, distance, clearsEnds) &&
              (!place || crossings(at) < crossings(*place)))
            place = at;
        }
        if (place) return place;
      }
    }
    return std::nullopt;
  }

  /// Further away, where a line ends that lies on the first or the last piece.
  std::optional<std::int32_t> placeBeyondOthers() {
    std::vector<std::int32_t> places;
    for (const Rect& line : around_.lines) {
      if (!areMistakable(line, Rect::between(before_, begin_)) &&
          !areMistakable(line, Rect::between(end_, after_)))
        continue;
      const Extent along = axis_ == &Point::x ? across(line) : upright(line);
      for (const double at : {along.low - widest, along.high + widest})
        if (isBetween(toUnit(at))) places.push_back(toUnit(at));
    }
    const std::int32_t now = begin_.*axis_;
    std::ranges::sort(places, {}, [&](std::int32_t at) { return std::abs(double(at) - now); });
    const auto free = std::ranges::find_if(places, [&](std::int32_t at) {
      Point newEnd = end_;
      newEnd.*axis_ = at;
      const Obstacles there = obstaclesIn_(Rect::between(begin_, newEnd).grown(widest));
      around_.devices.insert(around_.devices.end(), there.devices.begin(), there.devices.end());
      around_.lines.insert(around_.lines.end(), there.lines.begin(), there.lines.end());
      return isFree(at, widest, true);
    });
    return free == places.end() ? std::nullopt : std::optional(*free);
  }

  /// Where it is, if there is none.
  std::int32_t freePlace(bool isInTheWay) {
    auto place = placeNearby(true);
    if (!place) place = placeBeyondOthers();
    if (!place && isInTheWay) place = placeNearby(false);
    if (!place && isInTheWay) {
      // On a border it is still told from other lines.
      around_.borders.clear();
      place = placeNearby(false);
    }
    return place.value_or(begin_.*axis_);
  }

  Point& begin_;
  Point& end_;
  const Point before_;
  const Point after_;
  const bool isSecond_;
  const bool isLastButOne_;
  std::int32_t Point::*const axis_;
  const AngledEnd (&ends_)[2];
  const LookAround& obstaclesIn_;
  Obstacles around_;
};

/// The last piece of a line lies where its terminal is. Where it could be taken for a piece of
/// another one, which comes from the terminal opposite, say, it runs beside that for most of its
/// way.
void stepAsideAtEnd(std::vector<Point>& line, const AngledEnd (&ends)[2],
                    const LookAround& obstaclesIn) {
  const std::size_t count = line.size();
  if (count < 3) return;
  constexpr double widest = 2.5 * unitsPerMillimetre;
  constexpr int mostAside = 6, mostAhead = 16;
  const Point before = line[count - 3], corner = line[count - 2], end = line[count - 1];
  const bool isUpright = corner.x == end.x;
  const auto along = isUpright ? &Point::y : &Point::x, across = isUpright ? &Point::x : &Point::y;
  Rect area = Rect::between(corner, end);
  Obstacles around = obstaclesIn(area.grown(unitsPerMillimetre));
  const auto isApart = [&](Point from, Point to) {
    const Rect piece = Rect::between(from, to);
    return std::ranges::none_of(around.lines,
                                [&](const Rect& other) { return areMistakable(other, piece); });
  };
  if (isApart(corner, end)) return;
  area.include(before);
  around = obstaclesIn(area.grown(widest * mostAside));
  const auto isClear = [&](Point from, Point to) {
    const Rect piece = Rect::between(from, to);
    const auto isMet = [&](const Rect& device) { return device.touches(piece); };
    return isApart(from, to) && std::ranges::none_of(around.devices, isMet);
  };
  const auto meetsEnds = [&](Point from, Point to) {
    return std::ranges::any_of(ends, [&](const AngledEnd& each) {
      return each.device && each.device->touches(Rect::between(from, to));
    });
  };
  // By so much to the side, until it is so near to the end.
  const auto stepsAside = [&](double aside, double ahead) {
    Point first = corner, turn = end, back = end;
    first.*across = turn.*across = toUnit(end.*across + aside);
    turn.*along = back.*along = toUnit(end.*along + ahead);
    const bool keepsWay = (first.*across > before.*across) == (corner.*across > before.*across);
    if (!keepsWay || meetsEnds(first, turn) || meetsEnds(turn, back) || !isClear(before, first) ||
        !isClear(first, turn) || !isClear(turn, back) || !isClear(back, end))
      return false;
    line.pop_back();
    line.back() = first;
    line.insert(line.end(), {turn, back, end});
    return true;
  };
  const double length = double(corner.*along) - end.*along;
  for (const double distance : {widest, widest / 2}) {
    for (int i = 1; i <= mostAhead && i * distance < std::abs(length); ++i) {
      const double ahead = std::copysign(i * distance, length);
      for (int beside = 1; beside <= mostAside; ++beside)
        if (stepsAside(beside * distance, ahead) || stepsAside(-beside * distance, ahead)) return;
    }
  }
}

/// Moves the pieces of a line that could be taken for those of others. Its ends stay where they
/// are, but the first and the last piece can become shorter.
void moveOffOthers(std::vector<Point>& line, const AngledEnd (&ends)[2],
                   const LookAround& obstaclesIn) {
  const std::size_t last = line.size() - 1;
  for (std::size_t i = 2; i < last; ++i) {
    InnerPiece piece(line, i, ends, obstaclesIn);
    piece.joinBranch();
    piece.moveOffOthers();
  }
}

}  // namespace

bool areMistakable(const Rect& one, const Rect& other) {
  return areBeside(one, other, unitsPerMillimetre);
}

geometry::Path angledLine(const AngledEnd& from, const AngledEnd& to,
                          const LookAround& obstaclesIn) {
  if (from.place == to.place || (!from.object && !to.object))
    return looseLine(from.place, to.place);
  AngledEnd ends[] = {from, to};
  // A frame that both lie in is nothing to go round.
  const auto open = [](AngledEnd& end, Point other) {
    if (end.device && end.device->grown(-1).contains(other)) end.device.reset();
  };
  open(ends[0], to.place);
  open(ends[1], from.place);
  // Most devices lie in nobody's way, and each makes the search longer.
  constexpr int mostSearches = 12;
  std::vector<Rect> others;
  for (int search = 1;; ++search) {
    const Router router(ends[0], ends[1], others);
    geometry::Path line = router.find();
    if (!obstaclesIn) return line;
    if (search < mostSearches && router.learn(line, obstaclesIn, others)) continue;
    std::vector<Point> places = line.points;
    moveOffOthers(places, ends, obstaclesIn);
    stepAsideAtEnd(places, ends, obstaclesIn);
    std::ranges::reverse(places);
    stepAsideAtEnd(places, ends, obstaclesIn);
    std::ranges::reverse(places);
    line = {};
    line.moveTo(places.front());
    for (std::size_t i = 1; i < places.size(); ++i) line.lineTo(places[i]);
    return line;
  }
}

}  // namespace tools
