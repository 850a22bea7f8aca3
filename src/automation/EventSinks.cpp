#include "module/automation/EventSinks.h"

#include "com/CallSite.h"
#include "names/texts/macros.h"

namespace {

constexpr auto notConnected = HRESULT(0x80040200);

}  // namespace

class EventSinks::Listener : public com::Sink {
 public:
  Listener(const com::Class& source, ComPtr<IDispatch> object)
      : source_(source), object_(std::move(object)) {}

  /// One that no macro knows any more has lost what it works with, too.
  bool isHeld() const {
    object_->AddRef();
    return object_->Release() > 1;
  }
  bool handles(int event) const override { return isHeld() && !methodFor(event).empty(); }
  void hear(int event, std::span<VARIANT> arguments) override {
    std::vector<VARIANT*> given;
    for (VARIANT& argument : arguments) given.push_back(&argument);
    com::CallSite(std::string(methodFor(event)), std::vector<std::string>(given.size()))
        .call(*object_, given.data());
  }

 private:
  std::string_view methodFor(int event) const {
    const auto events = source_.events();
    if (event < 1 || std::size_t(event) > events.size()) return {};
    const std::string_view name = events[std::size_t(event) - 1].name;
    const com::Member* const member = object_->GetTypeInfo().find(name);
    return member && member->isMethod ? name : std::string_view();
  }

  const com::Class& source_;
  const ComPtr<IDispatch> object_;
};

int EventSinks::advise(IDispatch& source, const ComPtr<IDispatch>& listener) {
  if (!listener) throw com::Error(E_POINTER);
  for (auto& each : sinks_) {
    if (each && !each->isHeld()) source.events()->unadvise(*std::exchange(each, nullptr));
  }
  auto free = std::ranges::find(sinks_, nullptr);
  if (free == sinks_.end()) free = sinks_.emplace(free);
  *free = std::make_shared<Listener>(source.GetTypeInfo(), listener);
  source.events()->advise(*free);
  return int(free - sinks_.begin()) + 1;
}

void EventSinks::unadvise(IDispatch& source, int cookie) {
  const auto place = std::size_t(cookie) - 1;
  if (cookie < 1 || place >= sinks_.size() || !sinks_[place])
    com::fail(notConnected, texts::automationNoSink);
  source.events()->unadvise(*std::exchange(sinks_[place], nullptr));
}
