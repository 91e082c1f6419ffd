// What takes the focus by itself, such as the opener of a dialog that closes, shows its ring only to those who use the
// keyboard. WebKit would show it to everybody. Whoever comes into a frame with a key lets it go there.
for (const [input, isKey] of [
  ['keydown', true],
  ['keyup', true],
  ['pointerdown', false],
] as const)
  globalThis.addEventListener?.(input, () => document.documentElement.classList.toggle('uses-keys', isKey), true);
