// Writes drawings that move in a browser: each thing is drawn once, and told when it is seen and
// where.

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>

#include "base/Markup.h"
#include "filters/foreign/SvgWriter.h"
#include "filters/foreign/movie/Movie.h"

namespace foreign {

namespace {

using movie::Cluster;
using movie::Placed;
using movie::Stay;

// Eight significant digits, with a point whatever the locale; the buffer has room for sign, point
// and exponent as well.
std::string number(double value) {
  char digits[32];
  return {digits,
          std::to_chars(digits, digits + sizeof digits, value, std::chars_format::general, 8).ptr};
}

// Writes the recorded movie as one picture. measure has to run before anything is drawn, because
// draw and animated read frames_ and isEndless_. Derived classes change what buttons do and
// whether a script controls the time.
class SvgMovieWriter : public movie::Recorder {
 public:
  explicit SvgMovieWriter(const MovieOptions& options) : options_(options) {}

  Result finish(const Sink& sink) override {
    measure();
    const auto svg = makeSvgMarkup({.colours = options_.colours, .title = options_.title});
    svg->beginPage({.area = movie().page});
    for (const std::vector<Stay>& row : movie::staysIn(movie().frames)) {
      for (const Stay& stay : row) draw(stay, *svg);
    }
    svg->endPage();
    return svg->finish(sink);
  }

 protected:
  const MovieOptions& options() const { return options_; }
  /// What a click on a button does, told to the script of a page; empty for nothing.
  virtual std::string deedsOf(std::uint64_t) const { return {}; }
  /// A page has one, which stops the picture and lets it go on.
  virtual bool hasScript() const { return false; }
  // At 12 frames per second frame 6 begins at 0.5 seconds. The lower limit keeps a rate of zero
  // from dividing by zero.
  double secondsAt(std::size_t frame) const {
    return double(frame) / std::max(options_.framesPerSecond, 0.01);
  }

 private:
  /// The picture stops for good where a frame stops the movie. When the first one does, for a click
  /// that pictures don't know, nobody would see the rest: such a movie goes on.
  void measure() {
    const std::vector<movie::Frame>& all = movie().frames;
    const auto stops = [](const Action& action) {
      return action.kind == Action::Kind::stop && action.target.empty();
    };
    // With a script the search begins at the end and finds nothing, so all frames stay in the
    // picture and the script does the stopping. Without one it begins at the second frame.
    const std::ptrdiff_t first = hasScript() ? std::ssize(all) : 1;
    const auto last = std::find_if(
        all.begin() + std::min(first, std::ssize(all)), all.end(),
        [&](const movie::Frame& frame) { return std::ranges::any_of(frame.actions, stops); });
    isEndless_ = last == all.end();
    // The frame that stops is still shown: when it has index 4, there are 5 frames.
    frames_ = std::size_t(last - all.begin()) + (isEndless_ ? 0 : 1);
  }

  void draw(const Stay& stay, SvgMarkup& svg) const {
    // What first appears after the picture has stopped is never seen.
    if (stay.first >= frames_) return;
    const bool isAlways = stay.first == 0 && stay.places.size() >= frames_;
    const bool isStill =
        std::ranges::all_of(stay.places, [&](Point place) { return place == stay.places.front(); });
    // What stays in one place for the whole time needs neither animation nor a group to carry it.
    const bool isWrapped = !isAlways || !isStill;
    if (isWrapped) {
      svg.markup("<g>");
      if (!isAlways) {
        // Seen from frame 3 up to 7, it gets "none" at 0, "inline" at 3 and "none" at 7. For a
        // thing that is there from the start the second moment repeats the first value, and
        // animated leaves it out, as it does an end beyond the last frame.
        svg.markup(animated("animate", "display",
                            {{0, stay.first == 0 ? "inline" : "none"},
                             {stay.first, "inline"},
                             {stay.end(), "none"}}));
      }
      if (!isStill) svg.markup(moves(stay));
      svg.markup("\n");
    }
    // Drawn at its first place; the moves written before are distances from there.
    drawThing(stay.thing, stay.places.front(), svg);
    if (isWrapped) svg.markup("</g>\n");
  }

