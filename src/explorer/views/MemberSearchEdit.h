#pragma once
#include "explorer/views/SearchField.h"
#include <memory>

// Finds members of the front module without the explorer. While the user is here, a list below the field shows the types of
// the module with all members that match, and the editor goes to the row that he moves to.
class TMemberSearchEdit : public TSearchField {
public:
    explicit TMemberSearchEdit(TControl& owner);
    ~TMemberSearchEdit();
    TEvent<> OnDone;   // the user has found what he wants, or gives up

    bool Key(TKey) override;
    void Left() override;
    bool TabStop() const override { return false; }   // the buttons beside it come first
    void Update() override;

private:
    class TMatches;
    void BeginSearch();
    void EndSearch();
    void Accept();
    std::unique_ptr<TMatches> Matches;
};
