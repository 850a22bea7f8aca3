/*
 * Loads the plug-in components that the settings list, connects them with the program and unloads
 * them again. Load takes the core list first, then the master list, whose components are created,
 * initialised and given numbers before they are added and registered. Commands, messages and news
 * of changes are then offered to the components in turn. Many calls into a plug-in go through
 * answerOf or com::callPlugin, so that a failure leaves an empty answer. UnloadAll takes the
 * components back out before it terminates them.
 */
#include "module/components/CComponentManager.h"

#include <charconv>

#include "base/Log.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/PluginStarts.h"
#include "framework/Commands.h"
#include "framework/WCmnUI_FrameWrkMgr.h"
#include "module/app/WVGApp.h"
#include "module/components/CommandNumbers.h"
#include "module/components/ComponentPages.h"
#include "module/components/ComponentPanels.h"
#include "module/components/ComponentTools.h"
#include "module/components/Deeds.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "names/texts/components.h"
#include "tools/base/StateMachine.h"

namespace fs = std::filesystem;

namespace {

// Where the numbers start. giveNumbers replaces the first entry for each component that asks; the
// others run on from one component to the next.
constexpr IComponentNumbers::Numbers firstNumbers{cmd::firstComponentCommand, 9045, 200, 512,
                                                  34816};
/// The bit of those components that this program can use; others of the family have bits too.
constexpr unsigned ofThisProgram = 2;

bool isForThisProgram(std::string_view hosts) {
  // Stays 0 when the text is empty or no number, so such an entry is passed over. "3" contains the
  // bit 2 and is accepted; "5", which is 4 + 1, is not.
  unsigned bits = 0;
  std::from_chars(hosts.data(), hosts.data() + hosts.size(), bits);
  return bits & ofThisProgram;
}

/// The libraries that a list of the settings names: those of the program first.
std::vector<fs::path> listed(std::string_view list) {
  // A library named in both settings files is listed twice. loadCore and load turn down a
  // component that they already have.
  std::vector<fs::path> files;
  const fs::path ofUser = g_pVGApp->settingsFile();
  for (const fs::path& file : {folders::program() / ofUser.filename(), ofUser}) {
    const Settings settings(file);
    for (const std::string& name : settings.keysBelow(list)) {
      const std::string key = std::string(list) + '/' + name;
      if (!isForThisProgram(settings.text(key, "HostID").value_or(""))) continue;
      auto path = settings.text(key, "InprocServer32");
      // The path may stand in the entry itself or under its CLSID; an entry with neither is
      // skipped.
      if (const auto id = settings.text(key, "CLSID"); !path && id)
        path = settings.text("CLSID/" + *id, "InprocServer32");
      if (path) files.emplace_back(*path);
    }
  }
  return files;
}

/// What a component answers, and nothing when it fails instead.
template <class Question>
auto answerOf(Question question) {
  // Starts out empty, and stays so if the question fails: an empty span, false or null, depending
  // on its type. A question must therefore have a result for which empty means "nothing".
  std::invoke_result_t<Question> answer{};
  com::callPlugin([&] { return answer = question(), S_OK; });
  return answer;
}

std::span<const ComponentCommand> commandsOf(const INubixCmn_Component& component) {
  return answerOf([&] { return component.GetRegistrationInfo(); });
}

std::span<const IDrawToolbarItemsClient::Item> itemsOf(const IDrawToolbarItemsClient& client) {
  return answerOf([&] { return client.GetItems(); });
}

void offerCommands(const INubixCmn_Component& component) {
  for (const ComponentCommand& each : commandsOf(component)) {
    // Only numbers from the range for components are offered; others are skipped without a
    // message.
    if (each.id < cmd::firstComponentCommand || each.id > cmd::lastComponentCommand) continue;
    framework::Commands::offer(
        {.id = each.id, .caption = each.caption, .icon = each.icon, .tip = each.tip});
  }
}

// The notice goes out only when the base tool is one of the component's own states, so a component
// hears nothing while another tool is active.
void tellOfCommand(INubixCmn_Component& component) {
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  const IDrawState* const tool = machine ? machine->GetBaseState() : nullptr;
  const auto* const identity = interfaceOf<IComponentIdentity>(component);
  if (!tool || !identity) return;
  const auto states = identity->GetStates();
  auto* const notice = interfaceOf<IBaseStateNotice>(component);
  if (notice && std::ranges::find(states, tool->GetStateID()) != states.end())
    notice->OnBaseStateCommand();
}

template <class Component>
void* interfaceAmong(const std::vector<Component*>& all, const GUID& component, const GUID& id) {
  for (Component* const each : all) {
    // The first component with the wanted ID settles the search, even if it answers null for the
    // interface.
    const auto* const identity = interfaceOf<IComponentIdentity>(*each);
    if (identity && identity->GetComponentID() == component)
      return answerOf([&] { return each->GenericQuery(id); });
  }
  return nullptr;
}

}  // namespace

