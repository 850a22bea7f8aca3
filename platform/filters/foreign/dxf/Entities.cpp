/*
 * Cuts the bytes of a DXF file into pairs of code and value, and gathers the pairs into entities.
 * A pair of code 0 closes the entity before it, which `finish` then puts where the current section
 * says. What the OBJECTS section tells of drawing order and clipping is collected on the way and
 * applied after the last pair, as it refers to other objects by handle. Names and values are views
 * into the bytes that were read, so nothing here may outlive them.
 */
#include "filters/foreign/dxf/Entities.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>

#include "base/LittleEndian.h"
#include "base/Text.h"

namespace foreign::dxf {

namespace {

/// The pairs of a file, which is a text or holds its numbers as bytes.
class Pairs {
 public:
  // In two bytes the code 0 makes the second byte 0 as well. In one byte it is followed by the
  // first letter of its value, so a second byte other than 0 means short codes.
  explicit Pairs(std::string_view file) : rest_(file), isBinary_(file.starts_with(binaryStart)) {
    if (isBinary_) rest_.remove_prefix(binaryStart.size());
    if (rest_.starts_with("\xEF\xBB\xBF")) rest_.remove_prefix(3);
    // The first code is 0, in one byte or in two.
    hasShortCodes_ = isBinary_ && rest_.size() > 1 && rest_[1] != 0;
  }

  // False only when no byte is left. A pair that is cut off still comes, with an empty value or 0.
  bool next(Pair& pair) {
    if (rest_.empty()) return false;
    pair = isBinary_ ? stored() : written();
    return true;
  }

 private:
  // Without `end` the whole rest is taken; `skip` then keeps the one byte more from reaching
  // beyond it.
  std::string_view upTo(char end) {
    const std::string_view text = rest_.substr(0, rest_.find(end));
    skip(text.size() + 1);
    return text.ends_with('\r') ? text.substr(0, text.size() - 1) : text;
  }
  void skip(std::size_t size) { rest_.remove_prefix(std::min(size, rest_.size())); }
  template <class Number>
  Number take() {
    // Too few bytes give 0, and the skip drops them, so that reading comes to its end.
    const Number number = rest_.size() < sizeof(Number) ? 0 : numberAt<Number>(rest_, 0);
    skip(sizeof(Number));
    return number;
  }

  Pair written() {
    const std::string_view line = trimmed(upTo('\n'));
    // Stays -1 for a line without a number, which no caller asks for; its value line is used up
    // all the same, which keeps codes and values in step.
    int code = -1;
    std::from_chars(line.data(), line.data() + line.size(), code);
    return {code, upTo('\n')};
  }

  /// The code tells the type of its value.
  Pair stored() {
    int code = hasShortCodes_ ? take<std::uint8_t>() : take<std::uint16_t>();
    // One byte cannot hold the higher codes, so 255 announces that two bytes follow: FF EC 03 is
    // 1004.
    if (hasShortCodes_ && code == 255) code = take<std::uint16_t>();
    const auto isIn = [code](std::initializer_list<std::pair<int, int>> ranges) {
      return std::ranges::any_of(ranges,
                                 [=](auto r) { return code >= r.first && code <= r.second; });
    };
    // Numbers go to `stored` and leave `value` empty, so `text` finds nothing under these codes in
    // a binary file, while `number` works for both kinds.
    if (isIn({{10, 59}, {110, 149}, {210, 239}, {460, 469}, {1010, 1059}})) {
      return {code, {}, std::bit_cast<double>(take<std::uint64_t>())};
    }
    if (isIn({{60, 79}, {170, 179}, {270, 289}, {370, 389}, {400, 409}, {1060, 1070}})) {
      return {code, {}, take<std::int16_t>()};
    }
    if (isIn({{90, 99}, {420, 429}, {440, 459}, {1071, 1071}}))
      return {code, {}, take<std::int32_t>()};
    if (isIn({{160, 169}})) return {code, {}, double(take<std::int64_t>())};
    if (isIn({{290, 299}})) return {code, {}, take<std::uint8_t>()};
    if (!isIn({{310, 319}, {1004, 1004}})) return {code, upTo('\0')};
    // Raw bytes follow their length. They are dropped, but must be passed over exactly, or the
    // next code would be read from their midst.
    skip(take<std::uint8_t>());
    return {code, {}};
  }

