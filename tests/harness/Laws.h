// What holds whatever somebody has done in a drawing. Walks ask it after each of their actions:
//
//   KnownBreakers known({{laws::hasItsStep, "Duplicate page", "its guides follow later"}});
//   Laws laws(drawing, known);
//   act();
//   laws.ask("Duplicate page");
//
// What still breaks a law stands in such a list, by its name and with the reason. The list can only
// get shorter: whatever else breaks a law fails the walk, and the list tells what keeps it by now.
#pragma once

#include <gtest/gtest.h>

#include <iostream>
#include <string>
#include <string_view>
#include <vector>

#include "document/Reach.h"
#include "document/StyledLook.h"
#include "document/TransactionTable.h"
#include "document/ZAdadTransDoc.h"
#include "harness/Reopening.h"
#include "harness/Unlogged.h"

namespace laws {

constexpr std::string_view hasItsStep = "each change has its step";
constexpr std::string_view isInSight = "what is selected is in sight";
constexpr std::string_view keepsItsLook = "what is locked keeps its look";
constexpr std::string_view neverHappened = "what is refused has not happened";
constexpr std::string_view leavesAlike = "what leaves doesn't depend on the view";
constexpr std::string_view comesBack = "Cut and Paste give the same page";
constexpr std::string_view hasOneSize = "a size is the same number everywhere";
constexpr std::string_view comesBackFromFile = "what is saved can be opened, and is the same";
constexpr std::string_view leavesNoTrace = "begun and left is like never begun";

}  // namespace laws

/// For failures: a word for what the user calls it would need the whole program.
inline std::string kindOf(const document::Node& node) {
  return std::to_string(int(node.treeNodeType)) + "/" + std::to_string(int(node.pathType));
}

struct Breaker {
  std::string_view law;
  std::string_view name;
  std::string_view reason;
};

class KnownBreakers {
 public:
  KnownBreakers(std::initializer_list<Breaker> known) : known_(known.begin(), known.end()) {}
  KnownBreakers(const KnownBreakers&) = delete;
  ~KnownBreakers() {
    for (const Known& each : known_) {
      constexpr int enough = 5;
      if (each.tries >= enough && !each.isBroken)
        std::cout << each.breaker.name << " keeps the law by now: " << each.breaker.law << " ("
                  << each.tries << " tries)\n";
    }
  }

  /// `fault` tells how the law was broken, and is empty when it held.
  void judge(std::string_view law, std::string_view name, const std::string& fault) {
    for (Known& each : known_) {
      if (each.breaker.law != law || each.breaker.name != name) continue;
      ++each.tries;
      each.isBroken |= !fault.empty();
      return;
    }
    EXPECT_EQ(fault, "") << law << ", but for: " << name;
  }

 private:
  struct Known {
    Known(const Breaker& breaker) : breaker(breaker) {}
    Breaker breaker;
    int tries = 0;
    bool isBroken = false;
  };
  std::vector<Known> known_;
};

class Laws {
 public:
  Laws(ZAdadTransDoc& document, KnownBreakers& known)
      : document_(document),
        known_(known),
        listening_(
            document.stepDone.listen([this](const document::StepNews& step) { look(step); })) {}

  /// At rest: nothing is half done, or tried out.
  void ask(std::string_view action) {
    known_.judge(laws::hasItsStep, action, takeBackWithoutStep());
    known_.judge(laws::isInSight, action, outOfSight());
    known_.judge(laws::comesBackFromFile, action, reopening_.fault(document_.snapshot()));
  }

 private:
  std::string takeBackWithoutStep() {
    if (document_.GetTransactionMgr()->GetOpenGroups() > 0) return "a step is still open";
    const document::Version before = document_.latest();
    Unlogged::takeBack(document_);
    if (before.isSameAs(document_.version())) return {};
    std::string changed = "changed without a step:";
    for (const document::Change& change : diff(before, document_.version()))
      changed += " " + kindOf(change.before ? *change.before : *change.after);
    return changed;
  }

  std::string outOfSight() const {
    const document::Version& version = document_.version();
    for (const document::NodeId id : document_.selection().ids()) {
      const document::Node& node = *version.find(id);
      if (!isFree(version, node, document::toStay)) return kindOf(node);
    }
    return {};
  }

  void look(const document::StepNews& step) {
    if (step.phase != document::Phase::done) return;
    for (const document::TransactionPtr& each : step.transactions) {
      const document::TransactionType& type = each->type();
      // Others change more than what they are given.
      if (type.scope != document::onObjects && type.scope != document::onPlaces) continue;
      known_.judge(laws::keepsItsLook, type.name,
                   lockedWithAnotherLook(each->before(), each->after()));
    }
  }

  static std::string lockedWithAnotherLook(const document::Version& before,
                                           const document::Version& after) {
    for (const auto& [was, is] : diff(before, after)) {
      if (!was || !is || (was->fill == is->fill && was->outline == is->outline)) continue;
      const document::Bars bars = document::barsOf(before, *was);
      using document::Bar;
      const bool isOfOthers = followsItsStyle(before, *was, after, *is) ||
                              bars.hasAny({Bar::part, Bar::figure, Bar::copy, Bar::noPage}) ||
                              (was->details && !was->details->links.isEmpty());
      if (bars.has(Bar::locked) && !isOfOthers) return kindOf(*was) + " is locked";
    }
    return {};
  }

  /// The style itself has changed: that counts wherever the object lies.
  static bool followsItsStyle(const document::Version& before, const document::Node& was,
                              const document::Version& after, const document::Node& is) {
    const WStylePtr old = styleOf(before, was), now = styleOf(after, is);
    return old != now && old->GetName() == now->GetName();
  }

  ZAdadTransDoc& document_;
  KnownBreakers& known_;
  const Subscription listening_;
  Reopening reopening_;
};
