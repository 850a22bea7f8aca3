#include "module/macros/Loans.h"

#include <deque>
#include <filesystem>

#include "document/Interlude.h"
#include "document/OpenSteps.h"
#include "document/Reach.h"
#include "module/app/News.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"

namespace fs = std::filesystem;

namespace {

std::vector<WVGDoc*> openDrawings() {
  std::vector<WVGDoc*> all;
  for (CDocument* each : g_pVGApp->documents()) all.push_back(static_cast<WVGDoc*>(each));
  return all;
}

/// Panels look once, at the end.
class QuietNews : public com::Loan {
 public:
  void giveBack() override { pause_.reset(); }
  void takeAgain() override { pause_.emplace(); }
  const void* subject() const override { return &news(); }

 private:
  std::optional<News::Pause> pause_{std::in_place};
};

/// Steps that macros have begun and not ended.
class StepsOfMacros : public com::Loan {
 public:
  StepsOfMacros() {
    for (WVGDoc* const each : openDrawings())
      before_[&each->key()] = each->GetTransactionMgr()->GetOpenGroups();
  }
  void giveBack() override {
    for (WVGDoc* const each : openDrawings()) usersTurn_.emplace_back(*each);
  }
  void takeAgain() override { usersTurn_.clear(); }
  void end() override {
    for (WVGDoc* const each : openDrawings()) {
      const CTransactionMgr& history = *each->GetTransactionMgr();
      // Those of drawings that were opened meanwhile are all theirs.
      while (history.GetOpenGroups() > before_[&each->key()]) document::OpenSteps::end(*each);
    }
  }
  const void* subject() const override { return this; }

 private:
  std::map<const document::DocumentKey*, int> before_;
  std::deque<document::Interlude> usersTurn_;
};

/// Macros select on any page. The user has selected only what he sees: the next key would delete
/// it.
class UnseenSelection : public com::Loan {
 public:
  void giveBack() override {
    for (WVGDoc* const each : openDrawings()) {
      const document::Selection all = each->selection();
      document::Selection seen = all;
      for (const document::NodeId id : all.ids()) {
        const document::Version& version = each->version();
        if (!isFree(version, *version.find(id), document::toStay)) seen.remove(id);
      }
      if (seen == all) continue;
      each->TreeMgr()->restore(seen);
      kept_.push_back({&each->key(), all, seen});
    }
  }
  void takeAgain() override {
    for (const auto& [drawing, all, seen] : std::exchange(kept_, {})) {
      // He may have selected something else.
      if (drawing->document() && drawing->document()->selection() == seen)
        drawing->document()->TreeMgr()->restore(all);
    }
  }
  const void* subject() const override { return this; }

 private:
  struct Kept {
    const document::DocumentKey* drawing;
    document::Selection all, seen;
  };
  std::vector<Kept> kept_;
};

/// Where paths begin that say no folder. Macros find theirs again the next time; until then it
/// keeps no disk from being taken out.
class WorkingFolder : public com::Loan {
 public:
  WorkingFolder() { takeAgain(); }
  void giveBack() override {
    std::error_code gone;
    const fs::path now = fs::current_path(gone);
    ofMacros() = now == ofProgram_ ? fs::path() : now;
    if (!ofMacros().empty()) fs::current_path(ofProgram_, gone);
  }
  void takeAgain() override {
    std::error_code gone;
    ofProgram_ = fs::current_path(gone);
    if (!ofMacros().empty()) fs::current_path(ofMacros(), gone);
  }
  const void* subject() const override { return &ofMacros(); }

 private:
  /// Empty where they have chosen none.
  static fs::path& ofMacros() {
    static fs::path folder;
    return folder;
  }
  fs::path ofProgram_;
};

}  // namespace

void macros::borrowWhatAllNeed(com::MacrosTurn& turn) {
  if (&turn.first() == &turn) turn.borrow(std::make_unique<WorkingFolder>());
  turn.borrow(std::make_unique<QuietNews>());
  turn.borrow(std::make_unique<UnseenSelection>());
  turn.borrow(std::make_unique<StepsOfMacros>());
}
