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
//
// What it can ask of the program stands in IDcaAppServices.h, IProgramServices.h and
// IVGStatusManager.h, beside the members that macros know. What it does works as a macro does: its
// steps stay, but not what it sets for the time of its work, such as Application.Optimization.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "com/Dispatch.h"
#include "com/plugins/ComponentPath.h"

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

/// A component that fails instead of answering has none.
template <class Interface>
Interface* interfaceOf(IComponent& component) {
  try {
    return static_cast<Interface*>(component.GenericQuery(Interface::iid));
  } catch (...) {
    return nullptr;
  }
}

/// A command as menus, bars and the list of shortcuts show it.
struct ComponentCommand {
  unsigned id;
  const char* caption;
  const char* tip;
  const char* icon = "";
};

/// How it is shown now.
struct ComponentCommandState {
  bool isEnabled = true;
  bool isChecked = false;
  /// Empty where it keeps its own caption.
  std::string caption;
};

class INubixCmn_Component : public IComponent {
 public:
  /// The first call. The program's object has the members that macros know, and answers for
  /// INubixCmn_Object, IDcaAppServices, IProgramServices and IVGStatusManager.
  virtual HRESULT Initialize(IDispatch& application) = 0;
  virtual std::span<const ComponentCommand> GetRegistrationInfo() const { return {}; }

  /// S_FALSE for a command that is not its own. What it throws is shown to the user.
  virtual HRESULT ExecuteCommand(unsigned /*command*/) { return S_FALSE; }
  /// False for a command that is not its own.
  virtual bool UpdateCommandUI(unsigned /*command*/, ComponentCommandState& /*state*/) {
    return false;
  }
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
  using Numbers = std::array<unsigned, 5>;

  /// Gets the first number of each kind that it can have, and answers how many it takes. Its
  /// commands have the same numbers at each start, because bars and keys go by them. It is asked
  /// again when there is no room for so many.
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

/// Keeps something for each drawing, or gives other components objects of its own.
class IComponentObjects {
 public:
  static constexpr GUID iid = "{1CCC9238-CD79-11D5-B8E9-009027628606}"_guid;

  /// Also for a new drawing.
  virtual void OnDrawingOpened(IDispatch& /*drawing*/) {}
  /// It is still there.
  virtual void OnDrawingCloses(IDispatch& /*drawing*/) {}
  /// For other components, by IProgramServices::GetComponentObject().
  virtual ComPtr<IUnknown> GetObjectByKey(std::string_view /*key*/) { return nullptr; }

 protected:
  ~IComponentObjects() = default;
};

/// Gives macros what the program has not: Application.Components("Threads") is such an object, and
/// shape.CustomCommand "Threads", "Draw" such a command. Failures are thrown as com::Error.
class IDrawComponentAutomation {
 public:
  static constexpr GUID iid = "{2E8612D1-1081-4453-BD73-CFF483676FEA}"_guid;
  enum Offer : unsigned {
    types = 1,
    forProgram = 2,
    forDrawings = 4,
    customShapes = 8,
    customEffects = 0x10,
    customDistortions = 0x20,
    pageCommands = 0x40,
    layerCommands = 0x80,
    shapeCommands = 0x100
  };

  /// What it offers, added up.
  virtual unsigned GetFlags() const = 0;
  /// By which macros call it.
  virtual std::string_view GetName() const = 0;
  /// Classes that macros can name, as in "Dim table As Threads", with all that their members take
  /// and give. The editor knows their members then.
  virtual std::vector<const com::Class*> GetTypes() const { return {}; }
  virtual ComPtr<IDispatch> GetApplicationObject() { return nullptr; }
  virtual ComPtr<IDispatch> GetDocumentObject(IDispatch& /*document*/) { return nullptr; }
  virtual VARIANT RunCommand(IDispatch& /*target*/, const VARIANT& /*command*/,
                             const VARIANT& /*parameters*/) {
    return {};
  }

  // Shapes, effects and distortions of its own, which macros know by their names: it is asked for
  // the number of a name first. Each call is one undoable step, or a part of the macro's. What the
  // parameters mean only the component knows.
  static constexpr int unknown = -1;

