// What plug-ins share with the program and with each other, beside the members that macros see:
// values by identities that only those know who use them, and events by their numbers. The object
// of the program answers for it, and that of each drawing:
//
//   const auto shared = ComPtr<IDispatch>(&application).as<INubixCmn_Object>();
//   shared->Add(myValue, 12.5);
#pragma once

#include "com/Variant.h"

class INubixCmn_Sink : public IUnknown {
 public:
  static constexpr IID iid = "{9C0B6E52-1F5D-4B0E-8E0B-6E2A7B4C1D03}"_guid;

  virtual void OnEvent(std::int32_t event, const VARIANT* arguments, std::size_t count) = 0;

 protected:
  ~INubixCmn_Sink() = default;
};

class INubixCmn_Object : public IUnknown {
 public:
  static constexpr IID iid = "{0D7A3C11-52E4-4C7B-9B6F-2F1E5A9D8C40}"_guid;

  /// The sink is held until Unadvise() is called with the same number.
  virtual HRESULT Advise(INubixCmn_Sink* sink, std::int32_t event) = 0;
  virtual HRESULT Unadvise(INubixCmn_Sink* sink, std::int32_t event) = 0;

  /// One value of the store; several may have the same identity. ReleaseCursor() ends it.
  class Cursor;

  /// S_FALSE when there is none.
  virtual HRESULT HasProperty(const GUID& id) = 0;
  virtual HRESULT FindFirst(const GUID& id, Cursor** cursor) = 0;
  /// S_FALSE behind the last one.
  virtual HRESULT FindNext(Cursor* cursor) = 0;
  virtual HRESULT GetValue(Cursor* cursor, VARIANT* value) = 0;
  virtual HRESULT SetValue(Cursor* cursor, const VARIANT& value) = 0;
  virtual HRESULT Remove(Cursor* cursor) = 0;
  virtual HRESULT ReleaseCursor(Cursor* cursor) = 0;
  virtual HRESULT Add(const GUID& id, const VARIANT& value) = 0;

 protected:
  ~INubixCmn_Object() = default;
};
