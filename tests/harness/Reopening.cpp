/*
 * Writes a drawing in the native format, reads it back and answers with the first difference
 * found, or with nothing. It compares with what the writer kept, not with the drawing it was
 * given, going from the number of objects to each object and last to the data of the whole
 * drawing.
 */
#include "harness/Reopening.h"

#include "filters/NativeFile.h"
#include "platform/document/Dump.h"

namespace {

/// A box that was moved with its object is rounded otherwise than one that is measured.
bool isAlike(const Rect& a, const Rect& b) {
  constexpr std::int64_t rounding = 5;
  // Widened to 64 bits first, so that edges far apart can't overflow. An edge at 100 is like one
  // at 105, but not one at 106.
  return a == b || (std::abs(std::int64_t(a.left) - b.left) <= rounding &&
                    std::abs(std::int64_t(a.top) - b.top) <= rounding &&
                    std::abs(std::int64_t(a.right) - b.right) <= rounding &&
                    std::abs(std::int64_t(a.bottom) - b.bottom) <= rounding);
}

}  // namespace

std::string Reopening::fault(const document::Drawing& drawing) {
  constexpr int stepsToNext = 10;
  // Counted before the test: calls 1 to 9 answer empty without trying, the tenth does the work.
  if (++steps_ % stepsToNext != 0) return {};
  Progress progress;
  const filters::Kept kept = filters::Outgoing(filters::Drawing{.content = drawing}).kept();
  const auto saved = toStorage(kept, progress);
  if (!saved) return "not saved: " + saved.reason();
  const auto opened = filters::fromStorage(*saved, progress);
  if (!opened) return "not opened: " + opened.reason();

  const document::Version &before = kept.drawing().content.version,
                          &after = opened->content.version;
  // With equal numbers, looking up each old object is enough: an extra new one would leave an old
  // one missing.
  if (before.nodeCount() != after.nodeCount()) return "another number of objects";
  std::string changed;
  drawing::detail::forEach(before, [&](const document::Node& node) {
    const document::Node* const read = after.find(node.id);
    if (!changed.empty()) return;
    const std::string name = std::to_string(int(node.treeNodeType)) + "/" +
                             std::to_string(int(node.pathType)) + " " + std::to_string(node.id);
    if (!read || drawing::dump(*read) != drawing::dump(node)) {
      changed = name + " is another";
    } else if (!isAlike(after.extent(*read).shape, before.extent(node).shape) ||
               !isAlike(after.extent(*read).painted, before.extent(node).painted)) {
      changed = name + " has another size";
    }
  });
  if (!changed.empty()) return changed;
  const auto told = [](const document::DocumentData& data) {
    wire::Writer out;
    write(out, 1, data);
    return out.take();
  };
  return told(after.data()) == told(before.data()) ? "" : "what is said of the whole drawing";
}
