// Rows of episodes for tests: an app with a library, and a page on which rows stand below each other.
#pragma once

#include <gmock/gmock.h>

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Playback/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

inline const std::string longTitle = "Entry Seven: The Ninety-Second Step, and What the Keeper Heard Below It";
inline const std::string longSummary =
    "Down. Then down again, past the door that nobody had painted, and on to the water.";

// Sets no identifier: a test that puts the episode in a shelf must add one, for which the uuid
// serves. The duration of 1140 is also the total that tests pass with a play state.
inline Ref<LibraryEpisodeLockup> testEpisode(const std::string& title, const std::string& summary,
                                             const std::string& uuid) {
  const auto lockup = make<LibraryEpisodeLockup>();
  lockup->setTitle(title);
  lockup->setSummary(LanguageAwareString{{summary}});
  lockup->setCaption("Today");
  lockup->setDuration(1140);
  lockup->setOrdinal("7");
  lockup->setUuid(uuid);
  return lockup;
}

// Resets the system both before and after a test, so that neither an earlier test nor this one
// leaves state behind for the next.
struct EpisodeRowsTest : testing::Test {
  struct Screens : TestLibraryViewControllers {
    Ref<NowPlayingIndicatorInlineProtocol> makeInlineNowPlayingIndicator() override {
      const auto mark = make<TestNowPlayingMark>();
      mark->own->setBackgroundColor(UIColor::systemFill());
      return mark;
    }
  };

  EpisodeRowsTest() {
    resetSystem();
    start();
  }
  ~EpisodeRowsTest() override { resetSystem(); }
  void start() { use(startServicesOfTestApp()); }
  // The order matters: the view controllers join the graph before the flow controller is built
  // from it, and the library comes from that same graph, so play() reaches the library that the
  // cells of this graph use.
  void use(const Ref<BaseObjectGraph>& services) {
    graph = services->adding(Dependency::satisfying<LibraryViewControllerProviderProtocol>(make<Screens>()));
    RootFlowController::setShared(make<RootFlowController>(nullptr, graph));
    library = graph->inject<RecordingLibrary>();
  }
  // Works by uuid and needs no lockup, so a state can be set before a cell shows the episode.
  void play(const std::string& uuid, EpisodePlayState state) const {
    library->episodePlayStateController()->stateMachine(uuid)->transition(std::move(state));
  }
  // The cell gets its presentation and graph first and its episode last, as it would in a shelf.
  // It belongs to no view yet.
  template <class Cell> Ref<Cell> cell(ModernShelf::ItemKind kind, const Ref<LegacyEpisodeLockup>& item) const {
    const auto cell = make<Cell>(CGRect(0, 0, 350, 122));
    cell->configure({.itemKind = kind}, graph);
    cell->applyModel(item);
    return cell;
  }

  Ref<BaseObjectGraph> graph;
  Ref<RecordingLibrary> library;
};

struct Rows : UIView {  // below each other, each as high as a shelf makes it
  // Keeps the shelf type of Cell beside the cell, because the stored Ref knows it just as a
  // UICollectionViewCell. The row holds a plain pointer, so that type object must outlive it.
  template <class Cell> void add(ModernShelf::ItemKind kind, const Ref<Cell>& cell) {
    addSubview(cell);
    rows.push_back({kind, cell, &shelfCellType<Cell>()});
  }
  void layoutSubviews() override {
    CGFloat y = 50;
    for (auto& row : rows) {
      // The width is set before fitting, since the height depends on it. In bounds 390 wide a cell
      // gets 358; if the first is 100 high it ends at 150, and the next starts at 158.
      row.cell->setFrame({16, y, bounds().width() - 32, row.cell->bounds().height()});
      // The flag is set before fit() runs, so a cell that invalidates its size while being fitted
      // clears it again and gets another pass.
      if (std::exchange(row.isFitted, true) == false) fit(row);
      row.cell->layoutIfNeeded();
      y = row.cell->frame().maxY() + 8;
    }
  }
  void traitCollectionDidChange(const std::optional<UITraitCollection>&) override { fitAgain(nullptr); }
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override { fitAgain(&subview); }
  // Asks for layout just when a row matches, so a subview that is no row changes nothing.
  void fitAgain(const UIView* cell) {  // none: each
    for (auto& row : rows) {
      if (cell && cell != row.cell.get()) continue;
      row.isFitted = false;
      setNeedsLayout();
    }
  }

  struct Row {
    ModernShelf::ItemKind kind{};
    Ref<UICollectionViewCell> cell{};
    const ShelfCellType* type = nullptr;
    bool isFitted = false;
  };
  std::vector<Row> rows;

 private:
  // A list cell measures itself, while a grid cell takes the height its type gives for the width.
  // A type must therefore be one or the other.
  void fit(const Row& row) const {
    const auto type = row.type->shelfCell({.itemKind = row.kind}, traitCollection());
    auto frame = row.cell->frame();
    if (type.list()) {
      frame = row.cell->preferredLayoutAttributesFitting({.frame = frame}).frame;
    } else {
      frame.size.height = type.grid()->cellHeight.forWidth(frame.width());
    }
    row.cell->setFrame(frame);
  }
};

}