CComponentManager& componentManager() {
  static CComponentManager manager;
  return manager;
}

template <class Component>
Component* CComponentManager::make(const fs::path& file, const char* function) {
  const auto library = com::PluginLibrary::open(file);
  if (!library) {
    logWarning(library.reason());
    leaveOut(file, texts::componentUnusable);
    return nullptr;
  }
  auto* const create = library->find<Component*()>(function);
  Component* component = nullptr;
  if (!create || FAILED(com::callPlugin([&] { return component = create(), S_OK; })) ||
      !component) {
    leaveOut(file, texts::componentUnusable);
    return nullptr;
  }
  // Reached only when a component has come of the library. It is listed even if that component
  // fails to start later, so UnloadAll still calls its DestroyNubixComponent.
  library->keep();
  libraries_.push_back(*library);
  return component;
}

void CComponentManager::Load(IDispatch& application, WCmnUI_FrameWrkMgr& framework) {
  free_ = firstNumbers;
  CommandNumbers commands;
  com::PluginStarts starts;
  for (const fs::path& file : listed("CoreComponentList"))
    starts.begin(file) ? loadCore(file) : leaveOut(file, texts::componentFatal);
  for (const fs::path& file : listed("MasterComponentList")) {
    // A file that begin turns down is not opened at all, but reported among the troubles.
    if (!starts.begin(file)) {
      leaveOut(file, texts::componentFatal);
    } else if (INubixCmn_Component* const component = load(file, application, commands)) {
      // Added only now that it has started and has its numbers, because AddComponent offers its
      // commands under them.
      AddComponent(*component);
      RegisterWithFramework(*component, framework);
      components::restoreOptions(*component);
    }
  }
  commands.keep();
}

void CComponentManager::loadCore(const fs::path& file) {
  auto* const component = make<IDrawCoreComponent>(file, "CreateDrawCoreComponent");
  if (!component || std::ranges::count(coreComponents_, component) != 0) return;
  if (SUCCEEDED(com::callPlugin([&] { return component->Initialize(); }))) {
    // Listed only after a successful start, so UnloadAll terminates no core component that never
    // started.
    coreComponents_.push_back(component);
  } else {
    leaveOut(file, texts::componentNotStarted);
  }
}

INubixCmn_Component* CComponentManager::load(const fs::path& file, IDispatch& application,
                                             CommandNumbers& commands) {
  auto* const component = make<INubixCmn_Component>(file, "CreateNubixComponent");
  // A file listed twice may hand out the same component again. It is dropped without a message and
  // not initialised a second time.
  if (!component || ContainsComponent(*component)) return nullptr;
  // The && keeps the order: numbers are given only to a component that has been initialised. A
  // failure of either leaves it out.
  const bool hasStarted =
      SUCCEEDED(com::callPlugin([&] { return component->Initialize(application); })) &&
      giveNumbers(*component, commands);
  if (!hasStarted) leaveOut(file, texts::componentNotStarted);
  return hasStarted ? component : nullptr;
}

IDrawToolbarItemsClient* CComponentManager::clientOf(UINT item) const {
  for (INubixCmn_Component* const each : components_) {
    auto* const client = interfaceOf<IDrawToolbarItemsClient>(*each);
    if (client &&
        std::ranges::count(itemsOf(*client), item, &IDrawToolbarItemsClient::Item::id) > 0)
      return client;
  }
  return nullptr;
}

