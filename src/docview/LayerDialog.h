// The dialogs of the layer commands. They only ask: the command that opened one does the rest.
#pragma once

#include "document/operations/Layers.h"
#include "windows/dialogs/WTrackingDlg.h"

/// Name, colour and state of one layer, or what several have in common.
class LayerPropertiesDialog : public WTrackingDlg {
 public:
  /// At least one, and none that is gone.
  explicit LayerPropertiesDialog(document::Nodes layers);

  /// What the user has changed.
  IDrawLayerEditData changes;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  std::vector<const document::Node*> layers() const;
  /// As the layers are now: checked, unchecked or mixed.
  int stateOf(int box) const;
  bool holds(document::PathType kind) const;
  bool isRenamed() const;
  void enableControls();
  void OnColour();
  void OnSetUp();
};
