/*
 * Passes events of the program on to the hooks that macros and plug-ins have added. An Ear,
 * advised by the constructor, turns a program event into a hook event by the table heard and
 * raises it on the hooks whose flags let it through. A command goes to the first hook that
 * matches, a document event to all that listen. The shared list holds plain pointers, which a
 * hook's destructor erases, so the hooks live only as long as others hold them.
 */
#include "module/automation/Addins.h"

#include "module/automation/coVGPeer.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/ProgramEvents.h"
#include "names/texts/macros.h"

namespace {

enum HookEvent { commandChosen = 1, documentOpened = 2, documentClosed = 3 };
// The rows stand in the order of HookEvent, whose numbers start at 1.
constexpr com::EventRow hookEvents[] = {
    {"Command", ""}, {"DocumentOpen", "Document"}, {"DocumentClose", "Document"}};
/// By the numbers of the events: the bits that keep a hook from hearing them.
constexpr int deafTo[] = {0, 4, 2, 1};

/// Of the program, with the hook's own event for each.
constexpr std::pair<int, HookEvent> heard[] = {{macros::pluginCommand, commandChosen},
                                               {macros::updatePluginCommand, commandChosen},
                                               {macros::applicationDocumentOpen, documentOpened},
                                               {macros::applicationDocumentNew, documentOpened},
                                               {macros::applicationDocumentClose, documentClosed}};

}  // namespace

// Keeps a plain reference, so the coVGAddins must outlive the events that reach this sink.
class coVGAddins::Ear : public com::Sink {
 public:
  explicit Ear(coVGAddins& addins) : addins_(addins) {}

  bool handles(int event) const override {
    return !addins_.hooks_->empty() &&
           std::ranges::find(heard, event, &std::pair<int, HookEvent>::first) != std::end(heard);
  }
  void hear(int event, std::span<VARIANT> arguments) override {
    // The result of the search is used untested: hear relies on getting only events that handles
    // has accepted.
    const HookEvent own =
        std::ranges::find(heard, event, &std::pair<int, HookEvent>::first)->second;
    // A handler may let go of some.
    std::vector<ComPtr<coVGAddinHook>> hooks;
    for (coVGAddinHook* const hook : *addins_.hooks_) hooks.emplace_back(hook);
    for (const ComPtr<coVGAddinHook>& hook : hooks) {
      // With flags 5, a command (5 & 4) and a closing drawing (5 & 1) are skipped, while an
      // opening one (5 & 2 = 0) is heard.
      if (hook->flags() & deafTo[own]) continue;
      if (own == commandChosen) {
        const UINT command = macroCommands().commandOf(arguments[0].toText());
        if (command == 0 || int(command) != hook->command()) continue;
        // An update only asks about the command: the matching hook answers through the second
        // argument, and its own event is not raised.
        if (event == macros::updatePluginCommand) {
          arguments[1] = true;
          return;
        }
        hook->events()->raise(own, {});
        return;
      }
      hook->events()->raise(own, {arguments[0]});
    }
  }

 private:
  coVGAddins& addins_;
};

coVGAddins::coVGAddins(com::WEventSinkList& program) : Object(type()) {
  program.advise(std::make_shared<Ear>(*this));
}
ComPtr<coVGPeer> coVGAddins::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGAddinHook> coVGAddins::add(int flags, const std::string& name) {
  auto hook = makeCom<coVGAddinHook>(hooks_);
  hook->setFlags(flags);
  if (!name.empty() && !(flags & deafTo[commandChosen])) {
    // Zero means that the name has no command yet. Hooks without a command hold 0 too, so the
    // search must not match on it.
    const int known = int(macroCommands().commandOf(name));
    // A macro that runs again still holds the hook of its last run: the new one takes its place.
    const auto former = std::ranges::find_if(
        *hooks_, [&](const coVGAddinHook* each) { return known != 0 && each->command() == known; });
    // With 0 in the former hook, its destructor no longer passes Remove the number that the new
    // hook takes over.
    if (former != hooks_->end())
      (*former)->setCommand(0);
    else if (!coVGPeer::instance()->addPluginCommand(name, {}, {}))
      com::fail(E_INVALIDARG, texts::automationExists, {name});
    // Looked up again, because a command that was just added had no number when known was read.
    hook->setCommand(int(macroCommands().commandOf(name)));
  }
  hooks_->push_back(hook.get());
  return hook;
}

coVGAddinHook::~coVGAddinHook() {
  const std::shared_ptr<AddinHooks> all = all_.lock();
  // Once the list is gone, the command is left alone as well. A hook that was taken off the list
  // earlier still gets here and removes its command; the erase then simply finds nothing.
  if (!all) return;
  std::erase(*all, this);
  macroCommands().Remove(UINT(command_));
}
ComPtr<coVGPeer> coVGAddinHook::application() const {
  return coVGPeer::instance();
}

const com::Class& coVGAddinHook::type() {
  using H = coVGAddinHook;
  using com::property;
  static const com::Class type("AddinHook",
                               {
                                   property("Application", &H::application),
                                   property("Parent", &H::application),
                                   property("Flags", &H::flags, &H::setFlags),
                                   property("CommandID", &H::command, &H::setCommand),
                               },
                               hookEvents);
  return type;
}

const com::Class& coVGAddins::type() {
  using A = coVGAddins;
  using com::method;
  using com::property;
  static const com::Class type("Addins", {
                                             property("Application", &A::application),
                                             property("Parent", &A::application),
                                             method("Add", &A::add, "Flags=0, MacroName=\"\""),
                                             method("Remove", &A::remove, "Hook"),
                                             method("RemoveAll", &A::removeAll),
                                         });
  return type;
}
