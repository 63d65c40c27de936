// What went wrong, and the result of an operation that can fail.
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <variant>

#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class Error : public Object {
 public:
  void init(std::string message = {});
  virtual std::optional<std::string> errorDescription() const;  // overridden by errors that have a text for the user
  std::string localizedDescription() const;  // errorDescription, else description
  std::string description() const override;  // the message, else the type name

 private:
  std::string message_;
};

class LocalizedError : public Error {  // its message is for the user, not for the log
 public:
  std::optional<std::string> errorDescription() const override { return description(); }
};

template <class T> constexpr bool isErrorRef = false;
template <std::derived_from<Error> E> constexpr bool isErrorRef<Ref<E>> = true;

// What an operation that can fail returns.
template <class T> class Result {
 public:
  template <class U = T>
  requires(!std::same_as<std::remove_cvref_t<U>, Result> && !isErrorRef<std::remove_cvref_t<U>> &&
           std::convertible_to<U, T>) Result(U&& value)
      : content_(std::in_place_index<0>, std::forward<U>(value)) {}
  template <std::derived_from<Error> E> Result(Ref<E> error) : content_(std::in_place_index<1>, std::move(error)) {
    if (auto& kept = std::get<1>(content_); !kept) kept = make<Error>("There is no reason");  // a host may give none
  }
  explicit operator bool() const { return content_.index() == 0; }
  const T& value() const { return std::get<0>(content_); }
  Ref<Error> error() const { return *this ? nullptr : std::get<1>(content_); }  // null when there is a value

 private:
  std::variant<T, Ref<Error>> content_;
};

}
