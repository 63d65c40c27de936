/*
 * Hands a show's feed address, number, location and rating to the library's subscribe, and refuses
 * a show that has neither number nor feed address.
 */
#include "AppFamily/MercatorKit/Services/Following.h"

#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"

namespace CorvinaKit::MercatorKit {

Later<bool> follow(const ShowOffer& show, LibraryActionControllerProtocol& library, bool displaySuccessHUD) {
  if (!show.number() && !show.feedUrl()) {  // all that nothing names would be followed as one
    // The refusal comes as a rejected promise, so callers handle it where they handle the
    // library's own failures.
    const auto answer = make<Promise<bool>>();
    answer->reject(make<Error>("The show has neither an \"orrinId\" nor a \"feedUrl\""));
    return answer;
  }
  return library.subscribe(show.feedUrl(), show.number(), show.location(),
                           show.contentRating() == ContentRating::explicit_, displaySuccessHUD);
}

}
