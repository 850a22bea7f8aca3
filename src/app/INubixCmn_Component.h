// A component: a library in a folder "Plugins" of the program or of the user that adds commands to
// the program. It exports
//
//   extern "C" INubixCmn_Component* CreateNubixComponent();
//   extern "C" void DestroyNubixComponent();  // where it has something to clean up
//
// and is loaded when the settings of the program or of the user list it:
//
//   [MasterComponentList/Centre marks]
//   HostID=2
//   InprocServer32=/home/me/.local/share/pelitrex/Plugins/centremarks.so
//
// A core component has no commands. It serves macros and other components, exports
// CreateDrawCoreComponent and stands in the CoreComponentList. See samples/component.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "com/Dispatch.h"
#include "windows/CCmdTarget.h"

/// What both kinds have. Strings and lists that a component gives live as long as it does.
class IComponent {
 public:
  /// One of the interfaces below, or null. It lives as long as the component, and nobody counts
  /// references to it.
  virtual void* GenericQuery(const GUID& /*id*/) { return nullptr; }
  virtual const char* GetComponentName() const = 0;
  /// The last call.
  virtual void Terminate() {}

 protected:
  ~IComponent() = default;
};

template <class Interface>
Interface* interfaceOf(IComponent& component) {
  return static_cast<Interface*>(component.GenericQuery(Interface::iid));
}

/// A command as menus, bars and the list of shortcuts show it.
struct ComponentCommand {
  UINT id;
  const char* caption;
  const char* tip;
  const char* icon = "";
};

class INubixCmn_Component : public IComponent {
 public:
  /// The first call. The program's object has the members that macros know, and answers for
  /// INubixCmn_Object and IDcaAppServices.
  virtual HRESULT Initialize(IDispatch& application) = 0;
  virtual std::span<const ComponentCommand> GetRegistrationInfo() const { return {}; }

  /// S_FALSE for a command that is not its own. What it throws is shown to the user.
  virtual HRESULT ExecuteCommand(UINT /*command*/) { return S_FALSE; }
  /// False for a command that is not its own.
  virtual bool UpdateCommandUI(UINT /*command*/, CCmdUI& /*state*/) { return false; }
  /// A message among components, who know what the values mean. True when it was for this one.
  virtual bool OfferMessage(const std::array<std::int32_t, 4>& /*message*/) { return false; }

 protected:
  ~INubixCmn_Component() = default;
};

class IDrawCoreComponent : public IComponent {
 public:
  virtual HRESULT Initialize() = 0;

 protected:
  ~IDrawCoreComponent() = default;
};

// ---- What GenericQuery may be asked for

/// Numbers that belong to one component alone: of its commands, then of four more kinds that only
/// components know.
class IComponentNumbers {
 public:
  static constexpr GUID iid = "{DC7FE621-9E27-11D5-B866-009027575A11}"_guid;
  using Numbers = std::array<UINT, 5>;

  /// Gets the first free number of each kind, and answers how many it takes.
  virtual Numbers AssignIdentifierRanges(const Numbers& first) = 0;

 protected:
  ~IComponentNumbers() = default;
};

class IComponentIdentity {
 public:
  static constexpr GUID iid = "{D73E3702-06B3-11D5-B7D3-009027575A11}"_guid;

  virtual GUID GetComponentID() const = 0;
  /// The tools that it brings.
  virtual std::span<const GUID> GetStates() const { return {}; }

 protected:
  ~IComponentIdentity() = default;
};

class IBaseStateNotice {
 public:
  static constexpr GUID iid = "{919AC1D0-633A-46A4-858B-12A56B40C3D0}"_guid;

  /// It has carried out a command while one of its own tools was in use.
  virtual void OnBaseStateCommand() = 0;

 protected:
  ~IBaseStateNotice() = default;
};

class IComponentObjects {
 public:
  static constexpr GUID iid = "{1CCC9238-CD79-11D5-B8E9-009027628606}"_guid;

  virtual ComPtr<IUnknown> GetObjectByKey(std::string_view key) = 0;

 protected:
  ~IComponentObjects() = default;
};

/// Gives macros what the program has not: Application.Components("Threads") is such an object, and
/// shape.CustomCommand "Threads", "Draw" such a command. Failures are thrown as com::Error.
class IDrawComponentAutomation {
 public:
  static constexpr GUID iid = "{2E8612D1-1081-4453-BD73-CFF483676FEA}"_guid;
  enum Offer : unsigned {
    forProgram = 2,
    forDrawings = 4,
    pageCommands = 0x40,
    layerCommands = 0x80,
    shapeCommands = 0x100
  };

  /// What it offers, added up.
  virtual unsigned GetFlags() const = 0;
  /// By which macros call it.
  virtual std::string_view GetName() const = 0;
  virtual ComPtr<IDispatch> GetApplicationObject() { return nullptr; }
  virtual ComPtr<IDispatch> GetDocumentObject(IDispatch& /*document*/) { return nullptr; }
  virtual VARIANT RunCommand(IDispatch& /*target*/, const VARIANT& /*command*/,
                             const VARIANT& /*parameters*/) {
    return {};
  }

 protected:
  ~IDrawComponentAutomation() = default;
};

/// Numbers that the user sees and changes on the property bar, or wherever he puts them: such as the
/// size of what a command draws. They are asked whenever bars are brought up to date.
class IDrawToolbarItemsClient {
 public:
  static constexpr GUID iid = "{1022C101-0615-11D6-B7F1-0090279129BC}"_guid;

  struct Item {
    /// Among those of the component's commands.
    UINT id;
    const char* caption;
    /// In front of the field.
    const char* label;
    double least;
    double most;
  };
  virtual std::span<const Item> GetItems() const = 0;
  /// Nothing where the selected objects have no such value, or several.
  virtual std::optional<double> GetValue(UINT id) const = 0;
  /// For the selected objects, in one step, or else for what is drawn next.
  virtual void Apply(UINT id, double value) = 0;

 protected:
  ~IDrawToolbarItemsClient() = default;
};

/// Answers for help before the manual does.
class IComponentHelp {
 public:
  static constexpr GUID iid = "{E71EBC42-4DC4-49B6-A5B7-C996CF4415E8}"_guid;

  /// True when it has shown something. The topic is the number of a dialog or a command.
  virtual bool ShowHelp(int topic) = 0;

 protected:
  ~IComponentHelp() = default;
};
