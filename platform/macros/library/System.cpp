// Functions that macros declare from libraries of another system: those that have their like here.
#include <chrono>
#include <thread>

#include "com/Automation.h"
#include "macros/Machine.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

using std::chrono::milliseconds;
using std::chrono::steady_clock;

class System : public com::Object {
 public:
  explicit System(Context& context) : Object(type()), context_(context) {}
  static const com::Class& type() {
    using S = System;
    using com::method;
    // Both names for the time lead to the same method, so their readings can be compared with each
    // other.
    static const com::Class type("System", {
                                               method("Sleep", &S::sleep, "Milliseconds"),
                                               method("GetTickCount", &S::ticks),
                                               method("timeGetTime", &S::ticks),
                                               method("GetAsyncKeyState", &S::keyState, "Key"),
                                               method("GetKeyState", &S::keyState, "Key"),
                                           });
    return type;
  }

  /// The user can still stop the macro.
  void sleep(std::int32_t time) {
    // The wait is cut into pieces of at most this length, so that a wish to stop is noticed
    // between them.
    constexpr milliseconds step(50);
    Machine& machine = context_.machine;
    // A negative time counts as 0 and does not wait.
    const auto end = steady_clock::now() + milliseconds(std::max(time, 0));
    while (!machine.isStopWanted()) {
      // Rounded up, because a rest below one millisecond would otherwise become 0 and end the wait
      // too early.
      const auto left = std::chrono::ceil<milliseconds>(end - steady_clock::now());
      if (left <= milliseconds(0)) return;
      std::this_thread::sleep_for(std::min(left, step));
      // Asks only while more than one step was left, so waits of up to 50 milliseconds do not
      // poll.
      if (left > step && machine.poll && machine.poll()) machine.stop();
    }
  }
  /// Milliseconds. After 24 days they begin below zero, as macros know it.
  std::int32_t ticks() {
    const auto now = steady_clock::now().time_since_epoch();
    // Keeps the low 32 bits and reads them with a sign: 2147483648 milliseconds come out as
    // -2147483648.
    return std::int32_t(std::uint32_t(std::chrono::floor<milliseconds>(now).count()));
  }
  com::Exactly<std::int16_t> keyState(std::int32_t key) {
    const bool isDown = context_.host.isKeyDown && context_.host.isKeyDown(key);
    // Only the highest bit is set for a pressed key, which makes the number negative. Without a
    // handler in the host each key counts as up.
    return {isDown ? std::int16_t(INT16_MIN) : std::int16_t(0)};
  }

 private:
  // Only referred to, so the context must outlive this object.
  Context& context_;
};

}  // namespace

ComPtr<IDispatch> makeSystem(Context& context) {
  return makeCom<System>(context);
}

}  // namespace macros::library
