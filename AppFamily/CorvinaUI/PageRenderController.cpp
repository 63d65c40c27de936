/*
 * Keeps an event name, the events in order of arrival, and the content types of the latest update
 * only.
 */
#include "AppFamily/CorvinaUI/PageRenderController.h"

namespace CorvinaKit::CorvinaUI {

void PageRenderController::init(std::string eventName) { eventName_ = std::move(eventName); }

void PageRenderController::handle(PageRenderEvent event) { events_.push_back(std::move(event)); }

void PageRenderController::viewDidUpdate(PageRenderContentTypes contentTypes) { contentTypes_ = contentTypes; }

}
