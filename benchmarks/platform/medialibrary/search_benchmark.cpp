// Searching a media library of a hundred thousand files.
#include <benchmark/benchmark.h>

#include "medialibrary/Indexer.h"
#include "medialibrary/RunSearch.h"

namespace {

constexpr int many = 100'000;

/// Of a few thousand words, some in many files and most in few, as in a large collection.
medialibrary::Libraries library() {
  std::vector<medialibrary::MediaFile> files;
  const auto word = [](int number) {
    std::string letters;
    for (int rest = number + 26; rest > 0; rest /= 26) letters += char('a' + rest % 26);
    return letters;
  };
  for (int i = 0; i < many; ++i) {
    const std::string name = "part-" + word(i % 5'000) + '-' + word(i % 37) + std::to_string(i);
    files.push_back({"/parts/" + std::to_string(i / 500) + '/' + name + ".svg",
                     medialibrary::MediaGroup(i % 2),
                     {},
                     medialibrary::wordsOf(name)});
  }
  medialibrary::LibraryFiles made = medialibrary::libraryOf("PARTS", files);
  medialibrary::MediaLibrary registered{{"parts", "/parts.idx", "Parts", {}}, nullptr, {}};
  registered.content = std::make_shared<const medialibrary::SearchLibrary>(
      *medialibrary::SearchLibrary::from(*medialibrary::ImageIndex::from(std::move(made.index)),
                                         medialibrary::ImageList(std::move(made.list))));
  return {registered};
}

/// Words that few, many and all files have, and one letter with which thousands of words begin.
void search_100k(benchmark::State& state, const char* keywords) {
  const medialibrary::Libraries libraries = library();
  for (auto _ : state) {
    const auto found = medialibrary::RunSearch(libraries, {.keywords = keywords});
    if (found.GetResultCount() == 0) return state.SkipWithError("nothing is found");
  }
}
BENCHMARK_CAPTURE(search_100k, few, "bbb")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(search_100k, all, "part")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(search_100k, several, "part c bbb")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(search_100k, letter, "p")->Unit(benchmark::kMillisecond);

}  // namespace
