// Folders of photographs, as a camera makes them.
#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "filters/WFilterManager.h"
#include "harness/RunningProgram.h"
#include "module/albums/ContactSheets.h"
#include "module/albums/ExportBatch.h"
#include "raster/Builder.h"
#include "raster/Files.h"

namespace fs = std::filesystem;

namespace {

// Times two jobs on a folder of eight large photographs: writing them all again as JPEG files and
// making the first page of a contact sheet. albumIn() makes up one picture, encodes it once and
// stores the same bytes under eight names in the home folder of the running program, which
// therefore has to exist first. Making the files is outside the timed loops.
constexpr int photos = 8;

/// Each with 12 megapixels.
std::vector<albums::AlbumFile> albumIn(const fs::path& folder) {
  raster::Builder builder = *raster::Builder::make(raster::Kind::rgb, {4000, 3000});
  unsigned noise = 1;
  for (int y = 0; y < 3000; ++y) {
    std::uint8_t* row = builder.row(y);
    for (int x = 0; x < 4000 * 3; ++x) {
      // The unsigned product wraps round, and the start is fixed, so that each run gets the same
      // noise.
      noise = noise * 1'664'525 + 1'013'904'223;
      // The slope gives 0 to 239 and the upper four bits of the noise 0 to 15, so that the sum is
      // at most 254 and fits a byte.
      row[x] = std::uint8_t((x / 60 + y / 20) % 240 + (noise >> 28));
    }
  }
  const auto bytes =
      raster::toBytes(*builder.finish(), raster::FileFormat::jpeg, *colour::Conversion::plain());
  std::vector<albums::AlbumFile> files;
  for (int i = 0; i < photos; ++i) {
    const std::string name = std::to_string(i) + ".jpg";
    if (!replaceFile(folder / name, *bytes)) std::abort();
    files.push_back({folder / name, name, albums::Content::picture});
  }
  return files;
}

void export_photos(benchmark::State& state) {
  const RunningProgram program;
  const auto files = albumIn(program.home());
  for (auto _ : state) {
    albums::ExportBatch batch(
        files, {.format = {.filter = WFilterManager::instance().find(filters::jpegId)},
                .folder = program.home() / "new"});
    // The second round writes to the folder that the first has filled, so the batch is told to
    // replace before it goes on.
    batch.replaceAll();
    Progress progress;
    batch.goOn(progress);
    // Fewer written files would mean less work, and a time that looks too good.
    if (batch.count(albums::ExportBatch::State::written) != photos) state.SkipWithError("failed");
  }
}

void contact_sheet(benchmark::State& state) {
  const RunningProgram program;
  const auto files = albumIn(program.home());
  for (auto _ : state) {
    // Sheets keep the pictures that they have read.
    const albums::ContactSheets sheets(files, {.columns = 4});
    Progress progress;
    benchmark::DoNotOptimize(sheets.page(0, progress));
  }
}

// Real time also counts work done in other threads, which the processor time of this one would
// leave out.
BENCHMARK(export_photos)->Iterations(2)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(contact_sheet)->Iterations(2)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
