#include "module/merge/MergedDrawing.h"

#include <unordered_map>

#include "application/text/TextPreferences.h"
#include "document/FittingFrames.h"
#include "document/Reach.h"
#include "document/TextFields.h"
#include "document/TextFrames.h"

namespace merge {

namespace {

using document::Node;
using document::NodeId;

class MergedDrawing {
 public:
  MergedDrawing(const document::Drawing& drawing, const CMergeData& data) : drawing_(drawing) {
    for (std::size_t i = 0; i < data.fields().size(); ++i)
      places_.emplace(data.fields()[i].name, i);
    for (std::size_t i = 0; i < data.records().size(); ++i) {
      if (!data.records()[i].isPrinted) continue;
      records_.push_back(data.records()[i].values);
      numbers_.push_back(i + 1);
    }
    // An empty value keeps the place of its line.
    for (auto& values : records_) std::ranges::replace(values, std::string(), " ");
    for (const NodeId root : {document::pagesRoot, document::masterRoot})
      collect(*drawing_.version.find(root));
  }

  std::size_t count() const { return records_.size(); }
  /// As the records stand in the data.
  const std::vector<std::size_t>& numbers() const { return numbers_; }

  filters::Outgoing with(std::size_t record) const {
    const std::vector<std::string>& values = records_[record];
    filters::Drawing merged{.content = drawing_};
    document::Draft draft(drawing_.version, merged.content.lastId);
    for (const NodeId text : texts_) {
      const auto value = [&](std::string_view name) {
        const auto place = places_.find(std::string(name));
        return place == places_.end() ? nullptr : &values[place->second];
      };
      auto story = withFields(*draft.find(text)->details->story, value);
      if (!story) continue;
      setStory(draft, text, std::move(story));
      const NodeId last = framesOf(draft.version(), *draft.find(text)).back();
      if (growsFrames_ && isFree(draft.version(), *draft.find(last), document::toChange))
        fitFrameToText(draft, last);
    }
    // What a value pushes out of the drawing's range is not on the page either.
    (void)draft.settle();
    merged.content.version = draft.version();
    return merged;
  }

 private:
  void collect(const Node& node) {
    if (document::isText(node) && node.details->frame == 0 && !node.flags.isLockedItself) {
      const auto isKnown = [&](std::string_view name) {
        static const std::string any;
        return places_.contains(std::string(name)) ? &any : nullptr;
      };
      if (withFields(*node.details->story, isKnown)) texts_.push_back(node.id);
    }
    drawing_.version.forEachChild(node, [this](const Node& child) { collect(child); });
  }

  document::Drawing drawing_;
  /// Of two fields with one name the first one counts.
  std::unordered_map<std::string, std::size_t> places_;
  std::vector<std::vector<std::string>> records_;
  std::vector<std::size_t> numbers_;
  std::vector<NodeId> texts_;
  /// The copies are made by other threads than that of the preferences.
  const bool growsFrames_ = textPreferences().GetExpandShrinkTxtFrame();
};

}  // namespace

print::Records recordsFor(const document::Drawing& drawing, const CMergeData& data) {
  const auto merged = std::make_shared<const MergedDrawing>(drawing, data);
  return {merged->count(),
          [merged](const filters::Outgoing&, std::size_t record) { return merged->with(record); },
          merged->numbers()};
}

}  // namespace merge
