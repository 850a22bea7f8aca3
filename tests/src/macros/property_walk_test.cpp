// Whatever a macro sets is lent to it, or a step (com/Turn.h): when it fails and its steps are
// undone, each property reads as before, unless its row says that it lasts.
#include "base/Text.h"
#include "com/Automation.h"
#include "com/CallSite.h"
#include "module/frame/CMainFrame.h"
#include "module/macros/Automation.h"
#include "names/commands.h"
#include "src/docview/Walks.h"
#include "src/macros/Written.h"
#include "src/states/Hand.h"

namespace {

std::optional<VARIANT> read(IDispatch& object, const com::Member& property) {
  try {
    return com::get(object, property.name, {});
  } catch (const com::Error&) {
    return {};
  }
}

std::string textOf(const std::optional<VARIANT>& value) {
  return value && value->type() != VT_DISPATCH ? value->toText() : "";
}

/// Nothing for objects, which are no values that could stay.
std::optional<VARIANT> anotherThan(const VARIANT& value) {
  switch (value.type()) {
    case VT_BOOL:
      return VARIANT(!value.toBool());
    case VT_BSTR:
      return VARIANT(std::string("Other"));
    case VT_I2:
    case VT_I4:
      return VARIANT(value.toInteger() == 1 ? 2 : 1);
    case VT_R4:
    case VT_R8:
      return VARIANT(value.as<double>() + 1);
    default:
      return {};
  }
}

class PropertyWalk : public testing::Test {
 protected:
  struct Found {
    std::string path;
    ComPtr<IDispatch> object;
  };

  /// Whether it stays as a macro has left it that has failed.
  bool stays(IDispatch& object, const com::Member& property, const VARIANT& before) {
    const auto other = anotherThan(before);
    if (!other) return false;
    CTransactionMgr& history = *program.document().GetTransactionMgr();
    const std::size_t steps = history.GetNumUndos();
    const std::string was = textOf(before);
    bool isSet = false;
    {
      const WVBAApp::Running failing(com::MacrosTurn::Cause::user);
      try {
        com::put(object, property.name, *other);
        isSet = textOf(read(object, property)) != was;
      } catch (const com::Error&) {
        // Not every value suits it.
      }
    }
    program.settle();
    while (history.GetNumUndos() > steps && history.Undo()) {
    }
    if (!isSet || textOf(read(object, property)) == was) return false;
    // The others are to find all as it was.
    try {
      com::put(object, property.name, before);
    } catch (const com::Error&) {
    }
    return true;
  }

  RunningProgram program;
};

}  // namespace

TEST_F(PropertyWalk, WhatAFailedMacroHasSetGoesWithIt) {
  ASSERT_TRUE(host().InitVBA(true));
  const Agreeing agreeing(program.frame());
  program.command(cmd::rectangleTool);
  Hand(program).drag({0, 0}, {100'000, 100'000});
  std::vector<std::string> found;
  // One object of each class, in the order in which they are reached.
  std::vector<Found> objects{{"Application", macros::automation().application()}};
  std::set<const com::Class*> known{&objects.front().object->GetTypeInfo()};
  for (std::size_t i = 0; i < objects.size(); ++i) {
    const auto [path, object] = objects[i];
    for (const com::Member& member : object->GetTypeInfo().members()) {
      if (member.isMethod || !member.get || !member.parameters.empty()) continue;
      if (member.marks & com::lasts) continue;
      const auto value = read(*object, member);
      if (!value) continue;
      const std::string name = path + "." + std::string(member.name);
      if (value->type() != VT_DISPATCH) {
        if (member.put && stays(*object, member, *value)) found.push_back(name);
      } else if (value->object() && known.insert(&value->object()->GetTypeInfo()).second) {
        objects.push_back({name, ComPtr<IDispatch>(value->object())});
      }
    }
  }
  EXPECT_THAT(found, testing::IsEmpty());
}
