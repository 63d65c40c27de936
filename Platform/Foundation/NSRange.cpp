/*
 * Makes NSRange usable as a hash key by combining its location and length.
 */
#include "Platform/Foundation/NSRange.h"

#include "Platform/Foundation/Describe.h"

std::size_t std::hash<CorvinaKit::NSRange>::operator()(const CorvinaKit::NSRange& range) const {
  return CorvinaKit::hashOf(range.location, range.length);
}
