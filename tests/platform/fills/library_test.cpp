/*
 * Checks the library of arrowheads, line styles, dot patterns and hatches, and the outline and
 * fill handles. The library is filled to its limit, saved and loaded again, and merged with
 * another one that started from the same state. The handle tests show that changing one holder
 * leaves the values held by others alone.
 */
#include "fills/Library.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "fills/WFillHandle.h"
#include "fills/WOutlineFlags.h"
#include "fills/WOutlineHandle.h"

using namespace fills;

TEST(Library, HoldsTwoHundredArrowheads) {
  Library library;
  const auto arrowhead = library.arrowhead(2);
  while (library.arrowheadCount() < Library::mostArrowheads) {
    auto other = std::make_shared<Arrowhead>(*arrowhead);
    other->name = std::to_string(library.arrowheadCount());
    // This has to stop the test: a refused arrowhead leaves the count unchanged, and the loop
    // would not end.
    ASSERT_NE(library.addArrowhead(other), 0);
  }
  EXPECT_EQ(library.addArrowhead(arrowhead), 0);
  // Numbers start at 1; 0 stands for no arrowhead, both here and as the result of a refused
  // addition.
  EXPECT_EQ(library.arrowhead(0), nullptr);
  EXPECT_EQ(library.arrowhead(201), nullptr);
  ASSERT_TRUE(library.removeArrowhead(1));
  // The removal moves arrowhead 2 down to 1, and numberOf finds it through a mere copy because it
  // compares contents, not pointers.
  EXPECT_EQ(library.numberOf(std::make_shared<Arrowhead>(*arrowhead)), 1);
}

TEST(Library, KeepsWhatTheUserHasChanged) {
  const auto folder = TemporaryFile::createFolder();
  ASSERT_TRUE(folder);
  const auto file = folder->path() / "pens";
  Library library;
  ASSERT_TRUE(library.removeArrowhead(4));
  library.standardStyles()[3] = DashPattern{7, 7};
  library.dotPatterns().resize(2);
  ASSERT_TRUE(library.save(file));

  Library read;
  ASSERT_TRUE(read.load(file));
  EXPECT_EQ(read.arrowheadCount(), library.arrowheadCount());
  EXPECT_EQ(*read.arrowhead(4), *library.arrowhead(4));
  EXPECT_EQ(read.standardStyles()[3].dashes(), (DashPattern{7, 7}));
  EXPECT_EQ(read.enhancedStyles().size(), library.enhancedStyles().size());
  EXPECT_EQ(read.dotPatterns(), library.dotPatterns());
  EXPECT_EQ(read.hatchLibraries(), library.hatchLibraries());

  ASSERT_TRUE(replaceFile(file, "nonsense"));
  EXPECT_FALSE(read.load(file));
  // A file that can't be read leaves the library as it was, still with the two patterns loaded
  // before.
  EXPECT_EQ(read.dotPatterns().size(), 2u);
}

TEST(Library, TakesWhatOthersHaveAddedAndNothingThatWasRemovedHere) {
  Library before;
  Library theirs = before, own = before;
  auto arrowhead = std::make_shared<Arrowhead>(*theirs.arrowhead(2));
  arrowhead->name = "theirs";
  theirs.addArrowhead(arrowhead);
  theirs.standardStyles().emplace_back(DashPattern{7, 7});
  theirs.hatchLibraries().insert(theirs.hatchLibraries().begin(), {.name = "House"});
  ASSERT_TRUE(own.removeArrowhead(4));
  own.standardStyles().emplace_back(DashPattern{9, 9});
  own.dotPatterns().resize(2);

  // The common starting point tells an addition from a removal: what theirs has and before lacks
  // is new and is taken, while what before has and own lacks was removed here and stays away.
  own.addNewOf(theirs, before);
  // One arrowhead was removed and one taken over, so the count is back where it began.
  EXPECT_EQ(own.arrowheadCount(), before.arrowheadCount());
  EXPECT_EQ(own.numberOf(arrowhead), own.arrowheadCount());
  EXPECT_EQ(own.standardStyles().size(), before.standardStyles().size() + 2);
  EXPECT_EQ(own.enhancedStyles().size(), theirs.enhancedStyles().size());
  EXPECT_EQ(own.dotPatterns().size(), 2u);
  EXPECT_EQ(own.hatchLibraries().size(), before.hatchLibraries().size() + 1);
  // Theirs put its new hatch library in front, and it must not end up last here either.
  EXPECT_EQ(own.hatchLibraries().back().name, before.hatchLibraries().back().name);
}