void CComponentManager::RegisterWithFramework(INubixCmn_Component& component,
                                              WCmnUI_FrameWrkMgr& framework) {
  components::registerPanels(component, framework);
  auto* const client = interfaceOf<IDrawToolbarItemsClient>(component);
  if (!client) return;
  for (const IDrawToolbarItemsClient::Item& item : itemsOf(*client)) {
    if (item.id < cmd::firstComponentCommand || item.id > cmd::lastComponentCommand) continue;
    framework::Commands::offer(
        {.id = item.id, .kind = framework::Command::Kind::box, .caption = item.caption});
    const units::Range range{item.least, item.most};
    framework.registerFields(
        item.id,
        {framework::NumberField{
            .label = {item.label, ""},
            .format = [range] { return NumberFormat{.range = range, .unit = Unit::plain}; },
            .value = [this, id = item.id]() -> std::optional<double> {
              // The client is sought at each call and not held, so that a field which outlasts its
              // component finds none and shows no value.
              const IDrawToolbarItemsClient* const client = clientOf(id);
              return client ? answerOf([&] { return client->GetValue(id); }) : std::nullopt;
            },
            .change =
                [this, &component, id = item.id](double value) {
                  // Sought again for the same reason; without a client nothing is applied and
                  // component is not touched.
                  auto* const client = clientOf(id);
                  if (!client) return;
                  const auto apply = [&] { return client->Apply(id, value), S_OK; };
                  WVGDoc* const drawing = GetActiveVGDoc();
                  drawing ? components::letDraw(component, *drawing, apply)
                          : components::letDo(component, apply);
                }}});
  }
}

void CComponentManager::leaveOut(const fs::path& file, TextId sentence) {
  const std::string trouble = filled(loadString(sentence), {file.string()});
  logWarning(trouble);
  // One sentence to a line, with no line break before the first.
  troubles_ += (troubles_.empty() ? "" : "\n") + trouble;
}

bool CComponentManager::giveNumbers(INubixCmn_Component& component, CommandNumbers& commands) {
  auto* const numbers = interfaceOf<IComponentNumbers>(component);
  // A component that does not ask for numbers is fine as it is.
  if (!numbers) return true;
  // Names must differ, as numbers are kept by name. One that is taken gets apostrophes until it is
  // free: a second "Blur" becomes "Blur'".
  std::string name = component.GetComponentName();
  while (commands.isTaken(name)) name += '\'';
  // Until the component has answered, one command is assumed.
  IComponentNumbers::Numbers taken{1};
  const auto ask = [&] {
    // Finds a place for as many commands as are known so far; 0 means that there is none, and then
    // the component is not asked.
    free_[0] = commands.placeFor(name, taken[0]);
    return free_[0] != 0 && SUCCEEDED(com::callPlugin([&] {
             return taken = numbers->AssignIdentifierRanges(free_), S_OK;
           }));
  };
  // Say one command was placed at 100 and the component answers that it takes 5. If five fit there
  // as well, placeFor gives 100 again. If it gives 200, the component is asked a second time, now
  // with 200, and has to fit there.
  const auto fits = [&] { return taken[0] == 0 || commands.placeFor(name, taken[0]) == free_[0]; };
  // Only then it has said how many it takes.
  if (!ask() || (!fits() && !(ask() && fits()))) return false;
  if (taken[0] > 0) commands.take(name, {free_[0], taken[0]});
  // The next component starts behind what was taken: 9045 with 3 taken goes on at 9048. The sum in
  // the first entry does not matter, since ask sets it anew.
  std::ranges::transform(free_, taken, free_.begin(), std::plus());
  return true;
}

void CComponentManager::UnloadAll() {
  const auto end = [](IComponent& component) {
    com::callPlugin([&] { return component.Terminate(), S_OK; });
  };
  // RemoveComponent shortens the list, so the loop takes the front until nothing is left. It also
  // asks the component for its commands and items once more, which is why Terminate comes after
  // it.
  while (!components_.empty()) {
    INubixCmn_Component& component = *components_.front();
    RemoveComponent(component);
    end(component);
  }
  for (IDrawCoreComponent* const each : std::exchange(coreComponents_, {})) end(*each);
  // The libraries come last, when their components have been terminated. The exchange empties the
  // list, so a second call finds nothing to do.
  for (const com::PluginLibrary& library : std::exchange(libraries_, {})) {
    if (auto* const destroy = library.find<void()>("DestroyNubixComponent"))
      com::callPlugin([&] { return destroy(), S_OK; });
  }
}

