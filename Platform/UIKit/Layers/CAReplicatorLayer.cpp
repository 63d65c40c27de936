/*
 * Keeps an instance count and an instance transform, and hands each new value to change() together
 * with the field it replaces.
 */
#include "Platform/UIKit/Layers/CAReplicatorLayer.h"

namespace CorvinaKit {

int CAReplicatorLayer::instanceCount() const { return instanceCount_; }
void CAReplicatorLayer::setInstanceCount(int count) { change(instanceCount_, count); }
CATransform3D CAReplicatorLayer::instanceTransform() const { return instanceTransform_; }
void CAReplicatorLayer::setInstanceTransform(CATransform3D transform) { change(instanceTransform_, transform); }

}
