// What the library offers.
#include "host/EditorCommands.h"
#include "host/HostForm.h"
#include "host/IndexerControl.h"
#include "host/ToolControls.h"
#include "host/VSExpert.h"

static const TComClass Classes[] = {
    FormControl<LWQVSHostForm, TLWQVSHostForm, TProductUse>(),
    FormControl<LWQVSToolWindow, TLWQVSToolWindow, TProductUse>(),
    FormControl<VSSourceIndexerForm, TVSSourceIndexerForm, TProductUse>(),
    PlainObject<LWQVSEditorCommands, TLWQVSEditorCommands>(),
};
const std::span<const TComClass> ComClasses = Classes;
