// The kinds, fills, outlines and effects that a search may ask for, each as a tree of boxes to
// tick.

#include "base/Strings.h"
#include "module/finding/CFRWizardSheet.h"
#include "module/finding/Summary.h"
#include "module/selection/ObjectKinds.h"
#include "names/dialogs/FindWhat.h"
#include "names/texts/finding.h"
#include "windows/controls/WCheckTree.h"

namespace finding {

namespace {

// Every box in the trees is a Leaf with two functions, one that reads the search and one that
// changes it. bind builds the trees, OnSetActive sets the ticks from info, and keep carries them
// back when the user goes on or back. A new box needs no more than one call of add.
class WhatPage : public WizardPage {
 public:
  explicit WhatPage(CFRWizardSheet& wizard) : WizardPage(dialogs::findWhat, wizard) {}

  bool OnSetActive() override {
    // Done at each visit, so that the ticks follow what info holds by then.
    for (const Leaf& leaf : leaves_) {
      leaf.tree->SetCheckState(leaf.item, leaf.isChosen() ? WCheckTree::on : WCheckTree::off);
    }
    return WizardPage::OnSetActive();
  }

  int OnWizardNext() override {
    // Comes before the base class turns the page, so that info is up to date by then.
    keep();
    return WizardPage::OnWizardNext();
  }
  int OnWizardBack() override {
    keep();
    return WizardPage::OnWizardBack();
  }

 protected:
  using enum dialogs::FindWhat::Control;

  void bind() override {
    bindCheck(
        allKinds, [this] { return info().allKinds; }, [this](bool on) { info().allKinds = on; });
    // The box asks for all effects while the field says that one is enough, so both directions
    // negate.
    bindCheck(
        allEffects, [this] { return !info().oneEffectIsEnough; },
        [this](bool on) { info().oneEffectIsEnough = !on; });
    bindCheck(
        byName, [this] { return info().byNameOnly; }, [this](bool on) { info().byNameOnly = on; });
    plantKinds(*GetDlgItem<WCheckTree>(kinds));
    plantFills(*GetDlgItem<WCheckTree>(fills));
    plantOutlines(*GetDlgItem<WCheckTree>(outlines));
    plantEffects(*GetDlgItem<WCheckTree>(effects));
  }

  void showRest() override {
    WizardPage::showRest();
    // The trees are only greyed; keep still writes their ticks. The tree of kinds depends on
    // allKinds too and is therefore treated apart.
    for (const int id : {allKinds, fills, outlines, effects, allEffects})
      enableItem(id, !info().byNameOnly);
    enableItem(kinds, !info().byNameOnly && !info().allKinds);
  }

 private:
  struct Leaf {
    WCheckTree* tree;
    HTREEITEM item;
    std::function<bool()> isChosen;
    std::function<void(bool)> choose;
  };

  void add(WCheckTree& tree, HTREEITEM parent, const std::string& name,
           std::function<bool()> isChosen, std::function<void(bool)> choose) {
    leaves_.push_back({&tree, tree.InsertItem(withCapital(name), WCheckTree::off, parent),
                       std::move(isChosen), std::move(choose)});
  }
  // chosen says which set in CFindInfo the box belongs to, and number which member of it. The
  // number also ends the name of the text: "search.fill-" and 2 give "search.fill-2". The
  // functions run long after this call, so they hold copies of both.
  template <class Number>
  void addNumbered(WCheckTree& tree, HTREEITEM parent, const std::string& id, Number number,
                   Chosen<Number> CFindInfo::*chosen) {
    add(
        tree, parent, loadString(id + std::to_string(int(number))),
        [=, this] { return has(info().*chosen, number); },
        [=, this](bool on) { (info().*chosen).set(std::size_t(number), on); });
  }
  // A heading gets no Leaf, so OnSetActive and keep pass it over.
  static HTREEITEM addHeading(WCheckTree& tree, const std::string& name) {
    return tree.InsertItem(withCapital(name), WCheckTree::off);
  }

