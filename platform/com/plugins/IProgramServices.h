// What the program tells a component, and shows for it, beside what macros can do. The object of
// the program answers for it:
//
//   const auto program = ComPtr<IDispatch>(&application).as<IProgramServices>();
//   VARIANT answer;
//   program->AskSelection(drawing, "HasBitmap", &answer);
//
// For the thread that the component is called in.
#pragma once

#include <array>

#include "com/Dispatch.h"

class IProgramListener : public IUnknown {
 public:
  static constexpr IID iid = "{2f8a7365-1831-4c0d-b8b1-5e7ef9d98509}"_guid;

  virtual void OnEvent(std::string_view event) = 0;

 protected:
  ~IProgramListener() = default;
};

class IProgramServices : public IUnknown {
 public:
  static constexpr IID iid = "{89e125c2-8583-4c0a-a0ea-14a3b580521e}"_guid;

  /// What the selection of a drawing is, or which objects belong to it: a truth, or a shape or
  /// Nothing. Questions begin with Is, Has, Can, All, Any and Get, such as "HasBitmap",
  /// "IsEditingText" and "GetBlendStart"; GetQuestion() has them all. E_INVALIDARG for one that is
  /// none.
  virtual HRESULT AskSelection(IDispatch* drawing, std::string_view question, VARIANT* answer) = 0;
  /// Null behind the last one.
  virtual const char* GetQuestion(std::size_t place) = 0;

  /// News that needs no answer, in the status bar. It goes after some seconds. All else that the
  /// bar shows stands in IVGStatusManager.h.
  virtual void SetMessage(std::string_view text) = 0;

  // What has a name: "ActiveTool", "ToolboxEnable", "SlowIncreaseSpeed", "MedIncreaseSpeed" and
  // "FastIncreaseSpeed". E_INVALIDARG for others, E_ACCESSDENIED for what can only be read.

  virtual HRESULT GetProperty(std::string_view name, VARIANT* value) = 0;
  virtual HRESULT SetProperty(std::string_view name, const VARIANT& value) = 0;

  /// Hears an event of the program, such as "SelectionChange", "NewDocument", "CloseDocument",
  /// "BaseStateChange", "FillAttributeChange" and "ColourPaletteChange", until the last reference
  /// to the answer goes. The listener is told when the user is at rest, and not of what it does
  /// then.
  virtual HRESULT Listen(std::string_view event, IProgramListener* listener,
                         ComPtr<IUnknown>* hearing) = 0;

  // Other components.

  /// To one after the other, until one takes it.
  virtual bool OfferMessage(const std::array<std::int32_t, 4>& message) = 0;
  /// By their IComponentIdentity. Null when there is no such component, or it has no such
  /// interface.
  virtual void* GetComponentInterface(const GUID& component, const GUID& id) = 0;
  /// E_NOINTERFACE when there is none.
  virtual HRESULT GetComponentObject(std::string_view key, const GUID& component,
                                     ComPtr<IUnknown>* object) = 0;

 protected:
  ~IProgramServices() = default;
};
