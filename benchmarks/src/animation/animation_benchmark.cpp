// How quickly an animation shows another frame, and its timeline.
#include <benchmark/benchmark.h>

#include "document/DocumentData.h"
#include "document/TimeLine.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/dialogs/Timeline.h"
#include "platform/document/Drawing.h"
#include "windows/controls/CRowsCtrl.h"

namespace {

constexpr int objects = 1000;
constexpr std::int32_t step = 5 * unitsPerMillimetre;

/// From one frame to the next another half of the objects is seen; the last frame is the same for
/// all.
void drawObjects(RunningProgram& program, int frames) {
  std::vector<document::Node> nodes;
  for (int i = 0; i < objects; ++i) {
    document::Node node = drawing::curve({i % 50 * step, i / 50 * step}, step);
    auto details = std::make_shared<document::Details>();
    setTimeLine(*details,
                document::TimeLine{frames == 2 ? 1 + i % 2 : 1, frames == 2 ? 1 + i % 2 : frames});
    node.details = std::move(details);
    nodes.push_back(std::move(node));
  }
  drawing::add(program.document(), std::move(nodes));
  program.settle();
}

/// Until the picture shows.
void frame_switch_1000(benchmark::State& state) {
  RunningProgram program;
  drawObjects(program, 2);
  program.view().finishPicture();
  for (auto _ : state) {
    program.document().SetActiveFrame(3 - program.document().GetActiveFrame());
    program.view().finishPicture();
  }
}
BENCHMARK(frame_switch_1000)->Unit(benchmark::kMillisecond);

/// Of 1000 rows with 1000 frames each, as much as the panel shows.
void timeline_1000(benchmark::State& state) {
  RunningProgram program;
  program.command(cmd::animationTimeline);
  drawObjects(program, 1000);
  CWnd& panel = *program.frame().dockerWindow(dockerIds::animation);
  panel.GetDlgItem<CRowsCtrl>(dialogs::Timeline::tree)
      ->Expand(program.document().version().data().activeLayer);
  program.settle();
  CWnd& frames = *panel.GetDlgItem(dialogs::Timeline::frames);
  for (auto _ : state) {
    frames.Invalidate();
    frames.UpdateWindow();
  }
}
BENCHMARK(timeline_1000)->Unit(benchmark::kMillisecond);

}  // namespace
