// Polyfill: a dependency of the user pool's client needs the global object under the name `global`, which browsers
// don't define.
(globalThis as { global?: typeof globalThis }).global ??= globalThis;
