#pragma once
#include "rtl/settings/Properties.h"
#include "rtl/system/Observers.h"

// An option of a TOptionSet, declared with its name, default, kind of change and rule, where it has them:
//     OPTION(int, EntityTrackInterval, 200, mcSynchronization, Between(10, 2000));
#define OPTION(Type, Name, ...)                                                                                        \
    TOption<Type> Name { this, L## #Name, __VA_ARGS__ }

struct TStoredIf {
    bool (*Stored)();
};

inline auto Between(int lo, int hi) {
    return [=](int value) { return value < lo ? lo : std::min(value, hi); };
}

template <class E> auto With(E element) {   // is always in the set
    return [=](TSet<E> value) { return value + element; };
}

template <class S> auto Within(S all) {   // holds nothing else
    return [=](S value) { return value * all; };
}

// Options that tell their observers which kinds of them changed.
template <class TChange> class TOptionSet : public TPersistent, public TSubject<TSet<TChange>> {
public:
    using TChanges = TSet<TChange>;
    template <class T> class TOption;

    TOptionSet() = default;
    TOptionSet(const TOptionSet&) = delete;
    std::vector<TPublished> Published() override { return Options; }

    void BeginUpdate() { Updating++; }
    void EndUpdate() {
        Updating--;
        if (!Updating) Changed({});
    }
    template <class F> void Update(F change) {   // all that changes is told at once, also when it ends early
        BeginUpdate();
        try {
            change();
        } catch (...) {
            EndUpdate();
            throw;
        }
        EndUpdate();
    }
    void Changed(TChanges changes) {
        Pending = Pending + changes;
        if (!Updating && Pending) this->Notify(std::exchange(Pending, {}));
    }

private:
    std::vector<TPublished> Options;
    TChanges Pending;
    int Updating = 0;
};

template <class TChange> template <class T> class TOptionSet<TChange>::TOption {
public:
    template <class... Traits> TOption(TOptionSet* owner, const wchar_t* name, T value, Traits... traits)
        : Owner(*owner), Value(value) {
        owner->Options.push_back(Property(
            name, [this] { return Value; }, [this](const T& v) { *this = v; }));
        (Add(traits), ...);
    }
    TOption(const TOption&) = delete;   // "auto size = Options.FontSize" would be an option, not a number
    TOption& operator=(const TOption& other) { return *this = other.Value; }
    TOption& operator=(T value) {
        if (Rule) value = Rule(value);
        if (value != Value) {
            Value = std::move(value);
            Owner.Changed(Changes);
        }
        return *this;
    }
    operator const T&() const { return Value; }
    const T& operator*() const { return Value; }
    const T* operator->() const { return &Value; }
    friend bool operator==(const TOption& a, const T& b) { return a.Value == b; }

private:
    void Add(TChange kind) { Changes = kind; }
    void Add(TStoredIf when) { Owner.Options.back().Stored = when.Stored; }
    void Add(std::function<T(T)> rule) { Rule = std::move(rule); }

    TOptionSet& Owner;
    T Value;
    TChanges Changes;
    std::function<T(T)> Rule;
};
