/*
 * Keeps a ring of site names in an ini file, under the keys URL1, URL2 and so on, with the size of
 * the ring and the place of the newest beside them. The constructor reads both numbers once; Add()
 * moves the place on and saves, while entries() and Contains() go back to the ini object for the
 * names.
 */
#include "module/sites/CBookMrkFile.h"

#include <algorithm>

#include "base/Folders.h"
#include "base/Text.h"
#include "module/sites/LinkFiles.h"

namespace sites {

namespace {

constexpr const char* section = "Internet Sites";
constexpr int usualCount = 8;
constexpr int largestCount = 1000;

std::string keyOf(int place) {
  return "URL" + std::to_string(place + 1);
}

}  // namespace

CBookMrkFile::CBookMrkFile(const std::filesystem::path& file) : file_(file) {
  most_ = file_.number(section, "Max URLs", usualCount);
  // Add() divides by this, so a stored 0 must not get through.
  if (most_ < 1 || most_ > largestCount) most_ = usualCount;
  last_ = std::clamp(file_.number(section, "Last URL", -1), -1, most_ - 1);
}

std::filesystem::path CBookMrkFile::usualFile() {
  return folders::userData() / "FavouriteSites.fav";
}

std::vector<std::string> CBookMrkFile::entries() const {
  std::vector<std::string> all;
  for (int place = 0; place < most_; ++place) {
    const std::string entry = file_.value(section, keyOf(place), "");
    if (entry.empty()) break;
    all.push_back(entry);
  }
  return all;
}

bool CBookMrkFile::Contains(const std::string& host) const {
  return std::ranges::any_of(entries(), [&host](const std::string& entry) {
    const std::string own = hostOf(entry);
    return equalsIgnoringCase(own.empty() ? entry : own, host);
  });
}

Result CBookMrkFile::Add(const std::string& host) {
  // With 8 places, 7 is followed by (7 + 1) % 8 = 0, and URL1 is overwritten.
  last_ = (last_ + 1) % most_;
  file_.set(section, keyOf(last_), host);
  file_.setNumber(section, "Last URL", last_);
  return file_.save();
}

}  // namespace sites
