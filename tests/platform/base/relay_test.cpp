/*
 * Sends 500 growing texts through a relay with an unevenly slow receiver, and checks that the
 * bytes arrive complete and in order, after wait() and again once the relay is destroyed.
 */
#include "base/Relay.h"

#include <gtest/gtest.h>

TEST(Relay, AllArrivesInItsOrderHoweverSlowlyItIsTaken) {
  std::string sent, arrived;
  {
    Relay relay([&](std::string_view bytes) {
      if (arrived.size() % 7 == 0) std::this_thread::sleep_for(std::chrono::microseconds(200));
      arrived += bytes;
    });
    std::string text;
    for (int i = 0; i < 500; ++i) {
      text += std::to_string(i) + std::string(std::size_t(i % 50), '.');
      sent += text;
      relay.send(text);
      EXPECT_TRUE(text.empty());
      if (i != 250) continue;
      relay.wait();
      EXPECT_EQ(arrived, sent);
    }
  }
  EXPECT_EQ(arrived, sent);
}
