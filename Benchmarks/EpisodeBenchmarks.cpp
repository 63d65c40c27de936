// Scrolling through a thousand episodes with long summaries: what each new row costs, painting apart.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <memory>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/PodcastDetail.h"
#include "Benchmarks/Times.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIImage.h"

using namespace CorvinaKit;

namespace {

using namespace CorvinaStoreUI;
using Kind = ModernShelf::ItemKind;

// Also the bound for the scores in episodes(), which stay below 1 as long as they are divided by
// at least this number.
constexpr int episodeCount = 1000;

// Words of several scripts, so that no two rows have the same text.
class Writer {
 public:
  // The number chooses the script and opens the text, which keeps texts of different rows apart
  // even if the words should agree: number 5 with 3 words gives "5" and three Arabic words. The
  // fixed seed makes each new Writer repeat the same sequence, so runs can be compared; another
  // order of calls gives other texts.
  std::string text(int number, int words) {
    static const std::vector<std::string> scripts[] = {
        {"the", "harbour", "of", "lighthouse", "and", "keeper", "night", "between", "a", "letters", "tide",
         "listening"},
        {"المنارة", "في", "الليل", "حارس", "البحر", "و", "الرسائل", "بين", "المد", "على", "القديم"},
        {"灯台の", "夜に", "手紙を", "読む", "海と", "波の", "音が", "聞こえる", "古い", "守り人、", "そして"},
        {"soup", "🍲", "weather", "⛈️", "with", "👩‍👧‍👦", "friends", "at", "noon", "🎧", "again",
         "tomorrow"}};
    const auto& script = scripts[number % std::size(scripts)];
    auto text = std::to_string(number);
    for (int i = 0; i < words; i++) text += " " + script[random_() % script.size()];
    return text;
  }

