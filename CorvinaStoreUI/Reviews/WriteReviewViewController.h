// The sheet in which a listener writes or changes a review of a show.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/CorvinaUI/ModalSheet.h"
#include "AppFamily/MercatorKit/Models/PodcastReview.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UILabel;
class UIScrollView;
class UIStackView;
class UITextField;

namespace MercatorKit {
class WriteReviewPresenter;
}

namespace CorvinaStoreUI {

class StarRatingControl;

class WriteReviewViewController : public ModalSheet {
 public:
  void init(Ref<WriteReviewPresenter> presenter, std::string showTitle);  // which may be empty
  const Ref<UITextField>& titleTextField() const { return titleTextField_; }
  const Ref<UITextField>& nicknameTextField() const { return nicknameTextField_; }
  const Ref<MacTextView>& bodyTextView() const { return bodyTextView_; }
  const Ref<StarRatingControl>& ratingControl() const { return ratingControl_; }
  const Ref<UILabel>& headingLabel() const { return headingLabel_; }
  const Ref<UILabel>& showLabel() const { return showLabel_; }
  const Ref<UILabel>& errorLabel() const { return errorLabel_; }
  bool isModalInPresentation() const override;  // once something is entered
  void viewDidLoad() override;
  void viewWillAppear(bool animated) override;
  void viewDidAppear(bool animated) override;
  void viewDidLayoutSubviews() override;

 private:
  void addContent(UIStackView& stack);
  void apply(const Result<PodcastReview>& answer);
  void showTitle(const char* key);
  void loadReview();
  void submitReview();
  void didRate() { showError(nullptr); }  // or it would go on asking for a star
  void showError(const Ref<Error>& error);

  Ref<WriteReviewPresenter> presenter_{};
  Ref<UIScrollView> scrollView_{};  // on a low page not all has room
  Ref<UIStackView> content_{};
  Ref<UITextField> titleTextField_{}, nicknameTextField_{};
  Ref<MacTextView> bodyTextView_{};
  Ref<StarRatingControl> ratingControl_{};
  Ref<UILabel> headingLabel_{}, showLabel_{}, errorLabel_{};
  std::vector<Ref<UIView>> nicknameViews_{};  // seen by listeners who have none yet
  bool submitsOnceLoaded_ = false;  // unless there is an earlier review, which the listener has to see first
};

}

}
