#include "fuzz/Mutation.h"

#include <algorithm>
#include <vector>

#include "base/LittleEndian.h"

namespace fuzz {
namespace {

constexpr std::size_t longestInput = 1 << 20;

struct Field {
  std::uint64_t tag = 0;
  std::uint64_t number = 0;
  std::string content;  // of a counted one; of others all their bytes
};

bool takeNumber(std::string_view& bytes, std::uint64_t& number) {
  number = 0;
  for (int shift = 0; shift < 64 && !bytes.empty(); shift += 7) {
    const auto byte = static_cast<unsigned char>(bytes.front());
    bytes.remove_prefix(1);
    number |= std::uint64_t(byte & 0x7F) << shift;
    if (byte < 0x80) return true;
  }
  return false;
}

void addNumber(std::string& bytes, std::uint64_t number) {
  for (; number >= 0x80; number >>= 7) bytes += static_cast<char>(number | 0x80);
  bytes += static_cast<char>(number);
}

bool parse(std::string_view bytes, std::vector<Field>& fields) {
  while (!bytes.empty()) {
    Field& field = fields.emplace_back();
    if (!takeNumber(bytes, field.tag) || field.tag >> 3 == 0) return false;
    std::uint64_t size = 0;
    switch (field.tag & 7) {
      case 0:
        if (!takeNumber(bytes, field.number)) return false;
        break;
      case 1:
        size = 8;
        break;
      case 2:
        if (!takeNumber(bytes, size)) return false;
        break;
      case 5:
        size = 4;
        break;
      default:
        return false;
    }
    if (size > bytes.size()) return false;
    field.content = bytes.substr(0, size);
    bytes.remove_prefix(size);
  }
  return !fields.empty();
}

std::string joined(const std::vector<Field>& fields) {
  std::string bytes;
  for (const Field& field : fields) {
    addNumber(bytes, field.tag);
    if ((field.tag & 7) == 0) addNumber(bytes, field.number);
    if ((field.tag & 7) == 2) addNumber(bytes, field.content.size());
    bytes += field.content;
  }
  return bytes;
}

constexpr std::uint64_t telling[] = {0,          1,          2,          3,          0x7F,
                                     0x80,       0xFFFF,     0x7FFFFFFF, 0xFFFFFFFE, 0xFFFFFFFF,
                                     1ULL << 32, 1ULL << 62, ~0ULL - 1,  ~0ULL};

constexpr std::string_view tellingWords[] = {
    "0",     "-1",    "1",      "2",          "3",           "0.0000001",
    "255",   "65536", "-99999", "2147483647", "-2147483648", "99999999999999999999",
    "1e308", "1e-320"};

bool isText(std::string_view input) {
  return std::ranges::all_of(input.substr(0, 8),
                             [](char c) { return c >= ' ' || c == '\n' || c == '\r'; });
}

}  // namespace

std::string Mutation::of(std::string_view input, std::string_view other) {
  std::string changed(input);
  for (std::size_t i = 1 + below(4); i > 0; --i) {
    if (isText(changed) && below(4) > 0) {
      changed = words(std::move(changed), isText(other) ? other : input);
    } else if (below(4) == 0 || !fields(changed, other, 0)) {
      changed = bytes(std::move(changed), other);
    }
  }
  if (changed.size() > longestInput) changed.resize(longestInput);
  return changed;
}

std::string Mutation::words(std::string input, std::string_view other) {
  // From a place where one of the signs stands up to the next but a few.
  const auto piece = [&](std::string_view text, std::string_view signs, std::size_t most) {
    const std::size_t begin = std::min(text.find_first_of(signs, below(text.size())), text.size());
    std::size_t end = begin;
    for (std::size_t i = 1 + below(most); i > 0; --i)
      end = std::min(text.find_first_of(signs, end + 1), text.size());
    return std::pair(begin, end - begin);
  };
  const std::string_view signs = below(2) == 0 ? "\n<" : " \n/\"";
  const auto [at, length] = piece(input, signs, 4);
  const auto [from, count] = piece(other, signs, 8);
  constexpr std::string_view digits = "0123456789.";
  const std::size_t number =
      std::min(input.find_first_of(digits, below(input.size())), input.size());
  switch (below(20) == 0 ? 0 : 1 + below(6)) {
    case 0:
      return input.substr(0, at);
    case 1:
      return input.erase(at, length);
    case 2:
      return input.insert(at, other.substr(from, count));
    case 3:
      return input.replace(at, length, other.substr(from, count));
    default:
      return input.replace(number, input.find_first_not_of(digits, number) - number,
                           tellingWords[below(std::size(tellingWords))]);
  }
}

std::string Mutation::bytes(std::string input, std::string_view other) {
  const std::size_t at = below(input.size() + 1);
  const std::size_t length = below(std::min<std::size_t>(input.size() - at, 32) + 1);
  switch (below(6)) {
    case 0:
      if (at < input.size()) input[at] = static_cast<char>(input[at] ^ (1 << below(8)));
      break;
    case 1:
      if (at < input.size()) input[at] = static_cast<char>(random_());
      break;
    case 2:
      input.erase(at, length);
      break;
    case 3:
      input.insert(at, std::string(input, below(input.size() + 1), length));
      break;
    case 4: {
      std::string number;
      appendNumber<std::uint64_t>(number, telling[below(std::size(telling))]);
      number.resize(std::size_t(1) << below(4));
      input.replace(at, std::min(number.size(), input.size() - at), number);
      break;
    }
    case 5:
      input.replace(at, length, other.substr(below(other.size() + 1), below(64)));
      break;
  }
  return input;
}

bool Mutation::fields(std::string& message, std::string_view other, int depth) {
  std::vector<Field> all;
  if (!parse(message, all)) return false;
  const std::size_t at = below(all.size());
  Field& field = all[at];
  const std::size_t kind = below(8);
  if ((field.tag & 7) == 2 && kind < 5 && depth < 12) {
    if (below(8) == 0 || !fields(field.content, other, depth + 1)) {
      field.content = bytes(std::move(field.content), other);
    }
  } else if (kind == 5) {
    all.erase(all.begin() + static_cast<std::ptrdiff_t>(at));
  } else if (kind == 6) {
    all.insert(all.begin() + static_cast<std::ptrdiff_t>(below(all.size())), Field(field));
  } else if (kind == 7) {
    std::swap(field, all[below(all.size())]);
  } else if ((field.tag & 7) == 0) {
    field.number = below(2) == 0 ? telling[below(std::size(telling))] : field.number + below(9) - 4;
  } else {
    field.content = bytes(std::move(field.content), other);
    if ((field.tag & 7) != 2) field.content.resize((field.tag & 7) == 1 ? 8 : 4);
  }
  message = joined(all);
  return true;
}

}  // namespace fuzz
