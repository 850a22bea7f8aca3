// A value that holds for as long as a piece of work lasts.
#pragma once

#include <utility>

/// Sets it as long as it lives.
template <class Value>
class Meanwhile {
 public:
  Meanwhile(Value& place, Value value) : place_(place), old_(std::exchange(place, value)) {}
  ~Meanwhile() { place_ = old_; }
  Meanwhile(const Meanwhile&) = delete;
  Meanwhile& operator=(const Meanwhile&) = delete;

 private:
  Value& place_;
  Value old_;
};
