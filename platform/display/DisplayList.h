// A drawing recorded as the operations that draw it, to be played into any port later.
#pragma once

#include <variant>
#include <vector>

#include "display/Port.h"

namespace display {

// Beginnings and ends are not matched here: a port gets them nested just as they were recorded.
// Copies of a list share the nodes, which are const.
class DisplayList : public Port {
 public:
  void beginPage(const document::Node& page) override;
  void endPage() override { operations_.emplace_back(End::page); }
  void beginLayer(const document::Node& layer) override;
  void endLayer() override { operations_.emplace_back(End::layer); }
  void beginObject(const document::Node& object) override;
  void endObject() override { operations_.emplace_back(End::object); }
  void beginGroup(const DrawnGroup& group) override { operations_.emplace_back(group); }
  void endGroup() override { operations_.emplace_back(End::group); }
  void path(const DrawnPath& path) override { operations_.emplace_back(path); }
  void image(const DrawnImage& image) override { operations_.emplace_back(image); }
  void text(const DrawnText& text) override;
  void lens(const DrawnLens& lens) override { operations_.emplace_back(lens); }

  bool isEmpty() const { return operations_.empty(); }
  void play(Port& port) const;

 private:
  // Alone in the list it stands for an end; within a Begin it says what begins.
  enum class End { page, layer, object, group };
  /// A node is kept as it was.
  struct Begin {
    End what;
    std::shared_ptr<const document::Node> node;
  };
  struct Text {
    DrawnText text;
    // play() hands these out in place of text.glyphs, so the caller's glyphs need not outlast the
    // recording.
    std::vector<text::PlacedGlyph> glyphs;
  };

  // A DrawnGroup is itself the beginning of its group, and End::group closes it.
  std::vector<std::variant<End, Begin, DrawnGroup, DrawnPath, DrawnImage, Text, DrawnLens>>
      operations_;
};

}  // namespace display
