// Shapes that go along with others: a dimension with what it measures, the ends of a blend with its
// path. A macro that moves all shapes one by one comes to them, too, and means each once.
#pragma once

#include <unordered_map>
#include <vector>

#include "document/Version.h"

class GoneAlong {
 public:
  /// How far a shape has to go that a macro moves by itself.
  Point wayOf(document::NodeId shape, Point wanted);
  /// How far one has to go back that has gone along, since the macro had moved it there before.
  Point wayBack(document::NodeId shape, Point gone);

 private:
  /// How far it has been moved by itself, and how far with others, since both were the same.
  struct Ways {
    Point alone, along;
  };
  std::unordered_map<document::NodeId, Ways> ways_;
};

/// Those that have gone the same way with a shape.
std::vector<document::NodeId> goneWith(const document::Version& before,
                                       const document::Version& now, document::NodeId shape,
                                       Point way);
