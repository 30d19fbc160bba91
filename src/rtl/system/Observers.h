#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

// Those who want to hear of something. Subject and observers may die in any order, also while being told.
template <class... Args> class TSubject {
public:
    class TObserver {
    public:
        TObserver(TSubject& subject, std::function<void(Args...)> onChange)
            : OnChange(std::move(onChange)), All(subject.All) {
            All->push_back(this);
        }
        ~TObserver() { std::erase(*All, this); }
        TObserver(const TObserver&) = delete;

        bool Enabled = true;
        std::function<void(Args...)> OnChange;

    private:
        std::shared_ptr<std::vector<TObserver*>> All;
    };

    void Notify(Args... args) const {
        for (auto all = All; auto* observer : std::vector(*all))
            if (std::count(all->begin(), all->end(), observer) && observer->Enabled && observer->OnChange)
                observer->OnChange(args...);
    }

private:
    std::shared_ptr<std::vector<TObserver*>> All = std::make_shared<std::vector<TObserver*>>();
};
