#pragma once
#include "engine/EngineServices.h"
#include "indexer/IndexerSettings.h"
#include "indexer/occurrences/WordMatches.h"
#include "ui/Forms.h"
#include <deque>
#include <set>

std::wstring LineNumberOf(const TMatchingLine&);   // and how many matches are there, if there are several

// The results of a search: files, and in them the lines that match. A file is read when the user opens it.
class TSourceIndexerViewer : public TTreeView {
public:
    TSourceIndexerViewer(TControl& owner, const TIndexerSettings&);

    // The same text again keeps open what the user has opened.
    void ShowFiles(const TLines& names, const TWordSearch&);
    void SearchAgain(const TWordSearch&);   // in the same files
    const TWordSearch& Searched() const { return Search; }

    void GoToCurrent();                 // in the editor
    void ShowCurrent();                 // the same, but the focus stays here
    void StepMatch(TSearchDirection);   // to the next line that matches, and shows it in the editor
    void OpenAllFiles();                // bit by bit: there may be thousands of them
    void CloseAllFiles();
    void Report();
    bool IsWaiting = false;   // for an index in which to search

    TEvent<wchar_t> OnType;   // the user types here what he wants to search

    bool Key(TKey) override;
    bool Char(wchar_t) override;
    TMouseCursor CursorAt(TPoint p) const override { return IsWaiting ? TMouseCursor::Busy : TTreeView::CursorAt(p); }

protected:
    int FullWidth() const override;

private:
    struct TFile {
        std::wstring Name;
        std::optional<std::vector<TMatchingLine>> Lines;   // nothing: not searched yet
    };
    void Fill();
    void FillLines(TTreeNode& file);
    void FillOrWait(TTreeNode& file);
    std::set<std::wstring> SeenFiles() const;
    const std::vector<TMatchingLine>& LinesOf(TFile&);
    TFile& FileOf(const TTreeNode&);
    const TMatchingLine* LineOf(const TTreeNode&);   // null: it is a file
    static constexpr size_t MostLines = 100'000;     // that are opened by themselves
    void OpenSomeFiles();
    void OpenNextFiles();
    bool OpenCurrent();   // false: nothing is selected

    void PaintNode(TCanvas&, const TTreeNode&, TRect);
    void PaintFile(TCanvas&, const TFile&, TRect, TColor text) const;
    void PaintLine(TCanvas&, const TMatchingLine&, TRect, TColor text, bool isCurrent) const;

    const TIndexerSettings& Settings;
    TWordSearch Search;
    std::vector<TFile> Files;
    std::set<std::wstring> Seen;   // of which the user saw something before the tree was refilled
    std::chrono::milliseconds FillUntil = std::chrono::milliseconds::max();
    std::deque<TTreeNode*> FilesToOpen;   // later, bit by bit
    TIntervalTimer OpenTimer{[this] { OpenSomeFiles(); }};
};
