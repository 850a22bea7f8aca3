#include "document/operations/Transforms.h"
#include "effects/contour/Contour.h"
#include "effects/shadow/Shadow.h"
#include "platform/effects/Dragging.h"
#include "platform/geometry/shapes.h"

namespace {

/// Plates, each with a shadow and a contour.
void transform(benchmark::State& state, const Matrix& there, const Matrix& back) {
  InitializeContourEffect();
  InitializeShadowEffect();
  constexpr int side = 100'000;
  ZAdadTransDoc document;
  std::vector<document::Node> plates;
  for (int i = 0; i < state.range(0); ++i) {
    const int x = i % 100 * 2 * side;
    const int y = i / 100 * 2 * side;
    plates.push_back(dragging::shape(shapes::rectangle(x, y, x + side, y + side),
                                     colour::Colour::rgb(255, 0, 0)));
  }
  const auto ids = drawing::add(document, std::move(plates));
  const document::Subject subject(document, document.handles(ids));
  if (!LogContour(subject, Each<effects::Contour>::alike({.offset = 10'000, .steps = 1})) ||
      !LogDropShadowSet(subject, Each<effects::Shadow>::alike({})))
    return state.SkipWithError("no effects");
  document.GetTransactionMgr()->SetNumUndosAllowed(2);
  bool isThere = false;
  for (auto _ : state) {
    if (!LogDistortMatrix(subject, isThere ? back : there)) state.SkipWithError("not logged");
    isThere = !isThere;
  }
}
BENCHMARK_CAPTURE(transform, move, Matrix::translation(1000, 500), Matrix::translation(-1000, -500))
    ->Name("move_effects_10k")
    ->Arg(10'000)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(transform, scale, Matrix::scaling(0.5, 0.5), Matrix::scaling(2, 2))
    ->Name("scale_effects_10k")
    ->Arg(10'000)
    ->Unit(benchmark::kMillisecond);

}  // namespace
