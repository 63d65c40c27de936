// Shelf cells that are views of the toolkit. What the page asks of their type stands in ShelfCell.h.
#pragma once

#include <functional>
#include <vector>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCellMismatch.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIAction;
class UIResponder;

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

struct ShelfAttributes;
struct ShelfCell;

class ShelfUIKitCell {  // configured by the first four, in this order
 public:
  virtual ~ShelfUIKitCell() = default;
  virtual void configure(const ModernShelf::ItemPresentation& /*presentation*/,
                         const Ref<BaseObjectGraph>& /*objectGraph*/) {}  // takes its services from the graph
  virtual void applyShelfAttributes(const ShelfAttributes& /*shelfAttributes*/) {}  // and whenever they change
  virtual void applyShelfItem(const ModernShelf::Item& shelfItem) = 0;
  // Called by the cell when its item has to be configured anew.
  virtual void setReloadHandler(const ModernShelf::ItemPresentation& /*presentation*/, Block /*handler*/) {}

  virtual std::vector<Ref<UIAction>> contextMenuActions() { return {}; }  // beside those of the item
  virtual Ref<Action> selectionAction() { return nullptr; }  // in place of the item's click action
  virtual bool handlesSelection() const { return false; }  // stays selected, and sees to the rest itself
};

template <class Model> class TypedShelfUIKitCell : public virtual ShelfUIKitCell {  // an item of another type: logged
 public:
  using ModelType = Model;
  virtual void applyModel(const Ref<Model>& model) = 0;
  void applyShelfItem(const ModernShelf::Item& shelfItem) override {
    if (auto model = as<Model>(shelfItem)) return applyModel(model);
    MCRLog(shelfCellMismatch(typeName(*this), typeName<Model>(), shelfItem), LogType::fault);
  }
};

class DeletableShelfUIKitCell {
 public:
  virtual ~DeletableShelfUIKitCell() = default;
  virtual bool itemIsDeletable() const = 0;
  virtual void setItemIsDeletable(bool isDeletable) = 0;  // shows the control
  virtual void setDeletionUITriggered(std::function<void(const Ref<UIResponder>&)> handler) = 0;  // the user asks
};
class MultiSelectableShelfUIKitCell {
 public:
  virtual ~MultiSelectableShelfUIKitCell() = default;
  virtual bool shouldDisplayMultiSelectUI() const = 0;
  virtual void setShouldDisplayMultiSelectUI(bool should) = 0;  // renews the accessories
};

}

}
