// Follows the state machine of its episode. Delegate and view are told when they are set and at every change.
#pragma once

#include <optional>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/MercatorKit/Models/HeaderButtonItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIView;

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class DownloadButtonPresenter;
class LibraryActionControllerProtocol;

struct DownloadButtonState {  // DownloadButtonPresenter::State
  enum class Kind { running, notDownloaded, waiting, downloaded } kind = Kind::notDownloaded;
  double fraction = 0;  // while running
  bool operator==(const DownloadButtonState&) const = default;
};
class DownloadButtonPresenterDelegate {
 public:
  virtual ~DownloadButtonPresenterDelegate() = default;
  virtual void didWireView(DownloadButtonPresenter& presenter, DownloadButtonState initialState) = 0;
  virtual void stateDidChange(DownloadButtonPresenter& presenter, DownloadButtonState state) = 0;
};
class DownloadButtonView {
 public:
  virtual ~DownloadButtonView() = default;
  virtual void update(DownloadButtonState state) = 0;
};
class DownloadButtonPresenter : public Object {
 public:
  using State = DownloadButtonState;
  using Data = decltype(HeaderButtonItem::Download::data);
  void init(Data data, Ref<BaseObjectGraph> graph);
  void setDelegate(Weak<DownloadButtonPresenterDelegate> delegate);
  void setView(Weak<DownloadButtonView> view);
  State state() const;
  void tap();  // starts, cancels what runs or waits, or opens a menu that removes what is there

 private:
  void stateDidChange();
  void offerRemoval(const Ref<UIView>& at) const;

  std::optional<EpisodeStateIdentifier> identifier_;
  Ref<LibraryActionControllerProtocol> library_;
  Ref<EpisodeStateMachine<EpisodeDownloadState>> machine_;  // null for an episode without an identifier
  Weak<DownloadButtonPresenterDelegate> delegate_;
  Weak<DownloadButtonView> view_;
};

}

}
