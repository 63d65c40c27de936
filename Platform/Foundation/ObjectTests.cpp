/*
 * Tests how objects are made, shared and observed weakly, what Any accepts and compares, how
 * values and types are written as text, and how errors travel in a Result. ShowPage joins an
 * Object with the unrelated interface Menu, so the tests can cast, compare and name one object
 * through either base.
 */
#include "Platform/Foundation/Object.h"

#include <gtest/gtest.h>

#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Error.h"

namespace CorvinaKit::FoundationTests {
namespace {
class Menu {
 public:
  virtual ~Menu() = default;
  virtual std::string title() const = 0;
  // Menu is not an Object, so weak has to find the owner through the complete object behind this
  // interface.
  Weak<Menu> weakMenu() { return weak(this); }
};

class Page : public Object {
 public:
  void init(std::string title) {
    title_ = std::move(title);
    // Works here because init runs after construction, when the object already has an owner. The
    // virtual load likewise reaches the subclass.
    self = weak(this);
    load();
  }
  virtual void load() { loaded = "page"; }
  int rename(std::string title) {
    title_ = std::move(title);
    return int(title_.size());
  }
  std::string loaded;
  Weak<Page> self;

 protected:
  std::string title_;
};

class ShowPage : public Page, public Menu {
 public:
  bool init(std::string title, bool isAllowed) {
    if (isAllowed) Page::init(std::move(title));
    // An init that returns false makes the whole make return null.
    return isAllowed;
  }
  void load() override { loaded = "show " + title_; }
  std::string title() const override { return title_; }
};

class Farewell : public Object {
 public:
  // Asks for a new owner when the last one has just gone, which must end in a fatal error.
  ~Farewell() override { strong(this); }
};

template <class Item> class Shelf : public Object {};

// The gaps, the trailing underscore and the far value 200 each test a limit of finding names for
// cases.
enum class Gradient { none, soft = 3, featuredGradient, default_ = 9, distant = 200 };
}

TEST(Object, initReachesSubclassAndHandsOutItself) {
  auto page = make<ShowPage>("Waves", true);
  EXPECT_EQ(page->loaded, "show Waves");
  EXPECT_EQ(page->self.lock(), page);
  EXPECT_EQ(page->weakMenu().lock(), as<Menu>(page));
  // A cast to a class the object does not have gives null.
  EXPECT_EQ(as<Shelf<int>>(as<Menu>(page)), nullptr);
  EXPECT_EQ(make<ShowPage>("Waves", false), nullptr);
  EXPECT_DEATH(make<Farewell>(), "Object.h:[0-9]+: Fatal error: An object that is being destroyed");
}

TEST(Object, weaklyFitsArgumentsAndOutlivesItsObject) {
  auto page = make<ShowPage>("Waves", true);
  // The function passes a string and a flag, but rename takes only the string. Surplus arguments
  // are dropped, as is the int given to reload.
  std::function<int(std::string, bool)> rename = weakly(page.get(), &ShowPage::rename);
  std::function<void(int)> reload = weakly(page.get(), [](ShowPage& self) { self.loaded = "again"; });
  EXPECT_EQ(rename("Tides!", true), 6);
  reload(1);
  EXPECT_EQ(page->title() + page->loaded, "Tides!again");
  page = nullptr;
  // Without its object the call returns the default of its result type, here 0, and reload does
  // nothing.
  EXPECT_EQ(rename("Waves", true), 0);
  reload(1);
}

TEST(Object, associatedObjectsLiveWithTheirOwner) {
  static const char key = 0;
  auto owner = make<Object>();
  auto handler = make<Object>();
  owner->setAssociatedObject(&key, handler);
  EXPECT_EQ(owner->associatedObject(&key), handler);
  Weak<Object> observed = handler;
  // From here on only the owner keeps the handler, so replacing it with null below must destroy
  // it.
  handler = nullptr;
  EXPECT_FALSE(observed.expired());
  owner->setAssociatedObject(&key, nullptr);
  EXPECT_TRUE(observed.expired());
  EXPECT_EQ(owner->associatedObject(&key), nullptr);
}

TEST(Any, givesObjectsByClassAndValuesByExactType) {
  auto page = make<ShowPage>("Waves", true);
  Any sender = page;
  EXPECT_EQ(sender.as<Page>(), page);
  EXPECT_EQ(sender.as<Menu>()->title(), "Waves");
  EXPECT_EQ(sender.as<Error>(), nullptr);
  EXPECT_EQ(sender.as<std::string>(), std::nullopt);
  // The two references are of different types and point at different bases of one object. Equality
  // has to go by the object, not by the pointer as it stands.
  EXPECT_EQ(sender, Any(as<Menu>(page)));
  EXPECT_NE(sender, Any(make<Object>()));
  EXPECT_NE(sender, Any());

  Any list = std::vector<Ref<Page>>{page};
  EXPECT_EQ(list.as<std::vector<Ref<Page>>>()->front(), page);
  // Values come back only as the exact type put in. A vector of ShowPage is another type than a
  // vector of Page, although the classes are related.
  EXPECT_EQ(list.as<std::vector<Ref<ShowPage>>>(), std::nullopt);
  EXPECT_EQ(list.as<Page>(), nullptr);

  // A null reference counts as empty, not as a value that happens to be null.
  EXPECT_TRUE(Any(Ref<Page>()).isEmpty());
  EXPECT_EQ(Any(Ref<Page>()), Any(nullptr));
  // A literal is kept as a std::string, so the two compare by text and not by pointer.
  EXPECT_EQ(Any("Waves"), Any(std::string("Waves")));
  EXPECT_NE(Any(1), Any(1.0));
  struct Opaque {};
  // Types without a comparison still fit into Any but are unequal even to their like, also as
  // elements of a vector.
  EXPECT_NE(Any(Opaque()), Any(Opaque()));
  EXPECT_NE(Any(std::vector<Opaque>(1)), Any(std::vector<Opaque>(1)));
  EXPECT_EQ(Any(2.5).description() + Any().description() + Any("x").description(), "2.5nilx");
}

TEST(Describe, writesValuesAsTheirReadersExpect) {
  auto page = make<ShowPage>("Waves", true);
  struct Opaque {};
  // Doubles keep a decimal or an exponent so they are not taken for integers: 40.0, but 1e+16. A
  // float is written with its own precision, hence 0.1, and a std::uint8_t as the number 65, not
  // as a letter.
  const std::pair<std::string, std::string> cases[] = {
      {describe(0.13), "0.13"},
      {describe(40.0), "40.0"},
      {describe(-0.0001), "-0.0001"},
      {describe(0.00001), "1e-05"},
      {describe(100000.0), "100000.0"},
      {describe(1e16), "1e+16"},
      {describe(9007199254740991.0), "9007199254740991.0"},
      {describe(0.1f), "0.1"},
      {describe(std::uint8_t(65)), "65"},
      {describe("text"), "text"},
      {describe(std::optional<bool>(true)), "true"},
      {describe(std::optional<bool>()), "nil"},
      {describe(Ref<Page>()), "nil"},
      {describe(page), "FoundationTests.ShowPage"},
      {describe(as<Menu>(page)), "FoundationTests.ShowPage"},
      {describe(std::variant<int, std::string>("present")), "present"},
      {describe(std::vector<std::optional<double>>{1, std::nullopt}), "[1.0, nil]"},
      {describe(std::vector<bool>{true, false}), "[true, false]"},
      {describe(Gradient::default_), "default"},
      {describe(Opaque()), "Opaque"},
  };
  for (const auto& [written, expected] : cases) EXPECT_EQ(written, expected);
}

TEST(Describe, namesTypesAndCases) {
  EXPECT_EQ(typeName<Shelf<ShowPage>>(), "Shelf<ShowPage>");
  // Template arguments are shortened at each depth, and the namespace of std::pair goes too.
  EXPECT_EQ((typeName<Shelf<std::pair<Shelf<Page>, Gradient>>>()), "Shelf<pair<Shelf<Page>, Gradient>>");
  EXPECT_EQ(qualifiedTypeName<Shelf<ShowPage>>(), "FoundationTests.Shelf<FoundationTests.ShowPage>");
  Ref<Page> page = make<ShowPage>("Waves", true);
  EXPECT_EQ(typeName(*page), "ShowPage");
  EXPECT_EQ(caseName(Gradient::featuredGradient), "featuredGradient");
  // No case has the value 5, so the number stands in. The same goes for distant, whose 200 lies
  // beyond the values searched for names, which is why allCases leaves it out.
  EXPECT_EQ(caseName(Gradient(5)), "5");
  EXPECT_EQ(caseName(Gradient::distant), "200");
  EXPECT_EQ(allCases<Gradient>(),
            (std::vector{Gradient::none, Gradient::soft, Gradient::featuredGradient, Gradient::default_}));
}

TEST(Error, tellsWhatWentWrong) {
  class Offline : public Error {
   public:
    std::optional<std::string> errorDescription() const override { return "You're offline."; }
  };
  EXPECT_EQ(make<Error>("broken")->localizedDescription(), "broken");
  EXPECT_EQ(make<Error>()->description(), "Error");
  // Any could hold the error as an ordinary object. A Result must nevertheless take it as a
  // failure.
  Result<Any> failed = make<Offline>();
  ASSERT_FALSE(failed);
  EXPECT_EQ(failed.error()->description(), "Offline");
  EXPECT_EQ(failed.error()->localizedDescription(), "You're offline.");
  Result<std::string> loaded = "text";
  ASSERT_TRUE(loaded);
  EXPECT_EQ(loaded.value(), "text");
  // A success has no error to offer, so callers can test for null.
  EXPECT_EQ(loaded.error(), nullptr);
}
}
