/*
 * Draws a few squares frame by frame and checks the three kinds of movie they are written to: SWF,
 * a lone SVG and a web page. For SWF, tagsOf unpacks the file and lists its outermost tags, which
 * the tests turn into a short string or count; the other two are searched for pieces of text. The
 * frames are made by a call of nextFrame followed by a page, whose shapes are given from back to
 * front.
 */
#include <zlib.h>

#include "base/LittleEndian.h"
#include "filters/foreign/MovieWriter.h"
#include "platform/filters/foreign/Samples.h"

namespace foreign {
namespace {

Shape square(int left, const colour::Colour& colour) {
  Shape shape;
  shape.path = box(left, 0, left + 10, 10);
  shape.fill.colour = colour;
  return shape;
}

void frame(MovieWriter& writer, const std::vector<Shape>& shapes, MovieFrame about = {}) {
  // The order counts: nextFrame tells the label and the actions of the page that is opened after
  // it.
  writer.nextFrame(std::move(about));
  writer.beginPage({Rect{0, 50 * mm, 100 * mm, 0}});
  for (const Shape& shape : shapes) writer.shape(shape);
  writer.endPage();
}

const auto red = colour::Colour::rgb(255, 0, 0);
const auto blue = colour::Colour::rgb(0, 0, 255);
const auto green = colour::Colour::rgb(0, 255, 0);

/// A red square stays, a blue one moves below it from the second frame on, and in the last frame a
/// green one comes between the two.
void drawMoving(MovieWriter& writer) {
  frame(writer, {square(0, red)}, {.label = "start"});
  frame(writer, {square(20, blue), square(0, red)});
  frame(writer, {square(30, blue), square(0, red)});
  // Green is listed between blue and red, so it has to be slipped in between two things that stand
  // already. It has the outline of the red square but another colour, and so is a thing of its
  // own.
  frame(writer, {square(40, blue), square(0, green), square(0, red)},
        {.actions = {{.kind = Action::Kind::stop}}});
}

/// What stands in a movie, by the numbers of its tags.
std::vector<std::pair<int, std::string>> tagsOf(const std::string& file) {
  EXPECT_TRUE(file.starts_with("CWS"));
  // The first eight bytes are not compressed, but the length at byte 4 counts them too.
  uLongf size = numberAt<std::uint32_t>(file, 4) - 8;
  std::string content(size, '\0');
  // Going in, size is the room in content; coming out, it is what was written, so the check below
  // notices a file that holds less than it claims.
  EXPECT_EQ(uncompress(reinterpret_cast<Bytef*>(content.data()), &size,
                       reinterpret_cast<const Bytef*>(file.data()) + 8, file.size() - 8),
            Z_OK);
  EXPECT_EQ(size, content.size()) << "as long as it says";
  // The content begins with a rectangle: five bits tell how many bits each of its four numbers
  // has, and the whole is filled up to full bytes. With 15 bits that makes (5 + 60 + 7) / 8 = 9
  // bytes. The 4 more hold the rate and the number of frames.
  const int bits = static_cast<unsigned char>(content[0]) >> 3;
  std::size_t place = std::size_t(5 + 4 * bits + 7) / 8 + 4;
  std::vector<std::pair<int, std::string>> tags;
  while (place + 2 <= content.size()) {
    // The upper ten bits are the tag and the lower six its length, where 0x3F means that the real
    // length follows in four bytes. A head of 0x0040 is tag 1 with nothing in it.
    const auto head = numberAt<std::uint16_t>(content, place);
    place += 2;
    std::size_t length = head & 0x3F;
    if (length == 0x3F) {
      length = numberAt<std::uint32_t>(content, place);
      place += 4;
    }
    // ASSERT cannot stand in a function that returns a value. A length that is too large still
    // ends the loop, as place then lies behind the content.
    EXPECT_LE(place + length, content.size());
    // Tags that lie within another one, as in a sprite, stay inside this string and get no entry
    // of their own.
    tags.emplace_back(head >> 6, content.substr(place, length));
    place += length;
  }
  return tags;
}

std::size_t countOf(const std::string& text, const std::string& part) {
  std::size_t count = 0;
  for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1))
    ++count;
  return count;
}

}  // namespace

TEST(Movie, ThingsAreDrawnOnceAndThenMove) {
  const auto writer = makeSwfWriter({.framesPerSecond = 10});
  drawMoving(*writer);
  enum { end, showFrame, shape = 83, place = 26, actions = 12, label = 43, remove = 28 };
  std::string order;
  for (const auto& [tag, content] : tagsOf(fileOf(*writer))) {
    // One of these two bits says that something already placed is changed, the other that a shape
    // is named. The first alone is a mere move.
    const bool isMove = tag == place && (content[0] & 3) == 1;
    switch (tag) {
      case shape:
        order += 'D';
        break;
      case place:
        order += isMove ? 'm' : 'P';
        break;
      case remove:
        order += 'R';
        break;
      case label:
        order += 'L';
        break;
      case actions:
        order += 'A';
        break;
      case showFrame:
        order += '|';
        break;
      default:
        break;
    }
  }
  // Frame by frame: red is defined, placed and not touched again; blue comes in the second frame
  // and is only moved in the next two; green is defined and placed in the last. There is no R, as
  // nothing is taken away.
  EXPECT_EQ(order, "DPL|DP|m|mDPA|");
}

