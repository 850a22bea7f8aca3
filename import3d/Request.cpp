/*
 * Turns a request into the bytes of an SVG file and hands them to the sink. The model is read,
 * checked and drawn inside workApart(), and the exact drawing runs in a second one with a time
 * limit; without an answer from that, the mesh is used.
 */
#include "import3d/Request.h"

#include <cmath>

#include "base/Strings.h"
#include "filters/foreign/SvgWriter.h"
#include "import3d/Apart.h"
#include "import3d/HiddenLines.h"

namespace import3d {

namespace {

/// How long exact lines may take before those on a mesh are good enough.
constexpr std::chrono::seconds patience(15);

/// `times` is how much larger the model is in truth.
LineDrawing drawn(const Request& request, const Model& model, double times, DrawLines draw) {
  LineDrawing drawing = request.keepsSolidsWhole ? drawWholeSolids(model, request.view, draw)
                                                 : draw(model, request.view);
  if (!request.keepsSolidsWhole) putInOrder(drawing);
  // A model of 3,000,000 mm was shrunk by 10 to 300,000. At a scale of 50 this factor is 0.2, and
  // 60,000 mm on the page are right.
  const Matrix toScale = Matrix::scaling(times / request.scale, times / request.scale);
  for (LineDrawing::Solid& solid : drawing.solids) {
    solid.silhouettes.transform(toScale);
    solid.edges.transform(toScale);
    solid.area.transform(toScale);
  }
  return drawing;
}

Outcome<std::string> svgOf(const LineDrawing& drawing) {
  const auto writer = foreign::makeSvgWriter({.keepsInks = true});
  draw(drawing, *writer);
  std::string bytes;
  const Result written = writer->finish([&](std::string_view part) {
    bytes += part;
    return Result();
  });
  return written ? Outcome<std::string>(std::move(bytes)) : Outcome<std::string>(written);
}

}  // namespace

Result convert(const Request& request, const Sink& sink) {
  const auto svg = workApart([&]() -> Outcome<std::string> {
    auto model = readModels(request);
    if (!model) return model.result();
    if (const double size = sizeOf(*model); size / request.scale > longestOnPage) {
      // Offers the next power of ten that fits: 5,000,000 mm is 12.5 times too long, so the
      // message says 100.
      const double least = std::pow(10, std::ceil(std::log10(size / longestOnPage)));
      return Result::failure(
          filled(loadString("model.too-wide"), {std::to_string(std::llround(least))}));
    }
    const double times = shrinkToPage(*model);
    const auto exact =
        workApart([&] { return svgOf(drawn(request, *model, times, &drawExactly)); }, patience);
    return exact ? *exact : svgOf(drawn(request, *model, times, &drawOnMesh));
  });
  // Two failures differ here: no answer at all gets a general message, while an answer without an
  // SVG brings its own. The sink sees only a finished drawing.
  if (!svg) return Result::failure(loadString("model.failed"));
  return *svg ? sink(**svg) : svg->result();
}

}  // namespace import3d
