// Anything that commands can reach: windows, documents, the application.
#pragma once

#include <string>
#include <utility>

#include "windows/MessageMap.h"

constexpr int CN_COMMAND = 0;
constexpr int CN_UPDATE_COMMAND_UI = -1;

/// The state of one command, asked before a menu opens and at idle turns, and shown wherever the
/// command appears.
class CCmdUI {
 public:
  explicit CCmdUI(UINT id) : m_nID(id) {}

  UINT m_nID;

  void Enable(bool on = true) { enabled_ = on, answered_ = true; }
  /// 0 off, 1 on, 2 mixed.
  void SetCheck(int check = 1) { check_ = check; }
  void SetRadio(bool on = true) { check_ = on ? 1 : 0; }
  void SetText(std::string text) { text_ = std::move(text); }
  /// For a button that stands for a group of commands: the one that it shows.
  void SetFlyoutTool(UINT command) { flyoutTool_ = command; }
  /// Lets the next target answer too.
  void ContinueRouting() { continue_ = true; }

  bool isEnabled() const { return enabled_; }
  /// Whether a handler decided if the command is enabled.
  bool isAnswered() const { return answered_; }
  int check() const { return check_; }
  /// Empty where the command keeps its own caption.
  const std::string& text() const { return text_; }
  UINT flyoutTool() const { return flyoutTool_; }

  bool takeContinue() { return std::exchange(continue_, false); }

  /// Asks a target and those behind it. Without an update handler a command is enabled when
  /// somebody handles it.
  void DoUpdate(CCmdTarget& target, bool disableIfNoHandler = true);

 private:
  bool enabled_ = true;
  bool answered_ = false;
  bool continue_ = false;
  int check_ = 0;
  UINT flyoutTool_ = 0;
  std::string text_;
};

/// Asks who would handle a command, without running it.
struct CommandHandlerInfo {
  CCmdTarget* target = nullptr;
};

class CCmdTarget {
 public:
  virtual ~CCmdTarget() = default;
  CCmdTarget() = default;
  CCmdTarget(const CCmdTarget&) = delete;
  CCmdTarget& operator=(const CCmdTarget&) = delete;

  virtual const MessageMap& GetMessageMap() const;

  /// Runs a command (code CN_COMMAND), takes what a control tells (its own codes, such as
  /// EN_CHANGE) or asks for a command's state (CN_UPDATE_COMMAND_UI, with `ui`).
  /// With `info` nothing runs: it names who would. False when nobody here handles it.
  virtual bool OnCmdMsg(UINT id, int code, CCmdUI* ui = nullptr,
                        CommandHandlerInfo* info = nullptr);
};
