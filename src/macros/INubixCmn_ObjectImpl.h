// Keeps what plug-ins share, for the object of the program or of a drawing.
#pragma once

#include <list>
#include <memory>
#include <optional>

#include "com/Events.h"
#include "com/plugins/INubixCmn_Object.h"

class INubixCmn_ObjectImpl final : public Implements<INubixCmn_Object> {
 public:
  /// The events are those that macros hear too. end() is called before the list goes.
  explicit INubixCmn_ObjectImpl(com::WEventSinkList& events) : events_(&events) {}
  /// Values that are made anew whenever somebody looks for them.
  using Maker = std::function<std::optional<VARIANT>(const GUID& id)>;
  void makeValuesBy(Maker maker) { maker_ = std::move(maker); }
  void end();

  HRESULT Advise(INubixCmn_Sink* sink, std::int32_t event) override;
  HRESULT Unadvise(INubixCmn_Sink* sink, std::int32_t event) override;
  HRESULT HasProperty(const GUID& id) override;
  HRESULT FindFirst(const GUID& id, Cursor** cursor) override;
  HRESULT FindNext(Cursor* cursor) override;
  HRESULT GetValue(Cursor* cursor, VARIANT* value) override;
  HRESULT SetValue(Cursor* cursor, const VARIANT& value) override;
  HRESULT Remove(Cursor* cursor) override;
  HRESULT ReleaseCursor(Cursor* cursor) override;
  HRESULT Add(const GUID& id, const VARIANT& value) override;

 private:
  class Ear;
  struct Entry;
  using Entries = std::list<std::shared_ptr<Entry>>;

  /// In the order in which they came.
  Entries::iterator next(const GUID& id, Entries::iterator from);
  Entries::iterator placeOf(const Cursor* cursor);
  /// The first one, after it was made if it is such a value.
  Entries::iterator find(const GUID& id);

  com::WEventSinkList* events_;
  std::vector<std::shared_ptr<Ear>> ears_;
  Entries entries_;
  Maker maker_;
};
