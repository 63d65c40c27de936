#pragma once

#include <deque>
#include <optional>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Date.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {

class StoreDataCacheProtocol {  // keeps documents for a while
 public:
  virtual ~StoreDataCacheProtocol() = default;
  virtual std::optional<JSONObject> document(const URL& url) const = 0;
  virtual std::optional<Date> date(const URL& url) const = 0;  // when it came
  virtual void setDocument(const URL& url, JSONObject document) = 0;
  virtual void removeDocuments(const URL& url) = 0;  // whatever their queries
};
// Emptied when the storefront or the account changes.
class StoreDataCache : public Object, public StoreDataCacheProtocol {
 public:
  void init();
  std::optional<JSONObject> document(const URL& url) const override;
  std::optional<Date> date(const URL& url) const override;
  void setDocument(const URL& url, JSONObject document) override;
  void removeDocuments(const URL& url) override;

 private:
  struct Document {
    URL url{}, page{};  // the second without its query
    JSONObject content{};
    Date date{};
  };
  const Document* find(const URL& url) const;

  std::deque<Document> documents_;  // the latest last
  Ref<Object> cleanup_;
  Combine::AnyCancellable accountSubscription_;
};

}
