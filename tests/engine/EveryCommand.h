#pragma once
#include "ScriptedUser.h"

// Runs commands at each item of a module. Whatever they do there, and at whichever call the host fails, the text is
// unchanged or completely changed afterwards, and nothing stays open.
template <class TEditor> class TEveryCommand {
public:
    using TCommand = std::function<void(TEditor&, TCodeItem&)>;

    TEveryCommand(TSourceLanguageKind language, std::wstring text) : Text(std::move(text)), M(language, Text) {}

    void Run(const char* name, const TCommand& command) {
        M.Open(Text);
        for (size_t i = 0, count = Items().size(); i < count; i++) {
            SCOPED_TRACE(std::string(name) + " at " + Utf8(Items()[i]->Name));
            int calls = 0;
            RunAt(i, command, calls, 0);
            auto result = M.Host.Text();
            if (result != Text) Changes++;
            for (int failing = calls; failing; failing--) {
                RunAt(i, command, calls, failing);
                auto text = M.Host.Text();
                ASSERT_TRUE(text == Text || text == result) << "failed at call " << failing << "\n" << Utf8(text);
            }
            M.Open(Text);
        }
    }

    int Changes = 0;   // runs that did something to the text

private:
    void RunAt(size_t index, const TCommand& command, int& calls, int failing) {
        M.Open(Text);
        auto* item = Items()[index];
        M.Host.SetCursorPos({item->LineNr, std::max(item->ItemStartPos - 1, 0)});
        calls = 0;
        M.Host.OnCall = [&](const char*) {
            if (++calls == failing) throw EError(L"The host is busy");
        };
        try {
            command(M.Editor, *item);
        } catch (const EError&) {   // refused, or failed as it was told to
        } catch (const std::exception& e) {
            ADD_FAILURE() << e.what();
        }
        M.Host.OnCall = nullptr;
        EXPECT_FALSE(M.Editor.IsEditing());
    }

    TItemList Items() const {
        TItemList items;
        Collect(*M.Module, items);
        return items;
    }
    static void Collect(const TCodeItem& parent, TItemList& items) {
        for (auto& child : parent.Children) {
            if (child->LineNr >= 0) items.push_back(child.get());
            Collect(*child, items);
        }
    }

    const std::wstring Text;
    TParsedModule<TEditor> M;
};
