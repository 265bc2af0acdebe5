#pragma once

// The client's own classes have no namespace, and name the engine, the messages and the config rows without one.

namespace engine {
}
namespace qv {
}
namespace qvio {
template <class T>
class Shared;
template <class T>
Shared<T> Share(T value);
template <class K, class V>
class Map;
template <class T>
class Set;
}

using namespace engine;
using namespace qv;
using qvio::Map;
using qvio::Set;
using qvio::Share;
using qvio::Shared;
