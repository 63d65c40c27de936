#include "Platform/UIKit/Layers/LayerAnimations.h"

#include "Platform/Graphics/CGImage.h"
#include "Platform/UIKit/Layers/CALayer.h"

bool CALayer::isAnimating() { return false; }
void CALayer::animateChange(const std::string&, const CAValue&, const CAValue&) {}
CALayer::Moment::Moment(CALayer& layer, double) : layer_(layer) { layer_.isInMoment_ = true; }
CALayer::Moment::~Moment() { layer_.isInMoment_ = false; }
