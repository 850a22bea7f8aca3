/*
 * Puts the pages of components into the option and property dialogs and carries their values from
 * run to run. restoreOptions has to come before the user can change anything, because it notes the
 * values a component starts with and then applies the kept ones. After that a ComponentPage shows
 * the numbers of one page, and its OnOK applies them and calls keepOptions, which stores what
 * differs from the noted start. registerPages fills fixed spans of page numbers anew at each call,
 * so it can follow a changed list of components.
 */
#include "module/components/ComponentPages.h"

#include <charconv>
#include <map>

#include "base/Log.h"
#include "base/Settings.h"
#include "com/PluginLibrary.h"
#include "module/app/ComponentObjects.h"
#include "module/app/WVGApp.h"
#include "module/components/Deeds.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "module/frame/PropertyPages.h"
#include "module/selection/WSelectionInfo.h"
#include "names/dialogs/ComponentPage.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

namespace components {

namespace {

using Page = IToolOptionPages::Page;
using Number = IToolOptionPages::Number;

// Empty when the component has no IToolOptionPages, so code that loops over the result may use
// that interface without testing for null.
std::vector<Page> pagesOf(INubixCmn_Component& component) {
  std::vector<Page> pages;
  if (const auto* const owner = interfaceOf<IToolOptionPages>(component))
    com::callPlugin([&] { return pages = owner->GetPages(), S_OK; });
  return pages;
}

// ---- Options

namespace ids = dialogs::ComponentPage;
// The dialog has this many places with consecutive control ids: place i uses label1 + i and value1
// + i, or choiceLabel1 + i and choice1 + i. The constructor cuts off later numbers, so the loops
// stay within the controls.
constexpr std::size_t mostNumbers = 6;

class ComponentPage : public CPropertyPage {
 public:
  ComponentPage(INubixCmn_Component& component, std::size_t place)
      : CPropertyPage(dialogs::componentPage), component_(component), place_(place) {
    const std::vector<Page> pages = pagesOf(component);
    if (place < pages.size()) numbers_ = pages[place].numbers;
    if (numbers_.size() > mostNumbers) numbers_.resize(mostNumbers);
  }

 protected:
  bool OnInitDialog() override {
    for (std::size_t i = 0; i < mostNumbers; ++i) {
      const bool isThere = i < numbers_.size(), isChoice = isThere && !numbers_[i].choices.empty();
      // Each place has both sets of controls; at most one set stays visible, and neither where the
      // page has fewer numbers.
      initialise(ids::label1, ids::value1, i, isThere && !isChoice);
      initialise(ids::choiceLabel1, ids::choice1, i, isChoice);
      if (isChoice) {
        for (const char* const each : numbers_[i].choices) choice(i).AddString(each);
        // For a choice the value is the index in choices: 2 selects the third. OnOK hands the
        // index back the same way.
        choice(i).SetCurSel(int(numbers_[i].value));
      } else if (isThere) {
        value(i).Initialize({.range = {numbers_[i].least, numbers_[i].most}}, numbers_[i].value);
      }
    }
    return CPropertyPage::OnInitDialog();
  }

  void OnOK() override {
    std::vector<double> values;
    for (std::size_t i = 0; i < numbers_.size(); ++i)
      values.push_back(numbers_[i].choices.empty() ? value(i).GetValue() : choice(i).GetCurSel());
    letDo(component_,
          [&] { return interfaceOf<IToolOptionPages>(component_)->Apply(place_, values), S_OK; });
    // After Apply, since keepOptions reads the values back from the component and not from the
    // controls.
    keepOptions(component_);
    CPropertyPage::OnOK();
  }

 private:
  WNumbox& value(std::size_t i) { return *GetDlgItem<WNumbox>(ids::value1 + int(i)); }
  CComboBox& choice(std::size_t i) { return *GetDlgItem<CComboBox>(ids::choice1 + int(i)); }
  void initialise(int label, int control, std::size_t i, bool isShown) {
    if (isShown) return SetDlgItemText(label + int(i), numbers_[i].label);
    for (const int each : {label, control}) GetDlgItem<CWnd>(each + int(i))->ShowWindow(SW_HIDE);
  }