void CComponentManager::AddComponent(INubixCmn_Component& component) {
  if (ContainsComponent(component)) return;
  components_.push_back(&component);
  offerCommands(component);
  components::registerTools(component);
  // The pages are built from the whole list, so this needs the new component to be in it already.
  components::registerPages(components_);
}

void CComponentManager::RemoveComponent(INubixCmn_Component& component) {
  // Erased first, so that registerPages gets the list without it. For a component that was never
  // added there is nothing to withdraw.
  if (std::erase(components_, &component) == 0) return;
  components::registerPages(components_);
  components::withdrawTools(component);
  components::withdrawPanels(component);
  for (const ComponentCommand& command : commandsOf(component))
    framework::Commands::withdraw(command.id);
  if (const auto* const client = interfaceOf<IDrawToolbarItemsClient>(component)) {
    for (const auto& item : itemsOf(*client)) framework::Commands::withdraw(item.id);
  }
}

bool CComponentManager::ContainsComponent(const INubixCmn_Component& component) const {
  return std::ranges::find(components_, &component) != components_.end();
}

// The first component that takes the command ends the round, so the order of loading decides
// between two that would.
bool CComponentManager::RouteCommand(UINT command, int code, CCmdUI* ui, bool isQuestion) {
  for (INubixCmn_Component* const each : GetComponents()) {
    if (isQuestion || code == CN_UPDATE_COMMAND_UI) {
      // A question wants to know only whether somebody handles the command. The state then goes
      // into this object, and the caller's ui stays as it was.
      CCmdUI unseen(command);
      CCmdUI& shown = isQuestion || !ui ? unseen : *ui;
      if (components::updateTool(*each, command, shown)) return true;
      ComponentCommandState state;
      // Also false when the call fails; then the next component is asked.
      if (!answerOf([&] { return each->UpdateCommandUI(command, state); })) continue;
      shown.Enable(state.isEnabled);
      shown.SetCheck(state.isChecked);
      if (!state.caption.empty()) shown.SetText(state.caption);
      return true;
    } else if (code == CN_COMMAND) {
      if (components::chooseTool(*each, command)) return true;
      const HRESULT done = components::letDo(*each, [&] {
        const HRESULT own = each->ExecuteCommand(command);
        // S_FALSE counts as success for SUCCEEDED, so it has to be ruled out separately: it says
        // that the command is not the component's own.
        if (own != S_FALSE && SUCCEEDED(own)) tellOfCommand(*each);
        return own;
      });
      // A failure counts as handled too, so the command does not go on to another component after
      // this one has tried it.
      if (done != S_FALSE) return true;
    }
  }
  return false;
}

void CComponentManager::tellOfChange(IComponentChanges::Change change) const {
  for (INubixCmn_Component* const each : GetComponents()) {
    if (auto* const listener = interfaceOf<IComponentChanges>(*each))
      com::callPlugin([&] { return listener->OnChange(change), S_OK; });
  }
}

bool CComponentManager::OfferMessage(const std::array<std::int32_t, 4>& message) {
  // Stops at the first component that answers true; those after it do not see the message.
  return std::ranges::any_of(GetComponents(), [&](INubixCmn_Component* each) {
    return answerOf([&] { return each->OfferMessage(message); });
  });
}

INubixCmn_Component* CComponentManager::FindComponent(std::string_view name) const {
  // Case does not matter here, whereas FindEffectComponent compares its name exactly.
  const auto found = std::ranges::find_if(components_, [&](const INubixCmn_Component* each) {
    return equalsIgnoringCase(each->GetComponentName(), name);
  });
  return found == components_.end() ? nullptr : *found;
}

INubixCmn_Component* CComponentManager::FindEffectComponent() const {
  const auto found = std::ranges::find(components_, std::string_view("NubixEffectComponent"),
                                       &INubixCmn_Component::GetComponentName);
  return found == components_.end() ? nullptr : *found;
}

void* CComponentManager::GetComponentInterface(const GUID& component, const GUID& id) const {
  void* const found = interfaceAmong(components_, component, id);
  // The core components are asked when the others have no such component, or when it answered
  // null.
  return found ? found : interfaceAmong(coreComponents_, component, id);
}
