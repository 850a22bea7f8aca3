// Parts of pages that can be clicked, and the places in the same file to which some of them lead.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "filters/foreign/PrintSheet.h"
#include "filters/foreign/pdf/File.h"

namespace foreign::pdf {

/// Of one page, in document units.
struct PageLinks {
  using Rooms = std::vector<std::pair<Rect, std::string>>;
  /// With their addresses; "#" and a name lead to a place.
  Rooms links;
  /// With their names.
  Rooms places;

  /// What is seen of a page on its sheet.
  void addFrom(const PageLinks& page, const PrintSheet::Place& place);
};

class Links {
 public:
  /// For the dictionary of a page; empty for one without links.
  std::string annotations(const PageLinks& page, const Matrix& toPaper);
  void addPlaces(const PageLinks& of, Reference page, const Matrix& toPaper);
  /// The names of the places to which links lead; after the last page.
  void finish(File& file) const;

 private:
  std::map<std::string, std::string> places_;
  std::set<std::string> wanted_;
};

}  // namespace foreign::pdf