  INubixCmn_Component& component_;
  std::size_t place_;
  std::vector<Number> numbers_;
};

constexpr auto keptOptions = "Components/Options";

// The key in the settings. It is made of names that can be seen, so a changed title or label no
// longer finds its kept value, and equal labels on one page share an entry.
std::string nameOf(const INubixCmn_Component& component, const Page& page, const Number& number) {
  return std::string(component.GetComponentName()) + '/' + page.title + '/' + number.label;
}

/// What components begin with. That is not kept: the next version of one may begin with more.
std::map<std::string, double>& usualOptions() {
  static std::map<std::string, double> all;
  return all;
}

// to_chars writes the shortest digits that from_chars reads back as the same double, whatever the
// locale, so a kept value returns unchanged.
std::string textOf(double value) {
  char digits[32];
  return {digits, std::to_chars(digits, std::end(digits), value).ptr};
}

/// The one that was set in an earlier run, where the component still takes it.
double keptValue(const Settings& settings, const std::string& name, const Number& number) {
  const std::string text = settings.text(keptOptions, name).value_or("");
  double value = 0;
  const bool isNumber =
      std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc();
  // With least 1 and most 10, a kept 12 is dropped and the component's present value stands, as it
  // does for a missing or unreadable text.
  return isNumber && value >= number.least && value <= number.most ? value : number.value;
}

// ---- Properties of shapes

/// Whether nothing else is selected but shapes of a component.
bool areShapesOf(std::string_view maker) {
  const WVGDoc* const document = GetActiveVGDoc();
  // all_of holds for an empty selection, hence the separate test. A node that isn't found or has
  // no maker makes the answer false.
  return document && !document->selection().isEmpty() &&
         std::ranges::all_of(document->selection().ids(), [&](document::NodeId id) {
           const document::Node* const node = document->version().find(id);
           const auto* const name =
               node ? ofComponents::nameOfMaker(ofComponents::Kind::shape, *node) : nullptr;
           return name && *name == maker;
         });
}

// Gives a page only for a component with both interfaces, the customShapes flag and at least one
// item that has isOfShape. An early S_FALSE leaves rows empty, which the end turns into nullopt.
std::optional<PropertyPage> propertiesOfShapes(INubixCmn_Component& component) {
  PropertyPage page;
  com::callPlugin([&] {
    const auto* const client = interfaceOf<IDrawToolbarItemsClient>(component);
    const auto* const maker = interfaceOf<IDrawComponentAutomation>(component);
    if (!client || !maker || !(maker->GetFlags() & IDrawComponentAutomation::customShapes))
      return S_FALSE;
    page.title = maker->GetName();
    page.suits = [name = page.title](const WSelectionInfo& info) {
      return info.HasSelection() && areShapesOf(name);
    };
    for (const IDrawToolbarItemsClient::Item& item : client->GetItems())
      if (item.isOfShape) page.rows.push_back({item.id});
    return S_OK;
  });
  return page.rows.empty() ? std::nullopt : std::optional(std::move(page));
}

}  // namespace

void registerPages(const std::vector<INubixCmn_Component*>& components) {
  // The whole span is cleared first, as there may be fewer pages than before. The make functions
  // registered below hold pointers to components, so pages of one that is gone must not stay.
  for (int number = optionsOf::firstOfComponents; number <= optionsOf::lastOfComponents; ++number)
    withdrawOptionPage(number);
  for (int number = propertiesOf::firstOfComponents; number <= propertiesOf::lastOfComponents;
       ++number)
    withdrawPropertyPage(number);
  int option = optionsOf::firstOfComponents, properties = propertiesOf::firstOfComponents;
  for (INubixCmn_Component* const component : components) {
    const std::vector<Page> pages = pagesOf(*component);
    for (std::size_t i = 0; i < pages.size() && option <= optionsOf::lastOfComponents; ++i) {
      const std::string title = pages[i].title;
      registerOptionPage(
          {.number = option++,
           .parent = optionsOf::toolbox,
           .make = [component, i] { return std::make_unique<ComponentPage>(*component, i); },
           .title = title.empty() ? component->GetComponentName() : title});
    }
    auto ofShapes = propertiesOfShapes(*component);
    if (!ofShapes || properties > propertiesOf::lastOfComponents) continue;
    ofShapes->number = properties++;
    registerPropertyPage(*std::move(ofShapes));
  }
}

void keepOptions(INubixCmn_Component& component) {
  Settings settings(g_pVGApp->settingsFile());
  for (const Page& page : pagesOf(component)) {
    for (const Number& number : page.numbers) {
      const std::string name = nameOf(component, page, number);
      // If 5 was noted at the start, 7 is stored, and a return to 5 removes the entry. A value
      // with no note from restoreOptions is stored in any case.
      const auto usual = usualOptions().find(name);
      if (usual != usualOptions().end() && usual->second == number.value) {
        settings.remove(keptOptions, name);
      } else {
        settings.set(keptOptions, name, textOf(number.value));
      }
    }
  }
  if (const Result saved = settings.save(); !saved) logWarning(saved.reason());
}

void restoreOptions(INubixCmn_Component& component) {
  const Settings settings(g_pVGApp->settingsFile());
  const std::vector<Page> pages = pagesOf(component);
  for (std::size_t i = 0; i < pages.size(); ++i) {
    std::vector<double> values;
    for (const Number& number : pages[i].numbers) {
      const std::string name = nameOf(component, pages[i], number);
      // Noted from pages fetched before the first Apply, so a restored value can't pass for the
      // component's own. A second call for the same component would overwrite the notes with its
      // values at that time.
      usualOptions()[name] = number.value;
      values.push_back(keptValue(settings, name, number));
    }
    if (std::ranges::equal(values, pages[i].numbers, {}, {}, &Number::value)) continue;
    com::callPlugin(
        [&] { return interfaceOf<IToolOptionPages>(component)->Apply(i, values), S_OK; });
  }
}

}  // namespace components
