#include "base/SignalStack.h"

#include <signal.h>

namespace {

constexpr std::size_t size = 1 << 16;

}  // namespace

SignalStack::SignalStack() {
  // Tools that look for faults bring their own.
  stack_t present{};
  if (::sigaltstack(nullptr, &present) != 0 || !(present.ss_flags & SS_DISABLE)) return;
  room_ = std::make_unique_for_overwrite<char[]>(size);
  const stack_t stack{room_.get(), 0, size};
  if (::sigaltstack(&stack, nullptr) != 0) room_.reset();
}

SignalStack::~SignalStack() {
  constexpr stack_t none{nullptr, SS_DISABLE, 0};
  if (room_) ::sigaltstack(&none, nullptr);
}
