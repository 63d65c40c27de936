#include "Platform/Foundation/Secrets.h"

#include <gtest/gtest.h>

#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

TEST(Secrets, areNotInWhatIsLoggedOfAnAddress) {
  const std::pair<const char*, const char*> cases[] = {
      {"https://ida:secret@feeds.example:80/a@b.mp3?key=1#2", "https://feeds.example:80/a@b.mp3"},
      {"https://ida@feeds.example", "https://feeds.example"},
      {"https://feeds.example/@ida#token", "https://feeds.example/@ida"},
      {"library://shows?term=night", "library://shows"},
      {"mailto:ida@a.example", "mailto:ida@a.example"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(withoutSecrets(*URL::parse(text)), expected);
}

}
