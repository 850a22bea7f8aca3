// Which function of a class handles which message or command. A class answers GetMessageMap() with
// a table that is made once:
//
//   const MessageMap& CMainFrame::GetMessageMap() const {
//     static const auto map = MessageMapOf<CMainFrame>(CMDIFrameWnd::GetMessageMap())
//                                 .message(WM_CLOSE, &CMainFrame::OnClose)
//                                 .command(cmd::newWindow, &CMainFrame::OnWindowNew)
//                                 .update(cmd::newWindow, &CMainFrame::OnUpdateWindowNew);
//     return map;
//   }
//
// Handlers are members (or functions that take the object first) and name only what they need.
#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "windows/Message.h"

class CCmdTarget;
class CCmdUI;

class MessageMap {
 public:
  using MessageHandler = std::function<LRESULT(CCmdTarget&, const WPARAM&, const LPARAM&)>;
  using CommandHandler = std::function<void(CCmdTarget&, UINT id)>;
  using UpdateHandler = std::function<void(CCmdTarget&, CCmdUI&)>;

  MessageMap() = default;
  explicit MessageMap(const MessageMap* base) : base_(base) {}

  /// Each looks in the maps of the base classes too; null when nobody handles it.
  const MessageHandler* findMessage(UINT message) const;
  const CommandHandler* findCommand(UINT id) const;
  const UpdateHandler* findUpdate(UINT id) const;
  /// What a control tells by WM_COMMAND and by WM_NOTIFY.
  const CommandHandler* findControl(UINT id, int code) const;
  const MessageHandler* findNotify(UINT id, int code) const;

 protected:
  template <class Handler>
  struct Range {
    UINT first, last;
    Handler handler;
  };

  static std::uint64_t placeOf(UINT id, int code) {
    return std::uint64_t(id) << 32 | std::uint32_t(code);
  }

  template <class Table>
  const typename Table::mapped_type* findInChain(Table MessageMap::*table,
                                                 const typename Table::key_type& key) const;

  const MessageMap* base_ = nullptr;
  std::unordered_map<UINT, MessageHandler> messages_;
  std::unordered_map<UINT, CommandHandler> commands_;
  std::unordered_map<UINT, UpdateHandler> updates_;
  std::unordered_map<std::uint64_t, CommandHandler> controls_;
  std::unordered_map<std::uint64_t, MessageHandler> notifications_;
  std::vector<Range<CommandHandler>> commandRanges_;
  std::vector<Range<UpdateHandler>> updateRanges_;
};

template <class Target>
class MessageMapOf : public MessageMap {
 public:
  MessageMapOf() = default;
  /// `base` is the map of the base class: call its GetMessageMap by name.
  explicit MessageMapOf(const MessageMap& base) : MessageMap(&base) {}

  /// The handler takes (wParam, lParam), (wParam) or nothing, and answers a result or nothing.
  template <class Handler>
  MessageMapOf& message(UINT number, Handler handler) {
    messages_[number] = [handler](CCmdTarget& target, const WPARAM& w, const LPARAM& l) -> LRESULT {
      auto& object = static_cast<Target&>(target);
      if constexpr (std::invocable<Handler, Target&, WPARAM, LPARAM>) {
        return answerOf(handler, object, w, l);
      } else if constexpr (std::invocable<Handler, Target&, WPARAM>) {
        return answerOf(handler, object, w);
      } else {
        return answerOf(handler, object);
      }
    };
    return *this;
  }

  /// A message that carries a record; one that comes with something else is not handled.
  template <class Record, class Handler>
  MessageMapOf& message(MessageWith<Record> number, Handler handler) {
    messages_[number.number] = [handler](CCmdTarget& target, const WPARAM& w,
                                         const LPARAM&) -> LRESULT {
      Record* record = w.template record<Record>();
      if (!record) return 0;
      return answerOf(handler, static_cast<Target&>(target), *record);
    };
    return *this;
  }

  template <class Handler>
  MessageMapOf& command(UINT id, Handler handler) {
    commands_[id] = commandHandler(handler);
    return *this;
  }
  template <class Handler>
  MessageMapOf& commands(UINT first, UINT last, Handler handler) {
    commandRanges_.push_back({first, last, commandHandler(handler)});
    return *this;
  }

  /// What a control of a dialog tells, such as EN_CHANGE. Clicks of buttons are commands.
  template <class Handler>
  MessageMapOf& control(int code, UINT id, Handler handler) {
    controls_[placeOf(id, code)] = commandHandler(handler);
    return *this;
  }
  /// The same with a record: the handler takes it, or nothing.
  template <class Record, class Handler>
  MessageMapOf& notify(NotificationWith<Record> code, UINT id, Handler handler) {
    notifications_[placeOf(id, code.code)] = [handler](CCmdTarget& target, const WPARAM&,
                                                       const LPARAM& carried) -> LRESULT {
      auto& object = static_cast<Target&>(target);
      if constexpr (std::invocable<Handler, Target&, Record&>) {
        Record* record = carried.template record<Record>();
        return record ? answerOf(handler, object, *record) : LRESULT();
      } else {
        return answerOf(handler, object);
      }
    };
    return *this;
  }

  template <class Handler>
  MessageMapOf& update(UINT id, Handler handler) {
    updates_[id] = updateHandler(handler);
    return *this;
  }
  template <class Handler>
  MessageMapOf& updates(UINT first, UINT last, Handler handler) {
    updateRanges_.push_back({first, last, updateHandler(handler)});
    return *this;
  }

 private:
  template <class Handler, class... Arguments>
  static LRESULT answerOf(const Handler& handler, Arguments&&... arguments) {
    if constexpr (std::is_void_v<std::invoke_result_t<Handler, Arguments...>>) {
      std::invoke(handler, std::forward<Arguments>(arguments)...);
      return 0;
    } else {
      return std::invoke(handler, std::forward<Arguments>(arguments)...);
    }
  }

  template <class Handler>
  static CommandHandler commandHandler(Handler handler) {
    return [handler](CCmdTarget& target, UINT id) {
      auto& object = static_cast<Target&>(target);
      if constexpr (std::invocable<Handler, Target&, UINT>) {
        std::invoke(handler, object, id);
      } else {
        std::invoke(handler, object);
      }
    };
  }

  template <class Handler>
  static UpdateHandler updateHandler(Handler handler) {
    return [handler](CCmdTarget& target, CCmdUI& ui) {
      std::invoke(handler, static_cast<Target&>(target), ui);
    };
  }
};
