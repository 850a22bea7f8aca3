// The components that are loaded, for whoever offers them something.
#pragma once

#include <vector>

#include "com/plugins/INubixCmn_Component.h"

class IDrawComponentManager {
 public:
  virtual ~IDrawComponentManager() = default;

  /// In the order in which they were loaded. Each walk has its own list: a component may begin
  /// another walk meanwhile.
  virtual std::vector<INubixCmn_Component*> GetComponents() const = 0;
  virtual std::vector<IDrawCoreComponent*> GetCoreComponents() const = 0;
  /// One that is there already is not added again.
  virtual void AddComponent(INubixCmn_Component& component) = 0;
  virtual void RemoveComponent(INubixCmn_Component& component) = 0;
  virtual bool ContainsComponent(const INubixCmn_Component& component) const = 0;

  /// Carries out a command that nobody else in the program handles, or asks for its state. With
  /// `isQuestion` nothing runs: the answer is whether a component would handle it.
  virtual bool RouteCommand(UINT command, int code, CCmdUI* ui, bool isQuestion) = 0;
  /// To one after the other, until one takes it.
  virtual bool OfferMessage(const std::array<std::int32_t, 4>& message) = 0;

  /// By its name, in upper or lower case; null when there is none.
  virtual INubixCmn_Component* FindComponent(std::string_view name) const = 0;
  /// The one that brings effects for bitmaps.
  virtual INubixCmn_Component* FindEffectComponent() const = 0;
  /// Of either kind. Null when there is no such component, or it has no such interface.
  virtual void* GetComponentInterface(const GUID& component, const GUID& id) const = 0;
};

/// Null while nothing loads components.
IDrawComponentManager* GetAppComponentManager();
void SetAppComponentManager(IDrawComponentManager* manager);
