/*
 * Checks where a picture comes from: the cache, the model's own fetch or the store. The fixture's
 * load() subscribes to the provider and records pictures and failures, while SlowStore counts its
 * loads and answers when a test sends a picture. Because a hit in the cache answers during load()
 * itself, the tests can tell it from a miss by looking at the recorded pictures straight away.
 */
#include "AppFamily/CorvinaUI/ImageProvider.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit::CorvinaUI {
namespace {

using testing::ElementsAre;

class SlowStore : public Object, public ImageProvider {
 public:
  Combine::AnyPublisher<Ref<UIImage>> load(const ArtworkRequest&) override {
    ++loads;
    // Each load gets the same subject, which keeps no past values, so a late subscriber hears just
    // what is sent afterwards.
    return *image;
  }
  int loads = 0;
  Ref<Combine::PassthroughSubject<Ref<UIImage>>> image = make<Combine::PassthroughSubject<Ref<UIImage>>>();
};

struct ImageProviderTest : testing::Test {
  ImageProviderTest() { resetFamily(); }
  // The caller must hold on to the result, since dropping the cancellable ends the subscription.
  Combine::AnyCancellable load() {
    return provider->load(request).sink([this](const Combine::Completion& end) { failures += end.failure != nullptr; },
                                        [this](const Ref<UIImage>& image) { images.push_back(image); });
  }
  Ref<SlowStore> store = make<SlowStore>();
  Ref<ImageProvider> provider = make<StoreLibraryMultiplexingImageProvider>(store, AssetCaches::shared());
  ArtworkRequest request{.model = {.urlTemplate = "resource://show"}, .targetSize = {40, 40}};
  Ref<UIImage> picture = make<UIImage>();
  std::vector<Ref<UIImage>> images;
  int failures = 0;
};

TEST_F(ImageProviderTest, answersASecondRequestAtOnceUntilTheAppHasBeenInTheBackground) {
  const auto first = load();
  EXPECT_TRUE(images.empty());
  store->image->send(picture);
  const auto second = load();
  // One picture came from the store for the first load, the other from the cache for the second.
  EXPECT_THAT(images, ElementsAre(picture, picture));
  EXPECT_EQ(store->loads, 1);

  NotificationCenter::defaultCenter().post(UIApplicationDidEnterBackgroundNotification);
  const auto third = load();
  // Entering the background emptied the cache, so the third load went to the store and still waits
  // for an answer.
  EXPECT_EQ(images.size(), 2u);
  EXPECT_EQ(store->loads, 2);
}

TEST_F(ImageProviderTest, asksAModelThatHasItsOwnPicture) {
  std::function<void(Ref<UIImage>)> answer;
  request.model.fetchImage = [&](CGSize, std::function<void(Ref<UIImage>)> completion) {
    answer = std::move(completion);
  };
  auto cancelled = load();
  cancelled.cancel();
  answer(picture);
  // The late picture is neither delivered nor cached; otherwise the next load would succeed at
  // once instead of failing.
  EXPECT_TRUE(images.empty());

  const auto failing = load();
  answer(nullptr);
  EXPECT_EQ(failures, 1);
  // A failure is not cached either, so this load asks the model again.
  const auto loading = load();
  answer(picture);
  EXPECT_THAT(images, ElementsAre(picture));

  const auto another = make<UIImage>();  // of a model that differs in nothing else
  request.model.fetchImage = [&](CGSize, ImageSource::Completion completion) { completion(another); };
  const auto loadingAnother = load();
  // The new fetchImage makes the request a different key, so the cached picture does not answer
  // for it.
  EXPECT_THAT(images, ElementsAre(picture, another));
  EXPECT_EQ(store->loads, 0);
}

TEST_F(ImageProviderTest, keepsLibraryPicturesByKey) {
  const auto library = make<MemoryImageStore>();
  library->setImage(picture, "show");
  for (const auto* key : {"show", "other"})
    library->asyncImage(key, {}, [&](Ref<UIImage> image, std::string) { images.push_back(image); });
  // Even the key that is present answers through the main queue, so nothing arrives until the run
  // loop turns.
  EXPECT_TRUE(images.empty());
  RunLoop::main().run(0);
  EXPECT_THAT(images, ElementsAre(picture, nullptr));
}

}
}
