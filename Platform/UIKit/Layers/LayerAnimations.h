// What runs on top of a layer's model values.
#pragma once

struct LayerAnimations {};
