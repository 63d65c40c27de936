// Draws the images that the interface and the example app name: DrawInterfaceImages CorvinaStoreUI/Resources
// Host/Resources
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <numbers>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/QtRuntime.h"

using namespace CorvinaKit;

namespace {

// Paints a small set of PNG images in code and writes them into two folders. main gives the first
// folder to drawSegments, which runs through positions and looks, and puts the app icon into the
// second; both ways end in draw, which makes the context, calls the drawing and saves the result.
// Sizes are in points and the scale doubles them, so the icon's 80 by 80 becomes 160 by 160
// pixels.
constexpr CGFloat scale = 2;

// Restoring the state takes back a clip that the drawing leaves behind, as drawAppIcon does. A
// file of the same name is overwritten.
void draw(const std::filesystem::path& file, CGSize size, const std::function<void(CGContext&)>& drawing) {
  const auto context = make<CGContext>(size, scale);
  context->saveGState();
  drawing(*context);
  context->restoreGState();
  const auto picture = context->image()->encodePNG();
  std::ofstream(file, std::ios::binary)
      .write(reinterpret_cast<const char*>(picture.data()), std::streamsize(picture.size()));
}

void fill(CGContext& context, CGColor color, const CGPath& path) {
  context.setFillColor(color);
  context.fill(path);
}

void drawAppIcon(CGContext& context) {  // a singing crow
  constexpr CGFloat side = 80, pi = std::numbers::pi;
  constexpr CGColor white{1, 1, 1, 1}, night{0.04, 0.16, 0.24, 1};
  context.clip(CGPath::roundedRect({0, 0, side, side}, 18));
  context.drawLinearGradient({{{0.13, 0.58, 0.55, 1}, {0.04, 0.25, 0.36, 1}}}, {0, 0}, {0, side});
  for (const CGFloat radius : {11.0, 18.0, 25.0})
    context.stroke(CGPath::arc({47, 33}, radius, -0.6, 0.45, true), white, {.cap = CGStroke::End::round, .width = 4});
  // Drawn before the body, which hides the blunt end: the corner at {40, 24} is about 12 from the
  // head's centre, inside its radius of 14.
  CGPath beak;
  beak.move({40, 24});
  beak.addLine({57, 33});
  beak.addLine({40, 40});
  beak.close();
  fill(context, {1, 0.78, 0.25, 1}, beak);
  CGPath body;
  // The arc starts here too: centre 32 less radius 14 is 18. The last curve returns to this point,
  // so closing adds no visible edge.
  body.move({18, 33});
  body.addArc({32, 33}, 14, pi, 2 * pi, true);
  body.addCurve({14, 80}, {48, 58}, {34, 74});
  body.addLine({0, 80});
  body.addCurve({18, 33}, {12, 66}, {18, 52});
  body.close();
  fill(context, white, body);
  fill(context, night, CGPath::ellipse({32, 27, 6, 6}));
}

// The background of a segment, stretched around its middle.
void drawSegments(const std::filesystem::path& folder) {
  constexpr CGSize size{16, 22};
  constexpr CGFloat radius = 5;
  struct Look {
    std::string suffix;
    CGColor color;
  };
  const Look looks[] = {{"", {0.5, 0.5, 0.5, 0.16}},
                        {"-highlighted", {0.5, 0.5, 0.5, 0.34}},
                        {"-selected", {0.44, 0.44, 0.46, 1}},
                        {"-selected-inactive", {0.44, 0.44, 0.46, 0.6}}};
  // Only the outer corners are round, so neighbours meet along straight edges.
  const std::pair<std::string, CGCornerRadii> positions[] = {{"left", {.topLeft = radius, .bottomLeft = radius}},
                                                             {"middle", {}},
                                                             {"right", {.topRight = radius, .bottomRight = radius}}};
  // Three positions times four looks make twelve files, such as segment-left-selected.png.
  for (const auto& [position, radii] : positions)
    for (const auto& [suffix, color] : looks)
      draw(folder / ("segment-" + position + suffix + ".png"), size, [&](CGContext& context) {
        fill(context, color, CGPath::roundedRect({{}, size}, radii));
      });
}

}

int main(int argc, char** argv) {
  if (argc != 3) {
    std::cerr << "DrawInterfaceImages INTERFACE APP\n";
    return 1;
  }
  startQt();
  drawSegments(argv[1]);
  draw(std::filesystem::path(argv[2]) / "AppIcon.png", {80, 80}, drawAppIcon);
}
