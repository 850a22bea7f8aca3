// Address books: files of vCards, as mail programs and telephones write them. They are found where
// the desktop keeps its contacts, and among the user's documents.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "module/merge/CMergeData.h"

namespace merge {

/// What a card says, by the names of vCard properties: "FN", "EMAIL", and parts as "ADR.3".
struct AddressCard {
  std::vector<std::pair<std::string, std::string>> properties;
  std::vector<std::string> categories;

  const std::string* find(std::string_view name) const;
};
/// What is no card is left out.
std::vector<AddressCard> cardsIn(std::string_view text);

class WCCManager {
 public:
  /// Looks for them anew.
  WCCManager();

  /// "All contacts (Office)", and an entry for each category of a book.
  std::vector<std::string> ListMergeSources() const;
  /// In place of what the data holds; only fields of which any card says something. Fails for an
  /// entry that is not there, or cannot be read.
  Result load(CMergeData& data, const std::string& entry) const;

 private:
  struct List {
    std::string name;
    std::vector<std::filesystem::path> files;
    /// Empty for all cards.
    std::string category;
  };
  void add(const std::string& book, const std::vector<std::filesystem::path>& files);

  std::vector<List> lists_;
};

}  // namespace merge
