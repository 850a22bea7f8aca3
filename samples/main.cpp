// Writes the sample drawings into a folder.
#include <cstdio>

#include "BearingUnit.h"
#include "filters/NativeFile.h"
#include "filters/PagePicture.h"

int main(int count, char** arguments) {
  if (count != 2) {
    std::fprintf(stderr, "usage: draw_samples FOLDER\n");
    return 2;
  }
  filters::Drawing drawing;
  drawing.content = samples::bearingUnit();
  drawing.summary.title = "Bearing unit";
  drawing.summary.subject = "Exploded view";
  drawing.summary.keywords = "bearing, flange, exploded view, sample";
  drawing.summary.createdVersion = 1250;
  drawing.thumbnail = filters::thumbnailOf(drawing.content.version, 256);
  Progress progress;
  const Result result =
      filters::save(drawing, std::filesystem::path(arguments[1]) / "bearing.plx", progress);
  if (!result) std::fprintf(stderr, "%s\n", result.reason().c_str());
  return result ? 0 : 1;
}
