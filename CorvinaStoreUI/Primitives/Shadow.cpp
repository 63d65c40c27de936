/*
 * Holds the ready-made shadows, each created on first use and shared by reference from then on.
 * They are never deleted, so they remain usable while other static objects are destroyed at exit.
 * Each colour is black with the shadow's opacity as its alpha.
 */
#include "CorvinaStoreUI/Primitives/Shadow.h"

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

const Shadow& Shadow::large() {
  static const auto& shadow = *new Shadow{UIColor::white(0, 0.19), 20, {0, 15}};
  return shadow;
}
const Shadow& Shadow::medium() {
  static const auto& shadow = *new Shadow{UIColor::white(0, 0.16), 8, {0, 4}};
  return shadow;
}
const Shadow& Shadow::artwork() {
  static const auto& shadow = *new Shadow{UIColor::white(0, 0.15), 6, {0, 2}};
  return shadow;
}
const Shadow& Shadow::hover() {
  static const auto& shadow = *new Shadow{UIColor::white(0, 0.08), 8, {0, 4}};
  return shadow;
}
const Shadow& Shadow::subtle() {
  static const auto& shadow = *new Shadow{UIColor::white(0, 0.2), 6, {}};
  return shadow;
}

}
