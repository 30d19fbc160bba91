#pragma once

// The engine's part of the start-up: what other folders find only after it has registered.
void RegisterEngine();
