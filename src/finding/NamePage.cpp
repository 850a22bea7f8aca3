// Names and styles that a search asks for.

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/CFRWizardSheet.h"
#include "module/selection/StyleUse.h"
#include "names/dialogs/FindName.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"

namespace finding {

namespace {

class NamePage : public WizardPage {
 public:
  explicit NamePage(CFRWizardSheet& wizard) : WizardPage(dialogs::findName, wizard) {}

  // Gives the style condition something to begin with. A style that the search already names is
  // kept, and with an empty list nothing is filled in.
  bool OnSetActive() override {
    std::string& style = info().name.styleName;
    if (style.empty() && !entries_.empty()) style = entries_.front().name;
    return WizardPage::OnSetActive();
  }

 protected:
  using enum dialogs::FindName::Control;
  using By = NameTest::StyleBy;

  void bind() override {
    NameTest& test = info().name;
    bindCondition(hasName, test.name.isOn, {name, matchesCase});
    bindWords(name, test.name.value);
    bindCheck(
        matchesCase, [&test] { return test.matchesCase; },
        [&test](bool on) { test.matchesCase = on; });
    bindCondition(hasStyle, test.style.isOn, {byStyle, byType});
    // Two boxes stand for three values: by type, or by the name of a style or of a colour style.
    // If a colour style was shown, ticking `byType` sets `type`, and ticking `byStyle` afterwards
    // brings `colourStyle` back from `shown_`. The inner condition leaves the value alone when it
    // is not `type` anyway.
    for (const bool isType : {false, true}) {
      bindCheck(
          isType ? byType : byStyle,
          [=, &test] { return (test.style.value == By::type) == isType; },
          [=, this, &test](bool on) {
            if (isType == on) {
              test.style.value = By::type;
            } else if (test.style.value == By::type) {
              test.style.value = shown_;
            }
          });
    }
    listStyles();
    std::vector<std::string> names;
    for (const Entry& entry : entries_) names.push_back(entry.shown);
    GetDlgItem<CComboBox>(styles)->SetStrings(names);
    bindChoice(
        styles,
        [this, &test] {
          // Kind and name are both compared, since a colour style may be called the same as
          // another style. A name that this drawing does not have gives -1, no row.
          const auto isIt = [&test](const Entry& entry) {
            return entry.isColour == (test.style.value == By::colourStyle) &&
                   entry.name == (entry.isColour ? test.colourStyle : test.styleName);
          };
          const auto found = std::ranges::find_if(entries_, isIt);
          return found == entries_.end() ? -1 : int(found - entries_.begin());
        },
        [this](int place) {
          if (place >= 0 && place < int(entries_.size())) take(entries_[std::size_t(place)]);
        });
    bindList(types, numberedTexts("search.style-type-", 4), test.styleType);
  }

  void showRest() override {
    WizardPage::showRest();
    const NameTest& test = info().name;
    // Remembered while it is still known: once the value is `type`, nothing else tells which kind
    // of style to return to.
    if (test.style.value != By::type) shown_ = test.style.value;
    enableItem(styles, test.style.isOn && test.style.value != By::type);
    enableItem(types, test.style.isOn && test.style.value == By::type);
    tellSummary(summary);
  }

 private:
  // `shown` is what the list displays, `name` what the search stores and compares. They can differ
  // for named styles, whose text comes from `nameForUser`.
  struct Entry {
    std::string shown;
    std::string name;
    bool isColour = false;
  };

  // Rows of the list are indices into `entries_`, so the list box has to be refilled whenever this
  // has run, as `bind` does. Shades follow directly after their colour style. Without an open
  // drawing the list stays empty.
  void listStyles() {
    entries_.clear();
    const WVGDoc* const document = GetActiveVGDoc();
    if (!document) return;
    const document::DocumentData& data = document->version().data();
    for (const WStylePtr& style : data.styles->GetArrayOfNamedStyles())
      entries_.push_back({nameForUser(*style), style->GetName()});
    for (const ::styles::ColourStyle& style : data.colourStyles->all()) {
      entries_.push_back({style.name, style.name, true});
      for (const ::styles::ColourStyle& shade : style.shades)
        entries_.push_back({shade.name, shade.name, true});
    }
  }

  // Sets the kind together with the name that belongs to it. The name of the other kind is kept,
  // but does not count while `style.value` points elsewhere.
  void take(const Entry& entry) {
    NameTest& test = info().name;
    test.style.value = entry.isColour ? By::colourStyle : By::name;
    (entry.isColour ? test.colourStyle : test.styleName) = entry.name;
  }

  std::vector<Entry> entries_;
  /// Of which kind the style is that the list shows.
  By shown_ = By::name;
};

}  // namespace

Page makeNamePage(CFRWizardSheet& wizard) {
  return std::make_unique<NamePage>(wizard);
}

}  // namespace finding
