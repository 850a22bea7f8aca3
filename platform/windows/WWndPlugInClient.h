// Lets helpers take part in what a window does, without deriving from it: turning the wheel, help,
// remembering places.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "windows/CWnd.h"

class WWndPlugIn {
 public:
  virtual ~WWndPlugIn() = default;

  /// Sees a message before the window. An answer keeps it from the window.
  virtual std::optional<LRESULT> before(CWnd&, const MSG&) { return {}; }
  /// Sees it afterwards, and may change the answer. Not called when the message has ended the
  /// window.
  virtual void after(CWnd&, const MSG&, LRESULT& /*answer*/) {}
};

/// A window mixes this in and puts its WindowProc around runPlugIns.
class WWndPlugInClient {
 public:
  /// The one added last sees messages first.
  void AddPlugIn(std::shared_ptr<WWndPlugIn> plugIn);
  void RemovePlugIn(const WWndPlugIn& plugIn);
  template <class PlugIn>
  PlugIn* GetPlugIn() const {
    for (const auto& each : plugIns_) {
      if (auto* found = dynamic_cast<PlugIn*>(each.get())) return found;
    }
    return nullptr;
  }

 protected:
  ~WWndPlugInClient() = default;

  /// `own` is what the window does with the message itself.
  template <class Own>
  LRESULT runPlugIns(CWnd& window, const MSG& message, Own own) {
    // A plug-in may remove itself, or all of them, while it works.
    const auto plugIns = plugIns_;
    for (const auto& each : plugIns) {
      if (const auto answer = each->before(window, message)) return *answer;
    }
    LRESULT answer = own();
    for (const auto& each : plugIns) {
      if (!CWnd::FromHandle(message.hwnd)) break;
      each->after(window, message, answer);
    }
    return answer;
  }

 private:
  std::vector<std::shared_ptr<WWndPlugIn>> plugIns_;
};
