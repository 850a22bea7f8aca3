// Spreads the error that is made where a colour is rounded over the pixels around it.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "raster/Convert.h"

namespace raster {

/// Works through an image row by row, from the top. Samples count from 0 to 255.
template <std::size_t channels>
class Diffusion {
 public:
  using Sample = std::array<float, channels>;

  Diffusion(Dither method, int strength, int width);

  /// `read(x)` gives the colour that a pixel should have, `round(x, wanted)` chooses one for it,
  /// writes it down and answers what was chosen.
  template <class Read, class Round>
  void row(Read read, Round round) {
    // Every other row runs backwards, so that no pattern drifts to one side.
    const int step = forwards_ ? 1 : -1;
    for (int i = 0, x = forwards_ ? 0 : width_ - 1; i < width_; ++i, x += step) {
      Sample wanted = read(x);
      const Sample& error = at(0, x);
      for (std::size_t c = 0; c < channels; ++c) {
        wanted[c] = std::min(255.f, std::max(0.f, wanted[c] + error[c]));
      }
      const Sample chosen = round(x, wanted);
      for (const Share& share : shares_) {
        Sample& next = at(share.down, x + share.ahead * step);
        for (std::size_t c = 0; c < channels; ++c) {
          next[c] += (wanted[c] - chosen[c]) * share.part;
        }
      }
    }
    errors_[0].assign(errors_[0].size(), Sample{});
    std::rotate(errors_.begin(), errors_.begin() + 1, errors_.end());
    forwards_ = !forwards_;
  }

 private:
  struct Share {
    int ahead;
    std::size_t down;
    float part;
  };

  Sample& at(std::size_t down, int x) { return errors_[down][static_cast<std::size_t>(x + 2)]; }

  int width_;
  bool forwards_ = true;
  std::vector<Share> shares_;
  /// This row and the two below, with room for what leaves the image at the sides.
  std::array<std::vector<Sample>, 3> errors_;
};

/// How much an ordered or scattered pattern lifts a pixel, from -0.5 to 0.5.
float liftAt(Dither method, int x, int y);

}  // namespace raster
