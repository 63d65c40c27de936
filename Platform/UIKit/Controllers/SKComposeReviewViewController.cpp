/*
 * Lets the user write a text and reports to the delegate whether it was submitted. Send goes
 * through submit to didSubmit, which either finishes or shows an alert and leaves the text in
 * place for another try; Cancel finishes straight away. The page does not dismiss itself on these
 * paths: finish tells the delegate, and nothing happens if that is gone.
 */
#include "Platform/UIKit/Controllers/SKComposeReviewViewController.h"

#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controls/UITextView.h"

namespace CorvinaKit {

void SKComposeReviewViewController::init(std::optional<URL> url) {
  StorePageViewController::init(systemText("Write a Review"), std::move(url));
  navigationItem()->setLeftBarButtonItem(
      make<UIBarButtonItem>(systemText("Cancel"), TargetAction(this, &SKComposeReviewViewController::cancel)));
  navigationItem()->setRightBarButtonItem(
      make<UIBarButtonItem>(systemText("Send"), TargetAction(this, &SKComposeReviewViewController::send)));
}
void SKComposeReviewViewController::send() {
  const auto review = text_->text().value_or("");
  if (review.find_first_not_of(" \n") == review.npos) return finish(false);  // nobody is thanked for an empty one
  // Set before submit, whose completion may run before it returns; a second tap while one is under
  // way does nothing. didSubmit clears the flag, so sending can be tried again after an error.
  if (std::exchange(isSubmitting_, true)) return;
  submit(review, weakly(this, &SKComposeReviewViewController::didSubmit));
}
void SKComposeReviewViewController::submit(const std::string&, std::function<void(const Ref<Error>&)> completion) {
  completion(nullptr);
}
void SKComposeReviewViewController::didSubmit(const Ref<Error>& error) {
  isSubmitting_ = false;
  if (!error) return finish(true);
  const auto alert = make<UIAlertController>(systemText("The review couldn’t be sent."), error->errorDescription(),
                                             UIAlertControllerStyle::alert);
  alert->addAction(make<UIAlertAction>(systemText("OK"), UIAlertActionStyle::cancel));
  present(alert, true);
}
void SKComposeReviewViewController::cancel() { finish(false); }
void SKComposeReviewViewController::finish(bool submitted) {
  if (auto receiver = delegate()) receiver->reviewComposeViewController(*this, submitted);
}
Ref<SKComposeReviewDelegate> SKComposeReviewViewController::delegate() const { return delegate_.lock(); }
void SKComposeReviewViewController::setDelegate(Weak<SKComposeReviewDelegate> delegate) {
  delegate_ = std::move(delegate);
}
bool SKComposeReviewViewController::isModalInPresentation() const {
  // False until the view has loaded and while the text is empty. Blanks alone count as text here,
  // though send treats them as nothing.
  return text_ && !text_->text().value_or("").empty();
}

void SKComposeReviewViewController::viewDidLoad() {
  StorePageViewController::viewDidLoad();
  // layOutContent and viewDidAppear use the text view without a check, so it has to exist from
  // here on.
  text_ = make<UITextView>();
  text_->setEditable(true);
  text_->setAccessibilityLabel(systemText("Review"));
  text_->setFont(UIFont::preferredFont(UIFontTextStyle::body, traitCollection()));
  text_->setBackgroundColor(UIColor::tertiarySystemFill());
  text_->setCornerRadius(10, CGCornerCurve::continuous);
  text_->setTextContainerInset({8, 8, 8, 8});
  view()->addSubview(text_);
}
void SKComposeReviewViewController::viewDidAppear(bool animated) {
  StorePageViewController::viewDidAppear(animated);
  text_->becomeFirstResponder();
}
void SKComposeReviewViewController::layOutContent(CGRect area) { text_->setFrame(area); }

}
