// Keeps what is drawn, so that it can be drawn again: on each of several plates, or in several
// places. What it keeps is shared with whoever drew it, and so costs little.
#pragma once

#include <utility>
#include <variant>
#include <vector>

#include "filters/foreign/Port.h"

namespace foreign {

/// One page.
class Recording : public Port {
 public:
  explicit Recording(Page page) : page_(std::move(page)) {}

  void beginGroup(const Group& group) override { steps_.emplace_back(group); }
  void endGroup() override { steps_.emplace_back(End()); }
  void link(const Rect& room, const std::string& address) override {
    steps_.emplace_back(Link{room, address});
  }
  void place(const Rect& room, const std::string& bookmark) override {
    steps_.emplace_back(Target{room, bookmark});
  }
  void shape(const Shape& shape) override { steps_.emplace_back(shape); }
  void picture(const Picture& picture) override { steps_.emplace_back(picture); }
  void text(const Text& text) override { steps_.emplace_back(text); }

  const Page& page() const { return page_; }
  /// All that lies on the page; who wants a page around it begins and ends it.
  void play(Port& to) const;

 private:
  struct End {};
  struct Link {
    Rect room;
    std::string address;
  };
  struct Target {
    Rect room;
    std::string bookmark;
  };

  Page page_;
  std::vector<std::variant<Shape, Text, Picture, Group, End, Link, Target>> steps_;
};

/// Passes on what it is told. For ports that change some of it.
class Passing : public Port {
 public:
  explicit Passing(Port& to) : to_(to) {}

  void beginPage(const Page& page) override { to_.beginPage(page); }
  void endPage() override { to_.endPage(); }
  void beginLayer(const Layer& layer) override { to_.beginLayer(layer); }
  void endLayer() override { to_.endLayer(); }
  void beginGroup(const Group& group) override { to_.beginGroup(group); }
  void endGroup() override { to_.endGroup(); }
  void link(const Rect& room, const std::string& address) override { to_.link(room, address); }
  void place(const Rect& room, const std::string& bookmark) override { to_.place(room, bookmark); }
  void shape(const Shape& shape) override { to_.shape(shape); }
  void picture(const Picture& picture) override { to_.picture(picture); }
  void text(const Text& text) override { to_.text(text); }

 protected:
  Port& to_;
};

/// All pages that are drawn.
class RecordedPages : public Port {
 public:
  void beginPage(const Page& page) override { pages.emplace_back(page); }
  void beginGroup(const Group& group) override { pages.back().beginGroup(group); }
  void endGroup() override { pages.back().endGroup(); }
  void link(const Rect& room, const std::string& address) override {
    pages.back().link(room, address);
  }
  void place(const Rect& room, const std::string& bookmark) override {
    pages.back().place(room, bookmark);
  }
  void shape(const Shape& shape) override { pages.back().shape(shape); }
  void picture(const Picture& picture) override { pages.back().picture(picture); }
  void text(const Text& text) override { pages.back().text(text); }

  std::vector<Recording> pages;
};

}  // namespace foreign
