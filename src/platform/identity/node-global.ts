// Polyfill: a dependency of the user pool's client calls the global object `global`, a name that browsers don't have.
(globalThis as { global?: typeof globalThis }).global ??= globalThis;
