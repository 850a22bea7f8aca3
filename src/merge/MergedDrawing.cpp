#include "module/merge/MergedDrawing.h"

#include <mutex>
#include <unordered_map>

#include "application/text/TextPreferences.h"
#include "document/FittingFrames.h"
#include "document/Reach.h"
#include "document/TextFields.h"
#include "document/TextFrames.h"
#include "document/WrittenFigures.h"

namespace merge {

namespace {

using document::Node;
using document::NodeId;

class MergedDrawing {
 public:
  explicit MergedDrawing(const CMergeData& data) {
    for (std::size_t i = 0; i < data.fields().size(); ++i)
      places_.emplace(data.fields()[i].name, i);
    for (std::size_t i = 0; i < data.records().size(); ++i) {
      if (!data.records()[i].isPrinted) continue;
      records_.push_back(data.records()[i].values);
      numbers_.push_back(i + 1);
    }
    // An empty value keeps the place of its line.
    for (auto& values : records_) std::ranges::replace(values, std::string(), " ");
  }

  std::size_t count() const { return records_.size(); }
  /// As the records stand in the data.
  const std::vector<std::size_t>& numbers() const { return numbers_; }

  filters::Outgoing with(const filters::Outgoing& whole, std::size_t record) {
    const std::shared_ptr<const Found> found = findIn(whole.with({}).kept().drawing().content);
    const std::vector<std::string>& values = records_[record];
    filters::Drawing merged{.content = found->drawing};
    document::Draft draft(found->drawing.version, merged.content.lastId);
    for (const NodeId text : found->texts) {
      const auto value = [&](std::string_view name) {
        const auto place = places_.find(std::string(name));
        return place == places_.end() ? nullptr : &values[place->second];
      };
      auto story = withFields(*draft.find(text)->details->story, value);
      if (!story) continue;
      rewrite(draft, text, std::move(story));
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
  /// The texts of a drawing that have fields.
  struct Found {
    document::Drawing drawing;
    std::vector<NodeId> texts = {};
  };

  /// All copies come from one drawing, but macros may change that after the preview.
  std::shared_ptr<const Found> findIn(const document::Drawing& drawing) {
    const std::lock_guard lock(mutex_);
    if (!found_ || !found_->drawing.version.isSameAs(drawing.version)) {
      Found found{drawing};
      for (const NodeId root : {document::pagesRoot, document::masterRoot})
        collect(drawing.version, *drawing.version.find(root), found.texts);
      found_ = std::make_shared<const Found>(std::move(found));
    }
    return found_;
  }
  void collect(const document::Version& version, const Node& node,
               std::vector<NodeId>& texts) const {
    if (document::isText(node) && node.details->frame == 0 && !node.flags.isLockedItself) {
      const auto isKnown = [&](std::string_view name) {
        static const std::string any;
        return places_.contains(std::string(name)) ? &any : nullptr;
      };
      if (withFields(*node.details->story, isKnown)) texts.push_back(node.id);
    }
    version.forEachChild(node, [&](const Node& child) { collect(version, child, texts); });
  }

  /// Of two fields with one name the first one counts.
  std::unordered_map<std::string, std::size_t> places_;
  std::vector<std::vector<std::string>> records_;
  std::vector<std::size_t> numbers_;
  /// The copies are made by other threads than that of the preferences.
  const bool growsFrames_ = textPreferences().GetExpandShrinkTxtFrame();
  std::mutex mutex_;
  std::shared_ptr<const Found> found_;
};

}  // namespace

print::Records recordsFor(const CMergeData& data) {
  const auto merged = std::make_shared<MergedDrawing>(data);
  return {merged->count(),
          [merged](const filters::Outgoing& whole, std::size_t record) {
            return merged->with(whole, record);
          },
          merged->numbers()};
}

}  // namespace merge
