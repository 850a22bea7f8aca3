// How quick documents of 10,000, 100,000 and 1,000,000 curves are.
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <random>
#include <thread>

#include "document/Pick.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "platform/document/Drawing.h"

namespace {

std::vector<document::Node> curves(std::size_t count) {
  std::mt19937 random(1);
  std::uniform_int_distribution<std::int32_t> place(-20'000'000, 20'000'000);
  std::lognormal_distribution<double> size(11, 1);
  std::vector<document::Node> nodes;
  nodes.reserve(count);
  for (std::size_t i = 0; i < count; ++i) {
    nodes.push_back(
        drawing::curve({place(random), place(random)}, std::int32_t(std::min(size(random), 1e7))));
  }
  return nodes;
}

/// A document with so many selected curves.
std::unique_ptr<ZAdadTransDoc> drawingOf(std::size_t count) {
  auto document = std::make_unique<ZAdadTransDoc>();
  document->TreeMgr()->restore(document::Selection(drawing::add(*document, curves(count))));
  document->GetTransactionMgr()->Init();
  return document;
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->Arg(10'000)->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);
}

void create(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto document = std::make_unique<ZAdadTransDoc>();
    auto nodes = curves(state.range(0));
    state.ResumeTiming();
    const auto ids = drawing::add(*document, std::move(nodes));
    document->TreeMgr()->restore(document::Selection(ids));
    if (!LogObjectCreate(*document)) state.SkipWithError("not logged");
    state.PauseTiming();
    document.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(create)->Name("create_100k")->Apply(sizes);

std::size_t bytesInUse() {
  return mallinfo2().uordblks + mallinfo2().hblkhd + Pool<document::Node>::bytesInUse();
}

/// How much memory the curves take, with all that finds them.
void memory(benchmark::State& state) {
  // What other benchmarks have closed is freed in a thread of its own.
  std::this_thread::sleep_for(std::chrono::seconds(3));
  for (auto _ : state) {
    const std::size_t before = bytesInUse();
    const auto document = drawingOf(state.range(0));
    const std::size_t after = bytesInUse();
    state.counters["MB"] = double(after - before) / 1e6;
  }
}
BENCHMARK(memory)->Name("memory_100k")->Apply(sizes)->Iterations(1);

double residentMegabytes() {
  std::size_t all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

/// How much of it the process still has when a drawing was changed and closed.
void memory_left(benchmark::State& state) {
  for (auto _ : state) {
    const double before = residentMegabytes();
    {
      const auto document = drawingOf(state.range(0));
      for (int i = 0; i < 4; ++i) {
        if (!LogDistortMove(*document, {1000, 500})) state.SkipWithError("not logged");
      }
    }
    std::this_thread::sleep_for(std::chrono::seconds(3));
    state.counters["MB"] = residentMegabytes() - before;
  }
}
BENCHMARK(memory_left)->Name("memory_left_100k")->Apply(sizes)->Iterations(1);

void move(benchmark::State& state) {
  const auto document = drawingOf(state.range(0));
  document->GetTransactionMgr()->SetNumUndosAllowed(2);
  Point offset{1000, 500};
  for (auto _ : state) {
    if (!LogDistortMove(*document, offset)) state.SkipWithError("not logged");
    offset = {-offset.x, -offset.y};
  }
}
BENCHMARK(move)->Name("move_100k")->Apply(sizes);

/// Onto a plane, and off it again.
void project(benchmark::State& state) {
  const auto document = drawingOf(state.range(0));
  document->GetTransactionMgr()->SetNumUndosAllowed(2);
  const CDrawingPlane plane = CDrawingProfile().GetPlaneXY();
  bool isFlat = true;
  for (auto _ : state) {
    const Result projected = isFlat ? LogDistortProject(*document, plane, {}).result()
                                    : LogDistortUnproject(*document, plane, {});
    if (!projected) state.SkipWithError("not logged");
    isFlat = !isFlat;
  }
}
BENCHMARK(project)->Name("project_100k")->Arg(100'000)->Unit(benchmark::kMillisecond);

/// Changes what each object has of its own, and back.
template <class Look>
void change(benchmark::State& state, const Each<Look>& there, const Each<Look>& back) {
  const auto document = drawingOf(state.range(0));
  document->GetTransactionMgr()->SetNumUndosAllowed(2);
  bool isThere = false;
  for (auto _ : state) {
    if (!LogLook(*document, isThere ? back : there)) state.SkipWithError("not logged");
    isThere = !isThere;
  }
}

void pen(benchmark::State& state) {
  const auto widen = [](fills::Outline& own, int by) { own.width += by; };
  change(state, Each<fills::Outline>(widen, 1000).orNew({}),
         Each<fills::Outline>(widen, -1000).orNew({}));
}
BENCHMARK(pen)->Name("pen_100k")->Arg(100'000)->Unit(benchmark::kMillisecond);

void fill(benchmark::State& state) {
  const auto paint = [](fills::Fill& own, const colour::Colour& colour) {
    own = fills::Fill(colour);
  };
  change(state, Each<fills::Fill>(paint, colour::Colour::rgb(200, 0, 0)).orNew({}),
         Each<fills::Fill>(paint, colour::Colour::rgb(0, 0, 200)).orNew({}));
}
BENCHMARK(fill)->Name("fill_100k")->Arg(100'000)->Unit(benchmark::kMillisecond);

void undo(benchmark::State& state) {
  const auto document = drawingOf(state.range(0));
  if (!LogDistortMove(*document, {1000, 500})) state.SkipWithError("not logged");
  for (auto _ : state) {
    if (!document->GetTransactionMgr()->Undo()) state.SkipWithError("not undone");
    state.PauseTiming();
    if (!document->GetTransactionMgr()->Redo()) state.SkipWithError("not redone");
    state.ResumeTiming();
  }
}
BENCHMARK(undo)->Name("undo_100k")->Apply(sizes);

void snapshot(benchmark::State& state) {
  const auto document = drawingOf(state.range(0));
  for (auto _ : state) benchmark::DoNotOptimize(document->latest());
}
BENCHMARK(snapshot)->Name("snapshot_100k")->Apply(sizes);

void pick(benchmark::State& state) {
  const auto document = drawingOf(state.range(0));
  const auto& version = document->version();
  const auto& page = *version.pages().front();
  std::mt19937 random(2);
  std::uniform_int_distribution<std::int32_t> place(-20'000'000, 20'000'000);
  for (auto _ : state) {
    const Point at{place(random), place(random)};
    benchmark::DoNotOptimize(objectAt(version, page, at, 10'000));
  }
}
BENCHMARK(pick)->Name("pick_100k")->Apply(sizes);

}  // namespace