  /// From one value to the next, without steps between.
  struct Moment {
    std::size_t frame = 0;
    std::string value;
  };
  // The moments must come in the order of their frames and begin with frame 0, since the list of
  // times in such an animation has to start at 0. Values and times are added in pairs, so both
  // lists have the same length.
  std::string animated(const char* tag, const char* attribute,
                       const std::vector<Moment>& moments) const {
    std::string values, times;
    const Moment* last = nullptr;
    for (const Moment& moment : moments) {
      if (moment.frame >= frames_ || (last && last->value == moment.value)) continue;
      // Of two at one moment the later one counts.
      if (last && last->frame == moment.frame) continue;
      if (last) {
        values += ';';
        times += ';';
      }
      values += moment.value;
      // Times are parts of the whole duration: frame 3 of 12 becomes 0.25.
      times += number(double(moment.frame) / double(frames_));
      last = &moment;
    }
    // An endless picture begins again after the last frame; one that stops keeps its last value.
    return std::string("<") + tag + " attributeName=\"" + attribute + "\" calcMode=\"discrete\" " +
           (isEndless_ ? "repeatCount=\"indefinite\"" : "fill=\"freeze\"") + " dur=\"" +
           number(secondsAt(frames_)) + "s\" values=\"" + values + "\" keyTimes=\"" + times + "\"" +
           (std::string_view(tag) == "animate" ? "/>" : " type=\"translate\"/>");
  }

  std::string moves(const Stay& stay) const {
    std::vector<Moment> moments{{0, "0 0"}};
    for (std::size_t i = 0; i < stay.places.size(); ++i) {
      const double dx = double(stay.places[i].x) - stay.places.front().x;
      const double dy = double(stay.places[i].y) - stay.places.front().y;
      // In millimetres, and with y turned round, because it runs downwards in the picture and
      // upwards on the page.
      moments.push_back({stay.first + i,
                         number(dx / unitsPerMillimetre) + ' ' + number(-dy / unitsPerMillimetre)});
    }
    return animated("animateTransform", "transform", moments);
  }

  // Picks the overload of draw by the kind of thing. A cluster comes back here for what it holds.
  void drawThing(std::size_t thing, Point place, SvgMarkup& svg) const {
    std::visit([&](const auto& content) { draw(content, place, svg); }, movie().things[thing]);
  }

  // Gradients lie on the page and not in their shape, so they have to move along. The copy leaves
  // the recorded one alone, which may be drawn again elsewhere.
  static std::shared_ptr<const Gradient> moved(const std::shared_ptr<const Gradient>& gradient,
                                               Point by) {
    if (!gradient) return nullptr;
    auto result = std::make_shared<Gradient>(*gradient);
    result->toPage = then(result->toPage, Matrix::translation(by.x, by.y));
    return result;
  }

  static void draw(const Shape& original, Point place, Port& port) {
    Shape shape = original;
    // The place replaces the matrix of the recorded shape, while that of a picture is kept and
    // moved.
    shape.matrix = Matrix::translation(place.x, place.y);
    shape.fill.gradient = moved(shape.fill.gradient, place);
    port.shape(shape);
  }
  static void draw(const Picture& picture, Point place, Port& port) {
    port.picture({picture.image, then(picture.matrix, Matrix::translation(place.x, place.y)),
                  picture.isSmooth});
  }
  void draw(const Cluster& cluster, Point place, SvgMarkup& svg) const {
    Group look = cluster.look;
    look.fading = moved(look.fading, place);
    if (look.clip) {
      auto clip = std::make_shared<geometry::Path>(*look.clip);
      clip->transform(Matrix::translation(place.x, place.y));
      look.clip = std::move(clip);
    }
    // A button that does nothing gets no mark, so the pointer doesn't promise a click and the
    // script doesn't take it for one.
    const bool acts = !deedsOf(look.button).empty();
    if (acts)
      svg.markup("<g data-button=\"" + std::to_string(look.button) + "\" cursor=\"pointer\">");
    svg.beginGroup(look);
    // Places inside are counted from the cluster: one at 10 in a cluster at 100 is drawn at 110.
    for (const Placed& each : cluster.inside)
      drawThing(each.thing, {each.place.x + place.x, each.place.y + place.y}, svg);
    svg.endGroup();
    if (acts) svg.markup("</g>");
  }

