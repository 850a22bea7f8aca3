/*
 * Builds a row of icon buttons for the corners of an outline and another for its ends. Both come
 * from buttonsFor(), which is given a table of names and icons, the member of Outline to read and
 * set, and the part to ask for. The place in the table, the number of the button and the value of
 * the enum are one and the same.
 */
#include "module/dockers/OutlineForms.h"

#include "base/Strings.h"
#include "module/frame/WTBItemsMgr.h"
#include "names/texts/status.h"

namespace {

using fills::Outline;
using framework::Choice;

struct Form {
  TextId name;
  const char* icon;
};
/// In the order of geometry::Join and geometry::Cap.
constexpr Form joins[] = {{texts::outlineMitred, "stroke-join-miter"},
                          {texts::outlineRound, "stroke-join-round"},
                          {texts::outlineBevelled, "stroke-join-bevel"}};
constexpr Form caps[] = {{texts::outlineFlat, "stroke-cap-butt"},
                         {texts::outlineRound, "stroke-cap-round"},
                         {texts::outlineSquare, "stroke-cap-square"}};

template <auto& forms, auto Outline::*member, WOutlineFlags::Part part>
std::vector<framework::Field> buttonsFor() {
  const auto choices = [] {
    std::vector<Choice> all;
    for (const Form& each : forms) all.push_back({loadString(each.name), each.icon});
    return all;
  };
  const auto shown = [choices] {
    const fills::OutlinePtr outline = WTBItemsMgr().outline(part);
    // Without an outline to show, the empty Choice matches none of the buttons. Otherwise the
    // value is the index: 1 in joins is the round corner. The table therefore needs a row for each
    // value.
    return outline && !outline->isNone() ? choices()[std::size_t((*outline).*member)] : Choice();
  };
  const auto choose = [](std::size_t place) {
    const auto set = [](Outline& own, std::size_t chosen) {
      // The way back: the button's place is cast to the type of the member, so button 2 of the
      // corners sets the bevelled one.
      own.*member = std::remove_reference_t<decltype(own.*member)>(chosen);
    };
    WTBItemsMgr().changeLines(set, place);
  };
  framework::ChoiceField field{{}, 0, choices, shown, choose};
  field.isSpread = true;
  return {field};
}

}  // namespace

std::vector<framework::Field> cornersOfOutline() {
  return buttonsFor<joins, &Outline::join, WOutlineFlags::join>();
}

std::vector<framework::Field> endsOfOutline() {
  return buttonsFor<caps, &Outline::cap, WOutlineFlags::caps>();
}
