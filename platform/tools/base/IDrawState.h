// A state is one mode of a view's mouse and keyboard: a tool of the toolbox, or a short task inside
// one, such as dragging out a rectangle to select what lies in it. A view's state machine keeps a
// stack of them and hands every input to the one on top.
#pragma once

#include <string>

#include "com/Guid.h"
#include "windows/CWnd.h"

class CZozivorView;
class IDrawStateMachine;
namespace document {
class Recipe;
}

// What a machine tells its states besides the messages of the view's window.
constexpr UINT SM_START = 0x4000;   ///< wParam: the command that started it
constexpr UINT SM_END = 0x4001;     ///< It is taken away: leave no trace of what is half done
constexpr UINT SM_RETURN = 0x4002;  ///< A called state has ended: its number, and its result
constexpr UINT SM_RESUME = 0x4003;  ///< The state above has ended

/// The ids of states are alike but for one byte.
constexpr GUID stateClass(std::uint8_t distinct) {
  GUID id = "5f85cc00-041c-11d4-b32e-00a0c9e8a837"_guid;
  id.data1 |= distinct;
  return id;
}

constexpr GUID pickState = stateClass(0xE2);
constexpr GUID nodeState = stateClass(0xDB);
constexpr GUID moveCentreState = stateClass(0xDA);
constexpr GUID rightDragState = stateClass(0xE6);

/// The number of the state in which a view shows all its pages: few commands work there.
constexpr int pageSorterNumber = 121;

struct SelectionPreview {
  /// On the page.
  Matrix change;
  /// Around which they turn.
  RealPoint centre;
};

/// Made once for each view that needs it, and kept as long as the view.
class IDrawState {
 public:
  virtual ~IDrawState() = default;

  virtual void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) = 0;

  /// Its number in macros and in the tables of the program, and its class id.
  virtual int GetStateNumber() const = 0;
  virtual GUID GetStateID() const = 0;

  /// Whether it stands for a tool of the toolbox.
  virtual bool IsBaseState() const { return false; }
  /// The command that chooses the tool; 0 for none.
  virtual UINT GetCommandID() const { return 0; }
  /// Whether it goes on when all objects are selected.
  virtual bool staysWhenAllIsSelected() const { return false; }
  /// Whether the long lines through the pointer help there, as they do wherever one draws.
  virtual bool showsCrossHair() const { return IsBaseState(); }
  /// The toolbox item of the tool; empty for none.
  virtual std::string GetToolGuid() const { return {}; }
  /// What it measures at the moment; empty for nothing.
  virtual std::string GetReadout() const { return {}; }
  /// What would become of the selected objects if the user let go now; null while none are held.
  virtual const SelectionPreview* GetPreview() const { return nullptr; }
  /// The measures that the selected shape would have; null while they are not being changed.
  virtual const document::Recipe* GetShapePreview() const { return nullptr; }
  virtual Cursor GetCursor(CZozivorView&) { return Cursor::arrow; }

  /// Keys that mean something to the state even where they are those of a command.
  virtual bool TakesKey(CZozivorView&, int /*key*/) { return false; }
  /// Commands that mean something else while the state is on top, such as those of the clipboard in
  /// a text. With `ui` it is only asked for their state.
  virtual bool OnCommand(CZozivorView&, UINT /*command*/, CCmdUI* /*ui*/) { return false; }

 protected:
  /// That of the state's own view. The user may be at work in another one.
  IDrawStateMachine& machine() const { return *machine_; }
  /// Ends the state, with all that it has called. The one below it gets the message.
  void goBack(UINT message = SM_RESUME, WPARAM wParam = {}, LPARAM lParam = {});

 private:
  friend class CStatePool;
  IDrawStateMachine* machine_ = nullptr;
};
