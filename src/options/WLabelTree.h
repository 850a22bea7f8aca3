// The sheets of labels in a tree, by who makes them.
#pragma once

#include "document/LabelTemplates.h"
#include "windows/controls/CTreeCtrl.h"

class WLabelTree {
 public:
  /// Both outlive it.
  WLabelTree(CTreeCtrl& tree, const WLabelTemplates& all) : tree_(tree), all_(all) {}

  void Rebuild();
  /// Null for a maker, and when nothing is selected.
  const LabelTemplate* GetSelectedLabel() const;
  /// False when it isn't listed; then nothing is selected any more.
  bool SelectLabel(const LabelTemplate& label);
  void SelectFirstLabel();

 private:
  CTreeCtrl& tree_;
  const WLabelTemplates& all_;
};
