// A DXF file as the entities that stand in it. Everything is a pair of lines: a code, and its
// value.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace foreign::dxf {

struct Pair {
  int code = 0;
  std::string_view value;

  double number() const;
  int whole() const;
};

struct Entity {
  std::string_view type;
  std::vector<Pair> pairs;

  double number(int code, double usual = 0) const;
  int whole(int code, int usual = 0) const;
  std::string_view text(int code) const;
  bool has(int code) const;
};

struct Block {
  double x = 0;
  double y = 0;
  std::vector<Entity> entities;
};

struct File {
  /// By their names, such as "$INSUNITS".
  std::map<std::string_view, Entity> variables;
  std::map<std::string_view, Entity> layers;
  std::map<std::string_view, Entity> lineTypes;
  std::map<std::string_view, Entity> textStyles;
  std::map<std::string_view, Block> blocks;
  std::vector<Entity> entities;

  /// The bytes must outlive it.
  static File read(std::string_view bytes);
};

}  // namespace foreign::dxf
