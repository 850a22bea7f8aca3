// Text needs Qt's fonts, which come with an application object.
#include <gtest/gtest.h>

#include <QGuiApplication>
#include <memory>

namespace {

class Application : public testing::Environment {
  void SetUp() override {
    static int count = 1;
    static char name[] = "test", *names[] = {name, nullptr};
    application_ = std::make_unique<QGuiApplication>(count, names);
  }
  void TearDown() override { application_.reset(); }

  std::unique_ptr<QGuiApplication> application_;
};

[[maybe_unused]] const auto* const environment = testing::AddGlobalTestEnvironment(new Application);

}  // namespace