TEST(Movie, BrowsersShowEachThingInItsFrames) {
  const auto writer = makeSvgMovieWriter({.framesPerSecond = 10});
  drawMoving(*writer);
  const std::string svg = fileOf(*writer);
  EXPECT_EQ(countOf(svg, "<path"), 3u) << svg;
  // Blue alone changes its place.
  EXPECT_EQ(countOf(svg, "<animateTransform"), 1u) << svg;
  // Four frames at ten a second last 0.4 s, and blue appears with the second one, at 0.1 s, which
  // is a quarter of that.
  EXPECT_NE(svg.find("dur=\"0.4s\" values=\"none;inline\" keyTimes=\"0;0.25\""), std::string::npos)
      << svg;
  EXPECT_LT(svg.find("#0000ff"), svg.find("#00ff00")) << "what lies in front comes later";
  EXPECT_LT(svg.find("#00ff00"), svg.find("#ff0000"));
}

TEST(Movie, BrowsersStopWhereAFrameStops) {
  const auto writer = makeSvgMovieWriter({.framesPerSecond = 10});
  frame(*writer, {square(0, red)});
  frame(*writer, {square(0, blue)}, {.actions = {{.kind = Action::Kind::stop}}});
  frame(*writer, {square(0, green)});
  const std::string svg = fileOf(*writer);
  // The third frame is not reached, so green is left out and two frames of 0.1 s remain, the last
  // of which stays by the freeze.
  EXPECT_EQ(countOf(svg, "<path"), 2u) << svg;
  EXPECT_NE(svg.find("fill=\"freeze\" dur=\"0.2s\" values=\"none;inline\""), std::string::npos)
      << svg;
}

TEST(Movie, PagesWaitWhereAFrameStopsAndFollowButtons) {
  const auto writer = makeMoviePageWriter({.framesPerSecond = 10});
  writer->beginButton({.button = 7, .states = {{{}, {}, {{{.kind = Action::Kind::play}}}}}});
  writer->endButton();
  frame(*writer, {square(0, red)});
  frame(*writer, {square(0, blue)}, {.actions = {{.kind = Action::Kind::stop}}});
  // Frames are counted from 1: frame 2 starts at 0.1 s, which makes the [0.2, 0.1] below. For a
  // stop, null stands in the second place.
  frame(*writer, {square(0, green)}, {.actions = {{.kind = Action::Kind::goTo, .frame = 2}}});
  writer->beginPage({Rect{0, 50 * mm, 100 * mm, 0}});
  writer->beginGroup({.button = 7});
  writer->shape(square(0, red));
  writer->endGroup();
  writer->endPage();
  const std::string page = fileOf(*writer);
  // One for each of the three frames, and one for the button's square, though that equals the
  // square of the first frame.
  EXPECT_EQ(countOf(page, "<path"), 4u) << page;
  EXPECT_NE(page.find("starts = [[0.1, null], [0.2, 0.1]], buttons = {7: [true]}"),
            std::string::npos)
      << page;
  EXPECT_EQ(countOf(page, "<g data-button=\"7\""), 1u) << page;
}

TEST(Movie, ActionsReachGroupsWithinOthers) {
  const auto writer = makeSwfWriter();
  writer->nextFrame({.actions = {{.kind = Action::Kind::hide, .target = "Wheel"}}});
  writer->beginPage({Rect{0, 50 * mm, 100 * mm, 0}});
  writer->beginGroup({.opacity = 0.5});
  writer->shape(square(20, blue));
  writer->beginGroup({.name = "Wheel"});
  writer->shape(square(0, red));
  writer->endGroup();
  writer->endGroup();
  writer->endPage();
  constexpr int actions = 12, blended = 70;
  std::string path, outer;
  for (const auto& [tag, content] : tagsOf(fileOf(*writer))) {
    // Names in tags end with a zero byte. What follows them is still in these strings and is cut
    // off by c_str below.
    if (tag == actions) path = content.substr(content.find('/'));
    if (tag == blended) outer = content.substr(content.find("group"));
  }
  // The outer group was given no name, yet the writer has to find one for it, as the action
  // reaches Wheel only by the whole path.
  EXPECT_STREQ(path.c_str(), ('/' + std::string(outer.c_str()) + "/Wheel").c_str());
}

TEST(Movie, HoldsEverythingThatDrawingsHave) {
  const auto writer = makeSwfWriter();
  writer->beginButton(
      {.button = 7, .states = {{{}, {{{.kind = Action::Kind::play}}, nullptr}, {}}}});
  // The two pages between beginButton and endButton become pictures of the button and not frames
  // of the movie.
  for (const auto& colour : {red, blue}) {
    writer->beginPage({Rect{0, 50 * mm, 100 * mm, 0}});
    writer->shape(square(0, colour));
    writer->endPage();
  }
  writer->endButton();
  writer->nextFrame({});
  drawSample(*writer);
  writer->beginPage({});
  writer->beginGroup({.button = 7});
  writer->shape(square(0, red));
  writer->endGroup();
  writer->endPage();
  std::map<int, int> counts;
  for (const auto& [tag, content] : tagsOf(fileOf(*writer))) ++counts[tag];
  constexpr int pixels = 36, sprite = 39, button = 34, blended = 70, end = 0;
  EXPECT_EQ(counts[pixels], 2);
  EXPECT_EQ(counts[button], 1);
  EXPECT_GE(counts[sprite], 5) << "two states and three groups";
  EXPECT_EQ(counts[blended], 1) << "the weak group";
  // A sprite has an end tag of its own, but that lies within the sprite's content, so only the end
  // of the file is counted.
  EXPECT_EQ(counts[end], 1);
}

}  // namespace foreign
