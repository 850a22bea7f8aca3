#include "module/animation/AnimationPage.h"

#include <cmath>

#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "names/dialogs/AnimationPage.h"
#include "names/texts/animation.h"
#include "windows/controls/WNumbox.h"

namespace {

constexpr int ownPage = 42;
constexpr units::Range rates{1, 50};

class WSAnimationPageSizePage : public CPropertyPage {
 public:
  WSAnimationPageSizePage() : CPropertyPage(dialogs::animationPage) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSAnimationPageSizePage>(CPropertyPage::GetMessageMap())
                                .control(NBN_CHANGE, dialogs::AnimationPage::rate,
                                         [](WSAnimationPageSizePage& page) { page.SetModified(); });
    return map;
  }
  bool OnInitDialog() override {
    const WVGDoc* const document = GetActiveVGDoc();
    box().Initialize({.range = rates, .unit = Unit::integer},
                     document ? document->GetFrameRate() : rates.lowest);
    return CPropertyPage::OnInitDialog();
  }
  void OnOK() override {
    if (WVGDoc* const document = GetActiveVGDoc())
      document->SetFrameRate(std::round(box().GetValue()));
    CPropertyPage::OnOK();
  }

 private:
  WNumbox& box() const { return *GetDlgItem<WNumbox>(dialogs::AnimationPage::rate); }
};

}  // namespace

void registerAnimationPage() {
  registerOptionPage({.number = ownPage,
                      .parent = optionsOf::document,
                      .caption = texts::animationPage,
                      .make = [] { return std::make_unique<WSAnimationPageSizePage>(); },
                      .isOffered = [] { return GetActiveVGDoc() != nullptr; }});
}
