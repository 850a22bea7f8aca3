// The selection of a drawing for those who do not know the program's document: tools and
// components.
#pragma once

#include "com/Unknown.h"
#include "document/WNodeHandle.h"

/// A tool that works on some objects only derives from this too.
class IDrawStateObjectFilter {
 public:
  virtual bool AcceptObject(WNodeHandle object) const = 0;

 protected:
  ~IDrawStateObjectFilter() = default;
};

/// It may be held longer than its drawing is open; everything fails then.
class IDrawSelectionInfo : public IUnknown {
 public:
  static constexpr IID iid = "{5DF7525C-5644-4CE0-9C4F-DB2B41FA9C3D}"_guid;

  virtual HRESULT GetSelectionSerialItf(std::uint64_t* serial) const = 0;
  virtual HRESULT GetNumSelectedItf(std::size_t* count) const = 0;
  virtual HRESULT GetFirstSelectedItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetSecondSelectedItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetPrimaryPathTypeItf(document::PathType* type) const = 0;
  virtual HRESULT GetSelectionBBoxItf(Rect* box) const = 0;
  virtual HRESULT GetSelectionCentreItf(Point* centre) const = 0;

  /// Whether the tool in use takes an object. E_NOINTERFACE, and yes, when it takes all.
  virtual HRESULT QueryActiveStateItf(WNodeHandle node, bool* isAccepted) const = 0;
  /// Selects all objects that can be edited now and that the tool takes; guidelines are none.
  virtual HRESULT PickSelectableObjectsItf() const = 0;
  virtual HRESULT DeselectUnacceptedObjectsItf() const = 0;

 protected:
  ~IDrawSelectionInfo() = default;
};
