#include "import3d/Request.h"

#include "base/Strings.h"
#include "filters/foreign/SvgWriter.h"
#include "import3d/Apart.h"
#include "import3d/HiddenLines.h"

namespace import3d {

namespace {

/// How long exact lines may take before those on a mesh are good enough.
constexpr std::chrono::seconds patience(15);

LineDrawing drawn(const Request& request, const Model& model, DrawLines draw) {
  LineDrawing drawing = request.keepsSolidsWhole ? drawWholeSolids(model, request.view, draw)
                                                 : draw(model, request.view);
  const Matrix toScale = Matrix::scaling(1 / request.scale, 1 / request.scale);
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
    const auto model = readModels(request);
    if (!model) return model.result();
    const auto exact =
        workApart([&] { return svgOf(drawn(request, *model, &drawExactly)); }, patience);
    return exact ? *exact : svgOf(drawn(request, *model, &drawOnMesh));
  });
  if (!svg) return Result::failure(loadString("model.failed"));
  return *svg ? sink(**svg) : svg->result();
}

}  // namespace import3d
