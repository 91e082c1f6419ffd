// The class `uses-keys` marks a page that is used by keyboard: only there a control that a script has focused shows its
// focus ring. `keyup` is needed in an iframe: a key that moves the focus into it is pressed outside, but released
// inside.
for (const [input, isKey] of [
  ['keydown', true],
  ['keyup', true],
  ['pointerdown', false],
] as const)
  globalThis.addEventListener?.(input, () => document.documentElement.classList.toggle('uses-keys', isKey), true);