TEST(LineStyles, AreFoundAgainInTheOutlinesThatHaveThem) {
  Library library;
  for (const auto* styles : {&library.standardStyles(), &library.enhancedStyles()}) {
    for (std::size_t i = 0; i < styles->size(); ++i) {
      Outline outline(5000);
      (*styles)[i].applyTo(outline);
      // Both lists count from 0, so the number alone does not say which list a style belongs to.
      EXPECT_EQ(library.styleOf(outline), int(i));
    }
  }
  EXPECT_EQ(library.styleOf(Outline::none()), -1);
}

TEST(DashPattern, KeepsWithinItsLimits) {
  DashPattern pattern{50, 11};
  EXPECT_TRUE(pattern.set(0, 49));
  EXPECT_FALSE(pattern.set(0, 50));
  EXPECT_FALSE(pattern.set(2, 1));
  EXPECT_FALSE(pattern.set(0, -1));
  // The refused calls, one of them with an index beyond the two entries, have changed nothing.
  EXPECT_EQ(pattern, (DashPattern{49, 11}));
  EXPECT_TRUE(pattern.resize(6));
  // Growing fills up with ones, and shrinking cuts them off again.
  EXPECT_EQ(pattern, (DashPattern{49, 11, 1, 1, 1, 1}));
  EXPECT_TRUE(pattern.resize(2));
  EXPECT_EQ(pattern, (DashPattern{49, 11}));
  EXPECT_EQ(DashPattern().sum(), 1);
}

TEST(OutlineHandle, SettlesAmbiguousTypesByTheDashes) {
  WOutlineHandle pen;
  pen.SetToNoOutline();
  pen.SetCGEType(2 | 4 | WOutlineHandle::behindFill);
  // With 2 and 4 both given, the outline's dashes decide: without dashes 2 remains, with {1, 1} it
  // is 4. The flag for drawing behind the fill is kept apart from this choice.
  EXPECT_EQ(pen.GetCGEType(), 2 | WOutlineHandle::behindFill);
  Outline dashed;
  dashed.dashes = {1, 1};
  pen.SetCGEOutline(dashed);
  pen.SetCGEType(2 | 4);
  EXPECT_EQ(pen.GetCGEType(), 4);
}

TEST(OutlineHandle, ChangesNeverReachWhatOthersHold) {
  const WOutlineHandle original;
  WOutlineHandle copy = original;
  copy.SetWidth(12345);
  EXPECT_EQ(original.GetWidth(), Outline::hairline);
  EXPECT_FALSE(copy == original);

  WFillHandle fill = Fill(colour::Colour::black());
  const FillPtr before = fill.GetRefCountFill();
  fill.SetUniformColorspec(colour::Colour::white());
  // The pointer fetched earlier still shows black, so the setter must not write into a fill that
  // others hold.
  EXPECT_EQ(before->as<Uniform>()->colour, colour::Colour::black());
}

TEST(OutlineFlags, CarryOverOnlyWhatTheyName) {
  Outline outline(100, colour::Colour::white());
  update(outline, Outline(200, colour::Colour::black()), WOutlineFlags::width);
  EXPECT_EQ(outline, Outline(200, colour::Colour::white()));
}
