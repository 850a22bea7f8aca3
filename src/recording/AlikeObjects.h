// Objects that an operation has left alike, so that one statement does for all of them.
#pragma once

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "document/Looks.h"
#include "module/recording/Statements.h"

/// What an operation was given. A group there stands for its members, as long as a statement is for
/// all that it reaches in it.
class GivenObjects {
 public:
  GivenObjects(const Done& done, const Objects& reached);
  Objects standingFor(const Objects& members) const;

 private:
  document::NodeId above(document::NodeId member) const;

  const Done& done_;
  const std::unordered_set<document::NodeId> given_;
  std::size_t reached_;
  std::unordered_map<document::NodeId, std::size_t> reachedIn_;
};

template <class Value>
class AlikeObjects {
 public:
  struct Alike {
    Value value;
    Objects objects;
    /// Of the only one, a text: these letters alone.
    std::optional<text::Range> letters;
    bool isChanged;
  };

  void add(const document::Stretch& what, const Value& value, bool isChanged) {
    const auto isLikeIt = [&](const Alike& each) { return !each.letters && each.value == value; };
    auto alike = what.letters ? all_.end() : std::ranges::find_if(all_, isLikeIt);
    if (alike == all_.end()) alike = all_.insert(alike, {value, {}, what.letters, false});
    alike->objects.push_back(what.object);
    alike->isChanged |= isChanged;
  }
  /// Where none of them has changed, there is nothing to tell.
  std::vector<Alike> changed() && {
    std::erase_if(all_, [](const Alike& each) { return !each.isChanged; });
    return std::move(all_);
  }

 private:
  std::vector<Alike> all_;
};
