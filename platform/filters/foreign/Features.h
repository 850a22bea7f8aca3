// What a drawing makes use of, to tell before it is written what a format cannot keep.
#pragma once

#include <bitset>

#include "filters/foreign/Port.h"

namespace foreign {

enum class Feature : std::uint8_t {
  pages,  ///< more than one
  layers,
  groups,
  inks,  ///< of their own, beside the process colours
  processColours,
  gradients,
  transparency,
  clips,
  pictures,
  fills,
  text,
  frames,          ///< of an animation
  namelessGroups,  ///< beside those of `groups`
  /// As `transparency`, for formats that show it by pictures.
  shownTransparency,
  count
};

class Features {
 public:
  Features() = default;
  Features(std::initializer_list<Feature> features) {
    for (const Feature feature : features) add(feature);
  }

  void add(Feature feature) { bits_.set(static_cast<std::size_t>(feature)); }
  bool isEmpty() const { return bits_.none(); }
  bool has(Feature feature) const { return bits_.test(static_cast<std::size_t>(feature)); }
  Features operator&(const Features& other) const {
    Features both;
    both.bits_ = bits_ & other.bits_;
    return both;
  }
  /// A sentence for each, about what becomes of it in a format that lacks it.
  std::vector<std::string> asLosses() const;

 private:
  std::bitset<static_cast<std::size_t>(Feature::count)> bits_;
};

/// Notes what is drawn.
class Survey : public Port {
 public:
  const Features& found() const { return found_; }

  void beginPage(const Page&) override {
    if (++pages_ > 1) found_.add(Feature::pages);
  }
  void beginLayer(const Layer&) override;
  void beginGroup(const Group& group) override;
  void shape(const Shape& shape) override;
  void picture(const Picture&) override;
  void text(const Text& text) override;

 private:
  void look(const Paint& fill, const Line& line);
  void look(const colour::Colour& colour);
  void object();
  void addTransparency();

  Features found_;
  int pages_ = 0;
  int layers_ = 0;
  bool isLayerUsed_ = true;
};

}  // namespace foreign
