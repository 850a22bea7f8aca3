#include "base/Strings.h"

#include <gtest/gtest.h>

TEST(Strings, ATextIsFoundByItsNameAndAMissingOneIsEmpty) {
  EXPECT_EQ(loadString("unit.2.full"), "millimetres");
  EXPECT_EQ(loadString(-1), "");
}
