#include "sourcemodel/services/SortingOpts.h"

TPascalSortingOptions& PascalSortingOptions() {
    static TPascalSortingOptions options;
    return options;
}

TCSharpSortingOptions& CSharpSortingOptions() {
    static TCSharpSortingOptions options;
    return options;
}

TSortingOptionsBase& SortingOptionsOf(TSourceLanguageKind language) {
    if (language == lanCSharp) return CSharpSortingOptions();
    return PascalSortingOptions();
}
