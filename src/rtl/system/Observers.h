#pragma once
#include "rtl/system/Event.h"
#include <algorithm>
#include <exception>
#include <memory>
#include <utility>
#include <vector>

// Those who want to hear of something. Subject and observers may die in any order, also while being told.
template <class... Args> class TSubject {
public:
    class TObserver {
    public:
        TObserver(TSubject& subject, TEvent<Args...> onChange) : OnChange(std::move(onChange)), All(subject.All) {
            All->push_back(this);
        }
        ~TObserver() { std::erase(*All, this); }
        TObserver(const TObserver&) = delete;

        bool Enabled = true;
        TEvent<Args...> OnChange;

    private:
        std::shared_ptr<std::vector<TObserver*>> All;
    };

    // All of them hear of it, also when one fails. The first error is raised when all have heard.
    void Notify(Args... args) const {
        std::exception_ptr error;
        for (auto all = All; auto* observer : std::vector(*all)) {
            if (!std::count(all->begin(), all->end(), observer) || !observer->Enabled) continue;
            try {
                observer->OnChange(args...);
            } catch (...) {
                if (!error) error = std::current_exception();
            }
        }
        if (error) std::rethrow_exception(error);
    }

private:
    std::shared_ptr<std::vector<TObserver*>> All = std::make_shared<std::vector<TObserver*>>();
};
