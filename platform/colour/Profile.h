// A colour profile: what the numbers of a device or of a picture look like.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/Result.h"
#include "colour/Colour.h"

namespace colour {

class Profile;
using ProfilePtr = std::shared_ptr<const Profile>;

class Profile {
 public:
  /// Takes the profile that a picture or a file holds, if it is whole and of a kind that can be
  /// used.
  static Outcome<ProfilePtr> read(std::vector<std::uint8_t> bytes);
  static Outcome<ProfilePtr> readFile(const std::string& path);
  static const ProfilePtr& sRgb();

  /// The name that its maker gave it.
  const std::string& name() const { return name_; }
  const std::string& maker() const { return maker_; }
  /// Model::rgb, cmyk, grey or lab.
  Model model() const { return model_; }
  /// Whether colours can be converted into it and not only out of it.
  bool isOutput() const { return isOutput_; }
  const std::vector<std::uint8_t>& bytes() const { return bytes_; }

 private:
  Profile() = default;

  std::vector<std::uint8_t> bytes_;
  std::string name_;
  std::string maker_;
  Model model_ = Model::none;
  bool isOutput_ = false;
};

}  // namespace colour
