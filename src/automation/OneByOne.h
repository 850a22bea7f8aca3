// Several objects of which a macro changes something that each has of its own. The call runs once
// for each, and finds that one alone. What it gives them is gathered here, so that it becomes one
// operation, however many they are.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "com/Error.h"
#include "document/Step.h"

template <class Value>
class OneByOne {
 public:
  struct Gift {
    document::NodeId object = document::noNode;
    Value value;
  };
  using Gifts = std::vector<Gift>;

  /// For which one the call runs now; no node when it runs for none.
  document::NodeId object() const { return object_; }
  /// What that one has got by now; null before.
  const Value* given() const {
    return gifts_.empty() || gifts_.back().object != object_ ? nullptr : &gifts_.back().value;
  }
  void give(Value value) {
    if (given()) gifts_.pop_back();
    gifts_.push_back({object_, std::move(value)});
  }

  /// Those that refuse the call are passed over, unless all do.
  Gifts run(const std::vector<document::NodeId>& objects, const std::function<void()>& call) {
    struct End {
      OneByOne& self;
      ~End() {
        self.object_ = document::noNode;
        self.gifts_.clear();
      }
    } const end{*this};
    std::optional<com::Error> refusal;
    std::size_t refused = 0;
    for (const document::NodeId object : objects) {
      object_ = object;
      try {
        call();
      } catch (const com::Error& error) {
        if (!refusal) refusal = error;
        ++refused;
      }
    }
    if (refusal && refused == objects.size()) throw *refusal;
    return std::move(gifts_);
  }

 private:
  document::NodeId object_ = document::noNode;
  Gifts gifts_;
};

/// Those who get something, for operations.
document::Nodes receiversOf(ZAdadTransDoc& document, const auto& gifts) {
  document::Nodes receivers;
  receivers.reserve(gifts.size());
  for (const auto& gift : gifts) receivers.push_back(document.handle(gift.object));
  return receivers;
}

/// Each gets its own, by `set(draft, object, value)`.
Result handOut(ZAdadTransDoc& document, document::Operation operation, const auto& gifts,
               const auto& set) {
  std::unordered_map<document::NodeId, decltype(&gifts.front().value)> values;
  for (const auto& gift : gifts) values[gift.object] = &gift.value;
  return document::changeEach({document, receiversOf(document, gifts)}, operation,
                              [&](document::Draft& draft, document::NodeId object) {
                                set(draft, object, *values.at(object));
                              });
}

/// Many objects share few looks: those that come out equal are one.
template <class Look>
class SharedLooks {
 public:
  using Pointer = std::shared_ptr<const Look>;

  /// `before` is what the object had.
  Pointer operator()(const Pointer& before, Look look) {
    Pointer& known = known_[before];
    if (known && *known == look) return last_ = known;
    if (!last_ || !(*last_ == look)) last_ = std::make_shared<const Look>(std::move(look));
    return known = last_;
  }

 private:
  std::map<Pointer, Pointer> known_;
  Pointer last_;
};
