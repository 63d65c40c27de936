#include "AppFamily/MercatorKit/Metrics/MetricsController.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"

namespace CorvinaKit::MercatorKit {

std::string stringValue(MetricsPageType type) {
  switch (type) {
    case MetricsPageType::nowPlaying:
      return "NowPlaying";
    case MetricsPageType::upsell:
      return "Upsell";
    case MetricsPageType::subscriptionFound:
      return "Prompt";
  }
  return {};
}

void ModernMetricsPageEnterGate::enter() {
  const auto sender = sender_.lock();
  if (hasEntered_ || !sender) return;
  hasEntered_ = true;
  sender->record({{.topic = defaultEventTopic,
                   .fields = {{"eventType", "page"}},
                   .includingFields = {pageFieldsRequest, sidewindReferral}}});
}

PageMetrics NativeMetricsPage::pageMetrics() const {
  auto fields = JSON::object();
  if (pageFields_.pageId) fields["pageId"] = *pageFields_.pageId;
  if (pageFields_.pageType) fields["pageType"] = stringValue(*pageFields_.pageType);
  return {fields};
}

void MetricsController::init(Ref<BaseObjectGraph> graph) {
  pipeline_ = graph->optional<MetricsPipeline>();
  impressionsTracker_ = make<ImpressionsTracker>();
  impressionsCalculator_ = make<ImpressionsCalculator>(impressionsTracker_);
}

void MetricsController::setPage(Ref<PageModel> page) {
  page_ = std::move(page);
  enterPage();
}

void MetricsController::setSendsPageTransitions(bool sends) {
  sendsPageTransitions_ = sends;
  if (!sends && pageEnterGate_) pageEnterGate_->leave();
}

static JSON fieldsOf(const Ref<PageModel>& page) {
  auto fields = page ? page->pageMetrics().pageFields : std::nullopt;
  return fields && fields->isObject() ? *std::move(fields) : JSON::object();
}

void MetricsController::enterPage() {
  if (!isOnScreen_ || !page_) return;
  auto& activity = MetricsActivity::current();
  activity.pageFields = fieldsOf(page_);
  auto before = std::exchange(activity.page, weak(this));
  if (before.lock().get() != this) pageBelow_ = std::move(before);
  if (sendsPageTransitions_ && pageEnterGate_) pageEnterGate_->enter();
}

// When a sheet closes, the page below it doesn't count as appearing again.
void MetricsController::leavePage() {
  auto& activity = MetricsActivity::current();
  const auto below = pageBelow_.lock();
  if (activity.page.lock().get() != this || !below || !below->isOnScreen_) return;
  activity.page = below;
  activity.pageFields = fieldsOf(below->page_);
}

JSON MetricsController::pageFields() const {
  auto fields = fieldsOf(page_);
  if (!pageContext_.empty()) fields.emplace("pageContext", pageContext_);
  return fields;
}

void MetricsController::handle(PageEvent event) {
  switch (event) {
    case PageEvent::appear:
      isOnScreen_ = true;
      pageContext_ = MetricsActivity::current().pageContext;
      impressionsCalculator_->setVisible(true);
      enterPage();
      break;
    case PageEvent::active:
      impressionsCalculator_->setVisible(true);
      break;
    case PageEvent::disappear:
      isOnScreen_ = false;
      leavePage();
      if (pageEnterGate_) pageEnterGate_->leave();
      [[fallthrough]];
    case PageEvent::background:
      reportImpressions();
      impressionsCalculator_->setVisible(false);
      break;
  }
}

void MetricsController::reportImpressions() {
  const auto& type = MetricsEventType::impressions;
  if (recordsImpressions_ && !impressionsTracker_->impressions().empty())
    record(
        {{.topic = defaultEventTopic, .fields = {{"eventType", type.name}}, .includingFields = type.includingFields}});
  impressionsTracker_->removeAllImpressions();
}

void MetricsController::record(std::vector<MetricsData> data, Any) {
  if (!pipeline_) return;
  const JSON fields = {{"pageFields", pageFields()}, {"preloaded", MetricsActivity::current().preloaded}};
  for (const auto& event : data) {
    const bool wantsImpressions = event.includingFields.contains(impressionsRequest);
    const auto context =
        MetricsFieldsContext::createFieldsContext(wantsImpressions ? impressionsTracker_ : nullptr, fields);
    pipeline_->processAsync(event, context.values);
  }
}

void MetricsController::addAdHocImpressionToCalculator(MetricsAdHocImpression impression, int impressionIndex,
                                                       CGRect frame) {
  const auto channel = impression.channelOrrinId.value_or("");
  ImpressionMetrics metrics{.id = {"upsellBanner-" + channel},
                            .fields = {{"impressionType", "upsellBanner"}, {"impressionIndex", impressionIndex}}};
  if (impression.channelOrrinId) metrics.fields["channelOrrinId"] = channel;
  if (impression.subscriptionTitle) metrics.fields["name"] = *impression.subscriptionTitle;
  if (impression.eligibilityType) metrics.fields["eligibilityType"] = *impression.eligibilityType;
  impressionsCalculator_->addElement(metrics, frame);
}

MetricsActivity& MetricsActivity::current() {
  static auto& activity = sharedValue(MetricsActivity());
  return activity;
}

}
