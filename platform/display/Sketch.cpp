#include "display/Sketch.h"

namespace display {

void Sketch::draw(Canvas& canvas, std::size_t from, std::size_t to) const {
  for (std::size_t i = from; i < to; ++i) {
    const Step& step = steps[i];
    switch (step.kind) {
      case Step::Kind::fill:
        canvas.fill(step.shape, step.rule, step.paint);
        break;
      case Step::Kind::change:
        canvas.change(step.shape, step.rule, *step.paint.shader);
        break;
      case Step::Kind::beginGroup:
        canvas.beginGroup(step.box, step.seenBelow);
        break;
      case Step::Kind::endGroup:
        canvas.endGroup({.clip = step.isClipped ? &step.shape : nullptr,
                         .clipRule = step.rule,
                         .opacity = step.opacity,
                         .mask = step.paint.shader.get(),
                         .mergeMode = step.mergeMode,
                         .hidesBelow = step.hidesBelow});
        break;
    }
  }
}

std::size_t Sketch::bytes() const {
  std::size_t sum = sizeof *this;
  for (const Step& step : steps) {
    sum += sizeof step + step.shape.bytes() + (step.paint.shader ? step.paint.shader->bytes() : 0);
  }
  return sum;
}

}  // namespace display
