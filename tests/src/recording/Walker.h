// Does things in a random order while they are recorded.
#pragma once

#include <random>

#include "document/PageTree.h"
#include "harness/Seeds.h"
#include "src/recording/Recording.h"

class Walker : public Recording, public testing::WithParamInterface<int> {
 protected:
  /// The actions are numbered from 0. Those that are not possible just now fail.
  virtual Result act(int what) = 0;
  /// Records so many of them, and lets the macro do them again in the drawing as it was. It
  /// `mayLack` what it says that it lacks.
  void walk(int actions, int steps, bool mayLack = false, double tolerance = 1000);

  using Random = std::mt19937;
  Random random{unsigned(GetParam())};

  int any(int least, int most) { return least + int(random() % unsigned(most - least + 1)); }
  Point anyPlace() {
    const int x = any(-80, 80);
    return {x * mm, any(-80, 80) * mm};
  }
  colour::Colour anyColour() {
    const int red = any(0, 255), green = any(0, 255);
    return any(0, 1) ? colour::Colour::rgb(red, green, any(0, 255))
                     : colour::Colour::cmyk(red % 101, green % 101, 0, any(0, 100));
  }
  std::vector<const document::Node*> there() { return document::editableObjects(version()); }
  WNodeHandle anyLayer() { return anyLayer(version().data().activePage); }
  WNodeHandle anyLayer(document::NodeId page) {
    document::Nodes layers;
    version().forEachChild(*version().find(page), [&](const document::Node& layer) {
      if (document::isOrdinaryLayer(layer)) layers.push_back(drawing().handle(layer));
    });
    return layers[random() % layers.size()];
  }
  WNodeHandle anyObject() {
    const auto objects = there();
    return drawing().handle(*objects[random() % objects.size()]);
  }

  Result create();
};
