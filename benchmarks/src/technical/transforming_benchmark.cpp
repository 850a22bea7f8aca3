// How quickly exact changes follow among many bodies.
#include <benchmark/benchmark.h>

#include "document/operations/Properties.h"
#include "effects/extrusion/Extrusion.h"
#include "fills/Fill.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/dialogs/ExactTransformation.h"
#include "platform/document/Drawing.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"

namespace {

/// An arrow key moves 400 blocks in isometry: with an argument while the panel shows how far they
/// would go along an axis.
void step_of_blocks(benchmark::State& state) {
  constexpr std::int32_t side = 10 * unitsPerMillimetre;
  RunningProgram program;
  WVGDoc& document = program.document();
  const CDrawingProfile& profile = document.version().data().drawingProfile;
  const Matrix floor = profile.matrixOf(EDrawingPlane::xz);
  const RealPoint up = profile.matrixOf(EDrawingPlane::xy).mapVector(RealPoint{0, side});
  const document::Recipe foot(document::RectangleRecipe{side, side});
  for (int i = 0; i < 400; ++i) {
    const RealPoint corner = floor.mapVector({i % 20 * 2.0 * side, i / 20 * -2.0 * side});
    (void)tools::create(program.view(),
                        tools::shapeOf(document::PathType::rectangle, foot,
                                       then(floor, Matrix::translation(corner.x, corner.y))));
    (void)LogLook(document, fills::alike(fills::Fill(colour::Colour::white())));
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                  .point = rounded(up)};
    (void)LogExtrude(document, Each<effects::Extrusion>::alike(body));
  }
  program.command(cmd::pickTool);
  program.command(cmd::selectAllObjects);
  if (state.range(0)) {
    namespace ui = dialogs::ExactTransformation;
    program.command(cmd::moveByValue);
    program.settle();
    CWnd& panel = *program.frame().dockerWindow(dockerIds::transformations);
    constexpr int alongX = 3;
    panel.GetDlgItem<CComboBox>(ui::way)->SetCurSel(alongX);
    panel.SendMessage(WM_COMMAND, {ui::way, CBN_SELENDOK});
  }
  program.settle();
  for (auto _ : state) {
    test_input::key(program.view(), VK_RIGHT);
    program.settle();
  }
}
BENCHMARK(step_of_blocks)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
