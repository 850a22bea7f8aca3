// Nothing that was tied to an object is lost when that gives way to another one.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "document/EffectGroups.h"

/// To be called after each step of a walk. Where the step has left something of all that it has
/// taken away, whoever followed that goes on with it; effects may have become plain objects.
inline void expectNoLooseEnds(const document::Version& before, const document::Version& after,
                              bool hasLeftSomething) {
  const auto isLoose = [](const document::Link& link) { return link.node == document::noNode; };
  for (const auto& [was, is] : diff(before, after)) {
    if (!was || is || !was->details) continue;
    for (const document::NodeId id : was->details->links.followers) {
      const document::Node* const follower = after.find(id);
      if (!follower || !follower->details) continue;
      const document::Node& effect = *before.find(id);
      if (isEffectGroup(effect)) {
        // One that only has the settings of another goes on alone.
        const bool isMadeOfIt = std::ranges::count(controlsOf(effect), was->id) > 0;
        EXPECT_TRUE(hasLeftSomething || !isMadeOfIt) << "a dead effect: " << id;
      } else if (hasLeftSomething) {
        EXPECT_TRUE(std::ranges::none_of(follower->details->links.to, isLoose)) << "loose: " << id;
      }
    }
  }
}
