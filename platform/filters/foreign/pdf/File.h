// The objects of a PDF file while it is being written, and the names by which pages refer to them.
// Values are texts as they stand in the file. The library that reads such files is left out here:
// the program would load it, and twenty others that it needs, at each start.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Files.h"
#include "colour/Profile.h"

namespace foreign::pdf {

/// A name such as "/Type", whatever characters are in it.
std::string nameText(std::string_view name);
/// A string of bytes.
std::string stringText(std::string_view bytes);
/// A string that people read, from UTF-8.
std::string wordsText(std::string_view words);

/// An object to which others refer.
class Reference {
 public:
  explicit Reference(std::size_t number = 0) : number_(number) {}

  std::size_t number() const { return number_; }
  /// With a blank in front, so that it can follow a name.
  std::string text() const { return ' ' + std::to_string(number_) + " 0 R"; }

 private:
  std::size_t number_;
};

class File {
 public:
  File();

  /// From its entries, such as "/Type/Font"; more can be added until the file is written.
  Reference dictionary(std::string entries = {});
  void add(Reference dictionary, std::string_view entries);
  /// Compressed, unless the bytes have a filter already.
  Reference stream(std::string_view bytes, std::string entries, const std::string& filter = {});
  /// Pages stand in the order in which they are added.
  Reference addPage(std::string entries);

  /// What all pages and groups refer to.
  Reference resources() const { return resources_; }
  /// What holds for the whole file.
  Reference root() const { return root_; }
  Reference information() const { return information_; }

  /// One that calculates so many numbers from 0 to 1 from as many others, for texts to refer to.
  std::string function(const std::string& program, std::size_t from, std::size_t to);

  /// The colour space that a profile tells; each profile is stored once. `device` is the space for
  /// programs that know none.
  std::string profiledSpace(const std::string& device, int parts, const colour::Profile& profile);

  /// The name of an object for the pages, such as "/R7 ". `kind` is its list among the resources,
  /// such as "/Font".
  std::string name(const std::string& kind, Reference object);
  /// The same for objects that are told by their text: equal ones become one.
  std::string name(const std::string& kind, const std::string& text);

  /// `remark` is for programs that look only at the beginning of the file: it becomes one line.
  Result write(const Sink& sink, std::string remark);

 private:
  struct Stored {
    std::string text;
    bool isDictionary = true;
    bool isStream = false;
    std::string bytes{};
  };
  Reference store(Stored object);

  /// The first one has the number 1.
  std::vector<Stored> objects_;
  Reference root_;
  Reference pages_;
  Reference resources_;
  Reference information_;
  std::string allPages_;
  std::size_t pageCount_ = 0;
  std::map<std::string, std::string> lists_;
  std::map<std::pair<std::string, std::string>, std::string> names_;
  std::map<std::string, std::string> functions_;
  std::map<std::vector<std::uint8_t>, std::string> profiles_;
  int count_ = 0;
};

}  // namespace foreign::pdf
