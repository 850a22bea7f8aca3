// An effect stage on which a walk does things to any of its objects.
#pragma once

#include <random>

#include "document/operations/Objects.h"
#include "effects/blend/Blend.h"
#include "effects/contour/Contour.h"
#include "harness/Reopening.h"
#include "harness/Seeds.h"
#include "platform/effects/Stage.h"

class StageWalk : public Stage, public testing::WithParamInterface<int> {
 protected:
  void SetUp() override {
    InitializeBlendEffect();
    InitializeContourEffect();
  }

  int number(int below) { return int(random_() % unsigned(below)); }

  WNodeHandle any() {
    const document::Version& version = document.version();
    std::vector<document::NodeId> all;
    version.forEachChild(*version.find(version.data().activeLayer),
                         [&](const document::Node& node) { all.push_back(node.id); });
    return all.empty() ? create() : document.handle(all[std::size_t(number(int(all.size())))]);
  }
  virtual WNodeHandle create() = 0;

  Reopening reopening;

 private:
  std::mt19937 random_{unsigned(GetParam())};
};
