#include <gtest/gtest.h>

#include "module/docview/AutomationSettings.h"

TEST(AutomationSettings, ATagEndsWhatLiesAboveItAndAnUnknownOneNothing) {
  const AutomationSettings metric{.unit = 3}, exact{.lengthPrecision = 500};
  AutomationSettingsStack stack;
  stack.PushAutomationSettings({}, "Start");
  stack.PushAutomationSettings(metric, "Größe");
  stack.PushAutomationSettings(exact);
  stack.PushAutomationSettings(exact, "Last");

  EXPECT_EQ(stack.PopAutomationSettings(), exact);
  EXPECT_EQ(stack.PopAutomationSettings("größe"), metric);  // and the one above it goes
  EXPECT_FALSE(stack.PopAutomationSettings("unknown"));
  EXPECT_EQ(stack.PopAutomationSettings(), AutomationSettings());
  EXPECT_FALSE(stack.PopAutomationSettings());
}
