// Finds shapes by what macros say of them, and reads the lists in which they name several.
#pragma once

#include <string>
#include <vector>

#include "com/Crossing.h"
#include "document/Reach.h"
#include "module/automation/ShapeType.h"

struct ShapeSearch {
  /// Exactly; empty for any.
  std::string name = {};
  kvtShapeType type = kvtShapeType::none;
  int staticId = 0;
  /// In groups and containers too.
  bool isRecursive = true;
  /// Only what could be selected now.
  bool isSelectable = false;

  /// Among these and what lies in them, in their order.
  std::vector<document::NodeId> among(const document::Version& version,
                                      const std::vector<document::NodeId>& nodes,
                                      bool onlyFirst = false) const;

 private:
  bool matches(const document::Version& version, const document::Node& node) const;
  /// Whether the search comes from one of the nodes to that which lies in it.
  bool leadsTo(const document::Version& version, const document::Node& node,
               const std::vector<document::NodeId>& nodes) const;
  /// Whether it is enough.
  bool look(const document::Version& version, const std::vector<document::NodeId>& nodes,
            bool onlyFirst, std::vector<document::NodeId>& found) const;
};

/// What lies right in a node, the frontmost first. With `allOfLayers` also what a layer shows on
/// every page.
std::vector<document::NodeId> childrenOf(const document::Version& version,
                                         const document::Node& holder, bool allOfLayers);

/// What the user could select on its page.
constexpr document::Bars toSelectThere =
    document::toSelect - document::Bars{document::Bar::otherPage};

/// What a macro has written behind each other, or put into arrays.
std::vector<VARIANT> flattened(const com::Rest& list);
/// From 0, of a place counted from 1, or from the end by -1. Nothing outside the list.
std::optional<std::size_t> placeIn(std::size_t count, const VARIANT& index);
