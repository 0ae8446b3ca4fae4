#pragma once
// The silent abort: a user's operation that cannot go on shows one message and ends by throwing TAbort. One guard
// catches it wherever Qt calls the program, so that neither TAbort nor any other exception passes through Qt.

#include <QObject>
#include <exception>
#include <functional>
#include <tuple>
#include <type_traits>
#include <utility>

class TAbort
{
};

[[noreturn]] void Abort();

// Runs the step. True when it came to its end, false when it was aborted or failed; a failure is shown once.
bool RunGuarded(const std::function<void()> &step);

// A failure that the user can do something about, such as a full disk; its message says what happened.
class EUserError : public std::exception
{
};

// What shows an exception other than the silent abort; set once at start. Faults of the program and the user's failures
// can have displays of their own.
using TErrorDisplay = std::function<void(const QString &message)>;
void SetErrorDisplay(TErrorDisplay display, TErrorDisplay userErrorDisplay = {});

// Inside a catch (...): shows the exception unless it is the silent abort. A fault of the program leaves a trace on the
// standard error output as well: what was thrown, and in which window.
void ShowCurrentException();

namespace AbortDetail {
// Calls the handler with as many of the signal's arguments as it takes.
template <std::size_t N, class THandler, class TArgs, std::size_t... I> constexpr bool Takes(std::index_sequence<I...>)
{
  return std::is_invocable_v<THandler &, std::tuple_element_t<I, TArgs>...>;
}

template <std::size_t N, class THandler, class TArgs> void CallLeading(THandler &handler, TArgs &args)
{
  if constexpr (Takes<N, THandler, TArgs>(std::make_index_sequence<N>()))
    [&]<std::size_t... I>(std::index_sequence<I...>)
    {
      std::invoke(handler, std::get<I>(args)...);
    }
  (std::make_index_sequence<N>());
  else CallLeading<N - 1>(handler, args);
}
} // namespace AbortDetail

// Makes any handler safe to hand to Qt: it runs in the guard.
template <class THandler> auto Guarded(THandler handler)
{
  return [handler = std::move(handler)](auto &&...args) mutable {
    auto all = std::forward_as_tuple(args...);
    RunGuarded([&] { AbortDetail::CallLeading<sizeof...(args)>(handler, all); });
  };
}

// QObject::connect whose handler runs in the guard. Use it for every handler that can end in an abort:
//     Connect(btn_OK, &QPushButton::clicked, this, [this] { Save(); });
//     Connect(btn_OK, &QPushButton::clicked, this, &TMyForm::Save);
template <class TSender, class TSignal, class TContext, class THandler>
QMetaObject::Connection Connect(TSender *sender, TSignal signal, TContext *context, THandler handler,
                                Qt::ConnectionType type = Qt::AutoConnection)
{
  if constexpr (std::is_member_function_pointer_v<THandler>)
    return QObject::connect(
        sender, signal, context,
        Guarded([context, handler](auto &&...args) -> decltype(std::invoke(handler, context, args...)) {
          return std::invoke(handler, context, args...);
        }),
        type);
  else
    return QObject::connect(sender, signal, context, Guarded(std::move(handler)), type);
}
