// A DXF file as the entities that stand in it. Everything is a pair of lines: a code, and its
// value.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Geometry.h"

namespace foreign::dxf {

struct Pair {
  int code = 0;
  std::string_view value;
  /// Of files that are no text: the number that the value is.
  std::optional<double> stored = {};

  double number() const;
  int whole() const;
};

/// Added to the codes of an object that stands within an entity and has codes of its own.
constexpr int embedded = 10'000;

struct Entity {
  std::string_view type;
  std::vector<Pair> pairs;

  double number(int code, double usual = 0) const;
  int whole(int code, int usual = 0) const;
  std::string_view text(int code) const;
  bool has(int code) const;
  /// The codes of x and y are ten apart.
  RealPoint point(int code) const { return {number(code), number(code + 10)}; }
  std::vector<double> numbers(int code) const;
  std::vector<RealPoint> points(int code) const;
};

struct Block {
  RealPoint base;
  double baseHeight = 0;
  /// To a drawing of its own, which other files seldom hold.
  bool isLinked = false;
  /// By which notes tell it.
  std::string_view handle;
  std::vector<Entity> entities;
};

/// Capitals make no difference in names.
struct NameOrder {
  bool operator()(std::string_view a, std::string_view b) const;
};
template <class Value>
using Table = std::map<std::string_view, Value, NameOrder>;

struct File {
  /// By their names, such as "$INSUNITS".
  Table<Entity> variables;
  Table<Entity> layers;
  Table<Entity> lineTypes;
  Table<Entity> textStyles;
  Table<Entity> dimensionStyles;
  Table<Block> blocks;
  std::vector<Entity> entities;
  /// What cuts inserted blocks out, by the handles of the inserts.
  Table<Entity> clips;

  /// False for a file that ends before its entities do.
  bool isWhole = false;

  /// The bytes must outlive it.
  static File read(std::string_view bytes);
};

/// One without pairs when the table has no such name.
const Entity& entryOf(const Table<Entity>& table, std::string_view name);

constexpr std::string_view binaryStart{"AutoCAD Binary DXF\r\n\x1A\0", 22};

}  // namespace foreign::dxf
