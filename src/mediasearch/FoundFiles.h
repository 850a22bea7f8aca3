// A page of what a search has found, shown like a folder.
#pragma once

#include "folders/Folder.h"
#include "medialibrary/RunSearch.h"

namespace mediasearch {

// A window onto a result list that several pages can share: it copies no results and asks for its
// own slice each time it is listed. The shared pointer keeps the list alive as long as a page
// needs it.
class FoundFiles : public folders::Folder {
 public:
  FoundFiles(std::shared_ptr<const medialibrary::ResultList> results, std::string keywords,
             std::size_t first, std::size_t count)
      : results_(std::move(results)),
        keywords_(std::move(keywords)),
        first_(first),
        count_(count) {}

  // The range isn't part of the address, so two pages of one search have the same one.
  std::string address() const override { return "search:" + keywords_; }
  std::string name() const override { return keywords_; }
  std::string icon() const override { return "edit-find"; }
  bool isOrdered() const override { return true; }
  std::vector<std::string> detailTitles() const override;
  /// The first detail is how well a file fits.
  bool beginsWithLargest(std::optional<std::size_t> detail) const override { return detail == 0u; }

  Result list(const Take& take, Progress& progress) const override;
  std::filesystem::path pathOf(const folders::Item& item) const override;
  Outcome<folders::LocalFile> fetch(const folders::Item& item, Progress& progress) const override;
  Outcome<folders::LocalFile> fetchPreview(const folders::Item& item,
                                           Progress& progress) const override;

 private:
  std::shared_ptr<const medialibrary::ResultList> results_;
  std::string keywords_;
  // Index of the page's first result, counted from 0: with 25 on a page, the second page begins at
  // 25.
  std::size_t first_;
  std::size_t count_;
};

}  // namespace mediasearch
