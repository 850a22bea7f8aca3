/*
 * Writes a story and a text frame as fields 1 and 2 of one byte string and reads them back. The
 * samples are built to be awkward: letters of several bytes, an empty paragraph, negative
 * distances, and fields kept aside because they are not known. The second test damages the same
 * bytes at random and asks that whatever is still read is a consistent story.
 */
#include "styles/StoredStory.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// A field that this version does not know.
const std::string newer = [] {
  wire::Writer out;
  out.text(900, "from a newer version");
  return out.take();
}();

std::shared_ptr<const text::Story> sample() {
  text::CharacterFormat bold;
  bold.type(text::ScriptGroup::latin).size = 70000;
  bold.unknown = newer;
  text::ParagraphFormat centred;
  centred.alignment = text::Alignment::centre;
  centred.unknown = newer;
  auto story = text::Story::of("Lagereinheit\nØ 40 𝄞 mm\n\nEnde", {}, centred);
  // Letters 3 to 8 of the first word are replaced, which leaves "Lagfetteit" with a change of
  // format inside a word. The runs therefore do not end where words do.
  story = story->replace({3, 9}, "fett", std::make_shared<text::CharacterFormat>(bold)).story;
  TXT_Attributes upright;
  upright.isVertical = true;
  upright.set.add(text::Field::verticalWriting);
  return story->apply({0, 0}, upright).story;
}

text::Frame sampleFrame() {
  auto path = std::make_shared<geometry::Path>();
  path->moveTo({0, 0});
  path->curveTo({1000, 0}, {2000, 500}, {3000, -500});
  text::Frame frame;
  frame.kind = text::Frame::Kind::curve;
  frame.path = path;
  frame.fit.distance = -700;
  frame.isEndless = true;
  frame.columns.columns = {{5000, 300}, {4000, 0}};
  frame.verticalAlignment = text::VerticalAlignment::bottom;
  // The obstacle uses the same path object as the frame itself.
  frame.obstacles.push_back({path, text::Wrap::boxLeft, 250, 7});
  frame.unknown = newer;
  return frame;
}

}  // namespace

TEST(StoredStories, ComeBackWithTheirFrames) {
  wire::Writer out;
  styles::write(out, 1, *sample());
  styles::write(out, 2, sampleFrame());
  wire::Reader in(out.bytes());
  // A reader has to be moved onto a field with next before that field is read, and the fields come
  // in the order they were written.
  ASSERT_TRUE(in.next());
  const auto story = styles::readStory(in);
  ASSERT_TRUE(story);
  // A new sample has format objects of its own, so the comparison goes by content and not by
  // address.
  EXPECT_EQ(*story, *sample());
  ASSERT_TRUE(in.next());
  text::Frame frame;
  styles::read(in, frame);
  ASSERT_TRUE(in.ok());
  EXPECT_EQ(frame, sampleFrame());
}

TEST(StoredStories, DamageMakesNoBrokenText) {
  wire::Writer out;
  styles::write(out, 1, *sample());
  styles::write(out, 2, sampleFrame());
  // The seed is fixed and the standard defines the numbers that follow, so a failing round can be
  // repeated.
  std::mt19937 random(1);
  for (int round = 0; round < 20'000; ++round) {
    std::string bytes = out.bytes();
    for (int i = 0; i < 2; ++i) bytes[random() % bytes.size()] = static_cast<char>(random());
    wire::Reader in(bytes);
    while (in.next()) {
      text::Frame frame;
      // What the frame holds afterwards is not looked at; damaged bytes must merely not break the
      // reading.
      if (in.field() == 2) styles::read(in, frame);
      const auto story = in.field() == 1 ? styles::readStory(in) : nullptr;
      // No story is a fair answer to damage. If there is one, its length has to agree with its
      // text.
      if (story) {
        ASSERT_EQ(story->text({0, story->length()}), story->text());
      }
    }
  }
}
