#include "controls/KindPictures.h"
#include "rtl/settings/EnumTables.h"

TPicture KindPicture(TCodeItemKind kind) {
    using enum TPicture;
    static constexpr TPicture pictures[] = {None,           Error,     OtherType,       Module,          OtherType,
                                            Uses,           Delegate,  FunctionPointer, FunctionPointer, OtherType,
                                            OtherType,      Namespace, Enumeration,     Constant,        OtherType,
                                            OtherType,      OtherType, Procedure,       Class,           Interface,
                                            Structure,      Object,    DispInterface,   ClassHelper,     RecordHelper,
                                            Field,          Method,    Property,        Event,           ResClause,
                                            VariantSection, Method};
    static_assert(HasEach<TCodeItemKind>(pictures));
    return pictures[kind];
}

TPicture VisibilityPicture(TVisibility visibility) {
    using enum TPicture;
    static constexpr TPicture pictures[] = {DefaultVisibility, StrictPrivate, Private,   StrictProtected,
                                            Protected,         Public,        Published, Automated};
    static_assert(HasEach<TVisibility>(pictures));
    return pictures[visibility];
}