  std::string_view rest_;
  bool isBinary_;
  bool hasShortCodes_ = false;
};

/// Each entity has a number, and is drawn as if it had the one that is told for it here.
using Order = std::map<std::uint64_t, std::uint64_t>;

// Handles are hexadecimal: "1F" is 31. What cannot be read gives 0.
std::uint64_t handleIn(std::string_view digits) {
  while (digits.starts_with(' ')) digits.remove_prefix(1);
  std::uint64_t handle = 0;
  std::from_chars(digits.data(), digits.data() + digits.size(), handle, 16);
  return handle;
}

void addOrder(const Entity& table, Order& order) {
  std::uint64_t entity = 0;
  for (const Pair& pair : table.pairs) {
    if (pair.code == 331) entity = handleIn(pair.value);
    // The table has a handle of its own under code 5 too. It stands before the first 331, while
    // `entity` is still 0, and the exchange makes each 331 count for one 5 only.
    if (pair.code == 5 && entity != 0) order[std::exchange(entity, 0)] = handleIn(pair.value);
  }
}

/// Things that entities have are told elsewhere, and belong to them by way of dictionaries.
std::string_view ownerOf(const Entity& object) {
  // The last 330 counts, since those of reactors may stand before the one of the owner.
  const auto last = std::ranges::find(object.pairs.rbegin(), object.pairs.rend(), 330, &Pair::code);
  return last == object.pairs.rend() ? std::string_view() : last->value;
}

void sortBy(const Order& order, std::vector<Entity>& entities) {
  std::vector<std::pair<std::uint64_t, std::size_t>> places;
  bool isTold = false;
  for (std::size_t i = 0; i < entities.size(); ++i) {
    const std::string_view type = entities[i].type;
    const bool belongsToFormer = type == "VERTEX" || type == "SEQEND" || type == "ATTRIB";
    std::uint64_t place = handleIn(entities[i].text(5));
    if (const auto told = order.find(place); told != order.end()) {
      place = told->second;
      isTold = true;
    }
    places.emplace_back(belongsToFormer && i > 0 ? places.back().first : place, i);
  }
  // Without an order for any of these, that of the file stays, even where handles do not ascend in
  // it.
  if (!isTold) return;
  // The index is the second key, so that entities with the same place keep their order.
  std::ranges::sort(places);
  std::vector<Entity> sorted;
  for (const auto& [place, i] : places) sorted.push_back(std::move(entities[i]));
  entities = std::move(sorted);
}

}  // namespace

double Pair::number() const {
  std::string_view text = value;
  while (!text.empty() && (text.front() == ' ' || text.front() == '+')) text.remove_prefix(1);
  // `from_chars` leaves this as it is when it reads no number or one out of range, so a stored
  // number survives the empty text, and "1e400" gives 0.
  double number = stored.value_or(0);
  std::from_chars(text.data(), text.data() + text.size(), number);
  return std::isfinite(number) ? std::clamp(number, -1e15, 1e15) : 0;
}

int Pair::whole() const {
  // The narrower range fits an int, so the cast is defined; it cuts towards 0.
  return static_cast<int>(std::clamp(number(), -2e9, 2e9));
}

// The first pair of the code counts. `usual` is for a missing pair only: one that cannot be read
// gives 0.
double Entity::number(int code, double usual) const {
  const auto pair = std::ranges::find(pairs, code, &Pair::code);
  return pair == pairs.end() ? usual : pair->number();
}

int Entity::whole(int code, int usual) const {
  const auto pair = std::ranges::find(pairs, code, &Pair::code);
  return pair == pairs.end() ? usual : pair->whole();
}

std::string_view Entity::text(int code) const {
  const auto pair = std::ranges::find(pairs, code, &Pair::code);
  return pair == pairs.end() ? std::string_view() : pair->value;
}

bool Entity::has(int code) const {
  return std::ranges::find(pairs, code, &Pair::code) != pairs.end();
}

std::vector<double> Entity::numbers(int code) const {
  std::vector<double> numbers;
  for (const Pair& pair : pairs) {
    if (pair.code == code) numbers.push_back(pair.number());
  }
  return numbers;
}

// Each x begins a point and a y belongs to the latest: 10, 20, 10 with the values 1, 2, 3 give (1,
// 2) and (3, 0). A y before any x is dropped.
std::vector<RealPoint> Entity::points(int code) const {
  std::vector<RealPoint> points;
  for (const Pair& pair : pairs) {
    if (pair.code == code) points.push_back({pair.number(), 0});
    if (pair.code == code + 10 && !points.empty()) points.back().y = pair.number();
  }
  return points;
}

bool NameOrder::operator()(std::string_view a, std::string_view b) const {
  // Only the letters A to Z are folded; other bytes are compared as they are.
  const auto small = [](char c) { return c >= 'A' && c <= 'Z' ? char(c | 32) : c; };
  return std::ranges::lexicographical_compare(a, b, {}, small, small);
}

const Entity& entryOf(const Table<Entity>& table, std::string_view name) {
  // Static, so that the reference stays valid and callers can ask it for their usual values
  // without a check.
  static const Entity none;
  const auto entry = table.find(name);
  return entry == table.end() ? none : entry->second;
}

File File::read(std::string_view bytes) {
  File file;
  Pairs pairs(bytes);
  std::string_view section;
  bool isSectionNamed = true;
  bool isEmbedded = false;
  Block* block = nullptr;
  Entity entity;
  Order order;
  Table<std::string_view> owners;
  std::vector<Entity> clips;

  const auto finish = [&] {
    // A view into the file's bytes, not into the entity, so it stays valid when the entity is
    // moved away.
    const std::string_view name = entity.text(2);
    if (entity.type.empty()) return;
    if (section == "HEADER") {
      // `emplace` keeps the first of several with the same name, here and in the tables.
      file.variables.emplace(entity.type, entity);
    } else if (section == "TABLES") {
      if (entity.type == "LAYER") file.layers.emplace(name, entity);
      if (entity.type == "LTYPE") file.lineTypes.emplace(name, entity);
      if (entity.type == "STYLE") file.textStyles.emplace(name, entity);
      if (entity.type == "DIMSTYLE") file.dimensionStyles.emplace(name, entity);
    } else if (section == "BLOCKS") {
      if (entity.type == "BLOCK") {
        // Later insertions into a map do not move its values, so the pointer holds until ENDBLK. A
        // second block of the same name adds its entities to the first.
        block = &file.blocks[name];
        block->base = entity.point(10);
        block->baseHeight = entity.number(30);
        block->isLinked = entity.whole(70) & 4;
        block->handle = entity.text(330);
      } else if (entity.type == "ENDBLK") {
        block = nullptr;
      } else if (block) {
        // What every insert says stands in the block alone.
        constexpr int isConstant = 2;
        if (entity.type == "ATTDEF" && (entity.whole(70) & isConstant)) entity.type = "ATTRIB";
        block->entities.push_back(std::move(entity));
      }
    } else if (section == "ENTITIES") {
      file.entities.push_back(std::move(entity));
    } else if (section == "OBJECTS" && entity.type == "SORTENTSTABLE") {
      addOrder(entity, order);
    } else if (section == "OBJECTS" && entity.type == "DICTIONARY") {
      owners.emplace(entity.text(5), ownerOf(entity));
    } else if (section == "OBJECTS" && entity.type == "SPATIAL_FILTER") {
      clips.push_back(std::move(entity));
    }
    entity = {};
  };

  for (Pair pair; pairs.next(pair);) {
    const auto& [code, value, stored] = pair;
    if (code == 0) {
      // Must come before the section changes, as the last entity still belongs to the section that
      // ENDSEC closes.
      finish();
      entity = {};
      isEmbedded = false;
      if (value == "SECTION") {
        isSectionNamed = false;
      } else if (value == "ENDSEC") {
        file.isWhole = file.isWhole || section == "ENTITIES";
        section = {};
      } else {
        entity.type = value;
      }
    } else if (!isSectionNamed && code == 2) {
      section = value;
      isSectionNamed = true;
    } else if (section == "HEADER" && code == 9) {
      // Variables begin with code 9 instead of 0. The name becomes the type, and the pairs after
      // it hold the value.
      finish();
      entity = {value, {}};
    } else if (code == 101) {
      // Lasts until the next code 0.
      isEmbedded = true;
    } else {
      entity.pairs.push_back(pair);
      constexpr int firstOfPrograms = 1000;
      // Code 10 becomes 10010, so that asking the entity for its own point does not find that of
      // the inner object. Codes from 1000 on are extended data and keep their number.
      if (isEmbedded && code < firstOfPrograms) entity.pairs.back().code += embedded;
    }
  }
  // No code 0 follows the last entity of a file that is cut off.
  finish();
  for (Entity& clip : clips) {
    // The filter belongs to a dictionary, this to another one, and that to the insert, hence two
    // lookups after the first owner. They wait until here because a dictionary may stand behind
    // the filter. A missing link gives an empty handle.
    const std::string_view insert = owners[owners[ownerOf(clip)]];
    file.clips.emplace(insert, std::move(clip));
  }
  if (order.empty()) return file;
  sortBy(order, file.entities);
  for (auto& [name, each] : file.blocks) sortBy(order, each.entities);
  return file;
}

}  // namespace foreign::dxf
