// How a dimension is written, or what a callout says.
#pragma once

#include "document/Recipe.h"
#include "windows/dialogs/CDialog.h"

class DimensionDialog : public CDialog {
 public:
  /// Without words it is about the dimensions that will be drawn.
  DimensionDialog(document::DimensionRecipe recipe, std::optional<std::string> words);

  document::DimensionRecipe recipe;
  std::optional<std::string> words;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  bool isCallout() const { return recipe.kind == document::DimensionRecipe::Kind::leader; }
  void OnFollows();
};
