/*
 * Checks what unarchiveLayers() makes of JSON text: one archive has to come back as a dictionary
 * with layers, an animation and plain values, and three others have to fail.
 */
#include "Platform/UIKit/Layers/CALayerArchive.h"

#include <gmock/gmock.h>

#include <map>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

namespace {

TEST(CALayerArchive, restoresLayersWithTheirAnimations) {
  // The string for the position and the key "unknown" must be passed over without failing the
  // rest.
  auto archive = parseJSON(R"({"root": {"class": "CALayer", "bounds": [0, 0, 20, 10], "opacity": 0.5,
    "backgroundColor": [1, 0, 0, 1], "position": "broken", "unknown": 1, "sublayers": [{"class": "CALayer",
    "animations": [{"key": "grow", "class": "CAKeyframeAnimation", "keyPath": "bounds.size.height",
    "values": [0, 100], "keyTimes": [0, 1], "duration": 2}]}]}, "names": ["a", 1, null]})");
  auto restored = unarchiveLayers(archive.value());
  ASSERT_TRUE(restored);
  auto table = *restored.value().as<std::map<std::string, Any>>();
  auto root = table["root"].as<CALayer>();
  ASSERT_TRUE(root);
  EXPECT_EQ(root->bounds(), CGRect(0, 0, 20, 10));
  EXPECT_EQ(root->opacity(), 0.5);
  EXPECT_EQ(root->backgroundColor(), UIColor::red());
  auto animation = as<CAKeyframeAnimation>(root->sublayers().at(0)->animation("grow"));
  ASSERT_TRUE(animation);
  EXPECT_EQ(animation->values(), (std::vector<CAValue>{0.0, 100.0}));
  EXPECT_EQ(animation->duration(), 2);
  // Numbers in plain lists come back as doubles, even when written as 1.
  EXPECT_EQ(table["names"].as<std::vector<Any>>()->at(1).as<double>(), 1);
}

TEST(CALayerArchive, refusesOtherClasses) {
  // The refusal has to come through on three ways: from a list, from a sublayer, and from an
  // animation that names no class.
  for (auto archive : {R"([{"class": "NSTask"}])", R"({"class": "CALayer", "sublayers": [{"class": "UIView"}]})",
                       R"({"class": "CALayer", "animations": [{"key": "a"}]})"})
    EXPECT_FALSE(unarchiveLayers(parseJSON(archive).value())) << archive;
}

}

}