  virtual int FindShape(std::string_view /*name*/) const { return unknown; }
  /// layer.CreateCustomShape: draws it on the layer, and gives the shape. The drawing remembers
  /// whose it is, and asks this component when something is to be done with it.
  virtual ComPtr<IDispatch> CreateShape(int /*shape*/, IDispatch& /*layer*/,
                                        const VARIANT& /*parameters*/) {
    return nullptr;
  }
  virtual void SetShapeProperties(IDispatch& /*shape*/, const VARIANT& /*parameters*/) {}
  /// Whether macros may look at the path of such a shape (DisplayCurve).
  virtual bool HasCurve(IDispatch& /*shape*/) const { return true; }

  virtual int FindEffect(std::string_view /*name*/) const { return unknown; }
  /// shape.CreateCustomEffect: gives the shape that shows it, such as a group with the old one.
  virtual ComPtr<IDispatch> CreateEffect(int /*effect*/, IDispatch& /*shape*/,
                                         const VARIANT& /*parameters*/) {
    return nullptr;
  }
  virtual void SetEffectProperties(IDispatch& /*shown*/, const VARIANT& /*parameters*/) {}
  /// What it was put on remains.
  virtual void ClearEffect(IDispatch& /*shown*/) {}
  /// Its parts, which go their own ways from now on. Without any, those that are selected then.
  virtual std::vector<ComPtr<IDispatch>> SeparateEffect(IDispatch& /*shown*/) { return {}; }

  virtual int FindDistortion(std::string_view /*name*/) const { return unknown; }
  /// shape.CreateCustomDistortion: bends the shape, by distortions that the program has.
  virtual void CreateDistortion(int /*distortion*/, IDispatch& /*shape*/,
                                const VARIANT& /*parameters*/) {}

 protected:
  ~IDrawComponentAutomation() = default;
};

/// Numbers that the user sees and changes on the property bar, or wherever he puts them: such as
/// the size of what a command draws. They are asked whenever bars are brought up to date.
class IDrawToolbarItemsClient {
 public:
  static constexpr GUID iid = "{1022C101-0615-11D6-B7F1-0090279129BC}"_guid;

  struct Item {
    /// Among those of the component's commands.
    unsigned id;
    const char* caption;
    /// In front of the field.
    const char* label;
    double least;
    double most;
    /// Also in the properties of the object, while only shapes that the component has made are
    /// selected.
    bool isOfShape = false;
  };
  virtual std::span<const Item> GetItems() const = 0;
  /// Nothing where the selected objects have no such value, or several.
  virtual std::optional<double> GetValue(unsigned id) const = 0;
  /// For the selected objects, or else for what is drawn next. What it throws is shown to the user.
  virtual void Apply(unsigned id, double value) = 0;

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

/// Is told when fills, outlines, closed curves or the texts of dimensions have changed.
class IComponentChanges {
 public:
  static constexpr GUID iid = "{5402D6F1-4192-4C5E-9A9C-7CC44D43AA3D}"_guid;
  enum class Change {
    outline = 16,
    fill = 17,
    wholeOutline = 19,
    closed = 29,
    copied = 37,
    dimensionText = 248
  };

  /// Also when it was undone or done again. Comes when the user is at rest. What the component
  /// changes then belongs to the same step, and it doesn't hear of that.
  virtual void OnChange(Change change) = 0;

 protected:
  ~IComponentChanges() = default;
};

/// Where the pointer is, on what it has snapped to: in tenths of a micrometre, from the middle of
/// the first page.
struct ComponentPointer {
  std::int32_t x = 0;
  std::int32_t y = 0;
  bool shift = false;
  bool control = false;
  bool alt = false;
};

enum class ComponentCursor { arrow, cross, text, hand, move, forbidden, pencil, knife, eyedropper };

/// A tool that answers the mouse and the keyboard as it likes, in one window. The component makes
/// it when the tool is chosen there for the first time, and loses it with the window.
class IComponentState {
 public:
  virtual ~IComponentState() = default;

  // What the user does. All that a call changes in the drawing is one step. What it throws is shown
  // to him.

  virtual void OnClick(const ComponentPointer& /*at*/, bool /*isDouble*/) {}
  /// Once the button is let go.
  virtual void OnDrag(const ComponentPointer& /*from*/, const ComponentPointer& /*to*/) {}
  /// The codes of keys are those that macros know: 13 for Enter, 8 for Backspace, 37 to 40 for the
  /// arrows, and of letters and digits the capital.
  virtual void OnKey(int /*key*/) {}
  /// For a tool that one types into: letters are no shortcuts while it is in use.
  virtual bool TakesText() const { return false; }
  /// In UTF-8.
  virtual void OnText(const std::string& /*letters*/) {}

