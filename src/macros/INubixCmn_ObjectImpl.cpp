/*
 * Keeps a list of values under GUIDs, in which one GUID may stand several times, and passes events
 * of the program on to sinks. Lookups by GUID go through find(), which first lets maker_ make the
 * value anew. A cursor shares ownership of its entry with the list, so it stays readable after
 * somebody removed that entry. FindFirst() allocates each cursor and ReleaseCursor() deletes it.
 */
#include "module/macros/INubixCmn_ObjectImpl.h"

#include <algorithm>

class INubixCmn_ObjectImpl::Ear : public com::Sink {
 public:
  Ear(INubixCmn_Sink& sink, std::int32_t event) : sink(&sink), event(event) {}
  bool handles(int told) const override { return told == event; }
  void hear(int told, std::span<VARIANT> arguments) override {
    sink->OnEvent(told, arguments.data(), arguments.size());
  }

  const ComPtr<INubixCmn_Sink> sink;
  const std::int32_t event;
};

struct INubixCmn_ObjectImpl::Entry {
  GUID id;
  VARIANT value;
};

/// It holds the value, which may be removed by others meanwhile.
class INubixCmn_Object::Cursor {
 public:
  std::shared_ptr<void> entry;
};

// The ears leave the event list before it is forgotten. From then on Advise() answers
// E_UNEXPECTED, while stored values can still be found but are no longer made anew.
void INubixCmn_ObjectImpl::end() {
  for (const auto& ear : ears_) events_->unadvise(*ear);
  ears_.clear();
  events_ = nullptr;
  maker_ = {};
}

HRESULT INubixCmn_ObjectImpl::Advise(INubixCmn_Sink* sink, std::int32_t event) {
  if (!sink) return E_POINTER;
  if (!events_) return E_UNEXPECTED;
  ears_.push_back(std::make_shared<Ear>(*sink, event));
  events_->advise(ears_.back());
  return S_OK;
}

HRESULT INubixCmn_ObjectImpl::Unadvise(INubixCmn_Sink* sink, std::int32_t event) {
  if (!sink) return E_POINTER;
  // The next one of its events, where it does not hear this one.
  auto found = ears_.end();
  for (auto ear = ears_.begin(); ear != ears_.end(); ++ear) {
    if ((*ear)->sink.get() != sink || (*ear)->event < event) continue;
    // Picks the smallest event that is not below the given one. A sink that hears 3 and 7 loses 7
    // on Unadvise(5) and gets E_FAIL on Unadvise(8).
    if (found == ears_.end() || (*ear)->event < (*found)->event) found = ear;
  }
  if (found == ears_.end()) return E_FAIL;
  events_->unadvise(**found);
  ears_.erase(found);
  return S_OK;
}

INubixCmn_ObjectImpl::Entries::iterator INubixCmn_ObjectImpl::next(const GUID& id,
                                                                   Entries::iterator from) {
  return std::find_if(from, entries_.end(), [&](const auto& entry) { return entry->id == id; });
}

// Compares the entries themselves, not their GUIDs, so that duplicates are told apart. Gives the
// end once the entry has left the list.
INubixCmn_ObjectImpl::Entries::iterator INubixCmn_ObjectImpl::placeOf(const Cursor* cursor) {
  return std::ranges::find_if(entries_, [&](const auto& entry) { return entry == cursor->entry; });
}

INubixCmn_ObjectImpl::Entries::iterator INubixCmn_ObjectImpl::find(const GUID& id) {
  if (auto made = maker_ ? maker_(id) : std::nullopt) {
    // All former values of this GUID go first, otherwise each lookup would leave one more
    // duplicate. Cursors on them keep the old value but have lost their place in the list.
    std::erase_if(entries_, [&id](const auto& entry) { return entry->id == id; });
    Add(id, *made);
  }
  return next(id, entries_.begin());
}

HRESULT INubixCmn_ObjectImpl::HasProperty(const GUID& id) {
  return find(id) == entries_.end() ? S_FALSE : S_OK;
}

HRESULT INubixCmn_ObjectImpl::FindFirst(const GUID& id, Cursor** cursor) {
  if (!cursor) return E_POINTER;
  *cursor = nullptr;
  const auto found = find(id);
  if (found == entries_.end()) return E_FAIL;
  *cursor = new Cursor{*found};
  return S_OK;
}

HRESULT INubixCmn_ObjectImpl::FindNext(Cursor* cursor) {
  if (!cursor) return E_POINTER;
  const auto now = placeOf(cursor);
  if (now == entries_.end()) return S_FALSE;
  const auto found = next((*now)->id, std::next(now));
  if (found == entries_.end()) return S_FALSE;
  // Moves only on success: after S_FALSE the cursor still holds its former entry.
  cursor->entry = *found;
  return S_OK;
}

HRESULT INubixCmn_ObjectImpl::GetValue(Cursor* cursor, VARIANT* value) {
  if (!cursor || !value) return E_POINTER;
  *value = static_cast<const Entry*>(cursor->entry.get())->value;
  return S_OK;
}

HRESULT INubixCmn_ObjectImpl::SetValue(Cursor* cursor, const VARIANT& value) {
  if (!cursor) return E_POINTER;
  static_cast<Entry*>(cursor->entry.get())->value = value;
  return S_OK;
}

// Takes the entry from the list only. The cursor still holds the value and must still be released;
// a second Remove() with it gives E_FAIL.
HRESULT INubixCmn_ObjectImpl::Remove(Cursor* cursor) {
  if (!cursor) return E_POINTER;
  const auto now = placeOf(cursor);
  if (now == entries_.end()) return E_FAIL;
  entries_.erase(now);
  return S_OK;
}

HRESULT INubixCmn_ObjectImpl::ReleaseCursor(Cursor* cursor) {
  delete cursor;
  return S_OK;
}

HRESULT INubixCmn_ObjectImpl::Add(const GUID& id, const VARIANT& value) {
  entries_.push_back(std::make_shared<Entry>(Entry{id, value}));
  return S_OK;
}
