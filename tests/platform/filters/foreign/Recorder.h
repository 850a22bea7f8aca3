// Keeps what a reader draws.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

class Recorder : public Port {
 public:
  void beginPage(const Page& page) override { pages.push_back(page); }
  void beginLayer(const Layer& layer) override { layers.push_back(layer); }
  void beginGroup(const Group& group) override {
    groups.push_back(group);
    ++open;
  }
  void endGroup() override { --open; }
  void link(const Rect& room, const std::string& address) override {
    links.emplace_back(room, address);
  }
  void shape(const Shape& shape) override { shapes.push_back(shape); }
  void picture(const Picture& picture) override { pictures.push_back(picture); }
  void text(const Text& text) override { texts.push_back(text); }
  void flow(const Flow& flow) override { flows.push_back(flow); }
  void lost(Loss loss) override { losses.push_back(loss); }

  std::vector<Page> pages;
  std::vector<Layer> layers;
  std::vector<Group> groups;
  std::vector<std::pair<Rect, std::string>> links;
  std::vector<Shape> shapes;
  std::vector<Picture> pictures;
  std::vector<Text> texts;
  std::vector<Flow> flows;
  std::vector<Loss> losses;
  int open = 0;
};

}  // namespace foreign
