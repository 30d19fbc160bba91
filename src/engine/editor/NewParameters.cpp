#include "engine/editor/NewParameters.h"
#include "rtl/text/Format.h"
#include "shared/MessageServer.h"
#include "sourcemodel/services/ParamLists.h"

static void AskForNewNames(TModuleEditor& editor, TProcItem& routine, const TParamList& former,
                           const TParamList& wanted, const std::wstring& chosen) {
    for (auto& parameter : wanted.Items) {
        const auto& name = parameter.Name;
        if (former.IndexOf(name) >= 0) continue;
        if (name == chosen)
            editor.AskForHiddenMember(routine.ImplOrSelf(), name);
        else
            editor.AskForNewName(routine.ImplOrSelf(), name);
    }
}

static bool ChangesPlaces(const TParamList& former, const TParamList& wanted) {
    for (size_t i = 0; i < std::min(former.Items.size(), wanted.Items.size()); i++) {
        const auto &before = former.Items[i], &now = wanted.Items[i];
        const int place = former.IndexOf(now.Name);
        if (place >= 0 && place != int(i) && wanted.IndexOf(before.Name) >= 0 && before.TypeName == now.TypeName)
            return true;
    }
    return false;
}

void CheckNewParameters(TModuleEditor& editor, TProcItem& routine, const std::wstring& parameters,
                        const std::wstring& chosen) {
    if (parameters == routine.Parameters) return;
    TParamList former(editor.LanguageId()), wanted(editor.LanguageId());
    try {
        former.Parse(routine.Parameters);
        wanted.Parse(parameters);
    } catch (const EError&) {
        return;   // nobody can tell what has changed
    }
    AskForNewNames(editor, routine, former, wanted, chosen);
    if (ChangesPlaces(former, wanted))
        LWQMsgSrv().AddMessageEx(
            editor.GetModule().FileName,
            Format(L"Parameters of %s have changed places: its calls still compile, but pass their "
                   L"values in the former order",
                   routine.Name));
}

void CheckNewParameters(TModuleEditor& editor, TProcItem& routine, const TCreationalWizardData& data) {
    TMethodItem wanted;
    wanted.AssignData(routine);
    wanted.DetachedOwner = routine.GetOwnerItem();
    data.AddConstructorParams(wanted);
    CheckNewParameters(editor, routine, wanted.Parameters);
}
