#pragma once

// The one Service that is in use. Another room, a build or a test provides it; without one, None takes its place.
//     Shell& Shell::Current()
//     {
//         return Provided<Shell, NoShell>::Get();
//     }
template <class Service, class None = Service>
class Provided {
public:
    static Service& Get() { return *current; }
    // None takes it away again.
    static void Set(Service* service) { current = service ? service : &none; }

private:
    static inline None none;
    static inline Service* current = &none;
};
