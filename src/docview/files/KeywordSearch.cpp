#include "module/docview/files/KeywordSearch.h"

#include "base/Text.h"
#include "filters/WFilterManager.h"
#include "module/docview/files/Templates.h"

namespace fs = std::filesystem;

namespace {

/// In one case, without empty ones.
std::vector<std::string> itemsOf(std::string_view text, char separator) {
  std::vector<std::string> items;
  for (const std::string& each : split(toLower(text), separator)) {
    if (const std::string_view item = trimmed(each); !item.empty()) items.emplace_back(item);
  }
  return items;
}

template <class Entries>
void addDrawings(Entries entries, std::vector<FoundDrawing>& all, const Progress& progress) {
  std::error_code failed;
  for (auto entry = begin(entries); entry != end(entries); entry.increment(failed)) {
    if (failed || progress.isCancelled()) return;
    const bool isHidden = entry->path().filename().native().starts_with('.');
    if constexpr (requires { entry.disable_recursion_pending(); }) {
      if (isHidden) entry.disable_recursion_pending();
    }
    std::error_code none;
    if (isHidden || !entry->is_regular_file(none) ||
        !endsWithIgnoringCase(entry->path().native(), drawingEnding)) {
      continue;
    }
    all.push_back({entry->path(), entry->file_size(none), entry->last_write_time(none), {}});
  }
}

}  // namespace

KeywordQuery::KeywordQuery(std::string_view text) {
  for (const std::string& alternative : itemsOf(text, ','))
    alternatives_.push_back(itemsOf(alternative, '+'));
}

bool KeywordQuery::matches(std::string_view keywords) const {
  const std::vector<std::string> there = itemsOf(keywords, ',');
  const auto isThere = [&there](const std::string& term) {
    return std::ranges::find(there, term) != there.end();
  };
  return alternatives_.empty() ||
         std::ranges::any_of(alternatives_, [&](const std::vector<std::string>& terms) {
           return std::ranges::all_of(terms, isThere);
         });
}

std::vector<FoundDrawing> searchDrawings(const fs::path& folder, const KeywordQuery& query,
                                         bool withSubfolders, Progress& progress) {
  std::vector<FoundDrawing> all;
  std::error_code failed;
  constexpr auto options = fs::directory_options::skip_permission_denied;
  if (withSubfolders) {
    addDrawings(fs::recursive_directory_iterator(folder, options, failed), all, progress);
  } else {
    addDrawings(fs::directory_iterator(folder, options, failed), all, progress);
  }
  progress.setTotal(all.size());
  std::vector<char> isFound(all.size());
  parallelFor(all.size(), [&](std::size_t i) {
    if (progress.isCancelled()) return;
    const filters::Filter* const filter = WFilterManager::instance().AutosenseFile(all[i].path);
    const auto file = InputFile::open(all[i].path);
    const auto header = filter && file ? filter->readHeader(*file)
                                       : Outcome<filters::Header>(Result::failure(std::string()));
    progress.advance();
    if (!header) return;
    all[i].keywords = header->summary.keywords;
    isFound[i] = query.matches(all[i].keywords);
  });
  std::vector<FoundDrawing> found;
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (isFound[i]) found.push_back(std::move(all[i]));
  }
  std::ranges::sort(found, [](const FoundDrawing& a, const FoundDrawing& b) {
    const int order = compareForUser(a.path.filename().native(), b.path.filename().native());
    return order != 0 ? order < 0 : a.path < b.path;
  });
  return found;
}
