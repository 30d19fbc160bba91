#pragma once
#include "sourcemodel/model/CodeItems.h"

// Finds which members of two sides stand for each other: by their names, overloads by their parameters, and what is still
// open by the results or else in order.

struct TMethodKey {
    TMemberItem* Item = nullptr;
    std::wstring Name;        // under which it is matched
    std::wstring Signature;   // of its parameters
    std::wstring Result;      // the kind of a method and its type
};
TMethodKey MethodKeyOf(TMemberItem&);

struct TMethodPair {
    TMemberItem *Left = nullptr, *Right = nullptr;   // either may have no partner
};
using TMethodMatchError = std::function<void(const std::wstring& message, const std::wstring& name)>;
std::vector<TMethodPair> MatchMethods(const std::vector<TMethodKey>& left, const std::vector<TMethodKey>& right,
                                      TSourceLanguageKind, const TMethodMatchError& onError = {});
