/*
 * Runs the account sheet: signing in, signing out and the links that the store offers. The
 * sections are the state that the view asks about by index, and show() is the one place that
 * replaces them. Signing in or out only changes the active account; its subscription then calls
 * accountDidChange(), which clears the credentials and reloads. Two counters drop late answers,
 * one for loads and one for sign-ins. The views are held weakly, so each use locks them first.
 */
#include "AppFamily/MercatorKit/Presenters/AccountPresenter.h"

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::MercatorKit {

// The name is row 0. As the last row, this also gives the number of rows.
constexpr NSInteger passwordRow = 1;

// A path such as "/session" is put after the address of the account; without one it is the account
// itself.
static URL accountURL(const std::string& path = {}) {
  return URL::parse("https://catalogue.example/account" + path).value_or(URL());
}

void AccountPresenter::init(Ref<StoreDataProvider> storeDataProvider, std::optional<std::string> lostkeyUrl) {
  provider_ = std::move(storeDataProvider);
  // An address that doesn't parse leaves this empty, and the footer then offers no link.
  lostkeyUrl_ = URL::parse(lostkeyUrl.value_or(""));
  accountSubscription_ = ACAccountStore::changes().sink(weakly(this, &AccountPresenter::accountDidChange));
}

// Unless forced, does nothing once there are sections, so that opening the page again doesn't load
// again.
void AccountPresenter::reload(bool force) {
  if (!force && !sections_.empty()) return;
  if (!ACAccountStore::activeAccount())
    return show({{AccountSectionKind::Credentials()}, {AccountSectionKind::SignInButton()}});
  // Must come before the load gets its number and before the view shows that it is loading: show()
  // raises the number and hides the loading sign.
  showListener({});  // who it is and the way out are known without the store
  if (const auto view = view_.lock()) view->showLoading();
  // What is kept doesn't do: the store may have ended the session.
  provider_->load({.url = accountURL(), .isRefresh = true})
      ->then(weakly(this, [number = ++loadNumber_](AccountPresenter& presenter, const Result<JSONObject>& account) {
        // From 0, showListener() raises the number to 1 and this load takes 2. If the account
        // changes meanwhile, show() makes it 3 or more, and the answer for 2 is dropped.
        if (number == presenter.loadNumber_) presenter.didLoadAccount(account);
      }));
}

// Else another sheet would take the place of the account's, and nothing would lead back.
static void openInSameSheet(const Ref<Action>& action) {
  // Changes only an action that leaves the choice open; one that names its own way of presenting
  // keeps it, and other kinds of action pass untouched.
  const auto page = as<FlowAction>(action);
  if (page && page->presentationContext() == FlowPresentationContext::infer)
    page->setPresentationContext(FlowPresentationContext::push);
}

static bool readValue(ModelReader& in, AccountLink& value) {
  in("kind", value.kind);
  in.required("title", asLine(value.title));
  in.required("action", value.action);
  openInSameSheet(value.action);
  return true;
}

// A failure is reported but leads to the same page without links, so that signing out stays
// possible.
void AccountPresenter::didLoadAccount(const Result<JSONObject>& account) {
  std::vector<AccountLink> links;
  if (account) {
    // Outlives the reader, which collects its incidents here; they are reported after reading.
    JSONContext context;
    ModelReader(account.value(), context)("links", links);
    reportIncidents(context.incidents, accountURL());
  } else {
    reportFailure(account.error(), accountURL());
  }
  showListener(std::move(links));
}

// Summary is section 0, sign-out 1 and the links 2. Without links the third is left out rather
// than shown empty.
void AccountPresenter::showListener(std::vector<AccountLink> links) {
  std::vector<AccountSectionKind> sections{{AccountSectionKind::AccountSummary()}, {AccountSectionKind::Button()}};
  if (!links.empty()) sections.push_back({std::move(links)});  // last: nothing may move under a finger
  show(std::move(sections));
}

// Replaces the sections and has the whole list reloaded. Pointers from link() lead into the old
// sections and end here.
void AccountPresenter::show(std::vector<AccountSectionKind> sections) {
  ++loadNumber_;  // what is still on its way is out of date
  sections_ = std::move(sections);
  if (const auto view = view_.lock()) view->hideLoading();
  if (const auto view = accountView_.lock()) view->reloadData();
}

void AccountPresenter::setAccountName(std::optional<std::string> name) { change(accountName_, std::move(name)); }
void AccountPresenter::setPassword(std::optional<std::string> password) { change(password_, std::move(password)); }

// Reloads the button only when its state flips. With a name given, typing "abc" as the password
// reloads it at "a" and not at "b" or "c".
void AccountPresenter::change(std::optional<std::string>& credential, std::optional<std::string> value) {
  const bool couldSignIn = canSignIn();
  credential = std::move(value);
  if (canSignIn() != couldSignIn) reloadSection<AccountSectionKind::SignInButton>();
}

template <class Kind> void AccountPresenter::reloadSection() {
  const auto view = accountView_.lock();
  // Without a view the loop ends at once.
  for (NSInteger section = 0; view && section < numberOfSections(); ++section)  // any other would close the keyboard
    if (isSection<Kind>(section)) view->reload(section);
}

// Missing and empty credentials count the same. While an answer is awaited this is false, which
// keeps a second tap from sending again.
bool AccountPresenter::canSignIn() const {
  return !isAuthenticating_ && !accountName_.value_or("").empty() && !password_.value_or("").empty();
}

void AccountPresenter::setAuthenticating(bool authenticating) {
  // Set before the button is reloaded, as its state comes from canSignIn().
  isAuthenticating_ = authenticating;
  if (const auto view = accountView_.lock()) view->setAuthenticating(authenticating);
  reloadSection<AccountSectionKind::SignInButton>();
}

void AccountPresenter::signIn() {
  static int last = 0;  // who is answered late doesn't take the place of whoever has signed in since
  // Also makes sure that both credentials are there to be dereferenced below.
  if (!canSignIn()) return;
  setAuthenticating(true);
  const JSON credentials{{"accountName", *accountName_}, {"password", *password_}};
  // The store has signed in, whether or not the page is still open.
  provider_->send(credentials, accountURL("/session"))
      ->then([self = strong(this), name = *accountName_, number = ++last](const Result<JSONObject>& answer) {
        // Done for a late answer too, or its page would wait for ever; only the result is dropped.
        self->setAuthenticating(false);
        // The count is shared by all presenters: if one sends number 1 and another number 2, the
        // answer to 1 no longer signs anyone in. The name was copied on sending, since the field
        // may change before the answer comes.
        if (number == last) self->didAnswerSignIn(name, answer);
      });
}

void AccountPresenter::didAnswerSignIn(const std::string& name, const Result<JSONObject>& answer) {
  const auto refusal = refusalIn(answer);
  // Success shows nothing here: the change of account reloads the page through accountDidChange().
  if (!refusal) return ACAccountStore::setActiveAccount(name);
  MCRLog("Couldn't sign in: " + refusal->localizedDescription(), LogType::error);
  // The store answered and refused, or reported a signed-out session: both mean wrong credentials.
  // Other errors, such as a failed request, are explained as what they are.
  const bool isUnknown = answer || as<SignedOutError>(refusal);
  if (const auto view = accountView_.lock())
    view->showSignInErrorText(isUnknown ? localizedString("AUTH_SIGNIN_ALERT_SUBTITLE") : explanation(*refusal));
}

// Doesn't wait for the answer: the account is cleared here whatever the store replies.
void AccountPresenter::signOut() {
  provider_->load({.url = accountURL("/session"), .method = "DELETE"});  // first: it belongs to who signs out
  ACAccountStore::setActiveAccount(std::nullopt);
}

// Follows every change of account, also one made elsewhere. Signing out is blocked for a second,
// and name and password are forgotten either way.
void AccountPresenter::accountDidChange() {
  constexpr double timeToNotice = 1;  // that "Sign Out" stands where "Sign In" was, which people press again
  canSignOut_ = false;
  RunLoop::main().perform(weakly(this, &AccountPresenter::allowSigningOut), timeToNotice);
  accountName_.reset();
  password_.reset();
  // While nobody is signed in the reason stays, as the credentials' footer still shows it.
  if (ACAccountStore::activeAccount()) reasonToSignIn_.reset();
  // Forced, because the sections of the former state are still there.
  reload(true);
}

void AccountPresenter::allowSigningOut() {
  canSignOut_ = true;
  reloadSection<AccountSectionKind::Button>();
}

Ref<UIImage> AccountPresenter::accountImage() const {
  return UIImage::systemNamed("person.circle.fill", {.pointSize = 36});  // 40 square, with its circle
}

// False for a section out of range, so callers may pass an index without testing it first.
template <class T> bool AccountPresenter::isSection(NSInteger section) const {
  return section >= 0 && section < numberOfSections() && std::holds_alternative<T>(sections_[section].value);
}

AccountSectionKind AccountPresenter::sectionKind(NSInteger section) const {
  return section >= 0 && section < numberOfSections() ? sections_[section] : AccountSectionKind();
}

// Two rows for the credentials, one for each link, one for any other section and none out of
// range.
NSInteger AccountPresenter::numberOfItems(NSInteger section) const {
  if (section < 0 || section >= numberOfSections()) return 0;
  if (isSection<AccountSectionKind::Credentials>(section)) return passwordRow + 1;
  const auto* links = std::get_if<std::vector<AccountLink>>(&sections_[section].value);
  return links ? NSInteger(links->size()) : 1;
}

// Null unless the index path leads to a link. The section's type is tested first, so std::get
// can't throw.
const AccountLink* AccountPresenter::link(const IndexPath& at) const {
  if (!isSection<std::vector<AccountLink>>(at.section())) return nullptr;
  const auto& links = std::get<std::vector<AccountLink>>(sections_[at.section()].value);
  return at.item() >= 0 && at.item() < NSInteger(links.size()) ? &links[at.item()] : nullptr;
}

// The reason to sign in stands under the credentials, the link for a lost key under the button,
// and only if there is an address for it.
std::optional<std::string> AccountPresenter::footerText(NSInteger section) const {
  if (isSection<AccountSectionKind::Credentials>(section)) return reasonToSignIn_;
  if (!lostkeyUrl_ || !isSection<AccountSectionKind::SignInButton>(section)) return std::nullopt;
  return localizedString("ACCOUNT_LOST_KEY");
}

std::optional<std::string> AccountPresenter::title(const IndexPath& at) const {
  if (isSection<AccountSectionKind::Credentials>(at.section()))
    return at.item() == passwordRow ? localizedString("ACCOUNT_PASSWORD") : localizedString("ACCOUNT_NAME");
  if (isSection<AccountSectionKind::SignInButton>(at.section())) return localizedString("ACCOUNT_SIGN_IN");
  if (isSection<AccountSectionKind::Button>(at.section())) return localizedString("ACCOUNT_SIGN_OUT");
  // The account's name is the title, taken from the account store when asked.
  if (isSection<AccountSectionKind::AccountSummary>(at.section())) return ACAccountStore::activeAccount();
  const auto* link = this->link(at);
  return link ? std::optional(link->title) : std::nullopt;
}

std::optional<std::string> AccountPresenter::subtitle(const IndexPath& at) const {
  if (!isSection<AccountSectionKind::AccountSummary>(at.section())) return std::nullopt;
  return localizedString("ACCOUNT_SIGNED_IN");
}

std::optional<std::string> AccountPresenter::detail(const IndexPath&) const { return std::nullopt; }

std::optional<std::string> AccountPresenter::placeholder(const IndexPath& at) const {
  if (!isSection<AccountSectionKind::Credentials>(at.section())) return std::nullopt;
  return at.item() == passwordRow ? localizedString("ACCOUNT_PASSWORD_PLACEHOLDER")
                                  : localizedString("ACCOUNT_NAME_PLACEHOLDER");
}

// The credentials' rows fall through to link(), which has none for them, and so can't be selected.
bool AccountPresenter::shouldSelectItem(const IndexPath& at) const {
  if (isSection<AccountSectionKind::SignInButton>(at.section())) return canSignIn();
  if (isSection<AccountSectionKind::Button>(at.section())) return canSignOut_;
  return isSection<AccountSectionKind::AccountSummary>(at.section()) || link(at);
}

// Signing in and out work without a view; the settings and the links need one to perform their
// action.
void AccountPresenter::didSelectItem(const IndexPath& at) {
  const auto* link = this->link(at);
  const auto view = view_.lock();
  if (isSection<AccountSectionKind::SignInButton>(at.section())) {
    signIn();
  } else if (isSection<AccountSectionKind::Button>(at.section())) {
    signOut();
  } else if (isSection<AccountSectionKind::AccountSummary>(at.section()) && view) {
    const auto settings = make<FlowAction>(FlowPage::finance);
    settings->setPageUrl(accountURL("/settings"));
    // Done here because this action doesn't come through readValue(), which does it for the links.
    openInSameSheet(settings);
    view->perform(settings, strong(this));
  } else if (link && view) {
    view->perform(link->action, strong(this));
  }
}

void AccountPresenter::didSelectFooterLink(const IndexPath&) {
  // Without an address there is no view either, so the one test below covers both.
  const auto view = lostkeyUrl_ ? view_.lock() : nullptr;
  if (!view) return;
  const auto action = make<ExternalUrlAction>();
  action->setUrl(*lostkeyUrl_);
  view->perform(action, strong(this));
}

}
