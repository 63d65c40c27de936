/*
 * Measures text by laying it out in a container built from the options, and counts how often that
 * happens. The other overloads end in the first one, so each call counts once.
 */
#include "Platform/Graphics/NSStringDrawing.h"

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/TextLayout.h"

namespace CorvinaKit {

namespace {
int measurements = 0;
}

CGRect boundingRect(const AttributedString& text, CGSize with, std::uint32_t options,
                    const NSStringDrawingContext* context) {
  ++measurements;
  int maximumNumberOfLines = context ? context->maximumNumberOfLines : 0;
  // Zero stands for no limit.
  if (maximumNumberOfLines < 0) fatalError("The number of lines can't be limited to less than none.");
  NSTextContainer container{.maximumNumberOfLines = maximumNumberOfLines};
  if (options & NSStringDrawingOptions::usesLineFragmentOrigin) {
    container.size.width = with.width;
  } else {
    // Without line fragments the text is one line, whatever the context says, and the given width
    // isn't used.
    container.maximumNumberOfLines = 1;
  }
  // The given height matters only with this option; otherwise lines may go beyond it.
  if (options & NSStringDrawingOptions::truncatesLastVisibleLine) {
    container.size.height = with.height;
    container.lineBreakMode = NSLineBreakMode::byTruncatingTail;
  }
  return {{}, make<TextLayout>(text, container)->size()};
}

CGRect boundingRect(const std::string& text, CGSize with, std::uint32_t options, const TextAttributes& attributes,
                    const NSStringDrawingContext* context) {
  return boundingRect(AttributedString(text, attributes), with, options, context);
}

CGSize textSize(const std::string& text, const TextAttributes& withAttributes) {
  return boundingRect(text, {}, NSStringDrawingOptions::none, withAttributes).size;
}

int measurementCount() { return measurements; }

}
