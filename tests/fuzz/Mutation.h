// Changes bytes so that much of them still makes sense to a reader.
#pragma once

#include <random>
#include <string>
#include <string_view>

namespace fuzz {

class Mutation {
 public:
  explicit Mutation(std::uint32_t seed) : random_(seed) {}

  /// Another input, made from one and perhaps from parts of a second one.
  std::string of(std::string_view input, std::string_view other);

  std::size_t below(std::size_t limit) { return limit == 0 ? 0 : random_() % limit; }

 private:
  /// Of texts: cuts them off, moves words and lines, and puts other numbers in.
  std::string words(std::string input, std::string_view other);
  std::string bytes(std::string input, std::string_view other);
  /// Treats the bytes as a message of fields and keeps all lengths right. False when they are none.
  bool fields(std::string& message, std::string_view other, int depth);

  std::mt19937 random_;
};

}  // namespace fuzz
