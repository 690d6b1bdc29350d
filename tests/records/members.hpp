// How many members a record has. It is given as many values as it takes.
#pragma once

struct Anything {
  template <class T>
  operator T() const {
    return T();
  }
};
template <class T, class... Given>
constexpr int members() {
  if constexpr (requires { T{Given()..., Anything()}; }) return members<T, Given..., Anything>();
  else return sizeof...(Given);
}