  /// Something is half done, such as a line that goes on with the next click.
  virtual bool IsGoingOn() const { return false; }
  /// Escape, or undo: it is given up.
  virtual void OnCancel() {}
  /// The user turns to something else. What is half done may become a step now.
  virtual void OnLeave() { OnCancel(); }

  // What he sees meanwhile. These are asked often, and change nothing. `from` is where a drag has
  // begun; null while no button is held.

  virtual ComponentPath GetOutline(const ComponentPointer& /*at*/,
                                   const ComponentPointer* /*from*/) const {
    return {};
  }
  /// Beside the pointer, and in the status bar.
  virtual std::string GetReadout(const ComponentPointer& /*at*/,
                                 const ComponentPointer* /*from*/) const {
    return {};
  }
  virtual ComponentCursor GetCursor(const ComponentPointer& /*at*/) const {
    return ComponentCursor::cross;
  }
  /// Whether a key means something to the tool now, even where it is the shortcut of a command.
  /// Only then OnKey() is called.
  virtual bool TakesKey(int /*key*/) const { return false; }
};

/// Tools. The user chooses one by its command, which the component registers as all others and the
/// program carries out.
class IComponentTools {
 public:
  static constexpr GUID iid = "{d24ca6a7-4794-4e9c-93af-e43f6b0fd897}"_guid;

  struct Tool {
    /// Of its command.
    unsigned id;
    /// Its own, and nobody else's; among those of IComponentIdentity, where there are such.
    GUID state;
    /// What stands on the property bar while it is in use: items of IDrawToolbarItemsClient.
    std::vector<unsigned> bar = {};
    enum class Kind {
      box,   ///< draws into a box that the user drags out
      state  ///< does what its IComponentState does
    };
    Kind kind = Kind::box;
  };
  virtual std::vector<Tool> GetTools() const = 0;

  /// For a box: what it draws there from 0, 0 at the lower left, in tenths of a micrometre. That is
  /// also what the user sees while he drags.
  virtual ComponentPath GetOutline(unsigned /*tool*/, std::int32_t /*width*/,
                                   std::int32_t /*height*/) const {
    return {};
  }
  /// Has drawn it, as part of the same step. Where the component has shapes for macros too, this is
  /// one.
  virtual void OnDrawn(unsigned /*tool*/, IDispatch& /*shape*/) {}

  /// For the other kind. The window is the object that macros see.
  virtual std::unique_ptr<IComponentState> CreateState(unsigned /*tool*/, IDispatch& /*window*/) {
    return nullptr;
  }

 protected:
  ~IComponentTools() = default;
};

/// Pages of its own below the one of the toolbox in the options. What the user sets there counts
/// when he says OK. The program keeps the values by their labels, and applies them at the next
/// start.
class IToolOptionPages {
 public:
  static constexpr GUID iid = "{9107C921-C718-11D5-B734-009027575F62}"_guid;

  struct Number {
    const char* label;
    double least;
    double most;
    double value;
    /// In place of a number: the value is the place of one of them, from 0.
    std::vector<const char*> choices = {};
  };
  struct Page {
    /// Without one it gets the component's name.
    const char* title = "";
    /// Up to six.
    std::vector<Number> numbers;
  };
  /// With the values that hold now.
  virtual std::vector<Page> GetPages() const = 0;
  virtual void Apply(std::size_t page, std::span<const double> values) = 0;

 protected:
  ~IToolOptionPages() = default;
};

/// Panels beside the drawing that list something. Each is opened and closed by a command, which the
/// component registers as all others and the program carries out.
class IComponentPanels {
 public:
  static constexpr GUID iid = "{c1d9c0de-52a6-4b6f-8f0b-3e0b6d9a47f2}"_guid;

  struct Panel {
    /// Of its command, whose caption is the title.
    unsigned id;
    /// Its own, and nobody else's: by it the program knows where the user has put it.
    GUID panel;
    std::vector<std::string> columns = {};
  };
  virtual std::vector<Panel> GetPanels() const = 0;

  /// Its rows, each with a text for every column. Asked whenever something has changed and the user
  /// can see the panel.
  virtual std::vector<std::vector<std::string>> GetRows(unsigned panel) const = 0;
  /// By a double click, or Enter.
  virtual void OnRow(unsigned /*panel*/, std::size_t /*row*/) {}

 protected:
  ~IComponentPanels() = default;
};