  void plantKinds(WCheckTree& tree) {
    constexpr auto id = "search.kind-";
    // Written out by hand: the order here is the one that the user sees, and a kind that this
    // method does not name gets no box.
    for (const Kind kind :
         {Kind::curve, Kind::rectangle, Kind::ellipse, Kind::polygon, Kind::connector}) {
      addNumbered(tree, TVI_ROOT, id, kind, &CFindInfo::kinds);
    }
    const auto addGroup = [&](TextId name, std::initializer_list<Kind> members) {
      const HTREEITEM heading = addHeading(tree, loadString(name));
      for (const Kind kind : members) addNumbered(tree, heading, id, kind, &CFindInfo::kinds);
      tree.Expand(heading);
    };
    addGroup(texts::searchKind5, {Kind::artisticText, Kind::paragraphText, Kind::textOnPath});
    addGroup(texts::searchKind9, {Kind::linearDimension, Kind::angularDimension});
    addGroup(texts::searchKind14, {Kind::bitmap, Kind::embedded, Kind::model});
  }

  void plantFills(WCheckTree& tree) {
    for (int i = 0; i < int(FillType::count); ++i)
      addNumbered(tree, TVI_ROOT, "search.fill-", FillType(i), &CFindInfo::fills);
    plantColours(tree, &CFindInfo::fillColours);
  }

  void plantOutlines(WCheckTree& tree) {
    const auto addSwitch = [&](TextId name, bool CFindInfo::*chosen) {
      add(
          tree, TVI_ROOT, loadString(name), [=, this] { return info().*chosen; },
          [=, this](bool on) { info().*chosen = on; });
    };
    addSwitch(texts::searchOutline0, &CFindInfo::noOutline);
    addSwitch(texts::searchOutline1, &CFindInfo::anyOutline);
    plantColours(tree, &CFindInfo::outlineColours);
  }

  void plantColours(WCheckTree& tree, ColourGroups CFindInfo::*colours) {
    // group points to one of two sets, of models or of palette numbers, whose types differ, hence
    // auto. The functions copy group and member, which are gone by the time the boxes are used.
    const auto addMember = [&](HTREEITEM heading, const std::string& name, auto group,
                               auto member) {
      add(
          tree, heading, name, [=, this] { return (info().*colours.*group).contains(member); },
          [=, this](bool on) {
            if (on) {
              (info().*colours.*group).insert(member);
            } else {
              (info().*colours.*group).erase(member);
            }
          });
    };
    const HTREEITEM models = addHeading(tree, loadString(texts::searchModelsHeading));
    for (const auto& [model, name] : colourModels())
      addMember(models, name, &ColourGroups::models, model);
    const HTREEITEM palettes = addHeading(tree, loadString(texts::searchPalettesHeading));
    for (const auto& [palette, name] : colourPalettes())
      addMember(palettes, name, &ColourGroups::palettes, palette);
  }

  void plantEffects(WCheckTree& tree) {
    // Also by hand: a new member of Effect gets its box only when it is added here.
    for (const Effect effect :
         {Effect::envelope, Effect::perspective, Effect::blend, Effect::extrusion, Effect::contour,
          Effect::lens, Effect::container, Effect::colourMask, Effect::transparency, Effect::shadow,
          Effect::rollover}) {
      addNumbered(tree, TVI_ROOT, "search.effect-", effect, &CFindInfo::effects);
    }
  }

  void keep() {
    // Each leaf is written, ticked or not, so that a removed tick takes its entry out again. Any
    // state but on counts as not chosen.
    for (const Leaf& leaf : leaves_)
      leaf.choose(leaf.tree->GetCheckState(leaf.item) == WCheckTree::on);
  }

  // Grows while bind plants the trees and is not cleared, so each tree is to be planted once.
  std::vector<Leaf> leaves_;
};

}  // namespace

Page makeWhatPage(CFRWizardSheet& wizard) {
  return std::make_unique<WhatPage>(wizard);
}

}  // namespace finding
