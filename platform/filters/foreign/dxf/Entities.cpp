#include "filters/foreign/dxf/Entities.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace foreign::dxf {

namespace {

class Lines {
 public:
  explicit Lines(std::string_view rest) : rest_(rest) {}

  bool next(std::string_view& line) {
    if (rest_.empty()) return false;
    const std::size_t end = std::min(rest_.find('\n'), rest_.size());
    line = rest_.substr(0, end);
    rest_.remove_prefix(std::min(end + 1, rest_.size()));
    if (line.ends_with('\r')) line.remove_suffix(1);
    return true;
  }

 private:
  std::string_view rest_;
};

}  // namespace

double Pair::number() const {
  std::string_view text = value;
  while (!text.empty() && (text.front() == ' ' || text.front() == '+')) text.remove_prefix(1);
  double number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return std::isfinite(number) ? std::clamp(number, -1e15, 1e15) : 0;
}

int Pair::whole() const {
  return static_cast<int>(std::clamp(number(), -2e9, 2e9));
}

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

File File::read(std::string_view bytes) {
  File file;
  Lines lines(bytes);
  std::string_view section;
  bool isSectionNamed = true;
  Block* block = nullptr;
  Entity entity;

  const auto finish = [&] {
    const std::string_view name = entity.text(2);
    if (entity.type.empty()) return;
    if (section == "TABLES") {
      if (entity.type == "LAYER") file.layers.emplace(name, std::move(entity));
      if (entity.type == "LTYPE") file.lineTypes.emplace(name, std::move(entity));
      if (entity.type == "STYLE") file.textStyles.emplace(name, std::move(entity));
    } else if (section == "BLOCKS") {
      if (entity.type == "BLOCK") {
        block = &file.blocks[name];
        block->x = entity.number(10);
        block->y = entity.number(20);
      } else if (entity.type == "ENDBLK") {
        block = nullptr;
      } else if (block) {
        block->entities.push_back(std::move(entity));
      }
    } else if (section == "ENTITIES") {
      file.entities.push_back(std::move(entity));
    }
    entity = {};
  };

  std::string_view codeLine, value;
  while (lines.next(codeLine) && lines.next(value)) {
    while (codeLine.starts_with(' ')) codeLine.remove_prefix(1);
    int code = -1;
    std::from_chars(codeLine.data(), codeLine.data() + codeLine.size(), code);
    if (code == 0) {
      finish();
      entity = {};
      if (value == "SECTION") {
        isSectionNamed = false;
      } else if (value == "ENDSEC") {
        section = {};
      } else {
        entity.type = value;
      }
    } else if (!isSectionNamed && code == 2) {
      section = value;
      isSectionNamed = true;
    } else if (section == "HEADER" && code == 9) {
      if (entity.type.starts_with('$')) file.variables.emplace(entity.type, std::move(entity));
      entity = {};
      entity.type = value;
    } else {
      entity.pairs.push_back({code, value});
    }
    if (section == "HEADER" && code == 0 && entity.type.starts_with('$')) {
      file.variables.emplace(entity.type, std::move(entity));
    }
  }
  finish();
  return file;
}

}  // namespace foreign::dxf
