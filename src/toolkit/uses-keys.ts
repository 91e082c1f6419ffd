// The class `uses-keys` marks a page that is used by keyboard. Only on such a page, a control that gets the focus by a
// script shows its focus ring. In an iframe, `keydown` isn't enough: a key that moves the focus into the iframe is
// pressed outside it, and only its `keyup` comes here.
for (const [input, isKey] of [
  ['keydown', true],
  ['keyup', true],
  ['pointerdown', false],
] as const)
  globalThis.addEventListener?.(input, () => document.documentElement.classList.toggle('uses-keys', isKey), true);
