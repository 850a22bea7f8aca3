#include "application/transient/CTransientObjectMgr.h"

#include <algorithm>

#include "application/WZoomManager.h"
#include "application/transient/Marks.h"

namespace Tarmis {

CTransientObjectMgr::CTransientObjectMgr(const WZoomManager& zoom,
                                         std::function<void(const std::vector<PixelRect>&)> repaint)
    : zoom_(zoom), repaint_(std::move(repaint)) {}

CTransientObjectMgr::~CTransientObjectMgr() = default;

bool CTransientObjectMgr::HasObject(const ITransientObject& object) const {
  return std::ranges::find(entries_, &object, &Entry::object) != entries_.end();
}

void CTransientObjectMgr::AddObject(ITransientObject& object) {
  if (!HasObject(object)) entries_.push_back({&object, nullptr});
}

void CTransientObjectMgr::RemoveObject(ITransientObject& object) {
  const auto found = std::ranges::find(entries_, &object, &Entry::object);
  if (found == entries_.end()) return;
  const std::unique_ptr<Marks> marks = std::move(found->marks);
  entries_.erase(found);
  if (!marks || hidden_ > 0) return;
  surface::Changes changes;
  changes.resize(zoom_.screenSize());
  marks->addTo(changes);
  repaint_(changes.take());
}

void CTransientObjectMgr::draw(Entry& entry) const {
  entry.marks = std::make_unique<Marks>(zoom_);
  entry.object->Draw(*entry.marks);
  entry.object->ResetDirtyFlag();
}

void CTransientObjectMgr::UpdateObjects() {
  if (hidden_ > 0) return;
  surface::Changes changes;
  changes.resize(zoom_.screenSize());
  for (Entry& entry : entries_) {
    if (entry.marks && !entry.object->IsDirty()) continue;
    if (Marks added(zoom_); entry.marks && entry.object->DrawAdditions(added)) {
      added.addTo(changes);
      entry.marks->append(std::move(added));
      entry.object->ResetDirtyFlag();
      continue;
    }
    if (entry.marks) entry.marks->addTo(changes);
    draw(entry);
    entry.marks->addTo(changes);
  }
  if (!changes.isEmpty()) repaint_(changes.take());
}

void CTransientObjectMgr::repaintAll() {
  surface::Changes changes;
  changes.resize(zoom_.screenSize());
  for (const Entry& entry : entries_) {
    if (entry.marks) entry.marks->addTo(changes);
  }
  if (!changes.isEmpty()) repaint_(changes.take());
}

void CTransientObjectMgr::HideObjects() {
  if (hidden_++ == 0) repaintAll();
}

void CTransientObjectMgr::ShowObjects() {
  if (hidden_ == 0 || --hidden_ > 0) return;
  repaintAll();
  UpdateObjects();
}

void CTransientObjectMgr::zoomChanged() {
  for (Entry& entry : entries_) draw(entry);
}

bool CTransientObjectMgr::touches(const PixelRect& part) const {
  return hidden_ == 0 && std::ranges::any_of(entries_, [&part](const Entry& entry) {
           return entry.marks && entry.marks->touches(part);
         });
}

void CTransientObjectMgr::paint(display::Canvas& canvas) const {
  if (hidden_ > 0) return;
  for (const Entry& entry : entries_) {
    if (entry.marks) entry.marks->paint(canvas);
  }
}

}  // namespace Tarmis