 private:
  std::minstd_rand random_{7};
};

struct LinkedLibrary : RecordingLibrary {  // the same library, in which every episode leads to its show
  // Passed on to the wrapped library, so that the rows see the states fillLibrary has put there.
  Ref<EpisodeStateController<EpisodePlayState>> episodePlayStateController() override {
    return library->episodePlayStateController();
  }
  Ref<LibraryStoreComponent> storeComponent() override { return library->storeComponent(); }
  Later<Subject<std::optional<ShowLinkInfo>>> showLinkInfo(const std::string& episodeUuid) override {
    const auto show = make<PodcastDetail>();
    show->setTitle("Everything about " + episodeUuid);
    const auto answer = make<Promise<Subject<std::optional<ShowLinkInfo>>>>();
    // Resolved before it is returned, with a subject that already has a value, so a row needn't
    // wait for its link.
    answer->resolve(make<Combine::CurrentValueSubject<std::optional<ShowLinkInfo>>>(
        ShowLinkInfo{ShowLinkInfo::Kind::showTitle, 0, show}));
    return answer;
  }
  // Starts as null and has to be set before the rows are shown, as the two methods above
  // dereference it.
  Ref<RecordingLibrary> library{};
};

Ref<LegacyEpisodeLockup> libraryEpisode(const std::string& name) {
  const auto episode = make<LibraryEpisodeLockup>();
  episode->setUuid("episode " + name);
  // The same key under which fillLibrary stores the picture, so these episodes share one image.
  episode->setPodcastUuid("show");
  const auto play = make<LibraryPlayAction>();
  play->setEpisodeUuid(episode->uuid());
  episode->setPlayAction(play);
  return episode;
}

Ref<LegacyEpisodeLockup> catalogueEpisode(const std::string& name, const std::string& picture) {
  const auto episode = make<LegacyEpisodeLockup>();
  episode->setOrrinId({name});
  episode->setIcon(ArtworkModel{
      .urlTemplate = "https://catalogue.example/art/" + picture + "/{w}x{h}{c}.{f}", .width = 600, .height = 600});
  episode->setDedupedEpisodeArtwork(episode->icon());
  const auto offer = make<EpisodeOffer>();
  // The offer has the same id as the episode it plays.
  offer->setOrrinId({name});
  const auto play = make<PlayAction>();
  play->setEpisodeOffer(offer);
  episode->setPlayAction(play);
  return episode;
}

ModernShelf episodes(Kind kind) {  // every other one is in the library
  constexpr const char* pictures[] = {"bird-o-clock", "captain-teaspoon", "copper-and-static", "a-desk-by-the-window"};
  auto shelf = testShelf("episodes", 0, {.itemKind = kind});
  Writer writer;
  for (int number = 0; number < episodeCount; number++) {
    const auto name = std::to_string(number);
    // Odd numbers are from the library, even ones from the catalogue. Halving lets the even ones
    // go through the four pictures: 0, 2, 4 and 6 take the first to the fourth, where number % 4
    // would reach just two of them.
    const auto episode =
        number % 2 ? libraryEpisode(name) : catalogueEpisode(name, pictures[number / 2 % std::size(pictures)]);
    episode->setIdentifier(name);
    // Titles have 2 to 14 words and summaries 60 to 109, besides the number, so rows wrap
    // differently.
    episode->setTitle(writer.text(number, 2 + number % 13));
    episode->setSummary(LanguageAwareString{{writer.text(number, 60 + number % 50)}});
    episode->setCaption("Day " + name);
    episode->setDuration(600 + 7 * number);
    if (kind == Kind::episodeChart) episode->setOrdinal(std::to_string(number + 1));
    // Of four search results the first two match in the transcript, one from the catalogue and one
    // from the library.
    const bool isFoundInTranscript = kind == Kind::episodeSearchResult && number % 4 < 2;
    if (kind == Kind::episodeSearchList || kind == Kind::episodeSearchGrid || isFoundInTranscript)
      episode->setTranscript(
          LanguageAwareString{{"… <mark timestamp=\"386\">" + name + "</mark> " + writer.text(number, 40)}});
    episode->setHearkenReason(EpisodeHearkenReason{EpisodeHearkenReason::PrototypedUpNextScore{number / 1000.0}});
    episode->setImpressionMetrics(ImpressionMetrics{.id = {name}});
    shelf.items.push_back(episode);
  }
  return shelf;
}

void fillLibrary(RecordingLibrary& library, const ModernShelf& shelf) {
  // Has to be there before the rows ask for it; the key is the podcast's uuid from libraryEpisode.
  as<MemoryImageStore>(library.imageStore())->setImage(UIGraphicsImageRenderer({200, 200}).image([] {}), "show");
  using State = EpisodePlayState;
  const State states[] = {{State::NotStarted{}}, {State::Started{300, 1800}}, {State::Played{}}};
  int number = 0;
  for (const auto& item : shelf.items) {
    // Each item needs an identifier for its state, as the result is dereferenced unchecked.
    const auto episode = *episodeStateIdentifier(*as<LegacyLockup>(item));
    // The state changes after five rows: 0 to 4 are not started, 5 to 9 started, 10 to 14 played,
    // and 15 begins again. Bookmarks and downloads follow other steps, so they mix with these: 12
    // is played and has both.
    library.episodePlayStateController()->stateMachine(episode, states[number / 5 % std::size(states)]);
    if (number % 3 == 0)
      library.episodeBookmarkStateController()->stateMachine(episode, EpisodeBookmarkState::bookmarked);
    if (number % 4 == 0)
      library.episodeDownloadStateController()->stateMachine(episode, {{EpisodeDownloadState::Downloaded{}}});
    // Follows the call that gives this episode its first state, NotStarted for 30, and makes it
    // the current one.
    if (number == 30) library.episodePlayStateController()->stateMachine(episode)->transition({State::Current{1, 9}});
    number++;
  }
}

// The processor times of the steps that bring a new row.
std::vector<double> scroll(ShelvesTestPage& page, double step) {
  std::vector<double> times;
  const auto& view = *page.view;
  // Scrolls from where the page stands until the next step would leave it, so going up starts
  // where going down has stopped. With a view of 800 points and content of 2000, the last offset
  // on the way down is at most 1200.
  auto shown = view.indexPathsForVisibleItems();
  while (true) {
    const auto y = view.contentOffset().y + step;
    const bool isBeyondEnd = y + view.bounds().height() > view.contentSize().height;
    if (step > 0 ? isBeyondEnd : y < 0) return times;
    const auto start = processorTime();
    page.scroll(y);
    RunLoop::main().turn();  // with what the rows have put off
    const auto time = processorTime() - start;
    auto now = view.indexPathsForVisibleItems();
    // A step counts if a row is visible now that wasn't before. From rows 3, 4, 5 to 4, 5 nothing
    // is new; from there to 4, 5, 6 one is. std::ranges::includes needs both lists sorted.
    if (!std::ranges::includes(shown, now)) times.push_back(time);
    shown = std::move(now);
  }
}

void scrollThroughEpisodes(benchmark::State& state, Kind kind, const Device& device) {
  resetSystem();
  device.becomeCurrent();
  std::vector<double> down, up;
  for (auto _ : state) {
    ShelvesTestPage page;
    const auto library = make<LinkedLibrary>();
    // The library from the page's own graph is filled and wrapped, so the states have one home,
    // and the wrapper adds the links to the shows.
    library->library = page.graph->inject<RecordingLibrary>();
    const auto shelf = episodes(kind);
    fillLibrary(*library->library, shelf);
    // The shared controller gets a graph in which the wrapper stands for the library. This comes
    // before page.show, so the rows find it when they are made.
    RootFlowController::setShared(make<RootFlowController>(
        nullptr, page.graph->adding(Dependency::satisfying<LibraryDataProviderProtocol>(library))));
    page.turn(device);
    page.show({shelf});
    // Lets the first showing settle before real time takes over, so that its work doesn't fall
    // into the first steps.
    RunLoop::main().run(1);
    RunLoop::main().setClock(std::make_unique<PassingTime>());
    down = scroll(page, 40);
    up = scroll(page, -40);
  }
  reportTimes(state, "down_", std::move(down));
  reportTimes(state, "up_", std::move(up));
  resetSystem();
}

// Registers 20 benchmarks, ten kinds on two devices, while the program's static variables are
// initialised; the variable is there for that effect alone. The inner function takes copies of
// kind and device because it runs long after these loops have ended. One iteration is enough, as a
// way down and up brings many steps.
[[maybe_unused]] const bool isRegistered = [] {
  const std::pair<const char*, Device> devices[] = {{"phone", Device::phone()}, {"mac", Device::mac()}};
  for (const auto kind :
       {Kind::episode, Kind::episodeMultiShow, Kind::episodeMultiShowPrototype, Kind::episodeSingleShow,
        Kind::episodeChart, Kind::episodeUpNext, Kind::episodeUpNextPrototype, Kind::episodeSearchList,
        Kind::episodeSearchGrid, Kind::episodeSearchResult})
    for (const auto& [name, device] : devices)
      benchmark::RegisterBenchmark(
          ("scrollThroughEpisodes/" + caseName(kind) + "/" + name).c_str(),
          [=, device = device](benchmark::State& state) { scrollThroughEpisodes(state, kind, device); })
          ->Iterations(1)
          ->Unit(benchmark::kSecond);
  return true;
}();

}