  MovieOptions options_;
  // Set by measure: how many frames the picture shows, and so what its times are parts of.
  std::size_t frames_ = 0;
  bool isEndless_ = true;
};

// Goes on behind what it has put in, so a replacement that holds the mark itself is not replaced
// again. The mark must not be empty, or the search would never end.
void replace(std::string& text, std::string_view mark, const std::string& with) {
  for (std::size_t at = text.find(mark); at != std::string::npos;
       at = text.find(mark, at + with.size()))
    text.replace(at, mark.size(), with);
}

// Browsers without a player show what lies within, at once: in a second such element they would
// let it wait for seconds.
constexpr const char* pageStart =
    R"(<!DOCTYPE html>
<HTML>
<HEAD><META charset="utf-8"><TITLE>$TI</TITLE></HEAD>
<BODY bgcolor="#FFFFFF" style="margin:0">
<OBJECT classid="clsid:D27CDB6E-AE6D-11cf-96B8-444553540000" WIDTH=$WI HEIGHT=$HE>
 <PARAM NAME=movie VALUE="$FF">
)";
// The script stands behind the object, so that the picture has been read when the script looks for
// it.
constexpr const char* pageEnd = R"(</OBJECT>
$SCRIPT</BODY>
</HTML>)";

// The picture tells the time. What is heard, and what a frame does, begins with that frame in every
// round: a sound has a name, a stop is null, and what leads elsewhere is a time. Where it stops and
// no button is seen, a click anywhere lets it go on. The words about sounds lie above the picture:
// below it, a page that shows this one would need bars to scroll.
constexpr const char* pageScript = R"(<P id="wanted" hidden
 style="position:fixed;left:0;bottom:0;margin:0;padding:4px;background:white">$CLICK</P>
<SCRIPT>
const picture = document.querySelector("svg"), wanted = document.getElementById("wanted");
const starts = [$STARTS], buttons = {$BUTTONS}, length = $LENGTH, half = $HALF;
const isSeen = (button) => button.getClientRects().length > 0;
const waitsAnywhere = () => ![...picture.querySelectorAll("[data-button]")].some(isSeen);
let last = -1;
function rest(isResting) {
  isResting ? picture.pauseAnimations() : picture.unpauseAnimations();
  picture.style.cursor = isResting && waitsAnywhere() ? "pointer" : "";
}
function show(start) {
  picture.setCurrentTime(start + half);
  last = picture.getCurrentTime();
}
function act(deed) {
  if (typeof deed == "number") {
    show(deed);
    last -= 2 * half;
  }
  rest(deed === null);
}
function follow() {
  const now = picture.getCurrentTime() % length, before = last;
  last = now;
  let acted = null;
  for (const [start, deed] of starts) {
    if (now < before ? start <= before && start > now : start <= before || start > now) continue;
    if (acted !== null && acted != start) break;
    if (typeof deed == "string") {
      document.getElementById(deed).cloneNode().play().catch(() => { wanted.hidden = false; });
      continue;
    }
    if (deed === null && acted === null) show(start);
    act(deed);
    acted = start;
  }
  requestAnimationFrame(follow);
}
document.addEventListener("click", ({target}) => {
  wanted.hidden = true;
  const button = target.closest("[data-button]");
  if (button) buttons[button.dataset.button].forEach(act);
  else if (waitsAnywhere() && !target.closest("a")) rest(false);
});
follow();
</SCRIPT>
)";

std::string join(const std::vector<std::string>& parts) {
  std::string all;
  for (const std::string& part : parts) all += (all.empty() ? "" : ", ") + part;
  return all;
}

// Puts the picture into a web page, with a script that plays sounds, follows the stops and jumps
// of frames, and answers clicks.
class MoviePageWriter : public SvgMovieWriter {
 public:
  using SvgMovieWriter::SvgMovieWriter;

