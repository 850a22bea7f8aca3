// What tools and components may ask of the panels beside the drawing. Each panel's feature fills
// what it can do; without it nothing happens.
#pragma once

#include <functional>

#include "com/Guid.h"
#include "document/WNodeHandle.h"

class CZozivorDoc;

struct IVGDockerCommands {
  /// The keyboard goes to the fields of object data, if they are to be seen.
  std::function<void()> FocusObjectDataField = [] {};
  /// The object that panels are about when one is selected, or an effect with what it is made from;
  /// none for other selections.
  std::function<WNodeHandle(const CZozivorDoc& document)> GetEffectControlObject =
      [](const CZozivorDoc&) { return WNodeHandle(); };
  /// The page of exact transformations that was used last.
  std::function<GUID()> GetTransformPageGuid = [] { return GUID(); };
  /// An unknown page is that for moving.
  std::function<void(const GUID& page)> ShowTransformPage = [](const GUID&) {};
  /// The panel for outlines, if it is open, takes over that of an object.
  std::function<void(const WNodeHandle& object)> ShowOutlineInPenDocker = [](const WNodeHandle&) {};
};

/// One for the whole program.
IVGDockerCommands& GetDockerCommands();
