// Owns every service and every piece of process-wide data of one running game.
// `main` makes one; each test makes a fresh one. Static names elsewhere are views into the current context.
#pragma once

#include <cstddef>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

namespace Purrfold {

class GameContext {
public:
    GameContext();
    ~GameContext(); // the latest services go first
    GameContext(const GameContext&) = delete;
    GameContext& operator=(const GameContext&) = delete;

    static GameContext& Current();
    static bool HasCurrent();

    // The service of this type; one that can be made without arguments is made on first use.
    template <class T> T& Get() {
        if (T* found = Find<T>()) return *found;
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
            return Bind<T>(std::make_unique<T>());
        } else {
            FailMissing(typeid(T).name());
        }
    }
    template <class T> T* Find() {
        const std::size_t slot = SlotOf<T>();
        return slot < _slots.size() ? static_cast<T*>(_slots[slot]) : nullptr;
    }
    // Puts a service in place; an earlier one of the same type stays alive until the context ends.
    template <class T> T& Bind(std::unique_ptr<T> service) {
        T& reference = *service;
        Place(SlotOf<T>(), &reference);
        _owned.push_back(std::make_unique<Owned<T>>(*this, std::move(service)));
        return reference;
    }
    // Lends a service that somebody else owns; nullptr takes it away again.
    template <class T> void Lend(T* service) { Place(SlotOf<T>(), service); }

private:
    struct AnyOwned {
        virtual ~AnyOwned() = default;
    };
    template <class T> struct Owned final : AnyOwned {
        Owned(GameContext& c, std::unique_ptr<T> s)
            : context(c)
            , service(std::move(s)) {}
        // A dying service may look for others; it must not find itself or those already gone.
        ~Owned() override {
            if (context.Find<T>() == service.get()) context.Lend<T>(nullptr);
        }
        GameContext& context;
        std::unique_ptr<T> service;
    };

    static std::size_t NextSlot();
    template <class T> static std::size_t SlotOf() {
        static const std::size_t slot = NextSlot();
        return slot;
    }
    void Place(std::size_t slot, void* service);
    [[noreturn]] static void FailMissing(const char* type);

    std::vector<void*> _slots;
    std::vector<std::unique_ptr<AnyOwned>> _owned;
    GameContext* _previous;
};

// The current context's service of this type.
template <class T> T& Service() {
    return GameContext::Current().Get<T>();
}

} // namespace Purrfold
