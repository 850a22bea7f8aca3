// Name, colour and state of a layer.
#pragma once

#include "document/operations/Layers.h"
#include "windows/dialogs/CDialog.h"

class LayerPropertiesDialog : public CDialog {
 public:
  explicit LayerPropertiesDialog(const document::Node& layer);
  /// What the user has changed; the layers are not in it.
  IDrawLayerEditData changes;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  std::string name_;
  document::NodeFlags flags_;
  bool isOrdinary_;
  bool overridesColours_;
};
