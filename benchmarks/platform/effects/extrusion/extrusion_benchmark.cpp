#include "effects/extrusion/Extrusion.h"

#include "platform/effects/Dragging.h"
#include "platform/geometry/Letters.h"

namespace {

/// Two letters with holes, in the light.
void extrude_drag(benchmark::State& state) {
  InitializeExtrusionEffect();
  ZAdadTransDoc document;
  const auto id = drawing::add(
      document, {dragging::shape(letters::outlines("B8", 600000), colour::Colour::rgb(255, 0, 0))});
  const document::Subject subject(document, document.handles(id));
  effects::Extrusion extrusion;
  extrusion.lights = {{{1, 200}, {3, 100}, {5, 50}}};
  dragging::run(state, document, [&](int place) {
    extrusion.point = {500000 + 10000 * place, 300000};
    return LogExtrude(subject, Each<effects::Extrusion>::alike(extrusion), dragging::tolerance);
  });
}
BENCHMARK(extrude_drag)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
