// How a dimension is written, or what a callout says.
#pragma once

#include <functional>
#include <vector>

#include "document/Recipe.h"
#include "windows/dialogs/CDialog.h"

class DimensionDialog : public CDialog {
 public:
  using Recipes = std::vector<document::DimensionRecipe>;

  /// Only a single one has words. Without any, and without several, it is about the dimensions that
  /// will be drawn.
  DimensionDialog(document::DimensionRecipe recipe, std::optional<std::string> words,
                  Recipes several = {});

  /// Leaves alone in what several differ, unless the user has chosen there.
  void applyTo(document::DimensionRecipe& one) const;

  document::DimensionRecipe recipe;
  std::optional<std::string> words;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  bool isCallout() const { return recipe.kind == document::DimensionRecipe::Kind::leader; }
  template <class Value>
  bool differIn(Value document::DimensionRecipe::*value) const;
  void OnFollows();

  const Recipes several_;
  std::vector<std::function<void(document::DimensionRecipe&)>> choices_;
};
