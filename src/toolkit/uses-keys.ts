// Without the class `uses-keys`, buttons show no focus ring.
for (const [input, isKey] of [
  ['keydown', true],
  // A key that moves the focus into an iframe is pressed outside the iframe. Only its `keyup` arrives here.
  ['keyup', true],
  ['pointerdown', false],
] as const)
  globalThis.addEventListener?.(input, () => document.documentElement.classList.toggle('uses-keys', isKey), true);
