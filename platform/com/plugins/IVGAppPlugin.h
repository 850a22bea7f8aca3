// A macro plug-in: a library with the ending ".npg" in the folder "Plugins" of the program or of
// the user. It exports one function,
//
//   extern "C" std::uint32_t AttachPlugin(IVGAppPlugin** plugin);
//
// which gives the plug-in with one reference and answers pluginVersion. What it can do with the
// program it finds at the object that it is given, by com::get and com::call: the same members as
// macros. What plug-ins share with each other stands in INubixCmn_Object.h. See samples/plugin.
#pragma once

#include "com/Dispatch.h"

constexpr std::uint32_t pluginVersion = 0x100;

class IVGAppPlugin : public IUnknown {
 public:
  static constexpr IID iid = "{5B8F3B0E-2E0C-4C0F-9D0A-6C5D1A7E4B21}"_guid;

  // Each answers S_OK, or a failure.
  virtual HRESULT AttachApplication(IDispatch& application) = 0;
  /// The program has started.
  virtual HRESULT Activate() = 0;
  /// It is about to end.
  virtual HRESULT Deactivate() = 0;
  /// The last call.
  virtual HRESULT Detach() = 0;

 protected:
  ~IVGAppPlugin() = default;
};
