// A story of 100,000 characters that runs through 50 linked frames, every tenth a circle.
// Uses the fonts of the package fonts-noto-core.
#include <benchmark/benchmark.h>

#include "text/Layout.h"

namespace {

using namespace text;

constexpr int length = 100000;

std::shared_ptr<const Story> story(int charactersInParagraph) {
  constexpr std::string_view words =
      "Remove the four screws from the cover, lift it off towards the front and turn the shaft by "
      "hand until the mark on the wheel stands opposite the notch. Then fasten the bracket again. ";
  std::string text;
  int inParagraph = 0;
  for (int i = 0; int(text.size()) < length; ++i) {
    text += words[i % words.size()];
    if (++inParagraph >= charactersInParagraph && text.back() == ' ') {
      text.back() = '\n';
      inParagraph = 0;
    }
  }
  CharacterFormat format;
  for (Type& type : format.types) type.family = "Noto Sans";
  return Story::of(text, format);
}

std::vector<Frame> frames() {
  constexpr int size = 1800000;
  auto circle = std::make_shared<geometry::Path>();
  const auto at = [](double x, double y) {
    return Point{toUnit(size * (1 + x) / 2), toUnit(size * (y - 1) / 2)};
  };
  constexpr double k = 0.5523;
  circle->moveTo(at(1, 0));
  circle->curveTo(at(1, k), at(k, 1), at(0, 1));
  circle->curveTo(at(-k, 1), at(-1, k), at(-1, 0));
  circle->curveTo(at(-1, -k), at(-k, -1), at(0, -1));
  circle->curveTo(at(k, -1), at(1, -k), at(1, 0));
  circle->close();

  std::vector<Frame> frames(50);
  for (int i = 0; i < int(frames.size()); ++i) {
    frames[i].kind = i % 10 == 9 ? Frame::Kind::shape : Frame::Kind::box;
    frames[i].width = frames[i].height = size;
    if (i % 10 == 9) frames[i].path = circle;
  }
  return frames;
}

void layout_100k(benchmark::State& state) {
  const auto text = story(int(state.range(0)));
  const auto places = frames();
  for (auto _ : state) {
    const auto layout = Layout::of(text, places);
    if (layout->overflows()) state.SkipWithError("the text does not fit");
  }
}
BENCHMARK(layout_100k)->ArgName("paragraph")->Arg(200)->Arg(length)->Unit(benchmark::kMillisecond);

/// One key, until all that the frame shows and the caret can be drawn. The story before it is kept,
/// as undo keeps it.
void type_100k(benchmark::State& state) {
  auto text = story(int(state.range(0)));
  auto layout = Layout::of(text, frames());
  int position = length / 2;
  for (auto _ : state) {
    const auto before = text;
    text = text->replace({position, position}, "x").story;
    layout = layout->updated(text);
    const auto caret = layout->caretLine({++position, true});
    if (!caret) {
      state.SkipWithError("the caret is not shown");
      break;
    }
    benchmark::DoNotOptimize(layout->contents(caret->frame));
    if (position % 9 == 0) {
      text = text->replace({position, position}, " ").story;
      ++position;
    }
  }
}
BENCHMARK(type_100k)->ArgName("paragraph")->Arg(200)->Arg(length)->Unit(benchmark::kMicrosecond);

}  // namespace