  Result finish(const Sink& sink) override {
    std::string drawing;
    // The picture is collected first, because the page changes its opening tag before anything
    // goes to the sink.
    const Result drawn = SvgMovieWriter::finish([&drawing](std::string_view bytes) {
      drawing += bytes;
      return Result();
    });
    if (!drawn) return drawn;
    // What comes before the element, such as an XML declaration, has no place within a page. The
    // insertion below counts on "<svg" being the first four characters.
    drawing.erase(0, drawing.find("<svg"));
    const std::string width = pixels(movie().page.width()), height = pixels(movie().page.height());
    // As large as the movie, whatever the drawing measures, but never larger than what shows it.
    drawing.insert(4, " style=\"display:block;width:" + width + "px;height:" + height +
                          "px;max-width:100vw;max-height:100vh\"");
    std::string start = pageStart, end = pageEnd;
    replace(start, "$WI", width);
    replace(start, "$HE", height);
    replace(start, "$FF", options().movie);
    // The title comes last, so that a "$WI" in it stays as it is.
    replace(start, "$TI", escaped(options().title));
    replace(end, "$SCRIPT", script());
    return sink(start + drawing + end);
  }

 private:
  /// As browsers count: 96 to an inch, whatever the screen.
  static std::string pixels(double length) {
    // Two inches become 192 pixels; nothing gets smaller than 2.
    return std::to_string(std::max(int(std::lround(length * 96 / unitsPerInch)), 2));
  }

  bool hasScript() const override { return true; }

  std::string deedsOf(std::uint64_t button) const override {
    const auto found = movie().buttons.find(button);
    // The actions come from the last state of the button, which must have at least one. An unknown
    // button gives an empty text, and so no mark in the picture.
    return found == movie().buttons.end() ? "" : join(deeds(found->second.states.back().actions));
  }

  /// Those that lead through the movie itself.
  std::vector<std::string> deeds(const std::vector<Action>& actions) const {
    std::vector<std::string> all;
    for (const Action& action : actions) {
      if (!action.target.empty()) continue;
      // The script reads these in act: null rests, a number shows that time and goes on, and true
      // just goes on.
      if (action.kind == Action::Kind::play) all.emplace_back("true");
      if (action.kind == Action::Kind::stop) all.emplace_back("null");
      // Frames are counted from 1 in actions but from 0 in secondsAt, so a jump to frame 1 becomes
      // time 0.
      if (action.kind == Action::Kind::goTo && action.frame > 0)
        all.push_back(number(secondsAt(std::size_t(action.frame) - 1)));
    }
    return all;
  }

  std::string script() const {
    std::string files;
    std::vector<std::string> starts, buttons;
    // A sound that several frames play is written into the page once, and each start refers to it
    // by name.
    std::map<Sound, std::string> names;
    for (std::size_t frame = 0; frame < movie().frames.size(); ++frame) {
      const auto start = [&](const std::string& deed) {
        starts.push_back("[" + number(secondsAt(frame)) + ", " + deed + "]");
      };
      for (const Sound& sound : movie().frames[frame].sounds) {
        if (!sound) continue;
        std::string& name = names[sound];
        if (name.empty()) {
          // The entry is already in the map when it is counted, so the first name is "sound1".
          name = "sound" + std::to_string(names.size());
          files += "<AUDIO id=\"" + name + "\" src=\"data:audio/wav;base64," + base64(*sound) +
                   "\"></AUDIO>\n";
        }
        start('"' + name + '"');
      }
      // After the sounds of the same frame: follow goes through the starts in this order, and a
      // deed may end its round.
      std::ranges::for_each(deeds(movie().frames[frame].actions), start);
    }
    for (const auto& [id, button] : movie().buttons)
      if (const std::string all = deedsOf(id); !all.empty())
        buttons.push_back(std::to_string(id) + ": [" + all + "]");
    // A movie without sounds, deeds or working buttons needs no script; its animations run by
    // themselves.
    if (starts.empty() && buttons.empty()) return {};
    std::string script = pageScript;
    replace(script, "$STARTS", join(starts));
    replace(script, "$BUTTONS", join(buttons));
    replace(script, "$LENGTH", number(secondsAt(movie().frames.size())));
    // Jumps aim at the middle of a frame, where rounding can't land them in the one before.
    replace(script, "$HALF", number(secondsAt(1) / 2));
    replace(script, "$CLICK", escaped(options().wantsClick));
    return files + script;
  }
};

}  // namespace

std::unique_ptr<MovieWriter> makeMoviePageWriter(const MovieOptions& options) {
  return std::make_unique<MoviePageWriter>(options);
}

std::unique_ptr<MovieWriter> makeSvgMovieWriter(const MovieOptions& options) {
  return std::make_unique<SvgMovieWriter>(options);
}

}  // namespace foreign
