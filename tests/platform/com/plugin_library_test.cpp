#include "com/PluginLibrary.h"

#include <gtest/gtest.h>

#include "com/Error.h"

TEST(CallPlugin, TakesWhateverIsThrownAsAFailedCall) {
  EXPECT_EQ(com::callPlugin([] { return S_FALSE; }), S_FALSE);
  EXPECT_EQ(com::callPlugin([]() -> HRESULT { throw com::Error(E_ABORT); }), E_ABORT);
  EXPECT_EQ(com::callPlugin([]() -> HRESULT { throw std::runtime_error("full"); }), E_FAIL);
  EXPECT_EQ(com::callPlugin([]() -> HRESULT { throw "full"; }), E_FAIL);
}
