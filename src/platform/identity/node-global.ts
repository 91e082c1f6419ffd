// A library below the user pool's client takes the global object by the name that only Node has.
(globalThis as { global?: typeof globalThis }).global ??= globalThis;
