#include "document/ZAdadTransDoc.h"

#include "document/PageTree.h"
#include "document/TEXT.h"
#include "document/TextFrames.h"

using document::Draft;
using document::Version;

ZAdadTransDoc::ZAdadTransDoc()
    : key_(document::DocumentKey::create(*this)), tree_(*this), history_(*this) {
  replace(document::newDrawing());
}

ZAdadTransDoc::~ZAdadTransDoc() {
  key_.close();
}

document::Nodes ZAdadTransDoc::handles(const std::vector<document::NodeId>& ids) const {
  document::Nodes nodes;
  nodes.reserve(ids.size());
  for (const auto id : ids) nodes.push_back(handle(id));
  return nodes;
}

Result ZAdadTransDoc::edit(const std::function<Result(Draft&)>& change) {
  Draft draft(now_, lastId_);
  if (Result result = change(draft); !result) return result;
  if (Result result = draft.settle(); !result) return result;
  history_.addToStep(draft.changedBytes());
  show(draft.version());
  return {};
}

void ZAdadTransDoc::replace(const document::Drawing& drawing) {
  lastId_ = drawing.lastId;
  show(drawing.version, document::Selection());
  saved_ = drawing.version;
  history_.Init();
}

void ZAdadTransDoc::show(const Version& version, std::optional<document::Selection> selection) {
  const Version before = now_;
  now_ = version;
  key_.publish(now_);
  const bool isSelectionNew = tree_.follow(std::move(selection));
  changed.tell({before, now_});
  if (isSelectionNew) selectionChanged.tell();
}

TEXT* ZAdadTransDoc::text(document::NodeId object) {
  const document::Node* const node = version().find(object);
  if (!node || !node->details || !node->details->layout) return nullptr;
  const auto frames = framesOf(version(), *node);
  for (const document::NodeId frame : frames) {
    if (const auto found = texts_.find(frame); found != texts_.end()) return found->second.get();
  }
  auto& text = texts_[frames.front()];
  text = std::make_unique<TEXT>(handle(frames.front()));
  return text.get();
}
