#include "CorvinaStoreUI/Cells/ErrorCell.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

const std::string errorMessage = "This shelf couldn’t be loaded. Check your connection and try again.";

Vellum::View cell(std::optional<ErrorModel::Action> action = {}) {
  return ErrorCell({}, make<ErrorModel>(errorMessage, std::move(action)));
}

TEST(ErrorCell, offersTheActionOfItsModel) {
  resetSystem();
  int retries = 0;
  const Vellum::TestHost host(cell(ErrorModel::Action{"Retry", [&] { retries++; }}), {390, 200});
  EXPECT_EQ(host.texts(), errorMessage + "|Retry");
  const auto text = host.frame(errorMessage), button = host.frame("Retry");
  EXPECT_LE(text.width(), 220);
  EXPECT_NEAR(button.midX(), 195, 1);
  EXPECT_GT(button.minY(), text.maxY());
  InputDispatcher::shared().tap(host.view.get(), CGPoint{button.midX(), button.midY()});
  EXPECT_EQ(retries, 1);

  EXPECT_EQ(Vellum::TestHost(cell(), {390, 200}).texts(), errorMessage);
  EXPECT_GT(Vellum::sizeOf(cell(ErrorModel::Action{"Retry"}), {390, 0}).height,
            Vellum::sizeOf(cell(), {390, 0}).height);
}

TEST(ErrorCell, isReadableInEachForm) {
  const auto show = [](const Ref<UIWindow>& window) {
    window->setRootViewController(make<Vellum::HostingController>(cell(ErrorModel::Action{"Retry", [] {}})));
  };
  showInEachForm("error cell", show, [](const Ref<UIWindow>& window, const std::string& form) {
    EXPECT_THAT(cutTexts(*window), testing::IsEmpty()) << form;
  });
}

}
}
