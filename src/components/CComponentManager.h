// Loads the components that the settings list, and offers them what the program leaves.
#pragma once

#include <filesystem>

#include "base/TextId.h"
#include "com/PluginLibrary.h"
#include "module/app/IDrawComponentManager.h"

class CommandNumbers;
class WCmnUI_FrameWrkMgr;

class CComponentManager final : public IDrawComponentManager {
 public:
  /// With what they show on bars; before these are made. One that can't be used is left out, and
  /// the log says why.
  void Load(IDispatch& application, WCmnUI_FrameWrkMgr& framework);
  /// Those for the user, in sentences; once.
  std::string takeTroubles() { return std::exchange(troubles_, {}); }
  void UnloadAll();
  void tellOfChange(IComponentChanges::Change change) const;

  std::vector<INubixCmn_Component*> GetComponents() const override { return components_; }
  std::vector<IDrawCoreComponent*> GetCoreComponents() const override { return coreComponents_; }
  void AddComponent(INubixCmn_Component& component) override;
  void RemoveComponent(INubixCmn_Component& component) override;
  bool ContainsComponent(const INubixCmn_Component& component) const override;

  bool RouteCommand(UINT command, int code, CCmdUI* ui, bool isQuestion) override;
  bool OfferMessage(const std::array<std::int32_t, 4>& message) override;

  INubixCmn_Component* FindComponent(std::string_view name) const override;
  INubixCmn_Component* FindEffectComponent() const override;
  void* GetComponentInterface(const GUID& component, const GUID& id) const override;

 private:
  template <class Component>
  Component* make(const std::filesystem::path& file, const char* function);
  /// Null once the component that has it is gone.
  IDrawToolbarItemsClient* clientOf(UINT item) const;
  void loadCore(const std::filesystem::path& file);
  /// Null for one that is of no use.
  INubixCmn_Component* load(const std::filesystem::path& file, IDispatch& application,
                            CommandNumbers& commands);
  bool giveNumbers(INubixCmn_Component& component, CommandNumbers& commands);
  void RegisterWithFramework(INubixCmn_Component& component, WCmnUI_FrameWrkMgr& framework);
  void leaveOut(const std::filesystem::path& file, TextId sentence);

  std::vector<INubixCmn_Component*> components_;
  std::vector<IDrawCoreComponent*> coreComponents_;
  std::vector<com::PluginLibrary> libraries_;
  IComponentNumbers::Numbers free_{};
  std::string troubles_;
};

CComponentManager& componentManager();
