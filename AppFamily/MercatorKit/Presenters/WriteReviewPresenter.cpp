/*
 * Fetches the listener's own review of a show and sends a new or changed one to the same address.
 * init fixes that address and the library, whose store component supplies the data provider at
 * each call, so it has to come first.
 */
#include "AppFamily/MercatorKit/Presenters/WriteReviewPresenter.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

void WriteReviewPresenter::init(OrrinId orrinId, Ref<LibraryDataProviderProtocol> libraryDataProvider) {
  libraryDataProvider_ = std::move(libraryDataProvider);
  url_ =
      URL::parse("https://catalogue.example/reviews/mine/" + percentEncoded(orrinId.stringValue, "-_")).value_or(URL());
}

static PodcastReview reviewIn(const JSONObject& document, const URL& url) {
  JSONContext context;
  PodcastReview review;
  ModelReader in(document, context);
  in("title", review.title);
  in("body", review.body);
  in("nickname", review.nickname);
  // Ratings are fractions from 0 to 1 here, not numbers of stars. What is wrong with a field is
  // gathered in context and reported once, after all have been read.
  in.inRange("rating", review.rating, 0.0, 1.0);
  in("metadata", review.metadata);
  reportIncidents(context.incidents, url);
  return review;
}

void WriteReviewPresenter::requestReview(std::function<void(const Result<PodcastReview>& review)> handler) {
  const auto& provider = libraryDataProvider_->storeComponent()->storeDataProvider;
  const auto answer = [handler = std::move(handler)](WriteReviewPresenter& presenter,
                                                     const Result<JSONObject>& document) {
    if (!document) return handler(document.error());
    // Kept before the handler runs, so that the handler already finds it in the presenter.
    presenter.review_ = reviewIn(document.value(), presenter.url_);
    handler(*presenter.review_);
  };
  provider->load({.url = url_})->then(weakly(this, answer));
}

void WriteReviewPresenter::submit(PodcastReview review, Completion completion) {
  // Written as a negation so that NaN is refused like 0. Completion is called before submit
  // returns here, and nothing is sent; a rating of 0.2 goes on.
  if (!(review.rating > 0)) return completion(false, make<LocalizedError>(localizedString("WRITE_REVIEW_NO_RATING")));
  JSON body{{"title", review.title}, {"body", review.body}, {"rating", review.rating}, {"metadata", review.metadata}};
  // Without a nickname the key is left out, not sent as null.
  if (review.nickname) body["nickname"] = *review.nickname;
  const auto& provider = libraryDataProvider_->storeComponent()->storeDataProvider;
  // Holds the completion and a copy of the address but not the presenter, so the answer is passed
  // on even if the presenter has gone by then.
  provider->send(body, url_)->then([completion = std::move(completion), url = url_](const Result<JSONObject>& answer) {
    const auto error = refusalIn(answer);
    if (error && !error->errorDescription()) reportFailure(error, url);  // what the listener reads may quote the review
    completion(!error, error);
  });
}

}
