// Sheets of labels: those that shops have, those in files of makers, and the user's own.
//
// A file holds the labels of one maker. In it lengths are thousandths of an inch, and stand again
// at the end where that rounds them; the user's own labels lie in user.tpl.
#pragma once

#include <array>
#include <filesystem>
#include <string>
#include <vector>

#include "base/Folders.h"
#include "base/Result.h"
#include "document/LabelSheet.h"

struct LabelTemplate {
  /// Of one label.
  std::int32_t width = 0;
  std::int32_t height = 0;
  /// The sheet, with the names of maker and label.
  LabelSheet sheet = {};
  /// What else files say of it.
  std::array<std::int16_t, 3> unknown = {};

  friend bool operator==(const LabelTemplate&, const LabelTemplate&) = default;
};

class WLabelTemplates {
 public:
  explicit WLabelTemplates(std::filesystem::path folder = folders::userData() / "Labels");

  struct Maker {
    std::string name;
    std::vector<LabelTemplate> labels;
    /// The file holds more that cannot be read.
    bool isDamaged = false;
  };
  /// Sorted by name, but the user comes last. No maker is without labels.
  const std::vector<Maker>& makers() const { return makers_; }
  /// Files of which at least a part cannot be read.
  const std::vector<std::string>& damaged() const { return damaged_; }
  /// Null for one that is in no list.
  const LabelTemplate* find(const std::string& maker, const std::string& name) const;
  /// The same sheet, whatever it is called.
  const LabelTemplate* findLike(const LabelTemplate& label) const;

  /// By which the user's own labels are listed.
  static std::string user();
  /// Files have room for short names only.
  static Result checkName(const std::string& name);
  /// In place of the user's own label of that name. Answers the label as it is listed then.
  Outcome<LabelTemplate> save(LabelTemplate label);
  Result remove(const std::string& name);

  /// Fails where the labels don't fit on their sheet, and says in which way.
  static Result check(const LabelTemplate& label);

 private:
  void Load();
  Result write(const std::vector<LabelTemplate>& labels);
  const std::vector<LabelTemplate>& ofUser() const;

  std::filesystem::path folder_;
  std::vector<Maker> makers_;
  std::vector<std::string> damaged_;
};
