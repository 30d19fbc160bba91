#include "session/SearchOptions.h"

TIdentifierSearchOptions& IdentifierSearchOptions() {
    static TIdentifierSearchOptions options;
    return options;
}

TSearchBarOptions& SearchBarOptions() {
    static TSearchBarOptions options;
    return options;
}
