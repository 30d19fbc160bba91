#pragma once
#include "rtl/settings/Properties.h"

struct TTipDetails {
    std::wstring Text;
    std::wstring Name;         // of the command that it is about, perhaps
    int ImageIndex = -1;       // -1: no picture
    bool ModelImage = false;   // its picture is one of the code model, else one of a command
};

// The tips of the day: those of the product's text and one for each command that has a hint.
class TTipsStore : public TPersistent {
public:
    TTipsStore();   // with the product's tips

    bool TipsAtStartup = true;   // the explorer window shows its tips when it starts
    bool MessageTip = true;      // and writes one to the host's output window

    int Current() const { return Shown; }
    void SetCurrent(int);
    const std::vector<TTipDetails>& Tips() const { return All; }
    std::wstring GetCurrentTip() const;   // empty: there is none
    int NextTip();
    int PrevTip();

    // Lines "Name=[IMG=6,IMAGES=Model]Text"; those that begin with ";" are comments.
    void LoadFromText(std::wstring_view);
    void AddActionTip(std::wstring_view hint, int imageIndex);   // of a hint "@Title|Body"

    std::vector<TPublished> Published() override;

private:
    int Step(int step);

    std::vector<TTipDetails> All;
    int Shown = 0;
    int Saved = 0;   // where the user was last time; perhaps on the tip of a command, which comes later
};
TTipsStore& TipsStore();
